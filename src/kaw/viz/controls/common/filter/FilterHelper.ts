/*
 * Turns a selection of data points into value filters: each point is read for its members of the
 * fed dimensions, and these are merged into a copy of the given filter list. For an exclusion the
 * selection is first narrowed, per dimension, to the points whose members can be left out. The
 * copy is shallow, so value filters already in the list are changed in place and the caller sees
 * that, though its array stays the same. Points of a map take a shorter path, as they carry field
 * ids and a layer index. Saved filters are read here too, by their type.
 */
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';
import type { ChartData, ChartFeeding, DataPoint } from '../chartContents.ts';
import type AnalysisObject from '../feeds/AnalysisObject.ts';
import AnalyticalType from '../feeds/AnalyticalType.ts';
import FeedItem from '../feeds/FeedItem.ts';
import FeedItemType from '../feeds/FeedItemType.ts';
import FeedUtils from '../feeds/FeedUtils.ts';
import Utils from '../utils/Utils.ts';
import AbstractFilter, { type FilterJSON } from './AbstractFilter.ts';
import crosstableLookup from './crosstableLookup.ts';
import DateRangeFilter from './DateRangeFilter.ts';
import drawnPoints from './drawnPoints.ts';
import NumericRangeFilter from './NumericRangeFilter.ts';
import pointsToExclude from './pointsToExclude.ts';
import selectsMeasures from './selectsMeasures.ts';
import ValueFilter, { type FilterValue } from './ValueFilter.ts';

type Filters = AbstractFilter[];

export interface FilterLevel {
  id: string;
  name: string;
  selected: boolean;
}

/** What a filter on an analysis object is about. */
export interface FilterInfo {
  id: string;
  name: string;
  hierarchyLevelId?: string;
  hierarchyInfo?: FilterLevel[];
}

/** Where the members of a fed dimension stand in the data. */
interface FedDimension {
  info: FilterInfo;
  /**
   * Counts from 1; 0 where the feeding is no list or binds no axis to the feed, and then members
   * are read from the point's data by id.
   */
  axis: number;
  /**
   * Counts the fed objects, not the dimensions in the data, of which a hierarchy can take up
   * several.
   */
  position: number;
}

/**
 * A new kind of filter needs an entry here, or its saved form is read as undefined.
 */
const READERS: Readonly<Record<string, { fromJSON(json: FilterJSON): AbstractFilter }>> = {
  [AbstractFilter.VALUE_TYPE]: ValueFilter,
  [AbstractFilter.NUMERIC_RANGE_TYPE]: NumericRangeFilter,
  [AbstractFilter.DATE_RANGE_TYPE]: DateRangeFilter,
};

