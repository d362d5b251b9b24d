/**
 * What a chart that is only wanted as a picture may hold. An answer can have any number of rows, and the
 * app waits for the picture on the one thread of a phone. A chart in a document has a limit only for the places
 * that no row fills.
 */
import type { BindingResults, DimensionResult, SeriesList } from '../chartmodel/types.ts';
import LangManager from '../common/lang/LangManager.ts';
import Surface from '../common/svg/Surface.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import type { PassInput } from './ChainRegistry.ts';

/** Also of series, each of which has a place in the legend. */
const MAX_POINTS = 20_000;
/** Of the places for points, most of which are empty where there are so many. */
const MAX_PLACES = 1_000_000;
/**
 * In a document. Where no two rows share a member, their square is empty: 60 KB of them would hold the page for good in
 * a heat map, which draws each empty cell, and 600 KB in other charts.
 */
const MAX_EMPTY_CELLS = 100_000;
const MAX_EMPTY_PLACES = 50_000_000;

const sizeLimits = {
  /** Before any series is made. Members that hardly ever meet have many more places than points. */
  checkDimensions({ dimensions = [], ...results }: BindingResults, { feeds, table }: PassInput) {
    const countMembers = (feed: string) => (results[feed] as DimensionResult).rowArray.length || 1;
    const countPlaces = (among: string[]) =>
      among.reduce((count, feed) => count * countMembers(feed), 1);
    const isLayout = (feed: string) => feeds.get(feed)?.role === 'layout';
    const tellingSeries = dimensions.filter((feed) => !isLayout(feed));
    const rows = table._data.length;

    if (
      countPlaces(dimensions.filter(isLayout)) - rows > MAX_EMPTY_CELLS ||
      countPlaces(dimensions) - rows > MAX_EMPTY_PLACES
    ) {
      FunctionUtils.error(LangManager.get('IDS_ERROR_TOO_MANY_PLACES'));
    }
    refuseIf(
      Math.max(countPlaces(tellingSeries), ...dimensions.map(countMembers)) > MAX_POINTS ||
        countPlaces(dimensions) > MAX_PLACES,
    );
  },

  checkSeries({ series }: BindingResults): void {
    const all = Array.isArray(series) ? (series as SeriesList) : [];
    const count = all.reduce((sum, items) => sum + items.filter(Boolean).length, 0);

    refuseIf(count > MAX_POINTS);
  },
};

export default sizeLimits;

function refuseIf(isTooMuch: boolean): void {
  if (isTooMuch && Surface.isSketch()) {
    FunctionUtils.error(LangManager.get('IDS_ERROR_TOO_MANY_POINTS'), MAX_POINTS);
  }
}
