import DataUtils from '../common/util/DataUtils.ts';
import NumberUtils from '../common/util/NumberUtils.ts';
import setMember from '../common/util/setMember.ts';
import builders, { type ItemSource } from './context/builders.ts';
import buildTreePoints from './context/buildTreePoints.ts';
import ModelDataPoint from './ModelDataPoint.ts';
import type {
  BindingResults,
  DataContext,
  DataPoints,
  DimensionValue,
  FieldMetadata,
  Series,
  SeriesItem,
  SeriesList,
  TrellisSeries,
  Tuple,
} from './types.ts';

/** Makes the data points of a chart, and the contexts of its series and legend items. */

/** What a view or a plot has of the data model: the series, and feed results by id. */
export interface SeriesData {
  series?: readonly (readonly (SeriesItem | null | undefined)[] | null | undefined)[] | null;
  valueAxis?: { metaData?: readonly FieldMetadata[] } | null;
}

interface ColorFeed {
  metaData?: readonly FieldMetadata[];
  scale: { getDomain(): readonly unknown[] | null | undefined };
}

interface Builder {
  applies(chartType: string, results: BindingResults): boolean;
  build(source: ItemSource): DataContext;
  /** By default every item that is no placeholder is. */
  isDrawn?(item: SeriesItem): boolean;
}

const LINE_FEEDS = ['color', 'color2', 'trellisColumn', 'trellisRow'];

/** The first that applies builds the contexts. */
const BUILDERS: Builder[] = [
  {
    applies: (_type, { seriesType }) => seriesType === 'bullet',
    build: builders.bullet,
    isDrawn: (item) =>
      ![item.actualValues, item.additionalValues, item.targetValues, item.forecastValues].every(
        NumberUtils.isNoValue,
      ),
  },
  { applies: (type) => type.includes('mekko'), build: builders.mekko },
  { applies: (type) => type.includes('waterfall'), build: builders.waterfall },
  {
    applies: (_type, results) =>
      Boolean(results.categoryAxis && (results.valueAxis ?? results.valueAxis2)),
    build: builders.xy,
  },
  {
    applies: (_type, { timeAxis, seriesType }) => Boolean(timeAxis) && seriesType !== 'yy',
    build: builders.time,
  },
  { applies: (type) => /pie|donut/.test(type), build: builders.pie },
  { applies: () => true, build: builders.plain },
];

const ContextBuilder = {
  /**
   * The data points by id, numbered series by series. An item keeps its point from build to build, and
   * with `readdress` that point is told where it stands now. Contexts are built when first read.
   */
  build(results: BindingResults, readdress?: boolean): DataPoints {
    const { series: all = [], chartType = '' } = results;
    if (!Array.isArray(all)) {
      return buildTreePoints(results, all);
    }
    const { build, isDrawn } = BUILDERS.find(({ applies }) => applies(chartType, results))!;
    const points: DataPoints = {};

    forEachSeries(all, [], (series, above) => {
      series.forEach((item, position) => {
        if (!item || item.isNullValue || isDrawn?.(item) === false) {
          return;
        }
        if (!item.dp) {
          item.dp = new ModelDataPoint(
            () => build({ results, item, position, series }),
            [position, ...above],
          );
          item.dp._break = item._break;
          item.dp.ignore = item.ignore === true;
          item.dp.additionCtx(builders.addition(results, item));
        } else if (readdress) {
          item.dp.setAddress([position, ...above]);
        }
        points[item.dp.id] = item.dp;
      });
    });
    return points;
  },

  /** The context of anything that holds values by feed id, such as the `seriesMeta` of a series. */
  buildBasic(results: BindingResults, item: object, context: DataContext = {}): DataContext {
    return builders.basic(results, item, context);
  },

  /** What each legend item selects: one context for each entry of the scale's domain. */
  getBindingContext(
    { metaData = [], scale }: ColorFeed,
    measureIds?: Readonly<Record<string, string>> | null,
  ): (DataContext | string)[] {
    return (scale.getDomain() ?? []).map((entry) => {
      if (typeof entry === 'string') {
        return entry;
      }
      const context: DataContext = {};

      for (const [index, member] of ([entry].flat() as DimensionValue[])
        .slice(0, metaData.length)
        .entries()) {
        const { id } = metaData[index];
        setMember(context, id, DataUtils.getDimensionValue(member));
        if (!DataUtils.isPlainValue(member)) {
          context[id + DataUtils.DIMENSION_DISPLAYNAME_SUFFIX] = member.d;
        }
      }
      if (context.measureNames && measureIds && Object.hasOwn(measureIds, context.measureNames)) {
        context.measureNamesId = measureIds[context.measureNames];
      }
      return context;
    });
  },

  /** The members of a series in these feeds; null when none of its items holds one of them. */
  buildSeriesContext(
    data: SeriesData,
    seriesIndex: number,
    feeds: readonly string[],
  ): DataContext | null {
    const item = firstItemWith(data, seriesIndex, feeds);
    if (!item) {
      return null;
    }
    const context: DataContext = {};
    for (const feed of feeds.filter((id) => id in item)) {
      builders.writeFeed(context, data, feed, item[feed]);
    }
    return context;
  },

  /** As `buildSeriesContext`, by default over colour and trellis; a lone measure is always named. */
  buildSeriesLineContext(
    data: SeriesData,
    seriesIndex: number,
    feeds: readonly string[] = LINE_FEEDS,
  ): DataContext | null {
    const context = ContextBuilder.buildSeriesContext(data, seriesIndex, feeds);
    const measures = data.valueAxis?.metaData;

    return measures?.length === 1 && !context?.measureNames
      ? { ...context, measureNames: measures[0].id }
      : context;
  },

  /** The first of the feeds that the series has, and its tuple there. */
  getSeriesScaleInfo(
    data: SeriesData,
    seriesIndex: number,
    feeds: readonly string[],
  ): { domain: Tuple; field: string } | null {
    const item = firstItemWith(data, seriesIndex, feeds);
    const field = item && feeds.find((id) => id in item);
    return field ? { domain: item[field] as Tuple, field } : null;
  },
};

/** Visits the innermost lists, each with its address. */
function forEachSeries(
  list: Series | SeriesList | SeriesList[] | TrellisSeries,
  above: number[],
  visit: (series: Series, above: number[]) => void,
): void {
  if (!Array.isArray(list[0])) {
    visit(list as Series, above);
    return;
  }
  for (const [index, entry] of (list as SeriesList).entries()) {
    forEachSeries(entry ?? [], [index, ...above], visit);
  }
}

function firstItemWith(
  data: SeriesData,
  seriesIndex: number,
  feeds: readonly string[],
): SeriesItem | undefined {
  return (
    data.series?.[seriesIndex]?.find((item) => item && feeds.some((feed) => feed in item)) ??
    undefined
  );
}

export default ContextBuilder;
