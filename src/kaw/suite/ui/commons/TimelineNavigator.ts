/** Moves the focus over the entries of a timeline: along a list, or through the grid of a double-sided one. */
import assert from '../../../base/assert.ts';
import { Timers } from '../../../base/util/Timers.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import { ItemNavigation } from '../../../ui/core/delegate/ItemNavigation.ts';
import Focusable from '../../../ui/dom/Focusable.ts';
import isDisplayed from '../../../ui/dom/isDisplayed.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import Keys from '../../../ui/events/KeyCodeTable.ts';
import marks from './timeline/marks.ts';

export type Cell = HTMLElement | null;

export class TimelineNavigator extends ItemNavigation {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TimelineNavigator');
  }

  /** All of one length; none for a list. */
  _aRows: Cell[][] | undefined;
  /** How what had the focus gets it back when the next entries are there. */
  _refocusing: FocusOptions | undefined;
  oLastFocused: HTMLElement | null = null;
  readonly _timers = new Timers();

  constructor(
    root: HTMLElement | null = null,
    items: HTMLElement[] = [],
    isOutOfTabChain = false,
    rows?: Cell[][],
  ) {
    super(root, [], isOutOfTabChain);
    this._aRows = rows;
    // the Tab key reaches every entry
    this.iActiveTabIndex = this.iTabIndex = 0;
    this.setCycling(false).setDisabledModifiers({ kawnext: ['alt'], kawprevious: ['alt'] });
    this.setItemDomRefs(items);
  }

  override destroy(): void {
    this._timers.stopAll();
    this._aRows = undefined;
    this.oLastFocused = null;
    super.destroy();
  }

  override updateReferences(root: HTMLElement | null, items: HTMLElement[], rows?: Cell[][]): this {
    const focused = this.iFocusedIndex;
    this._aRows = rows;
    super.updateReferences(root, items).setBeforeAfterTabIndex();
    if (this._refocusing) {
      this._refocusItem(focused, this._refocusing);
      this._refocusing = undefined;
    }
    return this;
  }

  override setItemDomRefs(items: HTMLElement[]): this {
    assert(Array.isArray(items), 'aItemDomRefs must be an array of DOM elements');
    return super.setItemDomRefs(items);
  }

  override setFocusedIndex(index: number): this {
    return super.setFocusedIndex(Math.max(0, index));
  }

  setBeforeAfterTabIndex(): void {
    for (const suffix of this.oDomRef ? ['', '-before', '-after'] : []) {
      document.getElementById(this.oDomRef?.id + suffix)?.setAttribute('tabindex', '-1');
    }
  }

  refocusOnNextUpdate(options: FocusOptions): void {
    this._refocusing = options;
  }

  /** The Tab key moves the position along, and selects nothing. */
  override onfocusin({ target }: ControlEvent): void {
    if (this.oDomRef?.contains(target)) {
      this.oLastFocused = target;
      this._follow(target);
    }
  }

  /** The press of a mouse that browsers make of a finger's tap reaches no control. */
  onclick(event: ControlEvent): void {
    if (event.originalEvent?.type === 'touchend') {
      this.onmousedown(event);
    }
  }

  override onkawnext(event: ControlEvent): void {
    if (!this._aRows) {
      super.onkawnext(event);
    } else if (!this._skipNavigation(event, 'kawnext')) {
      this._walk(this._aRows, event, 1);
    }
  }

  override onkawprevious(event: ControlEvent): void {
    if (!this._aRows) {
      super.onkawprevious(event);
    } else if (!this._skipNavigation(event, 'kawprevious')) {
      this._walk(this._aRows, event, -1);
    }
  }

  /** Toggles a group; on an entry, it presses the first link of the social bar and is reported. */
  onkawenter(event: ControlEvent): void {
    const domRef = this._skipNavigation(event, null) ? undefined : this.getFocusedDomRef();
    if (!domRef?.id.endsWith('-outline')) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();

    if (marks.has(domRef, 'GroupHeaderMainWrapper')) {
      const icon = document.getElementById(domRef.id.replace(/outline$/, 'groupCollapseIcon'));
      icon?.dispatchEvent(new KeyboardEvent('keyup', { bubbles: true }));
      return;
    }
    const link = domRef.querySelector('[role="toolbar"]')?.firstElementChild;
    for (const type of ['mousedown', 'mouseup', 'click']) {
      link?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
    }
    this.fireEvent('Enter', { domRef });
  }

  /** A rendering may have set the position back while the focus stayed where it was. */
  override _skipNavigation(...args: Parameters<ItemNavigation['_skipNavigation']>): boolean {
    this._follow(args[0].target);
    return super._skipNavigation(...args);
  }

  _follow(element: HTMLElement): void {
    const index = this.aItemDomRefs.indexOf(element);
    this.iFocusedIndex = index < 0 ? this.iFocusedIndex : index;
  }

  /** Up and down go through the grid column by column, left and right row by row. */
  _walk(rows: Cell[][], event: ControlEvent, direction: 1 | -1): void {
    event.preventDefault();
    event.stopPropagation();

    const isVertical = event.keyCode === Keys.ARROW_DOWN || event.keyCode === Keys.ARROW_UP;
    const cells = (
      isVertical ? (rows[0] ?? []).map((_, column) => rows.map((row) => row[column])) : rows
    ).flat();
    const start = cells.indexOf(this.aItemDomRefs[this.iFocusedIndex]);
    if (start < 0) {
      throw new Error(
        'TimelineNavigation cannot obtain a position of focused item and hance it cannot senect next.',
      );
    }
    const ahead = direction > 0 ? cells.slice(start + 1) : cells.slice(0, start).reverse();
    const next = ahead.find(Focusable.isFocusable);
    if (next) {
      this.focusItem(this.aItemDomRefs.indexOf(next), event);
    }
  }

  /** Focuses the element at the position, or the next one that is shown. */
  _refocusItem(start: number, options: FocusOptions): void {
    const { aItemDomRefs: items } = this;
    if (start >= 0) {
      const shown = [...items.slice(start), ...items.slice(0, start)].find(isDisplayed);
      const index = shown ? items.indexOf(shown) : start;
      this._timers.restart('refocus', () => this.aItemDomRefs[index]?.focus(options));
    }
  }
}

export default TimelineNavigator;
