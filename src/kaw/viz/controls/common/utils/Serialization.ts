/*
 * Works on saved chart packages as plain JSON. Readers turn stored fragments into feeds, filters,
 * dimensions and slices, and the matching writers put JSON back at the same place, so a caller
 * reads, changes the objects and then writes. The migrations answer a new package and leave the
 * given one alone, while the operations that update or empty a package change the one they get.
 * Most paths are walked by `_getValue` and `_setValue`, which skip a missing branch and do not
 * create it. `feedsOwnerOf` decides for reading and writing alike which control holds the feeds.
 */
import CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import defaultProperties from '../../chart/defaultProperties.ts';
import type { SlicedData } from '../../playcontrol/slicedData.ts';
import type { Feeding } from '../../runtime/types.ts';
import Version from '../../Version.ts';
import type { ChartData, ChartDataset } from '../chartContents.ts';
import GlobalConfig from '../config/GlobalConfig.ts';
import DatasetType from '../constants/DatasetType.ts';
import AnalysisObject from '../feeds/AnalysisObject.ts';
import FeedItem, { type FeedItemJSON } from '../feeds/FeedItem.ts';
import FeedUtils from '../feeds/FeedUtils.ts';
import type AbstractFilter from '../filter/AbstractFilter.ts';
import FilterHelper from '../filter/FilterHelper.ts';
import LangManager from '../managers/LangManager.ts';
import type { Saved } from '../records.ts';
import ChartTypeUtil from './ChartTypeUtil.ts';
import IncompleteGhost from './IncompleteGhost.ts';
import InfoChartUtil from './InfoChartUtil.ts';
import packageLabels from './packageLabels.ts';
import Utils from './Utils.ts';
import VizUtils from './VizUtils.ts';

const OLD_VERSION = '1.0';
/**
 * Keys from the root of a package downwards, to be spread into longer paths.
 */
const CHART = ['vizFrame', 'chart'];
const INSTANCE = [...CHART, 'vizInstance'];
const PLAY_CONTROL = ['vizFrame', 'playControl'];

/**
 * Saved packages: reads and changes them without live controls, and brings old ones up to date. A
 * package has the frame's state under "vizFrame" and the builder's under "vizBuilder".
 */
