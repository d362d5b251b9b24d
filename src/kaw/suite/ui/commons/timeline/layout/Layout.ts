/** The pass that arranges a rendered timeline, and runs again when its size changes. */
import ResizeHandler from '../../../../../ui/core/ResizeHandler.ts';
import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Timeline } from '../../Timeline.ts';
import type { TimelineItem } from '../../TimelineItem.ts';
import marks from '../marks.ts';
import startNavigation from '../startNavigation.ts';
import alignGroups from './alignGroups.ts';
import doubleSided from './doubleSided.ts';
import measure from './measure.ts';
import setUpFades from './setUpFades.ts';

/** In pixels. */
const DOUBLE_SIDED_WIDTH = 720;
const WIDTH_ALLOWANCE = 50;
const ROOM_BELOW = 5;
/** With less, hardly an entry would be in view. */
const LEAST_HEIGHT = 300;

export class Layout {
  hasColouredFades = false;

  private readonly timeline: Timeline;
  private resizeListener: string | undefined;
  /** What the classes in the document say; unknown after a rendering. */
  private isDrawnDoubleSided: boolean | undefined;
  /** Which sides and which scrolling the last pass has chosen. */
  private arrangement: string | undefined;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  /** The first pass after a rendering. */
  start(): void {
    this.hasColouredFades = false;
    this.isDrawnDoubleSided = undefined;
    this.perform();
  }

  perform(force = false): void {
    const { timeline } = this;
    const root = timeline.getDomRef();
    this.stopWatching();
    if (!root) {
      return;
    }
    if (timeline._isVertical()) {
      this.arrangeVertically(root, force);
    } else {
      this.arrangeHorizontally(root);
    }
    if (timeline.getScrollingFadeout() !== 'None') {
      this.hasColouredFades = setUpFades(timeline, root, this.hasColouredFades);
    }
    startNavigation(timeline);
    this.resizeListener = ResizeHandler.register(timeline, () => this.perform());
  }

  stopWatching(): void {
    ResizeHandler.deregister(this.resizeListener);
    this.resizeListener = undefined;
  }

  /** None where that is the first of all entries, and nobody has scrolled. */
  findFirstInView(): TimelineItem | undefined {
    const { timeline } = this;
    const top = [timeline._getContentArea(), timeline.getDomRef()?.parentElement]
      .filter((area) => !!area)
      .reduce((lowest, area) => Math.max(lowest, Geometry.boxOf(area).y), 0);
    // headings are made anew with each change
    const items = timeline._output.items.filter(
      (item) => !item._isGroupHeader && item.getFocusDomRef(),
    );
    const index = items.findIndex((item) => {
      const { y, height } = Geometry.boxOf(item.getFocusDomRef()!);
      return height > 0 && y + height / 2 > top;
    });
    return index > 0 ? items[index] : undefined;
  }

  private arrangeVertically(root: HTMLElement, force: boolean): void {
    const { timeline } = this;
    const read = this.findFirstInView();
    if (timeline.getEnableDoubleSided()) {
      // only a width that is known can be too small
      const width = measure.width(root);
      timeline._renderDblSided = !width || width + WIDTH_ALLOWANCE >= DOUBLE_SIDED_WIDTH;
      if (force || timeline._renderDblSided !== this.isDrawnDoubleSided) {
        doubleSided.assignSides(timeline);
      }
      this.isDrawnDoubleSided = timeline._renderDblSided;
    }
    if (timeline.getEnableScroll()) {
      this.fitContent(root);
    }
    if (timeline._renderDblSided && measure.height(root) > 0) {
      doubleSided.space(timeline);
    }
    const isFitted = !!timeline._getContentArea()?.style.height;
    const arrangement = `${timeline._renderDblSided} ${isFitted}`;
    // a phone has been turned, or its keyboard has come
    if (this.arrangement && this.arrangement !== arrangement) {
      read?.getFocusDomRef()?.scrollIntoView();
    }
    this.arrangement = arrangement;
  }

  private fitContent(root: HTMLElement): void {
    const { timeline } = this;
    const content = timeline._getContentArea();
    const scrolled = content?.scrollTop ?? 0;
    content?.style.removeProperty('height');
    if (growsAround(root)) {
      return;
    }
    const taken = [
      ...['headerBar', 'filterMessage', 'messageStrip'].map((part) =>
        measure.height(timeline.getDomRef(part)),
      ),
      ...['padding-top', 'padding-bottom'].map((name) => measure.style(content, name)),
      topIn(root.parentElement, root),
      ROOM_BELOW,
    ];
    const height = taken.reduce((rest, size) => rest - size, measure.height(root.parentElement));
    if (height >= LEAST_HEIGHT || !scrolls(root.parentElement)) {
      measure.setSize(content, 'height', height);
    }
    if (content && scrolled) {
      content.scrollTop = scrolled;
    }
  }

  private arrangeHorizontally(root: HTMLElement): void {
    const { timeline } = this;
    if (timeline.getEnableDoubleSided() && timeline._isGrouped() && measure.width(root) > 0) {
      alignGroups(root, timeline._bRtlMode);
    }
    if (!timeline.getEnableScroll()) {
      marks.find(root, 'ContentsH')?.style.setProperty('overflow-x', 'hidden');
    }
  }
}

export default Layout;

/** How far the element is below the start of its parent, which may itself stand low in the page. */
function topIn(parent: HTMLElement | null, { offsetParent, offsetTop }: HTMLElement): number {
  return parent && parent !== offsetParent ? offsetTop - parent.offsetTop : offsetTop;
}

/** Whether what is around a timeline leads to all of its entries by itself. */
function scrolls(parent: HTMLElement | null): boolean {
  return !!parent && /auto|scroll/.test(getComputedStyle(parent).overflowY);
}

/** Whether what is around an element is as high as that, and so has no height into which it could fit. */
function growsAround({ style, parentElement }: HTMLElement): boolean {
  const before = measure.height(parentElement);
  style.paddingBottom = '1px';
  const after = measure.height(parentElement);
  style.paddingBottom = '';
  return after !== before;
}
