/** Scrolls a timeline's content along its axis, and asks for more entries at its end. */
import { Timers } from '../../../../base/util/Timers.ts';
import { ScrollEnablement } from '../../../../ui/core/delegate/ScrollEnablement.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Timeline } from '../Timeline.ts';
import marks from './marks.ts';

const VERTICAL = {
  part: 'scroll',
  offset: 'scrollTop',
  total: 'scrollHeight',
  shown: 'clientHeight',
} as const;
const HORIZONTAL = {
  part: 'scrollH',
  offset: 'scrollLeft',
  total: 'scrollWidth',
  shown: 'clientWidth',
} as const;

/** While a scroller icon is held: so many pixels every so many milliseconds. */
const STEP = 90;
const INTERVAL = 50;
/** Pixels before the end at which more entries are asked for. */
const LOAD_DISTANCE = 200;

export class Scrolling {
  private readonly timeline: Timeline;
  private readonly timers = new Timers();
  private scroller: ScrollEnablement | undefined;
  private area: HTMLElement | null = null;
  /** Where the content stood when more entries were asked for. */
  private position = 0;
  /** Once for each rendering. */
  private mayLoad = false;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  attach(): void {
    const { timeline } = this;
    const scrolls = timeline.getEnableScroll();
    this.watch(timeline._getContentArea());
    this.mayLoad = true;

    this.scroller ??= new ScrollEnablement(timeline, timeline.getId(this.axis.part));
    this.scroller.setContainerId(this.area?.id ?? '');
    // in a horizontal one, entries may be higher than the timeline
    this.scroller.setVertical(scrolls);
    this.scroller.setHorizontal(scrolls && !timeline._isVertical());
  }

  hold(direction: 1 | -1): void {
    this.scrollBy(direction * STEP);
    this.timers.restart('hold', () => this.hold(direction), INTERVAL);
  }

  release(): void {
    this.timers.stopAll();
  }

  rememberPosition(): void {
    this.position = this.area?.[this.axis.offset] ?? 0;
  }

  restorePosition(): void {
    if (this.area && this.position) {
      this.area[this.axis.offset] = this.position;
    }
    this.reset();
  }

  reset(): void {
    this.position = 0;
  }

  destroy(): void {
    this.release();
    this.watch(null);
    this.scroller?.destroy();
  }

  /** Where all that there is so far can be seen, nothing scrolls that would ask for more. */
  fillView(): void {
    const { area, axis } = this;
    if (area && area[axis.total] <= area[axis.shown]) {
      this.handleEvent();
    }
  }

  /** The content has scrolled, or what is around it. */
  handleEvent(): void {
    const { timeline, area, axis } = this;
    if (!area?.[axis.total]) {
      return;
    }
    const offset = Math.abs(area[axis.offset]);
    const hidden = area[axis.total] - area[axis.shown];
    const rest = hidden - offset;

    if (timeline._layout.hasColouredFades) {
      for (const fade of marks.findAll(
        timeline.getDomRef(),
        'VerticalScroller',
        'HorizontalScroller',
      )) {
        const isLeading =
          marks.has(fade, 'TopScroller') || marks.has(fade, 'HorizontalLeftScroller');
        marks.show(fade, (isLeading ? offset : rest) > 0);
      }
    }
    // what hides nothing by itself is scrolled by the page around it
    const isNear = hidden > 0 ? rest < LOAD_DISTANCE : this.isEndInView(area);
    if (timeline.getLazyLoading() && this.mayLoad && isNear) {
      this.mayLoad = false;
      timeline._loadMore();
    }
  }

  /** Not for who has gone on to what is below the timeline: new entries would come without end, and he sees none. */
  private isEndInView(area: HTMLElement): boolean {
    const { y, height } = Geometry.boxOf(area);
    const end = y + height;
    return end >= 0 && end < Geometry.windowSize().height + LOAD_DISTANCE;
  }

  private get axis() {
    return this.timeline._isVertical() ? VERTICAL : HORIZONTAL;
  }

  /** Away from the start, which is on the right of a horizontal timeline from right to left. */
  private scrollBy(delta: number): void {
    const { area, axis, timeline } = this;
    if (area) {
      const offset = Math.max(0, Math.abs(area[axis.offset]) + delta);
      area[axis.offset] = axis === HORIZONTAL && timeline._bRtlMode ? -offset : offset;
    }
  }

  private watch(area: HTMLElement | null): void {
    this.area?.ownerDocument.removeEventListener('scroll', this, true);
    this.area = area;
    area?.ownerDocument.addEventListener('scroll', this, true);
  }
}

export default Scrolling;