const Serialization = {
  /** How the data of a saved chart is written. */
  TypeConst: DatasetType,

  /** A copy in the present layout. */
  migrate(saved: Saved): Saved {
    // The members below are replaced on this copy, so the caller's package keeps its layout.
    const copy = Utils.clone(saved);

    // Such a package is itself the frame, with no wrapper around it: `{ version: '1.0', chart }`
    // becomes `{ vizFrame: { chart, version } }`. This has to be asked before `vizFrame` is looked
    // for.
    if (copy.version === OLD_VERSION) {
      return { vizFrame: Serialization.migrateVizFrame(copy) };
    }
    // A wrapped frame has a version of its own, and it may still be the old one.
    if (copy.vizFrame) {
      copy.vizFrame = Serialization.migrateVizFrame(copy.vizFrame);
    }
    if (copy.vizBuilder?.feedingPanel) {
      copy.vizBuilder.feedingPanel = Serialization.migrateFeedingPanel(
        copy.vizBuilder.feedingPanel,
      );
    }
    return copy;
  },

  // Can be called for a frame alone, hence a clone of its own. The layout comes first, because
  // `fromOldFrame` is what puts `isMNDVisible` under `contextMenu`, where the next check looks for
  // it.
  migrateVizFrame(saved: Saved): Saved {
    const copy = Utils.clone(saved);
    const frame = copy.version === OLD_VERSION ? fromOldFrame(copy) : copy;

    // An explicit false is needed. A missing flag leaves the feeds as they are.
    if (frame.chart && frame.contextMenu?.isMNDVisible === false) {
      Serialization._migrateFeeds(frame.chart);
    }
    return frame;
  },

  /** Older ones hold a definition in place of type and feeds. */
  migrateFeedingPanel({ vizModel, ...panel }: Saved): Saved {
    // `vizModel` is already taken out of `panel`, so it does not reach the result. Its type and
    // feeds come last and win over members of the same name.
    return vizModel
      ? { ...panel, type: vizModel.vizType, feedingItems: vizModel.feedingItems }
      : panel;
  },

  /** Takes the names of the measures off the feeds of a saved chart. */
  _migrateFeeds(chart: Saved): void {
    // A chart without `feedingItems` reads as an empty list here, and that list is then written to
    // it.
    const feeds = Serialization._getFeedsFromInnerControl(chart);
    Serialization._updateFeedsToInnerControl(chart, withoutMND(feeds));
  },

  // An empty list where neither the frame nor the builder has feeds. With the flag at false the
  // names of the measures are missing from the answer, though nothing is written to the package
  // here.
  getFeeds(saved: Saved): Feeding {
    const { control, isMNDVisible } = feedsOwnerOf(saved) ?? {};
    const feeds = control ? Serialization._getFeedsFromInnerControl(control) : [];
    return isMNDVisible === false ? withoutMND(feeds) : feeds;
  },

  /** Where `getFeeds` has found them. */
  updateFeeds(saved: Saved, feeds: Feeding): void {
    // With no `feedingItems` in either place there is no owner and nothing is written, so this
    // replaces feeds but does not add the first ones.
    const owner = feedsOwnerOf(saved);
    if (owner) {
      Serialization._updateFeedsToInnerControl(owner.control, feeds);
    }
  },

  /** A map has a list for each layer. */
  _getFeedsFromInnerControl: ({ feedingItems }: Saved): Feeding =>
    (feedingItems ?? []).map((one: FeedItemJSON) => FeedItem.fromJSON(one)),

  _updateFeedsToInnerControl(control: Saved, feeds: Feeding): void {
    // On a map `one` is the whole list of a layer, which is handed over as it is.
    control.feedingItems = feeds.map((one) => FeedItem.toJSON(one));
  },

  getFilters: (saved: Saved): AbstractFilter[] | undefined =>
    FilterHelper.fromJSON(Serialization._getValue(saved, ['vizFrame', 'filterBar', 'filterItems'])),

  // Needs `vizFrame.filterBar` to be present, but not `filterItems`. Without a filter bar the
  // filters are dropped silently.
  updateFilters: (saved: Saved, filters: readonly AbstractFilter[]): void =>
    Serialization._setValue(
      saved,
      ['vizFrame', 'filterBar', 'filterItems'],
      filters.map((filter) => filter.toJSON()),
    ),

  /** Takes all values out of the package, and answers it. */
  emptyDataset(saved: Saved): Saved {
    // The data is one record or a list of them, as `updateDataset` writes it. Wrapping and
    // flattening lets one loop serve both.
    const data = Serialization._getValue(saved, [...INSTANCE, 'data']);
    for (const record of data ? [data].flat() : []) {
      // `type` stays beside the new value, so the record can still be read as the same kind of
      // dataset.
      record.val = emptied(record);
    }
    // The slices of the play control carry datasets too, so emptying the chart alone would leave
    // values behind.
    const sliced = Serialization._getValue(saved, [...PLAY_CONTROL, 'slicedData']);
    if (sliced) {
      Object.assign(sliced, { measuresInfo: [], slices: [] });
    }
    return saved;
  },

  /** Puts other data into the package, and answers it. */
  updateDataset(saved: Saved, dataset?: ChartData | null): Saved {
    const instance = Serialization._getValue(saved, INSTANCE);

    // Without an instance there is no place for the data, and the package goes back unchanged.
    if (instance) {
      const isInfo = InfoChartUtil.isInfoChart(instance.type);
      // A missing dataset leaves `kind` falsy, so no conversion is tried and the instance ends up
      // with the empty record of `toRecord`.
      const kind = dataset && VizUtils.getDatasetType(dataset);
      const fitting =
        isInfo && kind === DatasetType.CrosstableDataset
          ? InfoChartUtil.buildInfoDataset(dataset as CrosstableDataset)
          : dataset;
      // Several datasets become a list of records, which `emptyDataset` can take apart again.
      instance.data = Array.isArray(fitting) ? fitting.map(toRecord) : toRecord(fitting);
    }
    return saved;
  },

  /** Brings the names in the package in line with those of the objects, and answers it. */
  updateAnalysisObjectLabels(
    saved: Saved,
    objects: readonly AnalysisObject[] | null | undefined,
  ): Saved {
    if (!objects?.length) {
      return saved;
    }
    // Feeds, filters and slice are read as objects, and these same objects are written back once
    // they have been renamed.
    const known = packageLabels.index(objects);
    const feeds = Serialization.getFeeds(saved);
    const filters = Serialization.getFilters(saved) ?? [];
    const slice = Serialization._getSliceDimension(saved);

    // Flattening brings the feeds of all layers of a map into one loop, while `feeds` itself keeps
    // its layers for writing.
    for (const feed of feeds.flat() as FeedItem[]) {
      packageLabels.renameAll(feed.values() ?? [], known);
    }
    packageLabels.renameFilters(filters, known);
    // Skipped where no dimension is stored, so that no empty `sliceDimension` is written.
    if (slice) {
      packageLabels.renameAll([slice], known);
      Serialization._updateSliceDimension(saved, slice);
    }
    // If MND is hidden, the names of the measures that `getFeeds` took off are gone from the
    // package after this.
    Serialization.updateFeeds(saved, feeds);
    Serialization.updateFilters(saved, filters);
    return saved;
  },

  /** The package of a chart that nobody has fed yet. */
  defaultIncompletePackage(type?: string | null): Saved {
    // A missing type asks for the ghost of an empty id, and a missing ghost becomes an empty
    // record. The empty `contextMenu` below has no `isMNDVisible`, so the names of the measures
    // are not taken off.
    const ghost = IncompleteGhost.getDataset(type ?? '');
    const config = GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART);
    return {
      vizFrame: {
        version: Version.VERSION,
        chart: {
          vizInstance: { data: toRecord(ghost), properties: defaultProperties(config, type), type },
          vizTitleMode: 'auto',
        },
        contextMenu: {},
      },
    };
  },

  // Does nothing for other controls, for unknown settings, or where the type stored at the frame's
  // chart, not that of its instance, cannot be animated.
  updateControlSettings(saved: Saved, control: string, setting: string, value: unknown): void {
    const type = Serialization._getValue(saved, [...CHART, 'type']);
    if (control !== 'playControl' || !ChartTypeUtil.supportAnimation(type)) {
      return;
    }
    if (setting === 'sliceDimension') {
      Serialization._updateSliceDimension(saved, value as AnalysisObject | null);
    } else if (setting === 'value') {
      Serialization._setValue(saved, [...PLAY_CONTROL, setting], value);
    } else if (setting === 'slicedData') {
      // The stored record is replaced whole. Given no slices, the new one has no `slices` member,
      // and `getControlSettings` then reads it as an empty list.
      const { measuresInfo, slices } = value as Partial<SlicedData>;
      const written = slices?.map(({ data, dimensionMember }) => ({
        data: data.toJSON(),
        dimensionMember,
      }));
      const sliced = { measuresInfo, ...(written && { slices: written }) };
      Serialization._setValue(saved, [...PLAY_CONTROL, setting], sliced);
    }
  },

  // Null stands for a setting without a value and for other controls, undefined for a setting that
  // is not known.
  getControlSettings(saved: Saved, control: string, setting: string): unknown {
    if (control !== 'playControl') {
      return null;
    }
    if (setting === 'value') {
      // The value is read off its holder and not by path, because `_getValue` would turn a stored
      // 0, false or empty text into null.
      return Serialization._getValue(saved, PLAY_CONTROL)?.value ?? null;
    }
    if (setting === 'sliceDimension') {
      return Serialization._getSliceDimension(saved) ?? null;
    }
    const sliced =
      setting === 'slicedData' && Serialization._getValue(saved, [...PLAY_CONTROL, setting]);
    if (!sliced) {
      return setting === 'slicedData' ? null : undefined;
    }
    return {
      measuresInfo: sliced.measuresInfo,
      slices: ((sliced.slices ?? []) as Saved[]).map(({ data, dimensionMember }) => ({
        data: CrosstableDataset.fromJSON(data),
        dimensionMember,
      })),
    };
  },

  _getSliceDimension: (saved: Saved): AnalysisObject | undefined =>
    AnalysisObject.fromJSON(Serialization._getValue(saved, [...PLAY_CONTROL, 'sliceDimension'])),

  _updateSliceDimension: (saved: Saved, dimension: AnalysisObject | null | undefined): void =>
    Serialization._setValue(
      saved,
      [...PLAY_CONTROL, 'sliceDimension'],
      AnalysisObject.toJSON(dimension),
    ),

  /** Null where a member on the way is missing or has no value. */
  // biome-ignore lint/suspicious/noExplicitAny: found by path in JSON of others
  _getValue(saved: Saved | null | undefined, keys: readonly string[]): any {
    // biome-ignore lint/suspicious/noExplicitAny: found by path in JSON of others
    let value: any = keys.length > 0 ? saved : null;
    for (const key of keys) {
      // Looks at own members, so inherited names such as `toString` are not found. Any falsy value
      // ends as null, and the remaining keys then stay at null without throwing.
      value = (value && Object.hasOwn(Object(value), key) && value[key]) || null;
    }
    return value;
  },

  /** Writes only where all that leads there is present. */
  _setValue(saved: Saved, keys: readonly string[], value: unknown): void {
    // For `['vizFrame', 'playControl', 'value']` the holder is what the first two keys lead to. A
    // single key is written to the package itself. The list must not be empty.
    const holder = keys.length > 1 ? Serialization._getValue(saved, keys.slice(0, -1)) : saved;
    if (holder) {
      holder[keys.at(-1)!] = value;
    }
  },
};