/** Makes filters of selected data points, and of saved ones. */
const FilterHelper = {
  /** A filter of a kind that nobody knows is left open. */
  fromJSON: (json: FilterJSON | readonly FilterJSON[] | null | undefined) =>
    Utils.fromJSON(json, (one) => READERS[one.filterType]?.fromJSON(one)),

  getFilterInfo(object: AnalysisObject): FilterInfo {
    const level =
      object.type() === AnalyticalType.HIERARCHY ? object.selectedHierarchyLevel() : undefined;
    // The id is that of the level's analysis object if it has one, so the level's own id is kept
    // beside it to tell levels apart.
    return level
      ? {
          name: level.name(),
          id: level.analysis()?.id() ?? level.id(),
          hierarchyLevelId: level.id(),
          hierarchyInfo: FilterHelper._buildFilterHierarchyLevels(object),
        }
      : { name: object.name(), id: object.id() };
  },

  _buildFilterHierarchyLevels: (object: AnalysisObject): FilterLevel[] =>
    (object.hierarchyLevels() ?? []).map((level) => ({
      id: level.id(),
      name: level.name(),
      selected: level.selected(),
    })),

  // Only the id and the level count in the search; the name just completes the record.
  isFilterItemExisted: (
    model: { filterItems(): Filters },
    id: string,
    hierarchyLevelId?: string | null,
  ): boolean =>
    !!FilterHelper._getFilter(model.filterItems(), {
      id,
      name: '',
      hierarchyLevelId: hierarchyLevelId ?? undefined,
    }),

  /** The filters that keep the selected members, or leave them out. */
  getFilterItems(
    selection: readonly DataPoint[] | null | undefined,
    isExclude: boolean,
    filters: Filters,
    feeds: readonly FeedItem[],
    dataset: ChartData | null,
    feeding: ChartFeeding | null | undefined,
  ): Filters {
    // Hands back the caller's own array, not a copy, as does the case of whole measures below.
    if (!selection?.length) {
      return filters;
    }
    const drawn = isExclude ? drawnPoints(dataset) : [];
    if (isExclude && selectsMeasures(measuresOf(feeds), selection, drawn)) {
      return filters;
    }
    const result = [...filters];
    // Extra dimensions per axis, added up in feeding order, so the dimensions must be mapped from
    // first to last. A hierarchy at position 0 with level 2 selected reads dimension 2, and the
    // object after it, at position 1, reads dimension 3.
    const offsets: Record<number, number> = {};
    const source = dataset as CrosstableDataset;
    const [table, additional] = [source.data(), source.info?.('additionalData')];

    const dimensions = fedDimensions(feeds, feeding).map(({ info, axis, position }) => {
      const level = FilterHelper._pathsIndex(info.hierarchyInfo);
      // A level that the axis has no room for adds nothing: with 2 dimensions on the axis, level 1
      // shifts the index and level 2 doesn't.
      if (level > 0 && level < FilterHelper._getAADataLength(table, axis)) {
        offsets[axis] = (offsets[axis] ?? 0) + level;
      }
      const index = position + (offsets[axis] ?? 0);
      const memberOf = ({ ctx, data }: DataPoint): FilterValue => {
        // The context may be one or a list, of which the first counts, and the path may be inside
        // it or be the context itself.
        const [context] = [ctx ?? []].flat();
        const path = context?.path ?? context;
        const member = path?.[`dii_a${axis}` as 'dii_a1' | 'dii_a2'];
        return member === undefined
          ? { value: data?.[info.id] }
          : {
              value: crosstableLookup.getValue(table, axis, info.name, index, member),
              infoValue: crosstableLookup.getInfoValue(additional, info.name, member),
            };
      };
      return { info, memberOf };
    });
    const readers = dimensions.map(({ memberOf }) => memberOf);
    // The lists come back in the order of the readers, so a dimension finds its own by place. If
    // both points of 2020 are selected, for countries A and B, while 2021 is drawn for A and B
    // too, the year gets both points and the country none, which leaves the country's filter
    // alone.
    const excluded = isExclude && pointsToExclude(readers, selection, drawn);
    for (const [place, { info, memberOf }] of dimensions.entries()) {
      const points = excluded ? excluded[place] : selection;
      applyValues(result, info, distinctValues(points.map(memberOf)), isExclude);
    }
    return result;
  },

  /** The same for a map, whose points name their layer. */
  getMapFilterItems(
    points: readonly DataPoint[] | null | undefined,
    isExclude: boolean,
    filters: Filters,
    layers: readonly (readonly FeedItem[])[] | null | undefined,
  ): Filters {
    if (!points || !layers) {
      return filters;
    }
    const groups = new Map<string, { info: FilterInfo; values: FilterValue[] }>();

    for (const { layerIndex = 0, data = {} } of points) {
      const objects = (layers[layerIndex] ?? [])
        .filter((feed) => feed.type() === FeedItemType.DIMENSION)
        .flatMap((feed) => feed.values() ?? []);

      for (const [fieldId, value] of Object.entries(data)) {
        // Fields that the point's own layer doesn't feed as a dimension are passed over.
        const object = objects.find((one) => one.id() === fieldId);
        if (object) {
          const info = FilterHelper.getFilterInfo(object);
          // Points of several layers share a group if they mean the same object at the same level,
          // so one filter gets all their values.
          const key = JSON.stringify([info.id, info.hierarchyLevelId]);
          const group = groups.get(key) ?? { info, values: [] };
          group.values.push({ value });
          groups.set(key, group);
        }
      }
    }
    const result = [...filters];
    for (const { info, values } of groups.values()) {
      applyValues(result, info, values, isExclude);
    }
    return result;
  },

  /** Where the selected level stands in its hierarchy. */
  _pathsIndex: (levels: readonly FilterLevel[] | undefined): number =>
    Math.max(levels?.findIndex(({ selected }) => selected) ?? 0, 0),

  _getAADataLength: (table: CrosstableValue | undefined, axis: number): number =>
    crosstableLookup.dimensionsOf(table, axis).length,

  // Filters hold null for no level, so a missing level is turned into null before comparing. A
  // filter on another level of the same hierarchy is no match.
  _getFilter: (
    filters: Filters,
    { id, hierarchyLevelId }: FilterInfo,
  ): AbstractFilter | undefined =>
    filters.find(
      (filter) => filter.id() === id && filter.hierarchyLevelId === (hierarchyLevelId ?? null),
    ),

  _addFilterItem(
    filters: Filters,
    { id, name, hierarchyLevelId }: FilterInfo,
    values: FilterValue[],
    isExclude: boolean,
  ): void {
    const filter = new ValueFilter(id, name);
    filter.hierarchyLevelId = hierarchyLevelId ?? null;
    filter.updateValues(values);
    filter.isExcluded(isExclude);
    filters.push(filter);
  },

  // Values must be strictly equal; the infos can then only tell equal values apart, and only if
  // both are there. Value A without info equals value A with key 1, but A with key 1 differs from
  // A with key 2.
  _filterValueEquals(
    a: FilterValue | null | undefined,
    b: FilterValue | null | undefined,
  ): boolean {
    if (!a || !b) {
      return !a && !b;
    }
    const [first, second] = [a.infoValue, b.infoValue];
    if (a.value !== b.value) {
      return false;
    }
    if (first === second || !Utils.isExist(first) || !Utils.isExist(second)) {
      return true;
    }
    if (Utils.isFunction(first.equals)) {
      return first.equals(second);
    }
    return !Object.hasOwn(Object(first), 'key') || first.key === second.key;
  },

  _isValueExisted: (values: readonly FilterValue[] | null | undefined, value: FilterValue) =>
    !!values?.some((one) => FilterHelper._filterValueEquals(one, value)),
};

