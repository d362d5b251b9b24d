import { Timers } from '../../base/util/Timers.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { Event } from '../base/Event.ts';
import { Control } from '../core/Control.ts';
import isDisplayed from '../dom/isDisplayed.ts';
import Rem from '../dom/Rem.ts';
import AlignedFlowLayoutRenderer from './AlignedFlowLayoutRenderer.ts';
import endItem from './alignedFlow/endItem.ts';
import { SizeObservation } from './alignedFlow/SizeObservation.ts';
import './library.ts';

/**
 * Rows of equally wide items that wrap. Spacers fill the last row, so that its items are as wide as
 * those above; the last spacer keeps room for the end item, which stays in the bottom end corner.
 */
export class AlignedFlowLayout extends Control {
  static {
    declareClass(this, 'kaw.ui.layout.AlignedFlowLayout', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          minItemWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '12rem' },
          maxItemWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '24rem' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          endContent: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'endContent' },
        },
      },
      renderer: AlignedFlowLayoutRenderer,
    });
  }

  constructor(...args: Arguments<AlignedFlowLayout>) {
    super(...args);
  }

  declare _sizes: SizeObservation;
  declare _timers: Timers;

  override init(): void {
    this._timers = new Timers();
    this._sizes = new SizeObservation(this, () => this._scheduleReflow());
  }

  override exit(): void {
    this._timers.stopAll();
    this._sizes.stop();
  }

  override onBeforeRendering(): void {
    for (const item of this.getContent()) {
      item.detachEvent('_change', followVisibility).attachEvent('_change', followVisibility);
    }
  }

  override onAfterRendering(): void {
    this._sizes.start();
    this._scheduleReflow();
  }

  override onThemeChanged(): void {
    this._scheduleReflow();
  }

  /** Sizes the spacers. It changes nothing while the layout's width is unknown. */
  reflow(): void {
    this._sizes.resume();
    const root = this.getDomRef();
    const last = this.getLastItemDomRef();
    if (!root || !last || !isDisplayed(root)) {
      return;
    }
    const end = this.getDomRef('endItem');
    if (end) {
      endItem.position(root, end);
    }
    if (!root.offsetWidth) {
      return;
    }
    if (end) {
      endItem.keepRoom({ root, last, end }, () => this.checkItemsWrapping());
    }
    this._toggleSpacers(root, !!end);
  }

  /** Whether the items take more than one line. */
  checkItemsWrapping(root = this.getDomRef(), ignoresEndItem = false): boolean {
    const first = root?.firstElementChild as HTMLElement | null | undefined;
    const last = this.getLastItemDomRef();
    if (!last || !first?.offsetHeight) {
      return false;
    }
    const isBelowFirst = (element: HTMLElement | null) =>
      !!element && element.offsetTop >= first.offsetTop + first.offsetHeight;
    return isBelowFirst(last) || (!ignoresEndItem && isBelowFirst(this.getDomRef('endItem')));
  }

  /** As many as may be needed to fill the last row on the widest that the page can get. */
  computeNumberOfSpacers(): number {
    const count = this._getItems().length;
    if (!count) {
      return 0;
    }
    const itemWidth = toPixels(this.getMinItemWidth());
    const pageWidth = Math.max(document.documentElement.clientWidth, window.screen.width);
    const perRow = itemWidth ? Math.abs(pageWidth / itemWidth) : count;
    return Math.floor(Math.max(1, Math.min(perRow, count - 1)));
  }

  getLastItemDomRef(): HTMLElement | null {
    const wrapper = this._getItems().at(-1)?.getDomRef()?.parentElement;
    return wrapper?.parentElement === this.getDomRef() ? wrapper : null;
  }

  /** An invisible item would leave a gap in its row. */
  _getItems(): Control[] {
    return this.getContent().filter((item) => item.getVisible());
  }

  /** Never inside a size notification, which the reflow could cause again. */
  _scheduleReflow(): void {
    this._timers.restart('reflow', () => this.reflow());
  }

  /** The items of a single row share all of its width. */
  _toggleSpacers(root: HTMLElement, keepsLast: boolean): void {
    const display = this.checkItemsWrapping(root, true) ? '' : 'none';
    const spacers = [...root.children].filter((child) => child.matches('.kawUiAFLayoutSpacer'));
    for (const spacer of keepsLast ? spacers.slice(0, -1) : spacers) {
      (spacer as HTMLElement).style.display = display;
    }
  }
}
export default AlignedFlowLayout;

/** The cell of an item comes and goes with it, and the item alone would not render that. */
function followVisibility(event: Event<{ name: string }, Control>): void {
  const layout = event.getSource().getParent();
  if (layout instanceof AlignedFlowLayout && event.getParameter('name') === 'visible') {
    layout.invalidate();
  }
}

/** 0 for units that depend on the layout. */
function toPixels(size: string): number {
  if (size.includes('rem')) {
    return Rem.toPx(size);
  }
  return size.includes('px') ? Number.parseFloat(size) : 0;
}
