/*
 * Delivers the data of a feed as columns whose cells carry their value and a context path back to
 * their place. `getFeedValues` picks the way by the feed's type: dimension feeds give labels and
 * perhaps a column of measure names, measure feeds give rows of numbers. The constructor settles
 * two things for all later calls: which feed shows the measure names, and how many members of each
 * axis are delivered. Labels and values are cut by the same limits, so they stay in step.
 */
import type CrosstableDataset from '../../../framework/chartmodel/CrosstableDataset.ts';
import AnalysisAxis from '../../../framework/chartmodel/description/AnalysisAxis.ts';
import type MeasureValues from '../../../framework/chartmodel/description/MeasureValues.ts';
import type Feed from '../../../framework/chartmodel/feed/Feed.ts';
import type { Feeding } from '../../../framework/chartmodel/feed/feeder.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import refuse from '../../../framework/common/util/refuse.ts';
import type { FeedValueCell, LabelColumn, MeasureColumn, ValueCell } from '../types.ts';

/** How many members of the first and of the second axis are delivered. */
type Limits = readonly [first: number, second: number];

/** Turns a cross table and its feeding into the columns of each feed. */
export class BaseDataHandler {
  private readonly _feeder: Feeding;
  private readonly _dataset: CrosstableDataset;
  private readonly _limits: Limits;
  /** Shows the measure names; null when no feed does. */
  private readonly _namesFeed: Feed | null;

  /** With more data points than the maximum, only the first members are delivered. */
  constructor(feeder: Feeding, dataset: CrosstableDataset, maximum = Infinity) {
    this._feeder = feeder;
    this._dataset = dataset;
    this._namesFeed = chooseNamesFeed(feeder.getFeeds());
    this._limits = limitsOf(dataset, maximum);
  }

  /** Null for a feed without data. */
  getFeedValues(feedId: string): LabelColumn[] | MeasureColumn[] | null | undefined {
    // An unknown id is refused, while a known feed without data gives null.
    const feed =
      this._feeder.findFeed(feedId) ?? refuse('IDS_ERROR_NOT_FIND_FEED_DEFINITION', feedId);

    switch (feed.type()) {
      case 'Dimension':
        return this.getDimensionFeedValues(feed);
      case 'Measure':
        return this.getMeasureFeedValues(feed);
      default:
        return undefined;
    }
  }

  getDimensionFeedValues(feed: Feed): LabelColumn[] | null {
    const columns = feed.data().flatMap((item) => {
      if (item instanceof AnalysisAxis) {
        return this._labelColumns(item);
      }
      return item.getType() === 'measureNamesDimension'
        ? this._namesColumn()
        : refuse('IDS_ERROR_WRONG_TYPE');
    });

    // Names that the feeding has placed are among the feed's items and keep their position there.
    // Names placed by `chooseNamesFeed` are not, so their column is put in front.
    if (feed === this._namesFeed && !feed.hasMNDFeeded()) {
      columns.unshift(this._namesColumn());
    }
    return columns.length > 0 ? columns : null;
  }

  getMeasureFeedValues(feed: Feed): MeasureColumn[] | null {
    const group = this._feeder.getMeasureValuesGroupIndex(feed);
    const columns = feed.getMeasureValues().map((measure, position) => ({
      col: toName(measure.getId()),
      rows: this._valueRows(measure, group, position),
    }));
    return columns.length > 0 ? columns : null;
  }

  getMeasureNamesValues(): FeedValueCell[] {
    // A feed with `isNamed` false gives no names but still counts: if the first of two is such a
    // feed, the names of the second have mg 1.
    return this._feeder.getMeasureValuesGroupFeeds().flatMap((feed, mg) =>
      feed.definition.isNamed === false
        ? []
        : feed.getMeasureValues().map((measure, mi) => ({
            val: toName(measure.getId()),
            ctx: { path: { mg, mi } },
          })),
    );
  }

  private _namesColumn(): LabelColumn {
    return {
      col: { val: LangManager.get('IDS_DEFAULTMND') },
      type: 'MND',
      rows: this.getMeasureNamesValues(),
    };
  }

  private _labelColumns(axis: AnalysisAxis): LabelColumn[] {
    // Any axis other than the dataset's first counts as the second.
    const aa = this._dataset.getAnalysisAxisByIdx(0) === axis ? 0 : 1;

    return axis.getDimensionLabels().map((dimension, di) => {
      const infos = dimension.infos();
      // Cutting from the end keeps the indexes, so `dii` still fits the side data in `infos`.
      const members = dimension.getValues().slice(0, this._limits[aa]);

      return {
        col: { val: toName(dimension.getId()) },
        rows: members.map((member, dii) => {
          const cell: FeedValueCell = {
            val: toName(member),
            ctx: { type: 'Dimension', path: { aa, di, dii } },
          };
          if (infos) {
            cell.info = infos[dii];
          }
          return cell;
        }),
      };
    });
  }

