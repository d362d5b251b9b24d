/*
 * Shows items in a scrollable strip and moves through it by arrow buttons, keys or touch.
 * Rendering on a desktop sets up the key navigation and starts a repeated check that shows or
 * hides the arrows from the current scroll position. Arrow presses and focus on the first or last
 * item end in the same scroll method, which picks the axis from the view. The Tab handlers and the
 * focus handler work as a pair through one shared flag, so that focus moved by the code isn't
 * taken for the user's.
 */
import './library.ts';
import Localization from '../../../base/i18n/Localization.ts';
import { Button } from '../../../m/Button.ts';
import { ScrollContainer } from '../../../m/ScrollContainer.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { ItemNavigation } from '../../../ui/core/delegate/ItemNavigation.ts';
import { IntervalTrigger } from '../../../ui/core/IntervalTrigger.ts';
import Device from '../../../ui/Device.ts';
import Focusable from '../../../ui/dom/Focusable.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import { HeaderStrip } from './containers/HeaderStrip.ts';
import scrollOver from './containers/scrollOver.ts';
import HeaderContainerRenderer from './HeaderContainerRenderer.ts';
import withTexts from './util/withTexts.ts';

const CELL = '.kawSuiteHrdrCntrInner';
/** So much may the content be wider without a need to scroll. */
const TOLERANCE = 5;

