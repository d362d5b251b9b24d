import isForbiddenName from '../../../base/util/isForbiddenName.ts';
import DataModel from '../chartmodel/DataModel.ts';
import type { ChartDataset } from '../chartmodel/datasetTypes.ts';
import type FlatTableDataset from '../chartmodel/FlatTableDataset.ts';
import type { SeriesType } from '../chartmodel/types.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import refuse from '../common/util/refuse.ts';
import ScaleMapping from '../scale/ScaleMapping.ts';
import Bindings from './Bindings.ts';
import bindingValidationUtil from './bindingValidationUtil.ts';
import ChainRegistry from './ChainRegistry.ts';
import flattenCrosstable from './flattenCrosstable.ts';
import runChain from './runChain.ts';
import type {
  BindingInformation,
  ChartBinding,
  DataModelOptions,
  FeedRecord,
  FeedTable,
  GroupOption,
} from './types.ts';
import ValueAxes from './ValueAxes.ts';

/** What the type of a chart, and its settings, say about how its data is bound. */
export interface ChartKind {
  chartType: string;
  family: string;
  feeds: FeedTable;
  groupOption: GroupOption;
}

/** By chart id. */
const SERIES_TYPES: [RegExp, SeriesType][] = [
  [/bullet/, 'bullet'],
  [/100_/, 'percentage'],
  [/scatter|bubble/, 'yy'],
];

/** Turns a dataset and its bindings into a data model. It keeps nothing from chart to chart. */
const BindingManager = {
  /** Sorts the bindings out. Those of feeds that the chart type does not have are left out. */
  setBindings(bindings: readonly ChartBinding[], table: FeedTable): BindingInformation {
    const feeds = new Map<string, FeedRecord>();
    const ranks = new Map<string, number>();

    for (const { id, type, role = '', continuous = false } of table) {
      const { TO_OLD_SCALETYPE, TO_OLD_SCALEROLE } = ScaleMapping;
      feeds.set(id, {
        feedingType: type,
        scaleType: TO_OLD_SCALETYPE[role],
        role: TO_OLD_SCALEROLE[role],
        continuous,
      });
      ranks.set(id, rankOf(role));
    }
    const ordered = bindings
      .filter(({ feed }) => feeds.has(feed) && !isForbiddenName(feed))
      .sort((a, b) => ranks.get(a.feed)! - ranks.get(b.feed)!);
    const feedsOf = (type: string) =>
      ordered
        .filter((binding) => typeOf(binding, feeds.get(binding.feed)!) === type)
        .map(({ feed }) => feed);

    return {
      bindings: ordered,
      feeds,
      dimensions: feedsOf('Dimension'),
      measures: feedsOf('Measure'),
    };
  },

  /** Throws, as a text, where the bindings do not fit the data. */
  parseDataWithBindingInformation(
    dataset: ChartDataset,
    givenBindings: readonly ChartBinding[],
    { chartType, family, feeds, groupOption }: ChartKind,
    givenOptions?: DataModelOptions,
  ): DataModel {
    const chain =
      ChainRegistry.getChain(family) ??
      FunctionUtils.error('No chain binds the family "{0}".', family);
    const { table, bindings } = asFlatTable(dataset, givenBindings, feeds);
    const seriesType = SERIES_TYPES.find(([pattern]) => pattern.test(chartType))?.[1];
    const axes = bindingValidationUtil.getValueAxisBindings(bindings);
    const isSplit = /xyy|tyy/.test(family) || (family.includes('combex') && axes.length > 1);
    const options = {
      ...givenOptions,
      isTrellis: chartType.includes('trellis'),
      allBinding: isSplit ? bindings : undefined,
    };
    const run = (group: readonly ChartBinding[]) =>
      runChain(
        chain,
        { table, groupOption, options, ...BindingManager.setBindings(group, feeds) },
        seriesType,
      );

    const needsMeasureNames = isSplit
      ? !family.includes('talmeer')
      : /timeseries_.*combination/.test(chartType);
    if (needsMeasureNames && !Bindings.spannedFeeds(bindings)) {
      refuse('IDS_ERROR_INVALID_BINDING', 'the measure names are not bound.');
    }

    const results = isSplit
      ? ValueAxes.split(bindings, family).map(run).map(ValueAxes.renameColor).reduce(ValueAxes.join)
      : run(bindings);
    if (axes.length === 1 && axes[0] === 'valueAxis2') {
      ValueAxes.renameColor(results);
    }
    if (!results.color && !results.color2 && feeds.some(({ role }) => role === 'mark.color')) {
      // marks take their colour from this feed's scale, so an unbound one has one empty tuple
      results.color = { metaData: [], values: [], rowArray: [[]] };
    }
    results.chartType = chartType;
    return new DataModel(
      results,
      dataset,
      bindings.map(({ feed }) => feed),
    );
  },
};

/** Trellis and frame come first, then the axes, then what tells series apart. */
function rankOf(role: string): number {
  if (role.includes('layout')) {
    return 1;
  }
  return /trellis|frame/.test(role) ? 0 : 2;
}

/** Patterns and waterfall types are dimensions when they come from a field, and else nothing to read. */
function typeOf({ feed, source }: ChartBinding, { feedingType }: FeedRecord): string | undefined {
  if (feed.includes('pattern') || feed === 'waterfallType') {
    return typeof source?.[0] === 'string' ? 'Dimension' : undefined;
  }
  return feedingType;
}

function asFlatTable(
  dataset: ChartDataset,
  bindings: readonly ChartBinding[],
  feeds: FeedTable,
): { table: FlatTableDataset; bindings: readonly ChartBinding[] } {
  if (dataset._FlatTableD) {
    return { table: dataset._FlatTableD, bindings };
  }
  return flattenCrosstable(dataset._CrosstableD ?? refuse('IDS_ERROR_WRONG_TYPE'), bindings, feeds);
}

export default BindingManager;