  private _valueRows(measure: MeasureValues, mg: number | undefined, mi: number): ValueCell[][] {
    // The first limit cuts the cells within a row, and the second cuts the rows.
    const [columns, rows] = this._limits;
    const infos = measure.infos();
    const source = this._sourceOf(measure);
    // The path says where the feed shows the measure, and the source where the dataset has it. The
    // source is added to a cell just where the two differ.
    const isElsewhere = source.mg !== mg || source.mi !== mi;

    return measure
      .getValues()
      .slice(0, rows)
      .map((values, dii_a2) =>
        values.slice(0, columns).map((value, dii_a1) => {
          const cell: ValueCell = {
            // one that is infinite would leave no room for the others
            val: Number.isFinite(value) ? (value as number) : null,
            ctx: { type: 'Measure', path: { mg, mi, dii_a1, dii_a2 } },
          };
          if (isElsewhere) {
            cell.ctx.source = source;
          }
          if (infos?.[dii_a2]) {
            cell.info = infos[dii_a2][dii_a1];
          }
          return cell;
        }),
      );
  }

  /** A feeding can give groups to other feeds than theirs, or several to one. */
  private _sourceOf(measure: MeasureValues): { mg: number; mi: number } {
    // One entry for each group: the measure's place in it, or -1. The measure has to belong to the
    // dataset. For [-1, 2] the source is mg 1, mi 2.
    const positions = groupsOf(this._dataset).map((measures) => measures.indexOf(measure));
    const mg = positions.findIndex((position) => position >= 0);
    return { mg, mi: positions[mg] };
  }
}

/**
 * Where the feeding has not placed the measure names, they go to the last feed that takes them and is
 * still without data, or, when all have some, to the last that has room.
 */
function chooseNamesFeed(feeds: readonly Feed[]): Feed | null {
  // An undefined `acceptMND` fails the comparison, so such a feed takes no names.
  const takers = feeds.filter((feed) => feed.type() === 'Dimension' && feed.acceptMND()! >= 0);
  const placed = takers.find((feed) => feed.hasMNDFeeded());
  if (placed) {
    return placed;
  }

  // Keyed by `acceptMND`, so of several feeds with the same number the later one replaces the
  // earlier. Full feeds are left out.
  const byOrder = new Map(
    takers
      .filter((feed) => feed.getDataCount() < (feed.max() ?? Infinity))
      .map((feed) => [feed.acceptMND()!, feed]),
  );
  const candidates = [...byOrder.entries()].sort(([a], [b]) => b - a).map(([, feed]) => feed);
  // The highest number comes first. Null is left when no feed takes the names or has room.
  return candidates.find((feed) => !feed.hasFeeded()) ?? candidates[0] ?? null;
}

function limitsOf(dataset: CrosstableDataset, maximum: number): Limits {
  // Written as a negation so that a maximum that is not a number also means no limits.
  if (!(maximum < dataset.getDataPointCount())) {
    return [Infinity, Infinity];
  }
  const measures = groupsOf(dataset).flat();
  // The maximum is divided among the measures and rounded down: 100 points for 2 measures leave 50
  // for each.
  const share = Math.floor(maximum / measures.length);
  // The first row of the first measure tells the size of the first axis, so there has to be at
  // least one.
  const firstMembers = measures[0].getValues()[0].length;

  if (dataset.getAnalysisAxisCount() < 2) {
    return [share, Infinity];
  }
  // With a share of 50, a first axis of 80 members is cut to 50 in a single row, and one of 20
  // stays whole with 2 rows.
  return share < firstMembers ? [share, 1] : [Infinity, Math.floor(share / firstMembers)];
}

function groupsOf(dataset: CrosstableDataset): MeasureValues[][] {
  return Array.from(
    { length: dataset.getMeasureValuesGroupCount() },
    (_, index) => dataset.getMeasureValuesGroupByIdx(index)?.getMeasureValues() ?? [],
  );
}

/**
 * Anything but texts and numbers, such as a missing id or a boolean, becomes null.
 */
function toName(value: unknown): string | number | null {
  return typeof value === 'string' || typeof value === 'number' ? value : null;
}

export default BaseDataHandler;