/** A strip of items that scrolls where they find no room: with arrows on a desktop, else by the finger. */
export class HeaderContainer extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.HeaderContainer', {
      metadata: {
        interfaces: ['kaw.m.ObjectHeaderContainer'],
        library: 'kaw.suite.ui.commons',
        properties: {
          /** How far an arrow scrolls, in pixels, and for how long, in milliseconds. */
          scrollStep: { type: 'int', group: 'Misc', defaultValue: 300 },
          scrollTime: { type: 'int', group: 'Misc', defaultValue: 500 },
          showDividers: { type: 'boolean', group: 'Misc', defaultValue: true },
          view: {
            type: 'kaw.suite.ui.commons.HeaderContainerView',
            group: 'Misc',
            defaultValue: 'Horizontal',
          },
          backgroundDesign: {
            type: 'kaw.m.BackgroundDesign',
            group: 'Misc',
            defaultValue: 'Transparent',
          },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.ui.core.Control', multiple: true },
          scrollContainer: { type: 'kaw.m.ScrollContainer', multiple: false, visibility: 'hidden' },
          buttonPrev: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
          buttonNext: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: HeaderContainerRenderer,
    });
  }

  /**
   * These fields use declare, which emits no code, so nothing a base constructor has already set
   * is overwritten.
   */
  declare _strip: HeaderStrip;
  declare _itemNavigation: ItemNavigation | undefined;
  /** The container moves the focus itself. */
  declare _ignoresFocus: boolean;

  constructor(...args: Arguments<HeaderContainer>) {
    super(...args);
  }

  override init(): void {
    this._ignoresFocus = false;
    this._strip = new HeaderStrip();
    // The back reference lets the strip find the container it belongs to.
    this._strip._container = this;
    // On a desktop both directions stay open, as setView changes them only on other devices. There
    // the start is horizontal only, which fits the default view.
    const scrollContainer = new ScrollContainer(this.getId('scrl-cntnr'), {
      width: '100%',
      height: '100%',
      horizontal: true,
      vertical: Device.system.desktop,
      content: this._strip,
    });
    this.setAggregation('scrollContainer', scrollContainer, true);

    // Other devices get no arrows, so code that reads the two button aggregations must cope with
    // null.
    if (Device.system.desktop) {
      this.setAggregation('buttonPrev', this._createArrow('prev', 'Left', -1), true);
      this.setAggregation('buttonNext', this._createArrow('next', 'Right', 1), true);
    }
  }

  override exit(): void {
    // Ends the repeated check, which would otherwise go on calling a destroyed control.
    IntervalTrigger.removeListener(this._checkOverflow, this);
    // The navigation exists only after a first rendering on a desktop.
    this._itemNavigation?.destroy();
  }

  override onBeforeRendering(): void {
    // The previous arrow points left or up and the next one right or down, so the icons follow the
    // view at each rendering.
    const side = this._isHorizontal() ? ['left', 'right'] : ['up', 'down'];
    this.getAggregation('buttonPrev')?.setIcon(`kaw-icon://navigation-${side[0]}-arrow`);
    this.getAggregation('buttonNext')?.setIcon(`kaw-icon://navigation-${side[1]}-arrow`);
  }

  override onAfterRendering(): void {
    if (Device.system.desktop) {
      this._setupNavigation();
      for (const button of this._getArrows()) {
        // Takes the arrows out of the Tab order. This is set on the DOM element itself, so it is
        // repeated after each rendering.
        button.getDomRef()?.setAttribute('tabindex', '-1');
      }
      // Checks once right away, then at intervals, because scrolling and resizing change the
      // result without a new rendering.
      this._checkOverflow();
      IntervalTrigger.addListener(this._checkOverflow, this);
    }
  }

  setView(view: 'Horizontal' | 'Vertical'): this {
    // A touch device scrolls along one axis only, so the scroll container has to turn with the
    // view.
    if (!Device.system.desktop) {
      const isHorizontal = view === 'Horizontal';
      this.getAggregation('scrollContainer')!
        .setHorizontal(isHorizontal)
        .setVertical(!isHorizontal);
    }
    return this.setProperty('view', view, true);
  }

  _isHorizontal(): boolean {
    return this.getView() === 'Horizontal';
  }

  private _createArrow(name: string, side: string, direction: number): Button {
    const button = withTexts(
      new Button(this.getId(`scrl-${name}-button`), {
        type: 'Transparent',
        press: (event) => {
          // Keeps the press on the arrow from also reaching the controls around it.
          event.cancelBubble();
          // With the defaults, the previous arrow scrolls by -1 * 300 = -300 pixels in 500
          // milliseconds.
          this._scroll(direction * this.getScrollStep(), this.getScrollTime());
        },
      }),
      { tooltip: `HEADERCONTAINER_BUTTON_${name.toUpperCase()}_SECTION` },
    );
    return button.addStyleClass('kawSuiteHdrCntrBtn').addStyleClass(`kawSuiteHdrCntr${side}`);
  }

  private _getArrows(): Button[] {
    // Either both arrows exist or neither does, so in a filled list index 0 is the previous one
    // and index 1 the next. _showArrows relies on this order.
    return [this.getAggregation('buttonPrev'), this.getAggregation('buttonNext')].filter(
      (button) => button !== null,
    );
  }

  // scrolling

  private _getScroller(): HTMLElement | null {
    // Null until the scroll container is rendered; the callers test for that.
    return this.getAggregation('scrollContainer')!.getDomRef() as HTMLElement | null;
  }

  /**
   * A negative delta goes back towards the start of the strip. Only the horizontal way is mirrored
   * for right-to-left texts; the vertical one takes delta as it is.
   */
  _scroll(delta: number, duration: number): void {
    const scroller = this._getScroller();
    if (this._isHorizontal()) {
      this._hScroll(delta, duration);
    } else if (scroller) {
      scrollOver(scroller, { top: delta }, duration);
    }
  }

  /** Where texts are written from the right, on means to the left. */
  _hScroll(delta: number, duration: number): void {
    const scroller = this._getScroller();
    if (scroller) {
      scrollOver(scroller, { left: Localization.getRTL() ? -delta : delta }, duration);
    }
  }

  _checkOverflow(): void {
    if (this._isHorizontal()) {
      this._checkHOverflow();
    } else {
      this._checkVOverflow();
    }
  }

  _checkVOverflow(): void {
    const scroller = this._getScroller();
    if (scroller) {
      const { scrollTop, clientHeight } = scroller;
      const height = withoutRounding(scroller.scrollHeight, clientHeight);
      // At scrollTop 0 with 400 pixels of room and 900 of content, only the next arrow shows; at
      // scrollTop 500, 500 + 400 < 900 fails and only the previous one does.
      this._showArrows(scrollTop > 0, scrollTop + clientHeight < height);
    }
  }

  _checkHOverflow(): void {
    const scroller = this._getScroller();
    const area = this.getDomRef('scroll-area');
    if (scroller && area) {
      const { clientWidth } = scroller;
      const width = withoutRounding(scroller.scrollWidth, clientWidth);
      // In right-to-left layouts scrollLeft runs below zero, so its size alone tells how far the
      // strip has moved.
      const before = Math.abs(scroller.scrollLeft);
      // A padding that can't be parsed gives NaN, which becomes 0 here.
      const padding = Number.parseFloat(getComputedStyle(area).paddingRight) || 0;
      const behind = width - clientWidth - before;
      // The next arrow needs content more than 5 pixels wider than the room, and more left behind
      // the edge than the padding. With 500 of room, 800 of content, scrollLeft 290 and padding
      // 16, only 10 pixels remain, so the arrow is hidden.
      this._showArrows(before > 1, width - TOLERANCE > clientWidth && behind > padding);
    }
  }

  private _showArrows(...areShown: [previous: boolean, next: boolean]): void {
    for (const [index, button] of this._getArrows().entries()) {
      const element = button.getDomRef() as HTMLElement | null;
      const display = areShown[index] ? '' : 'none';
      // The check runs again and again, so the style is written only when it changes.
      if (element && element.style.display !== display) {
        element.style.display = display;
      }
    }
  }

  // keys

  private _getCells(): HTMLElement[] {
    // The selector also finds cells of a header container nested in an item; the parent test keeps
    // just the direct children of this strip.
    return [...(this._getScroller()?.querySelectorAll<HTMLElement>(CELL) ?? [])].filter(
      (cell) => cell.parentElement === this._strip.getDomRef(),
    );
  }

  private _setupNavigation(): void {
    const cells = this._getCells();
    // The navigation is created and attached once, or its handlers would pile up with each
    // rendering. The root and cells below are handed over every time, since rendering may replace
    // the elements.
    if (!this._itemNavigation) {
      this._itemNavigation = new ItemNavigation();
      // Without cycling, the arrow keys stop at the first and last item instead of jumping to the
      // other end.
      this._itemNavigation.setCycling(false);
      // Both events lead to the same handler, so it also sees focus on items in the middle and has
      // to ignore them.
      for (const name of ['BorderReached', 'AfterFocus']) {
        this._itemNavigation.attachEvent(name, (event) =>
          this._handleBorderReached(event.getParameter('index')),
        );
      }
      this.addDelegate(this._itemNavigation);
    }
    this._itemNavigation.setRootDomRef(this._strip.getDomRef() as HTMLElement);
    this._itemNavigation.setItemDomRefs(cells);
    for (const cell of cells) {
      // Comes after setItemDomRefs so that this tab index is the one that stays. Every cell can
      // then be tabbed to, and the Tab handlers below make the strip a single stop.
      cell.tabIndex = 0;
    }
  }

  /** The ends of the strip come into view with their items. */
  _handleBorderReached(index: number): void {
    // With five items, index 0 scrolls back, index 4 scrolls on, and 1 to 3 do nothing. A single
    // item counts as the first.
    if (index === 0) {
      this._scroll(-this.getScrollStep(), this.getScrollTime());
    } else if (index === this.getItems().length - 1) {
      this._scroll(this.getScrollStep(), this.getScrollTime());
    }
  }

  private _cellOf(element: Element | null | undefined): HTMLElement | undefined {
    // With no element, contains(null) is false for every cell, so the result is undefined.
    return this._getCells().find((cell) => cell.contains(element ?? null));
  }

  /** The whole strip is one stop: from an item the Tab key leads out of it. */
  override onkawtabnext(event: ControlEvent): void {
    const search = { scope: this.getDomRef()!, forward: true };
    const target = event.target as Element;
    const { element } = Focusable.findTabbable(target, search);
    const [own, next] = [this._cellOf(target), this._cellOf(element)];
    const end = this.getDomRef('after') as HTMLElement;
    // Within one cell, Tab moves on as usual. If the next stop lies in another cell or is the end
    // marker, focus goes to the marker first, and the browser's own Tab step then continues from
    // there, past the strip.
    if (element === end || (own && next && own !== next)) {
      // Must be set before focus(), which triggers onfocusin at once; without it that handler
      // would send the focus back into a cell.
      this._ignoresFocus = true;
      end.focus();
    }
  }

  override onkawtabprevious(event: ControlEvent): void {
    const root = this.getDomRef() as HTMLElement;
    const target = event.target as Element;
    const { element } = Focusable.findTabbable(target, { scope: root, forward: false });
    const [own, previous] = [this._cellOf(target), this._cellOf(element)];
    // Also true when the stop before lies in no cell, or there is none.
    if (!previous || (own && own !== previous)) {
      this._ignoresFocus = true;
      // The root can take focus only while it has a tab index. It gets one just for this call, so
      // that the browser's step backwards starts at the root, and loses it again so as not to
      // become a stop itself.
      root.tabIndex = 0;
      root.focus();
      root.removeAttribute('tabindex');
    }
  }

  /** From behind, the focus comes back to where it was. */
  override onfocusin(event: ControlEvent): void {
    // The flag covers a single focus move: it is read and cleared on every focusin, whatever the
    // target.
    const isOwn = this._ignoresFocus;
    this._ignoresFocus = false;
    if (!isOwn && event.target === this.getDomRef('after')) {
      this._restoreLastFocused();
    }
  }

  _restoreLastFocused(): void {
    // With no navigation, or a negative index because nothing had focus yet, the first cell is
    // taken.
    const cell = this._getCells()[Math.max(this._itemNavigation?.getFocusedIndex() ?? 0, 0)];
    // The focus arrives from behind, so the last focusable element in the cell comes first; a cell
    // without one takes the focus itself.
    (Focusable.lastFocusableDomRef(cell) ?? cell)?.focus();
  }
}
export default HeaderContainer;

/** A difference of one pixel comes from rounding. */
function withoutRounding(content: number, room: number): number {
  // Content of 401 in a room of 400 counts as 400, so no arrow appears for it; 402 stays 402.
  return Math.abs(content - room) === 1 ? room : content;
}