/**
 * Splits the old definition `vizModel` into the chart's type and feeds, the filter bar and the
 * context menu, and renames `comments` to `annotation`. Parts that were missing stay missing, and
 * other members of the old frame are not carried over.
 */
function fromOldFrame({ chart, comments }: Saved): Saved {
  const { vizModel, vizInstance } = chart ?? {};
  return {
    chart: {
      ...(vizModel && { type: vizModel.vizType, feedingItems: vizModel.feedingItems }),
      ...(vizInstance && { vizInstance }),
    },
    ...(vizModel && {
      filterBar: { filterItems: vizModel.filterItems },
      contextMenu: { isMNDVisible: vizModel.isMNDVisible },
    }),
    ...(comments && { annotation: comments }),
    version: Version.VERSION,
  };
}

/** The frame's chart, or the builder's feeding panel where the chart has none. */
function feedsOwnerOf({ vizFrame, vizBuilder }: Saved) {
  // An empty list counts as present, so the builder is not asked then. The flag has another name
  // in each place, which is why it is answered together with the control.
  if (vizFrame?.chart?.feedingItems) {
    return { control: vizFrame.chart, isMNDVisible: vizFrame.contextMenu?.isMNDVisible };
  }
  const panel = vizBuilder?.feedingPanel;
  return panel?.feedingItems && { control: panel, isMNDVisible: panel.mndVisible };
}

