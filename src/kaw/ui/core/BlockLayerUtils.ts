/**
 * Covers a part of the document with a layer, so that nobody can reach what is below. The layer can
 * show that the part is busy.
 */
import Focusable from '../dom/Focusable.ts';
import jQuery from '../dom/jQuery.ts';
import { Lib } from './Lib.ts';

export interface BlockState {
  $blockLayer: JQuery;
  /** What had the focus when the layer took it. */
  lastFocusPosition?: HTMLElement | null;
}

const BUSY_CLASS = 'kawUiLocalBusyIndicator';
const ANIMATION_CLASS = 'kawUiLocalBusyIndicatorAnimation';
/** These elements have no children: their layer stands behind them. */
const WITHOUT_CHILDREN =
  'input, textarea, select, img, iframe, hr, br, embed, object, video, audio';

const BlockLayerUtils = {
  /** Puts a layer with the given id over a section. */
  block(section: HTMLElement, layerId: string): BlockState {
    const layer = document.createElement('div');
    layer.id = layerId;
    layer.className = 'kawUiBlockLayer';
    layer.tabIndex = 0;
    layer.addEventListener('keydown', (event) => skipSection(event, section));

    if (section.matches(WITHOUT_CHILDREN)) {
      section.after(layer);
    } else {
      section.append(layer);
    }
    return { $blockLayer: jQuery(layer) };
  },

  unblock(state: BlockState | undefined): void {
    state?.$blockLayer.remove();
  },

  /** Makes the layer show that its section is busy; `size` is a `BusyIndicatorSize`. */
  addBusyIndicator({ $blockLayer }: BlockState, size: string): void {
    $blockLayer.empty().append(createIndicator(size));
    $blockLayer.attr({
      title: Lib.getResourceBundleFor('kaw.ui.core').getText('BUSY_TEXT'),
      role: 'progressbar',
      'aria-valuemin': '0',
      'aria-valuemax': '100',
    });
  },

  /** Without it, the layer covers its section and shows nothing. */
  toggleAnimationStyle({ $blockLayer }: BlockState, isBusy: boolean): void {
    $blockLayer.find(`.${BUSY_CLASS}`).toggle(isBusy);
    $blockLayer.toggleClass('kawUiBlockLayerBusy', isBusy);
  },
};

/** The Tab key leads past everything that the layer covers. */
function skipSection(event: KeyboardEvent, section: HTMLElement): void {
  if (event.key === 'Tab') {
    const { element } = Focusable.findTabbable(section, {
      scope: document.documentElement,
      forward: !event.shiftKey,
      skipChildren: true,
    });
    element?.focus();
  }
  event.preventDefault();
  event.stopPropagation();
}

function createIndicator(size: string): HTMLElement {
  const indicator = document.createElement('div');
  indicator.className = `${BUSY_CLASS} ${BUSY_CLASS}Size${size}`;
  for (let dot = 0; dot < 3; dot++) {
    const element = document.createElement('div');
    element.className = ANIMATION_CLASS;
    indicator.append(element);
  }
  return indicator;
}

export default BlockLayerUtils;
