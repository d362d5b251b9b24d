/** Combines filters into one, and evaluates them over the data of client models. */
import asList from './asList.ts';
import type { FilterTest } from './Filter.ts';
import { Filter } from './Filter.ts';
import FilterOperator from './FilterOperator.ts';
import FilterType from './FilterType.ts';
import type { Filters, Model } from './Model.ts';

interface FilteredBinding {
  oModel?: Model;
  aFilters: Filter[];
  aApplicationFilters: Filter[];
  oCombinedFilter: Filter | null | undefined;
}

type GetValue<T> = (entry: T, path: string) => unknown;

/** Texts in the form in which they are compared, kept for the next evaluation. */
export type NormalizeCache = Map<string, string>;

const FilterProcessor = {
  /**
   * One filter for a list of them, or undefined for none. Criteria on the same path are
   * alternatives; criteria on different paths must all be fulfilled.
   */
  groupFilters(filters?: Filter[] | null): Filter | undefined {
    if (!filters?.length) {
      return undefined;
    }

    const alternatives = new Map<unknown, Filter[]>();
    for (const filter of filters) {
      // a filter that is a combination itself stands for itself
      const key = filter.getFilters() ? filter : filter.getPath();
      const group = alternatives.get(key);
      if (group) {
        group.push(filter);
      } else {
        alternatives.set(key, [filter]);
      }
    }
    return combine(
      [...alternatives.values()].map((group) => combine(group, false)),
      true,
    );
  },

  /** One filter that fulfils both lists, or undefined when both are empty. */
  combineFilters(
    controlFilters?: Filter[] | null,
    applicationFilters?: Filter[] | null,
  ): Filter | undefined {
    const filters = [
      FilterProcessor.groupFilters(controlFilters),
      FilterProcessor.groupFilters(applicationFilters),
    ].filter((filter) => filter !== undefined);

    if (filters.includes(Filter.NONE)) {
      return Filter.NONE;
    }
    return filters.length ? combine(filters, true) : undefined;
  },

  /** Replaces the filters of one kind on a binding, and answers them. */
  setFilters(binding: FilteredBinding, filters: Filters, filterType?: FilterType): Filter[] {
    const list = asList(filters);
    binding.oModel!.checkFilter(list);
    if (filterType === FilterType.Application) {
      binding.aApplicationFilters = list;
    } else {
      binding.aFilters = list;
    }
    binding.oCombinedFilter = FilterProcessor.combineFilters(
      binding.aFilters,
      binding.aApplicationFilters,
    );
    return list;
  },

  /** The entries that fulfil the filter, in their order. */
  apply<T>(
    entries: T[],
    filter: Filter | Filter[] | undefined | null,
    getValue: GetValue<T>,
    cache: NormalizeCache = new Map(),
  ): T[] {
    const combined = Array.isArray(filter) ? FilterProcessor.groupFilters(filter) : filter;
    const fulfils = combined && toPredicate(combined, getValue, cache);
    return fulfils ? entries.filter(fulfils) : entries.slice();
  },
};
export default FilterProcessor;

function combine(filters: Filter[], and: boolean): Filter {
  return filters.length === 1 ? filters[0] : new Filter(filters, and);
}

function toPredicate<T>(
  filter: Filter,
  getValue: GetValue<T>,
  cache: NormalizeCache,
): (entry: T) => boolean {
  const parts = filter.getFilters()?.map((part) => toPredicate(part, getValue, cache));
  if (parts) {
    return filter.isAnd()
      ? (entry) => parts.every((fulfils) => fulfils(entry))
      : (entry) => parts.some((fulfils) => fulfils(entry));
  }

  const path = filter.getPath()!;
  const test = filter.getTest() ?? toTest(filter, cache);
  return (entry) => test(getValue(entry, path));
}

/** The test of an operator. Unless the filter says otherwise, the case of letters doesn't matter. */
function toTest(filter: Filter, cache: NormalizeCache): FilterTest {
  const compare = filter.getComparator() ?? Filter.defaultComparator;
  const normalize = (value: unknown) => normalizeValue(value, !!filter.isCaseSensitive(), cache);
  const value1 = normalize(filter.getValue1());
  const value2 = normalize(filter.getValue2());
  const text = String(value1 ?? '');

  const tests: Partial<Record<FilterOperator, FilterTest>> = {
    EQ: (value) => compare(value, value1) === 0,
    LT: (value) => compare(value, value1) < 0,
    LE: (value) => compare(value, value1) <= 0,
    GT: (value) => compare(value, value1) > 0,
    GE: (value) => compare(value, value1) >= 0,
    BT: (value) => compare(value, value1) >= 0 && compare(value, value2) <= 0,
    Contains: (value) => toText(value).includes(text),
    StartsWith: (value) => toText(value).startsWith(text),
    EndsWith: (value) => toText(value).endsWith(text),
  };

  const operator = filter.getOperator()!;
  const opposite = OPPOSITES[operator];
  const test = tests[opposite ?? operator];
  if (!test) {
    throw new Error(`The filter operator "${operator}" is not supported for client data`);
  }
  return opposite ? (value) => !test(normalize(value)) : (value) => test(normalize(value));
}

const OPPOSITES: Partial<Record<FilterOperator, FilterOperator>> = {
  NE: FilterOperator.EQ,
  NB: FilterOperator.BT,
  NotContains: FilterOperator.Contains,
  NotStartsWith: FilterOperator.StartsWith,
  NotEndsWith: FilterOperator.EndsWith,
};

function normalizeValue(value: unknown, caseSensitive: boolean, cache: NormalizeCache): unknown {
  if (value instanceof Date) {
    return value.getTime();
  }
  if (typeof value !== 'string') {
    return value;
  }

  const key = caseSensitive ? `=${value}` : value;
  let normalized = cache.get(key);
  if (normalized === undefined) {
    normalized = (caseSensitive ? value : value.toUpperCase()).normalize('NFC');
    if (!caseSensitive) {
      // who types "i" finds the Turkish "İ" too
      normalized = normalized.replaceAll('İ', 'I');
    }
    cache.set(key, normalized);
  }
  return normalized;
}

function toText(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}
