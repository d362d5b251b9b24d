/** The filters that a timeline keeps on its content binding, beside those that others have put there. */
import { Filter } from '../../../../ui/model/Filter.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import type { Timeline } from '../Timeline.ts';
import dates from '../util/dates.ts';
import serviceList from '../util/serviceList.ts';

interface CustomFilter extends Filter {
  _customTimelineId?: string;
}

const SEARCHED = ['text', 'title', 'userName'] as const;

export class ModelFilters {
  readonly own: Record<'Data' | 'Time' | 'Search', Filter | null | undefined> = {
    Data: null,
    Time: null,
    Search: null,
  };

  private readonly timeline: Timeline;
  /** Each has stood for the own filters on the binding. One that equals its successor may still be there. */
  private readonly combined = new WeakSet<Filter>();
  /** A binding that is made anew starts without them. */
  private lastApplied: Filter[] = [];
  private lastFiltered: ListBinding | undefined;

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  setKeys(keys: unknown[]): void {
    const [path] = this.timeline._binding.findPaths('filterValue');
    this.own.Data = path ? anyOf(keys.map((key) => new Filter(path, 'EQ', key))) : null;
  }

  setRange(from: Date | undefined, to: Date | undefined): void {
    const { _binding: binding } = this.timeline;
    const [path] = binding.findPaths('dateTime');
    const [value1, value2] = [from, to].map((date) => date && binding.toData(date));
    this.own.Time =
      path && value1 && value2
        ? new Filter({ path, operator: 'BT', value1, value2, comparator: dates.compare })
        : null;
  }

  /** A cleared search leaves no filter: services would not find the empty text in entries that have none. */
  setTerm(term: string | null | undefined): void {
    const list = this.timeline._binding.get();
    const contains = (path: string) => new Filter(path, 'Contains', term);
    const findTexts = (name: (typeof SEARCHED)[number]) =>
      this.timeline._binding
        .findPaths(name)
        .filter((path) => !list || serviceList.holdsText(list, path));
    const properties = term ? SEARCHED : [];
    this.own.Search = anyOf(
      properties.flatMap((name) => anyOf(findTexts(name).map(contains)) ?? []),
    );
  }

  setCustom(id: string, filter: CustomFilter | null): void {
    const binding = this.timeline._binding.get();
    if (binding) {
      const others = binding.aFilters.filter((each: CustomFilter) => each._customTimelineId !== id);
      this.apply(filter ? [...others, Object.assign(filter, { _customTimelineId: id })] : others);
    }
  }

  /** The filters of others stay, unless they are cleared. */
  recreate(clears = false): void {
    const { timeline } = this;
    const binding = timeline._binding.get();
    timeline.invalidate();
    if (!binding) {
      return;
    }
    const present = this.findPresent();
    const others = clears ? [] : this.getOthers();
    const own = Object.values(this.own).filter((filter) => !!filter);

    if (own.length > 0) {
      const combined = new Filter(own, true);
      this.combined.add(combined);
      this.apply([...others, combined]);
    } else if (present.length > 0) {
      this.apply(others);
    } else {
      timeline._setBusy(false);
    }
  }

  /** The filters on the binding that are not the timeline's. */
  getOthers(): Filter[] {
    return this.findPresent().filter((filter) => !this.combined.has(filter));
  }

  /** Gives a new binding the filters that the info bar still names, and answers whether it has. */
  carryOver(): boolean {
    const binding = this.timeline._binding.get();
    const isDue = !!binding && binding !== this.lastFiltered && this.lastApplied.length > 0;
    if (isDue) {
      this.apply(this.lastApplied);
    }
    return isDue;
  }

  private findPresent(): Filter[] {
    const inForce = this.timeline._binding.get()?.aFilters ?? [];
    return inForce.length > 0 ? inForce : this.lastApplied;
  }

  private apply(filters: Filter[]): void {
    this.lastApplied = [...filters];
    this.lastFiltered = this.timeline._binding.get();
    // the binding tells when entries are to come, and does nothing for filters that it has already
    this.timeline._setBusy(false);
    this.lastFiltered?.filter(filters, 'Control');
  }
}

export default ModelFilters;

function anyOf(filters: Filter[]): Filter | null {
  return filters.length > 0 ? new Filter(filters, false) : null;
}
