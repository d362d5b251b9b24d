/*
 * Builds the title from the names of the values in the feeds, measures and dimensions apart, each
 * group joined to one phrase. Subtotal feeds and MND values are left out, and a hierarchy goes by
 * its selected level where it has one.
 */
import AnalyticalType from '../../../common/feeds/AnalyticalType.ts';
import type FeedItem from '../../../common/feeds/FeedItem.ts';
import FeedItemType from '../../../common/feeds/FeedItemType.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import Utils from '../../../common/utils/Utils.ts';

const SUBTOTALS: readonly string[] = [FeedItemType.ROW_SUBTOTALS, FeedItemType.COLUMNS_SUBTOTALS];

/** A title such as "Revenue and Cost by Country": what the chart shows, and by what. */
const titleOfFeeds = {
  create(feeds: readonly FeedItem[]): string {
    const shown = feeds.filter((feed) => !SUBTOTALS.includes(feed.id()));
    const namesOf = (isMeasure: boolean) =>
      shown
        .filter((feed) => (feed.type() === FeedItemType.MEASURE) === isMeasure)
        .flatMap((feed) => feed.values() ?? [])
        .filter((value) => value.type() !== AnalyticalType.MND)
        .map((value) => value.selectedHierarchyLevel()?.name() ?? value.name());
    const [measures, dimensions] = [true, false].map((isMeasure) =>
      titleOfFeeds.join(namesOf(isMeasure)),
    );

    // An empty group is an empty string, so the other stands alone; with both empty the title is a
    // single space.
    return measures && dimensions
      ? Utils.substitute(LangManager.get('VIZ_CHART_TITLE_TEXT_JOIN_BY'), measures, dimensions)
      : measures || dimensions || ' ';
  },

  join(names: readonly string[]): string {
    // Three names A, B, C give "A, B" and "C", joined by the word for and. A single name leaves an
    // empty first part, which the filter removes so that no stray word appears.
    const and = ` ${LangManager.get('VIZ_CHART_TITLE_TEXT_JOIN_AND')} `;
    return [names.slice(0, -1).join(', '), names.at(-1)].filter(Boolean).join(and);
  },
};

export default titleOfFeeds;
