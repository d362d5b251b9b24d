/**
 * What a timeline is narrowed by: chosen values, a time range and a search term. Under model
 * filtering they go to the binding, unless a listener takes a change over; else the output applies them.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import ignoringCase from '../../../../base/strings/ignoringCase.ts';
import type { Filter } from '../../../../ui/model/Filter.ts';
import type { TimelineFilterKind, TimelineGroupType } from '../library.ts';
import type { Timeline } from '../Timeline.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import dates from '../util/dates.ts';
import { ModelFilters } from './ModelFilters.ts';

export interface FilterValue {
  key: unknown;
  text: unknown;
}

export class Filters {
  readonly model: ModelFilters;

  chosen: FilterValue[] = [];
  startDate: Date | undefined;
  endDate: Date | undefined;
  /** The period in which the range was chosen; None for two dates. */
  rangeType: TimelineGroupType | undefined;
  term: string | null | undefined;

  /** An application's own words for the info bar. */
  dataMessage = '';
  rangeMessage = '';
  customMessage = '';

  private readonly timeline: Timeline;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
    this.model = new ModelFilters(timeline);
  }

  /** What the item filter offers, in the order in which it is shown. */
  getValues(): FilterValue[] {
    const { timeline } = this;
    if (!timeline._useModelFilter()) {
      return toValues(timeline._getEntries().map((entry) => entry.getFilterValue()));
    }
    const fixed = timeline
      .getFilterList()
      .map((item) => ({ key: item.getKey(), text: item.getText() }));
    const [path] = timeline._binding.findPaths('filterValue');
    if (fixed.length > 0 || !path) {
      return fixed;
    }
    const keys = timeline._binding.get()?.getDistinctValues(path) ?? [];
    return toValues(keys, timeline._binding.findFormatter('filterValue'));
  }

  choose(keys: unknown[]): void {
    this.chosen = this.getValues()
      .filter(({ key }) => keys.includes(key))
      .map(({ key, text }) => ({ key, text: text || key }));
  }

  search(term: string | null | undefined): void {
    this.term = term;
    if (this.offer({ type: 'Search', searchTerm: term })) {
      this.model.setTerm(term);
      this.model.recreate();
    }
  }

  /** Without the range, a time filter leaves the binding. */
  filterData(withRange = false): void {
    const { timeline, model, chosen, startDate: from, endDate: to } = this;
    this.dataMessage = '';
    model.own.Data = null;
    if (this.offer({ type: 'Data', selectedItem: chosen[0]?.key ?? '', selectedItems: chosen })) {
      model.setKeys(chosen.map(({ key }) => key));
    }
    model.own.Time = null;
    if (withRange && this.offer({ type: 'Time', timeKeys: { from, to } })) {
      model.setRange(from, to);
    }
    if (timeline._useModelFilter()) {
      timeline._setBusy(true);
      model.recreate();
    }
  }

  filterRange(): void {
    const { startDate: from, endDate: to } = this;
    this.rangeMessage = '';
    if (this.offer({ type: 'Time', from, to })) {
      this.model.setRange(from, to);
      this.timeline._setBusy(true);
      this.model.recreate();
    }
  }

  /** Takes an application's filter for one kind, and applies nothing. */
  replace(kind: TimelineFilterKind, filter: Filter | null | undefined): void {
    if (kind !== 'Range') {
      this.model.own[kind] = filter;
    }
    if (kind === 'Time' && !filter) {
      this.startDate = this.endDate = undefined;
    }
  }

  /** The search stays. */
  clear(): void {
    const { own } = this.model;
    this.chosen = [];
    this.dataMessage = '';
    const clearsData = this.offer({
      type: 'Data',
      clear: true,
      selectedItem: '',
      selectedItems: [],
    });

    this.startDate = this.endDate = undefined;
    this.rangeMessage = this.customMessage = '';
    const clearsRange = this.offer({
      type: 'Range',
      clear: true,
      timeKeys: { from: null, to: null },
    });

    own.Data = clearsData ? null : own.Data;
    own.Time = clearsRange ? null : own.Time;
    if (clearsData || clearsRange) {
      this.model.recreate(true);
    }
  }

  /** A listener that prevents the default reverses the decision on an entry. */
  passOnClient(entries: TimelineItem[]): TimelineItem[] {
    return entries.filter((item) => {
      const failed = this.findFailedKinds(item);
      const isKept = this.timeline.fireItemFiltering({
        item,
        reasons: Object.fromEntries(failed.map((kind) => [kind, 1])),
        dataKeys: this.chosen,
        timeKeys: { from: this.startDate, to: this.endDate },
        searchTerm: this.term,
      });
      return isKept === (failed.length === 0);
    });
  }

  private findFailedKinds(entry: TimelineItem): TimelineFilterKind[] {
    const { chosen, startDate, endDate, term } = this;
    const date = startDate && endDate && entry.getDateTime();
    const texts = [entry.getText(), entry.getTitle(), entry.getUserName()];
    const fails = {
      Data: chosen.length > 0 && !chosen.some(({ key }) => key === entry.getFilterValue()),
      Time:
        dates.isDate(date) &&
        (dates.compare(date, startDate) < 0 || dates.compare(date, endDate) > 0),
      Search: !!term && !texts.some((text) => ignoringCase.includes(text ?? '', term)),
    };
    return (['Data', 'Time', 'Search'] as const).filter((kind) => fails[kind]);
  }

  /** Announces a change, and answers whether the timeline is to put it on its binding. */
  private offer(change: Parameters<Timeline['fireFilterSelectionChange']>[0]): boolean {
    this.timeline.invalidate();
    return this.timeline._useModelFilter() && this.timeline.fireFilterSelectionChange(change);
  }
}

export default Filters;

function toValues(keys: unknown[], format?: (key: unknown) => unknown): FilterValue[] {
  return [...new Set(keys)]
    .filter((key) => key)
    .map((key) => ({ key, text: format ? format(key) : key }))
    .sort((a, b) => compareTexts(a.text, b.text));
}

function compareTexts(a: unknown, b: unknown): number {
  return typeof a === 'string' && typeof b === 'string'
    ? a.toLowerCase().localeCompare(b.toLowerCase(), Localization.getLanguageTag().language)
    : Number(a) - Number(b) || 0;
}