/** Of a map layer by layer. */
function withoutMND(feeds: Feeding): Feeding {
  // One nested list is enough for the feeds to count as those of a map. An empty list takes the
  // second way.
  return feeds.some(Array.isArray)
    ? feeds.map((layer) => FeedUtils.removeMND(layer))
    : FeedUtils.removeMND(feeds);
}

/**
 * The counterpart of `emptied`: a raw dataset is its own value, while the two table kinds hand
 * theirs out through `data()`. The empty record has no `type`.
 */
function toRecord(dataset: ChartData | null | undefined): Saved {
  if (!dataset) {
    return {};
  }
  const type = VizUtils.getDatasetType(dataset);
  return {
    type,
    val: type === DatasetType.RawDataset ? dataset : (dataset as ChartDataset).data(),
  };
}

/**
 * Table values go through a dataset, so that `toJSON` decides what an empty table of that kind
 * looks like. Just its `data` is kept, as the record has the type already. A record with another
 * type, or none, throws.
 */
function emptied({ type, val }: Saved): unknown {
  const options = { emptyDataset: true };
  switch (type) {
    case DatasetType.CrosstableDataset: {
      const dataset = new CrosstableDataset();
      dataset.data(val);
      return dataset.toJSON(options).data;
    }
    case DatasetType.FlatTableDataset:
      return new FlatTableDataset(val).toJSON(options).data;
    case DatasetType.RawDataset:
      return {};
    default:
      throw new Error(
        LangManager.get('VIZ_COMMON_SERIALIZATION_FAILED') +
          LangManager.get('VIZ_COMMON_INVALID_SERIALIZATION_PACKAGE'),
      );
  }
}

export default Serialization;
