/** How many entries a timeline shows, and how it gets more of them. */
import type { AggregationBindingInfo } from '../../../../ui/base/bindingRecords.ts';
import Geometry, { type Size } from '../../../../ui/dom/Geometry.ts';
import entryPlaces from '../../../../ui/model/support/entryPlaces.ts';
import type { Timeline } from '../Timeline.ts';
import type { TimelineItem } from '../TimelineItem.ts';

/** In pixels: an area of unknown size, and the space of one entry. */
const VERTICAL = { dimension: 'height', area: 1200, entry: 120 } as const;
const HORIZONTAL = { dimension: 'width', area: 2000, entry: 280 } as const;
const LEAST_COUNT = 13;
/** So many entries may come at once before one to which somebody replies. */
const MOST_NEW = 20;
/** Only among so many it stays in view: a text may be left open all day. */
const MOST_COVERED = 200;

export class Growing {
  /** The number of entries to show; 0 while that is open. */
  count = 0;

  /** The last entries that were asked for have not come. */
  hasFailed = false;

  private readonly timeline: Timeline;
  private awaitsReplies = false;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  /** Enough entries for one and a half of such areas. */
  estimate(size: Size | undefined): number {
    const { dimension, area, entry } = this.timeline._isVertical() ? VERTICAL : HORIZONTAL;
    const factor = this.timeline.getEnableDoubleSided() ? 0.6 : 1;
    // in a page that scrolls, the timeline is as high as all of its entries
    const inView = Math.min(size?.[dimension] ?? 0, Geometry.windowSize()[dimension]);
    const fitting = (inView || area) / (entry * factor);
    return Math.floor(Math.max(fitting * 1.5, LEAST_COUNT * factor));
  }

  settleCount(): void {
    const { timeline } = this;
    if (timeline.getLazyLoading() && !timeline._useBinding()) {
      this.count ||= this.estimate(Geometry.windowSize());
    }
    this.count ||= timeline.getGrowingThreshold();
    if (!this.count || !(timeline.getLazyLoading() || this.isByButton())) {
      this.count = timeline._getEntries().length;
    }
  }

  /** Newer entries don't push out one to which somebody is writing, since the text would go with it. */
  coverReplies(entries: TimelineItem[]): void {
    const covered = entries.slice(0, MOST_COVERED);
    const last = covered.findLastIndex((entry) => entry._social.isWriting());
    this.count = Math.max(this.count, last + 1);
  }

  /** As `coverReplies`, for a binding that has new entries. False while it reads as far as it must. */
  reachReplies(): boolean {
    const { timeline } = this;
    const entries = timeline._getEntries();
    const written = entries.filter((entry) => entry._social.isWriting());
    const binding = timeline._binding.get();
    const info = timeline.getBindingInfo('content');
    if (written.length === 0 || !binding || !info?.length) {
      return true;
    }

    const contexts = binding.getContexts(0, Math.min(entries.length + MOST_NEW, MOST_COVERED));
    this.awaitsReplies = !!contexts.dataRequested && !this.awaitsReplies;
    if (!this.awaitsReplies) {
      const places = entryPlaces.findAll(info, written, contexts);
      info.length = Math.max(info.length, ...places.map((place) => place + 1));
    }
    return !this.awaitsReplies;
  }

  /** Whether the show-more button follows a list of that length. */
  hasMore(length: number): boolean {
    const { timeline, count } = this;
    const isPage = timeline._useModelFilter() && length === count && count < this.getTotal();
    return timeline.getForceGrowing() || (this.isByButton() && (length > count || isPage));
  }

  /** Gives a binding that is about to be made the length of the first page. */
  limit(info: AggregationBindingInfo): void {
    const { timeline } = this;
    if (timeline.getLazyLoading()) {
      this.count = this.estimate(Geometry.windowSize());
    } else if (this.isByButton() && !this.loadsAllData()) {
      this.count = timeline.getGrowingThreshold();
    } else {
      return;
    }
    if (!this.loadsAllData()) {
      info.length = this.count;
    }
  }

  /** Who has gone on from the first entries stays there while the same ones are read anew. */
  reload(reason: string | undefined): void {
    const { timeline } = this;
    const binding = timeline._binding.get();
    const info = timeline.getBindingInfo('content');
    if (!binding || !info) {
      return;
    }
    const first = timeline.getLazyLoading()
      ? this.estimate(Geometry.windowSize())
      : timeline.getGrowingThreshold();
    this.count = (first && reason === 'Refresh' && this.count) || first;
    if (!this.loadsAllData()) {
      info.length = this.count || info.length;
    }
    binding.getContexts(0, info.length);
  }

  loadMore(): void {
    const { timeline } = this;
    const element = timeline.getDomRef();
    // who reads on while writing elsewhere in the page goes on writing there
    const hasFocus = this.isByButton() || element?.contains(document.activeElement);
    const step = this.isByButton()
      ? timeline.getGrowingThreshold()
      : this.estimate(element ? Geometry.boxOf(element) : undefined);

    timeline._awaitsRendering = true;
    timeline._setBusy(true);
    timeline.fireGrow();
    timeline._binding.get()?.allowRetry();
    if (timeline._useBinding() && this.isComplete()) {
      timeline._setBusy(false);
      if (this.isByButton()) {
        // it may have been there only because nobody had counted yet
        timeline.invalidate();
      }
      return;
    }

    this.count = Math.min(this.count + step, this.getTotal());
    this.showCount();
    if (hasFocus) {
      // the heading that was folded before may be far above what is read now
      timeline.oItemNavigation?.refocusOnNextUpdate({ preventScroll: !this.isByButton() });
    }
  }

  /** Whether all that was asked for has come, and there is more. */
  mayGoOn(): boolean {
    const { length } = this.timeline._getEntries();
    return length >= this.count && !this.hasFailed && !this.isComplete();
  }

  /** What was to come has failed; the user can ask for it again. */
  giveUp(): void {
    this.count = this.timeline._getEntries().length;
    this.timeline._setBusy(false);
  }

  /** Entries that a server has yet to send arrive with the binding's change. */
  private showCount(): void {
    const { timeline } = this;
    const info = timeline.getBindingInfo('content');
    if (info) {
      Object.assign(info, { startIndex: 0 }, !this.loadsAllData() && { length: this.count });
      if (timeline._binding.get()?.getContexts(0, info.length).dataRequested) {
        return;
      }
      timeline._binding.updateEntries();
    }
    timeline.invalidate();
  }

  private isByButton(): boolean {
    return this.timeline.getGrowingThreshold() > 0 && !this.timeline.getLazyLoading();
  }

  /** Who sorts and filters the entries himself needs them all. */
  private loadsAllData(): boolean {
    return !this.timeline.getModelFilter();
  }

  private isComplete(): boolean {
    return this.count >= this.getTotal();
  }

  /** A service may count its entries late or never: until then there is no end to them. */
  private getTotal(): number {
    const binding = this.timeline._binding.get();
    if (!binding) {
      return this.timeline._getEntries().length;
    }
    return binding.isLengthFinal() ? binding.getLength() : Number.POSITIVE_INFINITY;
  }
}

export default Growing;
