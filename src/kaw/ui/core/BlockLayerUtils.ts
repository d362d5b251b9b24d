/**
 * Covers a part of the document with a layer, so that nobody can reach what is below. The layer can
 * show that the part is busy.
 */
import Focusable from '../dom/Focusable.ts';
import jQuery from '../dom/jQuery.ts';
import focusOwner from './element/focusOwner.ts';
import FocusHandler from './FocusHandler.ts';
import { Lib } from './Lib.ts';

export interface BlockState {
  $blockLayer: JQuery;
  /** What had the focus when the layer took it. */
  lastFocusPosition?: HTMLElement | null;
  /** It is a field that the Tab key has led to, so that the next key replaces its whole text. */
  isReplacing?: boolean;
  /** When the last letter has been typed that has gone nowhere since then. */
  letterLostAt?: number;
  /** Aborted when the layer goes. */
  listening: AbortController;
}

const BUSY_CLASS = 'kawUiLocalBusyIndicator';
const ANIMATION_CLASS = 'kawUiLocalBusyIndicatorAnimation';
/** In milliseconds. */
const TYPING_PAUSE = 500;
/** Keys that go with the letters of a word: ":" needs Shift, and so does each digit of a French keyboard. */
const WITHIN_WORD = ['Shift', 'AltGraph', 'Dead', 'Backspace'];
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

    if (section.matches(WITHOUT_CHILDREN)) {
      section.after(layer);
    } else {
      section.append(layer);
    }
    const state: BlockState = { $blockLayer: jQuery(layer), listening: new AbortController() };
    layer.addEventListener('keydown', (event) => onKey(event, section, state));
    section.addEventListener('focusin', (event) => stopFocus(event, section, state), {
      capture: true,
      signal: state.listening.signal,
    });
    return state;
  },

  unblock(state: BlockState | undefined): void {
    state?.listening.abort();
    state?.$blockLayer.remove();
  },

  /** The layer has the focus in place of what it covers, until that is free again. */
  takeFocus(state: BlockState, covered: HTMLElement): void {
    const layer = state.$blockLayer[0];
    // a layer inside may go before this one
    const owner = focusOwner.get(covered) as HTMLElement;
    state.lastFocusPosition = owner;
    state.isReplacing = isAllSelected(owner);
    state.letterLostAt = undefined;
    focusOwner.remember(layer, owner);
    layer.focus({ preventScroll: true });
  },

  /**
   * Keeps the rest of a word out of a field whose layer has just swallowed the beginning: of 300, it would get 0.
   * It ends with the first pause or other key.
   */
  dropRest({ letterLostAt }: BlockState, field: HTMLElement): void {
    if (letterLostAt === undefined || performance.now() - letterLostAt > TYPING_PAUSE) {
      return;
    }
    const dropping = new AbortController();
    const end = () => dropping.abort();
    let pause = setTimeout(end, TYPING_PAUSE);
    const onFurtherKey = (event: KeyboardEvent) => {
      clearTimeout(pause);
      if (typesLetter(event) || WITHIN_WORD.includes(event.key)) {
        event.preventDefault();
        event.stopPropagation();
        pause = setTimeout(end, TYPING_PAUSE);
      } else {
        end();
      }
    };
    field.addEventListener('keydown', onFurtherKey, { capture: true, signal: dropping.signal });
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

/** The letter is no shortcut. */
function typesLetter({ key, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean {
  return key.length === 1 && !metaKey && (!ctrlKey || altKey);
}

function isAllSelected(node: HTMLElement): boolean {
  const { value, selectionStart, selectionEnd } = node as HTMLInputElement;
  // a field of the type "number" doesn't tell its selection
  const isAll =
    selectionStart === null
      ? String(getSelection()) === value
      : selectionStart === 0 && selectionEnd === value.length;
  return node.matches('input') && isAll;
}

/** Keys lead nobody into the section from outside, and no popup or program that gives the focus back. */
function stopFocus(event: FocusEvent, section: HTMLElement, state: BlockState): void {
  const { target, relatedTarget } = event;
  const layer = state.$blockLayer[0];
  const isInside = [section, layer].some((node) => node.contains(relatedTarget as Node | null));
  if (target !== layer && !isInside && !FocusHandler.isRestoring) {
    event.stopPropagation();
    BlockLayerUtils.takeFocus(state, target as HTMLElement);
  }
}

/** The Tab key leads past everything that the layer covers, and Escape closes what is around that. */
function onKey(event: KeyboardEvent, section: HTMLElement, state: BlockState): void {
  if (event.key === 'Escape') {
    section.parentElement?.dispatchEvent(new KeyboardEvent(event.type, event));
  } else if (event.key === 'Tab') {
    const { element } = Focusable.findTabbable(section, {
      scope: document.documentElement,
      forward: !event.shiftKey,
      skipChildren: true,
    });
    element?.focus();
  } else if (typesLetter(event)) {
    state.letterLostAt = performance.now();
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
