/*
 * Lays out process steps in a strip and, unless the render type is "Wrap", moves that strip by
 * arrows that carry counts of the hidden steps. After a rendering it adjusts the separators,
 * renews the keyboard navigation and, when scrolling, measures the items. Arrow clicks and
 * keyboard focus both change _iScrollingIndex, from which _updateScrollingElements derives the
 * last visible step, the arrows and the counts. These updates read the measured edges and widths,
 * so measuring has to come first and is repeated when the size changes.
 */
import './library.ts';
import Localization from '../../../base/i18n/Localization.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { ItemNavigation } from '../../../ui/core/delegate/ItemNavigation.ts';
import { Icon } from '../../../ui/core/Icon.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import type { MicroProcessFlowItem } from './MicroProcessFlowItem.ts';
import MicroProcessFlowRenderer from './MicroProcessFlowRenderer.ts';
import getText from './util/getText.ts';

/** Towards the end of the strip, or back. */
type Direction = 1 | -1;

const CLASS = 'kawSuiteUiCommonsMicroProcessFlow';
const SEPARATOR = `.${CLASS}ItemSeparatorWrapper`;

/**
 * A missing element counts as 0 wide, and so does one that is not displayed.
 */
const widthOf = (element: Element | null | undefined) =>
  (element as HTMLElement | null | undefined)?.offsetWidth ?? 0;