function measuresOf(feeds: readonly FeedItem[]): AnalysisObject[] {
  return feeds
    .filter((feed) => feed.type() === FeedItemType.MEASURE)
    .flatMap((feed) => feed.values() ?? []);
}

/** Rows and columns of a trellis are one list of dimensions in the data. */
function fedDimensions(
  given: readonly FeedItem[],
  feeding: ChartFeeding | null | undefined,
): FedDimension[] {
  const name = FeedUtils.MultiplierFeedingName;
  // The name alone doesn't make a trellis: the feeding must also bind something to it. Otherwise
  // no feed is split off and all stay as given.
  const isTrellis =
    Array.isArray(feeding) &&
    feeding.some(({ feedId, binding }) => feedId === name && binding?.length);
  const [multiplier, others] = [true, false].map((wanted) =>
    given.filter((feed) => (isTrellis && feed.id().startsWith(name)) === wanted),
  );
  // One joined feed lets positions run on across rows and columns: one row object and two column
  // objects get 0, 1 and 2. It bears the multiplier's name because the axis is looked up by feed
  // id.
  const joined = multiplier.flatMap((feed) => feed.values() ?? []);
  const feeds = isTrellis
    ? [...others, new FeedItem(name, FeedItemType.DIMENSION, joined)]
    : others;

  return feeds
    .filter((feed) => feed.type() === FeedItemType.DIMENSION)
    .flatMap((feed) => {
      const axis = Array.isArray(feeding)
        ? (crosstableLookup.findAAIndex(feed.id(), feeding) ?? 0)
        : 0;
      // These values are dropped before positions are counted, so they leave no gap.
      return (feed.values() ?? [])
        .filter((value) => value.type() !== AnalyticalType.MND)
        .map((value, position) => ({ info: FilterHelper.getFilterInfo(value), axis, position }));
    });
}

/** What has no value can't be filtered by. */
function distinctValues(values: readonly FilterValue[]): FilterValue[] {
  const distinct: FilterValue[] = [];
  for (const entry of values) {
    const isThere = Utils.isExist(entry.value) && entry.value !== '';
    // The first of equal entries stays, with its info, and the order is kept.
    if (isThere && !FilterHelper._isValueExisted(distinct, entry)) {
      distinct.push(entry);
    }
  }
  return distinct;
}

function applyValues(
  filters: Filters,
  info: FilterInfo,
  values: FilterValue[],
  isExclude: boolean,
): void {
  // Without this, a dimension that an exclusion doesn't touch would get an empty filter, and a
  // keeping one would have its values replaced by none.
  if (values.length === 0) {
    return;
  }
  const present = FilterHelper._getFilter(filters, info);
  // A filter of another kind on the same object, such as a range, stays, and a value filter joins
  // it.
  if (!(present instanceof ValueFilter)) {
    FilterHelper._addFilterItem(filters, info, values, isExclude);
    return;
  }
  // An exclusion builds on the present values and keeps the filter's mode, whereas keeping
  // replaces the values and turns an excluding filter into a keeping one.
  if (isExclude) {
    present.updateValues(exclude(present, values));
  } else {
    present.isExcluded(false);
    present.updateValues(values);
  }
  // A filter that kept only A has no values once A is excluded, and leaves the list.
  if (present.isEmpty()) {
    filters.splice(filters.indexOf(present), 1);
  }
}

/** The filter's values, once it leaves out these members as well. */
function exclude(filter: ValueFilter, members: readonly FilterValue[]): FilterValue[] {
  // Works on a copy, so the filter's own list stays as it is until the caller sets the result.
  const values = [...filter.values()];

  for (const member of members) {
    const index = values.findIndex((value) => FilterHelper._filterValueEquals(value, member));
    // A keeping filter for A, B and C that is to leave out A keeps B and C; an excluding one for A
    // that is to leave out B excludes both.
    if (!filter.isExcluded()) {
      // An index of -1 would make splice take the last value, so nothing is removed for a member
      // that isn't in the list.
      values.splice(index, index < 0 ? 0 : 1);
    } else if (index < 0) {
      values.push(member);
    }
  }
  return values;
}

export default FilterHelper;
