import DataUtils from '../../common/util/DataUtils.ts';
import type {
  BindingResults,
  DataContext,
  FeedResult,
  FieldMetadata,
  Series,
  SeriesItem,
} from '../types.ts';

/** How the context of a data point comes from its item, for each kind of chart. */

export interface ItemSource {
  results: BindingResults;
  item: SeriesItem;
  /** The item's position in its series. */
  position: number;
  series: Series;
}

/** Feed results by feed id, among other things. */
export type Feeds = object;

const AXIS_FEEDS = ['valueAxis', 'valueAxis2', 'variance1', 'variance2'];
const BULLET_FEEDS = [
  'actualValues',
  'additionalValues',
  'targetValues',
  'forecastValues',
] as const;

const builders = {
  /** Writes an item's value of a feed: a list field by field, anything else to the first field. */
  writeFeed(context: DataContext, feeds: Feeds, feed: string, value: unknown): void {
    const fields = fieldsOf(feeds, feed);
    const values = Array.isArray(value) ? value : [value];

    for (let index = 0; index < fields.length && index < values.length; index++) {
      writeField(context, fields[index], values[index]);
    }
  },

  /** Every feed that the item holds. One value of a feed with several measures is the named one's. */
  basic(
    results: Feeds,
    item: object,
    context: DataContext,
    skipped: readonly string[] = [],
  ): DataContext {
    const values = item as SeriesItem;
    let unnamed: string | undefined;

    for (const feed of Object.keys(item)) {
      const { length } = fieldsOf(results, feed);
      if (length === 0 || feed === 'context' || skipped.includes(feed)) {
        continue;
      }
      if (length === 1 || Array.isArray(values[feed])) {
        builders.writeFeed(context, results, feed, values[feed]);
      } else {
        unnamed = feed;
      }
    }
    if (unnamed && context.measureNames) {
      writeMeasure(context, context.measureNames, values[unnamed]);
    }
    return writeContextFields(context, results, values);
  },

  plain({ results, item }: ItemSource): DataContext {
    return builders.basic(results, item, {});
  },

  pie(source: ItemSource): DataContext {
    return nameMeasure(builders.plain(source), source, ['size']);
  },

  xy(source: ItemSource): DataContext {
    return nameMeasure(dimensionsOf(source), source, AXIS_FEEDS);
  },

  waterfall(source: ItemSource): DataContext {
    const { waterfallType, isCumulative } = source.item;
    return {
      ...(waterfallType && { Type: DataUtils.getDimensionValue(waterfallType.at(-1)) }),
      ...(isCumulative !== undefined && { isCumulative }),
      ...(source.results.timeAxis ? builders.time(source) : builders.xy(source)),
    };
  },

  /** The first axis gives the height and names the measure; the second gives the width. */
  mekko(source: ItemSource): DataContext {
    const { results, item } = source;
    if ((item.valueAxis ?? item.valueAxis2 ?? null) === null) {
      return {};
    }
    const context = dimensionsOf(source);
    const isNamed = Boolean(context.measureNames);

    nameMeasure(context, source, ['valueAxis']);
    if (!isNamed && 'valueAxis2' in item && results.valueAxis2?.metaData.length === 1) {
      builders.writeFeed(context, results, 'valueAxis2', item.valueAxis2);
    }
    const shown = context.measureNames && context[context.measureNames];
    if (
      results.seriesType === 'percentage' &&
      typeof shown === 'object' &&
      shown &&
      'value' in shown
    ) {
      writeMeasure(context, context.measureNames!, shown.value);
    }
    return context;
  },

  /** Context fields stay as the dataset gave them. */
  time(source: ItemSource): DataContext {
    const { results, item } = source;
    const context: DataContext = {};

    for (const feed of results.dimensions ?? []) {
      if (feed in item) {
        builders.writeFeed(context, results, feed, item[feed]);
      }
    }
    nameMeasure(context, source, results.measures?.toReversed() ?? []);
    return writeContextFields(context, results, item, true);
  },

  /** Of each value feed the measure at the position of the series' actual measure. */
  bullet({ results, item, position, series }: ItemSource): DataContext {
    const context: DataContext = {};

    if (results.categoryAxis) {
      builders.writeFeed(context, results, 'categoryAxis', results.categoryAxis.rowArray[position]);
    } else {
      builders.writeFeed(context, results, 'timeAxis', item.timeAxis);
    }
    builders.writeFeed(context, results, 'color', item.color);
    for (const feed of BULLET_FEEDS) {
      const field = results[feed]?.metaData[series.spec?.mndIdx ?? 0];
      if (field) {
        writeField(context, field, item[feed]);
      }
    }
    return writeContextFields(context, results, item);
  },

  /** What the item holds of the additional information, or undefined. */
  addition(results: BindingResults, item: SeriesItem): DataContext | undefined {
    if (!item.addition) {
      return undefined;
    }
    const addition: DataContext = {};
    builders.writeFeed(addition, results, 'additionInfo', item.addition);
    return addition;
  },
};

function fieldsOf(feeds: Feeds, feed: string): readonly FieldMetadata[] {
  return (feeds as Record<string, Partial<FeedResult> | undefined>)[feed]?.metaData ?? [];
}

function writeField(context: DataContext, field: FieldMetadata, value: unknown): void {
  DataUtils.setContextValue(context, field.id, value, field.type === 'Measure');
}

function writeMeasure(context: DataContext, id: string, value: unknown): void {
  DataUtils.setContextValue(context, id, value, true);
}

/** The item's feeds without the value axes, then its category. */
function dimensionsOf({ results, item, position }: ItemSource): DataContext {
  const context = builders.basic(results, item, {}, ['valueAxis', 'valueAxis2']);

  for (const [index, field] of fieldsOf(results, 'categoryAxis').entries()) {
    writeField(context, field, results.categoryAxis!.values[index][position]);
  }
  return context;
}

/** Writes the value of the first of the feeds that the item holds, and which measure that is. */
function nameMeasure(
  context: DataContext,
  { results, item }: ItemSource,
  feeds: readonly string[],
): DataContext {
  const feed = feeds.find((id) => id in item);
  const fields = feed ? fieldsOf(results, feed) : [];

  if (!context.measureNames && fields.length === 1) {
    context.measureNames = fields[0].id;
  }
  if (context.measureNames) {
    writeMeasure(context, context.measureNames, feed ? item[feed] : null);
  }
  return context;
}

function writeContextFields(
  context: DataContext,
  results: Feeds,
  item: SeriesItem,
  asGiven?: boolean,
): DataContext {
  for (const [index, field] of item.context ? fieldsOf(results, 'context').entries() : []) {
    const value = item.context![index];
    DataUtils.setContextValue(context, field.id, Array.isArray(value) ? value[0] : value, asGiven);
  }
  return context;
}

export default builders;