/** The steps of a small process in one line. Those that find no room wrap, or are reached by arrows. */
export class MicroProcessFlow extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.MicroProcessFlow', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          ariaLabel: { type: 'string', group: 'Misc', defaultValue: '' },
          renderType: {
            type: 'kaw.suite.ui.commons.MicroProcessFlowLayout',
            group: 'Misc',
            defaultValue: 'Wrap',
          },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Misc', defaultValue: '' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.suite.ui.commons.MicroProcessFlowItem', multiple: true },
        },
      },
      renderer: MicroProcessFlowRenderer,
    });
  }

  /** The left edges and the widths of the items, as they were drawn. */
  declare _aEdges: number[];
  declare _aWidths: number[];
  declare _aSeparatorWidths: number[];
  /** The item at the start of what shows. */
  declare _iScrollingIndex: number;
  /**
   * The count at the right arrow is the last index minus this one.
   */
  declare _iLastVisibleIndex: number;
  declare _itemNavigation: ItemNavigation | undefined;
  /**
   * Made on first use and kept across renderings. They sit in no aggregation, so exit has to
   * destroy them.
   */
  declare _arrows: Partial<Record<'left' | 'right', Icon>>;
  declare _resizeId: string | undefined;

  constructor(...args: Arguments<MicroProcessFlow>) {
    super(...args);
  }

  override init(): void {
    this._arrows = {};
    this._iScrollingIndex = 0;
    this._iLastVisibleIndex = 0;
  }

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
    this._itemNavigation?.destroy();
    this._arrows.left?.destroy();
    this._arrows.right?.destroy();
  }

  override onBeforeRendering(): void {
    // onAfterRendering registers anew, so without this each rendering in a scrolling layout would
    // leave one more registration behind.
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    // Goes first, because the separators are part of the item widths that _setupScrolling
    // measures.
    this._correctSeparatorWidth();
    this._setupKeyboard();
    if (this._hasScrolling()) {
      this._setupScrolling();
      this._resizeId = ResizeHandler.register(this, () => {
        this._collectEdgesAndWidths();
        this._updateScrollingElements();
      });
    }
  }

  _hasScrolling(): boolean {
    return this.getRenderType() !== 'Wrap';
  }

  _getLeftScroller(): Icon {
    return this._getArrow('left');
  }

  _getRightScroller(): Icon {
    return this._getArrow('right');
  }

  private _getArrow(side: 'left' | 'right'): Icon {
    // Reused once made, since a second icon would claim the same id.
    this._arrows[side] ??= new Icon(this.getId(`${side}arrow`), {
      src: `kaw-icon://slim-arrow-${side}`,
      decorative: true,
    });
    return this._arrows[side];
  }

  /** Shares are of the height of the items. */
  _correctSeparatorWidth(): void {
    const items = this.getContent();
    // The tallest step sets the height for all. The leading 0 keeps an empty flow from giving
    // -Infinity.
    const height = Math.max(0, ...items.map((item) => item._getContentHeight()));
    // Without a measured height the loop runs over nothing, and the widths stay as they were
    // rendered.
    for (const item of height > 0 ? items : []) {
      const share = Number.parseInt(item.getStepWidth(), 10);
      const separator = item.getDomRef('separator') as HTMLElement | null;
      if (separator && item.getStepWidth().includes('%') && share) {
        separator.style.width = `${(height / share) * 100}px`;
      }
    }
  }

  _setupKeyboard(): void {
    // A step without a focusable element yields an empty array, which flatMap drops.
    const elements = this.getContent().flatMap((item) => item._getAccessibleItem() ?? []);
    // The navigation is made and attached once, but its root and items are set after each
    // rendering, as the elements may be new ones.
    if (!this._itemNavigation) {
      this._itemNavigation = new ItemNavigation();
      this._itemNavigation.setCycling(false);
      this._itemNavigation.attachEvent('AfterFocus', (event) => {
        // Focus that comes from a mouse press leaves the scrolling state alone; other focus moves,
        // such as by the keyboard, are followed.
        if (this._hasScrolling() && event.getParameter('event')?.type !== 'mousedown') {
          this._follow(event.getParameter('index'));
        }
      });
      this.addDelegate(this._itemNavigation);
    }
    this._itemNavigation.setRootDomRef(this.getDomRef() as HTMLElement);
    this._itemNavigation.setItemDomRefs(elements);
  }

  // scrolling

  _setupScrolling(): void {
    // A new rendering starts at the first step again, whatever was reached before.
    this._iScrollingIndex = 0;
    this._iLastVisibleIndex = 0;
    for (const [side, direction] of [
      ['left', -1],
      ['right', 1],
    ] as const) {
      const scroller = this.getDomRef(`${side}scroller`) as HTMLElement;
      // Assigned as a property, so a further run on the same element replaces the handler instead
      // of adding a second one.
      scroller.onclick = (event) => this._scroll(direction, event);
    }
    this._toggle('left', false);
    this._collectEdgesAndWidths();
    this._updateScrollingElements();
  }

  _collectEdgesAndWidths(): void {
    const elements = this.getContent().map((item) => item.getDomRef());
    let edge = 0;
    this._aWidths = elements.map(widthOf);
    this._aSeparatorWidths = elements.map((element) => widthOf(element?.querySelector(SEPARATOR)));
    // Each edge is the sum of the widths before it: widths of 50, 60 and 40 give the edges 0, 50
    // and 110.
    this._aEdges = this._aWidths.map((width) => {
      edge += width;
      return edge - width;
    });
  }

  _updateScrollingElements(direction?: Direction): void {
    const last = this.getContent().length - 1;
    // Comes before the search for the last visible step, because the left arrow takes room from
    // the content that the search measures.
    this._toggle('left', this._iScrollingIndex > 0);
    this._iLastVisibleIndex = this._findLastVisibleItemIndex(direction);
    this._toggle('right', this._iLastVisibleIndex < last);
    // With six steps, a scrolling index of 1 and a last visible index of 3, the labels read 1 and
    // 2.
    this.getDomRef('leftlabel')!.textContent = String(this._iScrollingIndex);
    this.getDomRef('rightlabel')!.textContent = String(last - this._iLastVisibleIndex);
  }

  /** Where the rest fits in once the right arrow goes, it goes. */
  _findLastVisibleItemIndex(direction?: Direction): number {
    // Widths of 50, 60 and 40 with separators of 10, in a content of 120, put steps 0 and 1 within
    // the room, as they end at 40 and 100 without their separators, while step 2 ends at 140. With
    // an arrow of 40, its full end of 150 is below 160, so the rest fits and the result is 2. With
    // an arrow of 30, 150 is not below 150 and the result is 1.
    const start = this._aEdges[this._iScrollingIndex] ?? 0;
    const room = start + widthOf(this.getDomRef('content'));
    // A hidden right arrow measures 0, so this limit then equals the first one.
    const roomWithArrow = room + widthOf(this.getDomRef('rightscroller'));
    let last = 0;
    let restFits = false;

    for (const [index, edge] of this._aEdges.entries()) {
      const end = edge + this._aWidths[index];
      // Only the step itself has to fit; the separator after it may be cut off.
      if (end - this._aSeparatorWidths[index] < room) {
        last = index;
      } else if (end < roomWithArrow) {
        restFits = true;
      } else {
        // One step that does not fit even without the arrow means that the arrow has to stay. The
        // edges never fall, so looking further is pointless.
        restFits = false;
        break;
      }
    }
    // On the way back the right arrow is kept, even where the rest would fit without it.
    return restFits && direction !== -1 ? this._aEdges.length - 1 : last;
  }

  _scroll(direction: Direction, event: Event): void {
    event.stopPropagation();
    // There is no edge before the first step or after the last, so a click there changes nothing.
    if (this._aEdges[this._iScrollingIndex + direction] === undefined) {
      return;
    }
    const content = this.getDomRef('content') as HTMLElement;
    const hiddenLeft = this._isHidden('left') ? widthOf(this._reveal('left')) : 0;
    // The transform alone holds the position. What the browser has scrolled by itself to show the
    // focus would add to it.
    content.scrollLeft = 0;
    // Shown before the content is measured below, since an arrow that appears narrows it.
    this._toggle(direction === -1 ? 'right' : 'left', true);
    this._iScrollingIndex += direction;
    let offset = this._aEdges[this._iScrollingIndex];

    if (direction === 1) {
      const room = content.offsetWidth - (this._isHidden('left') ? hiddenLeft : 0);
      // The strip must not end before the content does. Four steps of 100 in a content of 250,
      // moved to the edge 200, would leave 50 empty. With a right arrow of 30 the offset becomes
      // 200 - 80 = 120: the arrow goes, the content grows to 280, and both end at 400.
      const excess = offset + room - (this._aEdges.at(-1)! + this._aWidths.at(-1)!);
      offset -= excess > 0 ? excess + widthOf(this.getDomRef('rightscroller')) : 0;
    }
    const strip = this.getDomRef('scrolling') as HTMLElement;
    // From right to left the strip moves the opposite way, hence the sign.
    strip.style.transform = `translateX(${(Localization.getRTL() ? 1 : -1) * offset}px)`;
    this._updateScrollingElements(direction);
    content.scrollLeft = 0;
  }

  /** An arrow that appears takes room, so that the step with the focus may have to be brought back. */
  private _follow(index: number): void {
    this._findEdgeItems(index);
    this._updateScrollingElements();
    const item = this.getContent()[index]?.getDomRef('item');
    // The optional call lets this pass where elements have no scrollIntoView.
    item?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' });
    this._findEdgeItems(index);
    this._updateScrollingElements();
  }

  /** The browser has scrolled to what has the focus now. */
  _findEdgeItems(index: number): void {
    const content = this.getDomRef('content') as HTMLElement;
    const strip = this.getDomRef('scrolling') as HTMLElement;
    const side = Localization.getRTL() ? 'right' : 'left';
    // The distance between the two leading edges covers the transform and the browser's own
    // scrolling together.
    const moved = Math.abs(
      strip.getBoundingClientRect()[side] - content.getBoundingClientRect()[side],
    );
    // Less than 10 pixels counts as not moved. The transform is cleared only for the first step,
    // which has to show in full.
    if (moved < 10 || index === 0) {
      this._iScrollingIndex = 0;
      content.scrollLeft = 0;
      strip.style.transform = index === 0 ? '' : strip.style.transform;
    } else {
      // Takes the first step that starts at or after the leading edge. With the edges 0, 50 and
      // 110, a distance of 60 gives index 2; a distance of 120 is past them all and gives the last
      // index.
      const first = this._aEdges.findIndex((edge) => edge >= moved);
      this._iScrollingIndex = first < 0 ? this._aEdges.length - 1 : first;
    }
  }

  private _isHidden(side: 'left' | 'right'): boolean {
    return (this.getDomRef(`${side}scroller`) as HTMLElement).hidden === true;
  }

  private _reveal(side: 'left' | 'right'): HTMLElement {
    this._toggle(side, true);
    return this.getDomRef(`${side}scroller`) as HTMLElement;
  }

  private _toggle(side: 'left' | 'right', isShown: boolean): void {
    (this.getDomRef(`${side}scroller`) as HTMLElement).hidden = !isShown;
  }

  _getRoleDescription(): string {
    return getText('ACC_CTR_TYPE_MICRO_PROCESS_FLOW');
  }

  /**
   * Items ask this through _isLast while they are drawn, to decide on the separator behind them.
   */
  _isLastItem(item: MicroProcessFlowItem): boolean {
    return this.getContent().at(-1) === item;
  }
}
export default MicroProcessFlow;
