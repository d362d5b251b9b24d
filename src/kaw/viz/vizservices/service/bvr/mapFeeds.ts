/** Carries the fields of one chart type's feeds to those of another that play the same part. */
import type { Feeds, Field, LightWeightFeedItem } from '../../common/feed/types.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedService from '../feed/FeedService.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';

/** The ids of the feeds for categories, series, values and second values. */
type Parts = readonly (string | undefined)[];

/** The kinds of chart whose feeds go by other names. A type is of the first whose mark it has. */
const CATEGORIES: readonly { mark: string; parts: Parts }[] = [
  { mark: 'actualValues', parts: ['categoryAxis', 'color', 'actualValues', 'additionalValues'] },
  { mark: 'timeAxis', parts: ['timeAxis', 'color', 'valueAxis', 'valueAxis2'] },
  { mark: 'categoryAxis2', parts: ['categoryAxis', 'categoryAxis2', 'color'] },
  { mark: 'categoryAxis', parts: ['categoryAxis', 'color', 'valueAxis', 'valueAxis2'] },
  { mark: 'shape', parts: ['color', 'shape', 'valueAxis', 'valueAxis2'] },
  { mark: 'size', parts: ['color', undefined, 'size'] },
  { mark: 'weight', parts: ['title', undefined, 'weight', 'color'] },
];

export interface Mapped {
  feeds: LightWeightFeedItem[];
  /** The fields that have found no place. */
  leftovers: Field[];
}

/** Measures go first, since the measure names need some. */
function mapFeeds(sourceType: string, targetType: string, sourceFeeds: Feeds): Mapped {
  const mapped: Mapped = { feeds: [], leftovers: [] };

  for (const kind of ['Measure', 'Dimension']) {
    for (const feed of sourceFeeds) {
      if (BindingDefUtils.get(sourceType, feed.id)?.type === kind) {
        carry(feed.values, targetType, findTargetId(sourceType, targetType, feed.id), mapped);
      }
    }
  }
  return mapped;
}

export default mapFeeds;

/** By the part that the feed plays where the types are of two kinds, else by its name. */
function findTargetId(sourceType: string, targetType: string, feedId: string): string | undefined {
  const [source, target] = [sourceType, targetType].map(
    (type) => CATEGORIES.find(({ mark }) => BindingDefUtils.has(type, mark))?.parts,
  );
  const id = source?.includes(feedId) && target ? target[source.indexOf(feedId)] : feedId;
  return id && BindingDefUtils.has(targetType, id) ? id : undefined;
}

function carry(fields: Field[], chartType: string, id: string | undefined, mapped: Mapped): void {
  const { feeds, leftovers } = mapped;
  if (!id) {
    leftovers.push(...fields);
    return;
  }

  const values: Field[] = [];
  feeds.push({ id, values });
  for (const field of fields) {
    if (FeedUtils.isMND(field)) {
      // it has named the measure feeds of the other type
      delete field.measureNames;
    }
    (FeedService.addable(chartType, feeds, id, field) ? values : leftovers).push(field);
  }
}
