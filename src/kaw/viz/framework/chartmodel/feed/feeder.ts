/*
 * Matches the axes and measure groups of a dataset with feeds, and remembers which feed took
 * which. Feeds are built first, then filled by position or by explicit entries, and both ways end
 * in the same check of the limits. Beside the items inside each feed, two lists and the binding
 * flags record the assignments for later lookups. These are indexed from 0, while definitions and
 * bindings count from 1.
 */
import LangManager from '../../common/lang/LangManager.ts';
import FunctionUtils from '../../common/util/FunctionUtils.ts';
import refuse from '../../common/util/refuse.ts';
import type CrosstableDataset from '../CrosstableDataset.ts';
import DimensionLabels from '../description/DimensionLabels.ts';
import Feed, { type CrosstableFeedDefinition } from './Feed.ts';

export interface FeedingEntry {
  feedId?: string;
  /** The indexes are counted from 1. */
  binding?: readonly { type?: string; index?: number }[];
}

export type { Feeding };

/**
 * Gives the axes and measure groups of a cross table to the feeds of a chart type, as the entries say
 * or, without any, by the indexes of the definitions. The first broken limit is refused.
 */
function feeder(
  definitions: readonly CrosstableFeedDefinition[] | null | undefined,
  dataset?: CrosstableDataset | null,
  entries?: readonly FeedingEntry[] | null,
): Feeding {
  const feeding = new Feeding(Array.isArray(definitions) ? definitions : []);
  if (dataset) {
    // Without a dataset the feeds stay empty and their minimums are not checked.
    feeding.init(dataset, entries);
  }
  return feeding;
}

/** Which feed has which part of a cross table. */
class Feeding {
  private readonly _feeds: Feed[];
  /**
   * Both lists can have gaps, where a position has no feed.
   */
  private readonly _axisFeeds: Feed[] = [];
  private readonly _groupFeeds: Feed[] = [];
  private readonly _bindingFlags: boolean[];

  constructor(definitions: readonly CrosstableFeedDefinition[]) {
    this._feeds = definitions.map((definition) => new Feed(definition));
    // One flag for each dimension feed, all false until an axis is given.
    this._bindingFlags = this._feeds.filter((feed) => feed.type() === 'Dimension').map(() => false);
  }

  init(dataset: CrosstableDataset, entries?: readonly FeedingEntry[] | null): void {
    // Only absent entries lead to feeding by index. An empty list feeds nothing, yet still goes
    // through the check below, so a feed with a minimum of 1 is then refused.
    if (!entries) {
      this._feedByIndex(dataset);
    }
    for (const { feedId, binding } of entries ?? []) {
      const feed =
        this.findFeed(feedId || refuse('IDS_ERROR_NO_FEED_ID')) ??
        refuse('IDS_ERROR_INVALID_FEEDING_NUMBER', feedId);
      for (const { type, index = 0 } of binding ?? []) {
        this._feedItem(dataset, feed, type, index);
      }
    }
    this.checkValid();
  }

  checkValid(): void {
    for (const feed of this._feeds) {
      feed.checkValid();
    }
  }

  getFeeds(): Feed[] {
    return this._feeds;
  }

  findFeed(id: string): Feed | undefined {
    // Where definitions share an id, the last one wins.
    return this._feeds.findLast((feed) => feed.feedId() === id);
  }

  getAnalysisAxisIndex(feed: Feed): number | undefined {
    return positionOf(feed, this._axisFeeds);
  }

  getMeasureValuesGroupIndex(feed: Feed): number | undefined {
    return positionOf(feed, this._groupFeeds);
  }

  getMeasureValuesGroupFeeds(): Feed[] {
    return this._groupFeeds;
  }

  /** For each axis index of the definitions, whether its feed has been given an axis. */
  getBindingInfo(): boolean[] {
    return this._bindingFlags;
  }

  private _feedByIndex(dataset: CrosstableDataset): void {
    // The first feed of the type whose index fits is taken: position 0 looks for index 1. A
    // definition without an index matches nothing here.
    const feedOf = (type: string, position: number) =>
      this._feeds.find((feed) => feed.type() === type && feed.getIndex() === position + 1);

    for (let position = 0; position < dataset.getAnalysisAxisCount(); position++) {
      const feed = feedOf('Dimension', position);
      const axis = dataset.getAnalysisAxisByIdx(position);
      if (feed && axis) {
        // Room is not checked at this point; `checkValid` compares the count with the maximum once
        // all is fed.
        feed.addData(axis);
        this._axisFeeds[position] = feed;
        this._bindingFlags[position] = true;
      }
    }
    for (let position = 0; position < dataset.getMeasureValuesGroupCount(); position++) {
      const feed = feedOf('Measure', position);
      const group = dataset.getMeasureValuesGroupByIdx(position);
      // The feed takes its place in the list even when the dataset answers no group for the
      // position.
      if (feed) {
        this._groupFeeds[position] = feed;
      }
      if (group) {
        feed?.addData(group);
      }
    }
  }

  private _feedItem(
    dataset: CrosstableDataset,
    feed: Feed,
    type: string | undefined,
    index: number,
  ): void {
    const id = feed.feedId();
    // The feed's own index from its definition, or the binding's index where it has none, counted
    // from 0.
    const ownPosition = (feed.getIndex() ?? index) - 1;

    switch (type) {
      case 'analysisAxis':
        feed.addData(
          dataset.getAnalysisAxisByIdx(index - 1) ?? refuse('IDS_ERROR_NO_AXIS', index, id),
          true,
        );
        // The axis list goes by the dataset's position, the flags by the feed's own. When a feed
        // with `aaIndex` 2 is bound to axis 1, `_axisFeeds[0]` and `_bindingFlags[1]` are set.
        this._axisFeeds[index - 1] = feed;
        this._bindingFlags[ownPosition] = true;
        break;
      case 'measureValuesGroup':
        feed.addData(
          dataset.getMeasureValuesGroupByIdx(index - 1) ??
            refuse('IDS_ERROR_NOT_FIND_MEASURE_GROUP', index, id),
          true,
        );
        // Unlike axes, groups are listed by the feed's own index, so several groups bound to one
        // feed share a single place.
        this._groupFeeds[ownPosition] = feed;
        break;
      case 'measureNamesDimension':
        if ((feed.definition.acceptMND ?? 0) < 0) {
          FunctionUtils.error(
            `${LangManager.get('IDS_ERROR_NOT_ACCEPT')} MeasureNamesDimension ${id} ${LangManager.get('IDS_FEED')}`,
          );
        }
        // Empty labels serve as a marker: `hasMNDFeeded` looks only for their type. They count
        // towards the feed's maximum but enter neither list, and the binding's index is not used.
        feed.addData(new DimensionLabels('', type, []), true);
        break;
      default:
        refuse(
          'IDS_ERROR_INVALID_BINDING',
          `"${id}" is fed something that a cross table does not have.`,
        );
    }
  }
}

function positionOf(feed: Feed, feeds: readonly Feed[]): number | undefined {
  // A feed that has several axes answers the first: with axes 1 and 3 it is 0. One that is not in
  // the list gives undefined, not -1.
  const position = feeds.indexOf(feed);
  return position < 0 ? undefined : position;
}

export default feeder;
