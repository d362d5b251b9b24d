import type {
  BindingResults,
  DimensionResult,
  DimensionValue,
  MeasureResult,
  MeasureValue,
  Placed,
  Series,
  SeriesItem,
  Tuple,
} from '../../framework/chartmodel/types.ts';
import SeriesContext from './SeriesContext.ts';
import SeriesIterator, { type Combination } from './SeriesIterator.ts';

/** Picks the value of one item from the placed values of a field or feed. */
export type Pick = <Value extends DimensionValue>(values: Placed<Value>) => Value | null;

/** One series in the making. */
export interface SeriesDraft {
  combination: Combination;
  /** The position of its measure in the measure feeds. */
  measure: number;
  /** A new item of this series. The measures are picked like the context fields, unless told otherwise. */
  createItem(pick: Pick, pickMeasure?: Pick): SeriesItem;
  hasValue(item: SeriesItem): boolean;
}

/**
 * Gives the results a series for each combination of these feeds, the empty ones too, so that the index
 * of a series is that of its colour. A measure feed may come last, to give a series for each measure.
 */
function assembleSeries(
  results: BindingResults,
  feeds: readonly string[],
  itemsOf: (draft: SeriesDraft) => Series,
): void {
  const measureFeeds = results.measures ?? [];
  const dimensionFeeds = feeds.filter((feed) => !measureFeeds.includes(feed));
  const iterator = new SeriesIterator(
    feeds.map((feed) => results[feed] as DimensionResult),
    feeds,
  );
  const hasValue = (item: SeriesItem) => measureFeeds.some((feed) => item[feed] !== null);
  const seriesList: Series[] = [];

  for (let next = iterator.next(); next; next = iterator.next()) {
    const combination = next;
    const mndIdx =
      dimensionFeeds.length < feeds.length ? combination.positions.at(-1) : combination.mndIndex;
    const seriesMeta: Record<string, Tuple> = Object.fromEntries(
      combination.data.map(({ key, value }) => [key, value]),
    );
    const series = itemsOf({
      combination,
      measure: mndIdx ?? 0,
      createItem: (pick, pickMeasure = pick) => createItem(results, seriesMeta, pick, pickMeasure),
      hasValue,
    });

    series.measureMeta = [...measureFeeds];
    series.seriesMeta = seriesMeta;
    seriesList.push(
      Object.defineProperty(series, 'spec', { value: { mndKey: measureFeeds[0], mndIdx } }),
    );
  }
  results.series = seriesList;
  results.seriesContext = SeriesContext(seriesList, dimensionFeeds, results);
}

function createItem(
  results: BindingResults,
  tuples: Record<string, Tuple>,
  pick: Pick,
  pickMeasure: Pick,
): SeriesItem {
  const { measures = [], context, additionInfo } = results;
  // not a spread: V8 gives each such copy a hidden class of its own as soon as it gets another member
  const item: SeriesItem = Object.assign({}, tuples);

  for (const feed of measures) {
    item[feed] = pickMeasure<MeasureValue>((results[feed] as MeasureResult).values);
  }
  if (context?.values.length) {
    item.context = context.values.map((values) => pick(values));
  }
  if (additionInfo?.values.length) {
    item.addition = additionInfo.values.map((values) => pick(values));
  }
  return item;
}

export default assembleSeries;
