/** Decides before each rendering which entries a timeline shows, in which order and under which headers. */
import { Element } from '../../../../ui/core/Element.ts';
import type { Timeline } from '../Timeline.ts';
import { TimelineItem } from '../TimelineItem.ts';
import dates from '../util/dates.ts';
import type { TimelineGroup } from './periods.ts';

export class Output {
  /** Entries and group headers, in the order of rendering. */
  items: TimelineItem[] = [];
  showsMore = false;

  private readonly timeline: Timeline;
  /** Those of content that is not bound, by key. They last as long as their group, and so does their focus. */
  private readonly ownHeaders = new Map<string, TimelineItem>();
  private headerNumber = 0;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  update(): void {
    const { timeline } = this;
    let entries = timeline._getEntries();
    if (!timeline._useModelFilter()) {
      entries = timeline._filters.passOnClient(timeline.getSort() ? this.sort(entries) : entries);
    }
    const visible = entries.filter((entry) => entry.getVisible());
    timeline._growing.coverReplies(visible);
    this.showsMore = timeline._growing.hasMore(entries.length);
    entries = visible.slice(0, timeline._growing.count);

    for (const entry of entries) {
      entry._groupID = undefined;
    }
    this.items = timeline._isGrouped() ? this.group(entries) : entries;
    this.releaseHeaders(new Set(this.items));
  }

  /** An internal header has the timeline as its parent without being part of the content. */
  createHeader({ key, title, date }: TimelineGroup, isInternal = false): TimelineItem {
    const header = new TimelineItem(this.nextHeaderId(), {
      text: 'GroupHeader',
      icon: 'kaw-icon://arrow-down',
    });
    header
      .setDateTime(date)
      .setUserName(String(key ?? ''))
      .setTitle(String(title ?? ''));
    header._isGroupHeader = true;
    if (isInternal) {
      this.ownHeaders.set(header.getUserName(), header.setParent(this.timeline, 'content', true));
    } else {
      this.timeline.addContent(header);
    }
    return header;
  }

  reset(): void {
    this.headerNumber = 0;
  }

  destroy(): void {
    this.items = [];
    this.releaseHeaders(new Set());
  }

  private sort(entries: TimelineItem[]): TimelineItem[] {
    const direction = this.timeline._isAscending ? 1 : -1;
    return entries
      .map((entry) => ({ entry, date: entry.getDateTime() }))
      .sort((a, b) => direction * dates.compare(a.date, b.date))
      .map(({ entry }) => entry);
  }

  /** Each key has one header, which stands where its first entry is. */
  private group(entries: TimelineItem[]): TimelineItem[] {
    const { timeline } = this;
    const isBound = timeline._useBinding();
    const boundHeaders = timeline.getContent().filter((item) => item._isGroupHeader);
    const headers = isBound
      ? new Map(boundHeaders.map((item) => [item.getUserName(), item]))
      : this.ownHeaders;
    const groups = new Map<string, TimelineItem[]>();

    for (const entry of entries) {
      const group = timeline._formatGroupBy(entry.getDateTime());
      const key = String(group.key ?? '');
      // the names of months follow the language
      const header =
        groups.get(key)?.[0] ??
        headers.get(key)?.setTitle(String(group.title ?? '')) ??
        (isBound ? undefined : this.createHeader(group, true));
      if (header) {
        const members = groups.get(key) ?? [header];
        members.push(entry);
        groups.set(key, members);
        header._groupID = entry._groupID = key;
      }
    }
    return [...groups.values()].flat();
  }

  private releaseHeaders(kept: Set<TimelineItem>): void {
    for (const [key, header] of this.ownHeaders) {
      if (!kept.has(header)) {
        this.ownHeaders.delete(key);
        header.destroy('KeepDom');
      }
    }
  }

  /** After a reset, headers with the first numbers may still be there. */
  private nextHeaderId(): string {
    const id = this.timeline.getId(`timelinegroupheader-${this.headerNumber++}`);
    return Element.getElementById(id) ? this.nextHeaderId() : id;
  }
}

export default Output;
