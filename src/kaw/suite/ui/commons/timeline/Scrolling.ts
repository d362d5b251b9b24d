/** Scrolls a timeline's content along its axis, and asks for more entries at its end. */
import { Timers } from '../../../../base/util/Timers.ts';
import getScrollDelegate from '../../../../m/library/getScrollDelegate.ts';
import { ScrollEnablement } from '../../../../ui/core/delegate/ScrollEnablement.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';
import reading from '../../../../ui/dom/reading.ts';
import type { Timeline } from '../Timeline.ts';
import type { TimelineItem } from '../TimelineItem.ts';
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

export class Scrolling {
  private readonly timeline: Timeline;
  private readonly timers = new Timers();
  private scroller: ScrollEnablement | undefined;
  private area: HTMLElement | null = null;
  private endObserver: IntersectionObserver | undefined;
  /** What is read, and where it stands in the window, until the document has followed a change. */
  private read: { entry: TimelineItem; top: number; scroller: ScrollEnablement } | undefined;
  /** That of a timeline that has just been shown has not come into view by its user. */
  private isEndInView = true;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  attach(): void {
    const { timeline } = this;
    const scrolls = timeline.getEnableScroll();
    this.watch(timeline._getContentArea());

    this.scroller ??= new ScrollEnablement(timeline, timeline.getId(this.axis.part));
    this.scroller.setContainerId(this.area?.id ?? '');
    // in a horizontal one, entries may be higher than the timeline
    this.scroller.setVertical(scrolls);
    this.scroller.setHorizontal(scrolls && !timeline._isVertical());
    this.returnToEntry();
  }

  /** Who reads further down stays at the same entry when others have added some above it. */
  keepEntry(): void {
    const { timeline } = this;
    const scroller = this.area?.style.height ? this.scroller : findScrollerAround(timeline);
    if (!this.read && scroller?.getScrollTop() && timeline._isVertical()) {
      const entry = timeline._layout.findFirstInView();
      this.read = entry && { entry, top: topOf(entry), scroller };
    }
  }

  hold(direction: 1 | -1): void {
    this.scrollBy(direction * STEP);
    this.timers.restart('hold', () => this.hold(direction), INTERVAL);
  }

  release(): void {
    this.timers.stopAll();
  }

  /** Who has read on and then searches begins with the first entry that is found. */
  startOver(): void {
    this.read = undefined;
    this.scroller?.scrollTo(0, 0);
  }

  destroy(): void {
    this.release();
    this.watch(null);
    this.scroller?.destroy();
  }

  /** The content has scrolled. */
  handleEvent(): void {
    const { timeline, area, axis } = this;
    if (!area || !timeline._layout.hasColouredFades) {
      return;
    }
    const offset = Math.abs(area[axis.offset]);
    const rest = area[axis.total] - area[axis.shown] - offset;
    for (const fade of marks.findAll(
      timeline.getDomRef(),
      'VerticalScroller',
      'HorizontalScroller',
    )) {
      const isLeading = marks.has(fade, 'TopScroller') || marks.has(fade, 'HorizontalLeftScroller');
      marks.show(fade, (isLeading ? offset : rest) > 0);
    }
  }

  private returnToEntry(): void {
    const { read } = this;
    this.read = undefined;
    // who has been led to the top meanwhile, as with the next record, stays there
    const offset = read?.scroller.getScrollTop();
    if (offset && read?.entry.getFocusDomRef()) {
      const moved = topOf(read.entry) - read.top;
      read.scroller.scrollTo(read.scroller.getScrollLeft(), offset + moved);
    }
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
    this.area?.removeEventListener('scroll', this);
    this.area = area;
    area?.addEventListener('scroll', this);
    this.watchEnd(marks.find(area, 'End'));
  }

  /** Whatever scrolls or shows it. The observer reports once by itself, so each rendering goes on as long as there is room. */
  private watchEnd(end: HTMLElement | null): void {
    this.endObserver?.disconnect();
    if (end && typeof IntersectionObserver === 'function') {
      this.endObserver ??= new IntersectionObserver((reports) => this.onEndReport(reports.at(-1)!));
      this.endObserver.observe(end);
    }
  }

  /** Who comes to the end asks for more also where the last request has failed, or nothing is known to follow. */
  private onEndReport({ isIntersecting, boundingClientRect }: IntersectionObserverEntry): void {
    const { timeline } = this;
    const hasCome = !this.isEndInView;
    // without layout, everything counts as in view
    this.isEndInView = isIntersecting && boundingClientRect.height > 0;
    if (
      this.isEndInView &&
      !timeline._binding.isWaiting &&
      (hasCome || timeline._growing.mayGoOn())
    ) {
      timeline._loadMore();
    }
  }
}

export default Scrolling;

/** Of a timeline that is as high as its entries. */
function findScrollerAround(timeline: Timeline): ScrollEnablement | undefined {
  const area = reading.findArea(timeline.getDomRef());
  return area && getScrollDelegate<ScrollEnablement>(timeline, true);
}

function topOf(entry: TimelineItem): number {
  return Geometry.boxOf(entry.getFocusDomRef()!).y;
}
