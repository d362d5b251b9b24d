import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';
import ChartConst from '../constants/ChartConst.ts';
import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import feedAdmission from './feedAdmission.ts';
import type { ChartFeedDefinition } from './feedDefinitions.ts';
import feedDefinitions from './feedDefinitions.ts';
import feedLists from './feedLists.ts';
import measureNames from './measureNames.ts';
import trellisFeeds from './trellisFeeds.ts';

/** What the classic engine takes: for each feed the axes and groups of the cross table. */
export interface EngineBinding {
  type: string;
  /** Counted from 1. The names of the measures have none. */
  index?: number;
}

export interface EngineFeed {
  feedId: string;
  binding: EngineBinding[];
}

interface DataSource {
  data(): CrosstableValue | undefined;
}

interface Entry {
  index: number;
  data: readonly { name: string }[];
}

type Feeds = readonly FeedItem[];

const MND: EngineBinding = { type: ChartConst.MEASURE_NAMES_DIMENSION };
const { MultiplierFeedingName, ColumnsFeedingName } = trellisFeeds;

const engineFeeding = {
  /** Binds what the author has fed to the entries of the data that have those names. */
  buildFeedings(type: string, feeds: Feeds, dataset: DataSource): EngineFeed[] {
    const { analysisAxis = [], measureValuesGroup = [] } = dataset.data() ?? {};
    const entries: Record<string, Entry[]> = {
      [ChartConst.ANALYSIS_AXIS]: [...analysisAxis],
      [ChartConst.MEASURE_VALUES_GROUP]: [...measureValuesGroup],
    };
    const values = feedAdmission._getFeedsValuesMap(feeds);
    engineFeeding._adjustMND(feeds, values);

    const needs = (feedDefinitions.getVizFeeds(type) ?? [])
      .filter(({ id }) => values[id]?.length > 0)
      .map((definition) => needOf(definition, values[definition.id]));
    for (const need of needs) {
      need.index = engineFeeding._findBindingIndex(entries[need.type], need.names);
    }
    // data may have lost fields since they were fed
    for (const need of needs) {
      need.index ??= takeEntry(
        entries[need.type],
        ({ data }) => data.length > 0 && data.every(({ name }) => need.names.includes(name)),
      );
    }
    return needs
      .map(({ feedId, type: kind, names, mnd, index }) => {
        // data that names its entries in its own way is bound in its order
        const found = index ?? (names.length > 0 ? entries[kind].shift()?.index : undefined);
        const binding = found === undefined ? [] : [{ type: kind, index: found }];
        return { feedId, binding: withMND(binding, mnd) };
      })
      .filter(({ binding }) => binding.length > 0);
  },

  /** Placeholders stand for whatever the type needs, and for what has been fed. */
  buildFeedingsWithFakeData(type: string, feeds: Feeds, dataset: DataSource): EngineFeed[] {
    const { analysisAxis = [], measureValuesGroup = [] } = dataset.data() ?? {};
    const rest = {
      [FeedItemType.DIMENSION]: analysisAxis.map(({ index }) => index),
      [FeedItemType.MEASURE]: measureValuesGroup.map(({ index }) => index),
    } as Record<string, number[]>;
    const fed = feedAdmission._getFeedsValuesMap(feeds);
    const definitions = feedDefinitions.getVizFeeds(type) ?? [];
    const wanted = [
      ...definitions.filter(({ min = 0 }) => min > 0),
      ...definitions.filter(({ id, min = 0 }) => !(min > 0) && fed[id]?.length > 0),
    ];

    return wanted.flatMap(({ id, type: kind }) => {
      const index = rest[String(kind)]?.shift();
      const bindingType =
        kind === FeedItemType.MEASURE ? ChartConst.MEASURE_VALUES_GROUP : ChartConst.ANALYSIS_AXIS;
      return index === undefined ? [] : [{ feedId: id, binding: [{ type: bindingType, index }] }];
    });
  },

  /** Gives the names of the measures to the feed that still needs something, and answers the feeding. */
  buildMNDFeedings<Given extends EngineFeed[] | null | undefined>(
    feeding: Given,
    type: string,
  ): Given {
    const candidate = feeding
      ? (feedDefinitions.getVizFeeds(type) ?? []).findLast(({ id, min = 0, acceptMND }) => {
          const own = feeding.find(({ feedId }) => feedId === id);
          return feedDefinitions.canAcceptMND(acceptMND) && (own?.binding.length ?? 0) < min;
        })
      : undefined;

    if (feeding && candidate) {
      const own = feeding.find(({ feedId }) => feedId === candidate.id);
      if (own) {
        own.binding.push({ ...MND });
      } else {
        feeding.push({ feedId: candidate.id, binding: [{ ...MND }] });
      }
    }
    return feeding;
  },

  /** Among rows and columns the names of the measures can only come first or last. */
  _adjustMND(feeds: Feeds, values: Record<string, AnalysisObject[]>): void {
    const joined = values[MultiplierFeedingName];
    const columns = engineFeeding.getNumberOfDimensionsInColumn(feeds);
    const rows = (joined?.length ?? 0) - columns;
    const index = measureNames.indexOfMNDInValues(joined);

    if (joined && columns > 0 && rows > 0 && index > 0 && index < joined.length - 1) {
      const [names] = joined.splice(index, 1);
      joined.splice(index < rows ? 0 : joined.length, 0, names);
    }
  },

  getNumberOfDimensionsInColumn: (feeds: Feeds): number =>
    (feedLists.getFeed(feeds, ColumnsFeedingName)?.values() ?? []).reduce(
      (count, value) =>
        count + (value.type() === AnalyticalType.HIERARCHY ? value.shownLevels().length : 1),
      0,
    ),

  /** The index of the entry that has just these names. The entry leaves the list, so it is bound once. */
  _findBindingIndex(entries: Entry[], names: readonly string[]): number | undefined {
    return takeEntry(
      entries,
      ({ data }) =>
        data.length === names.length && data.every(({ name }, index) => name === names[index]),
    );
  },

  /** Whether hierarchies go with all levels down to the selected one. */
  _useFullHierarchies(
    feedId: string,
    { maxStackedDims }: ChartFeedDefinition,
    values: readonly AnalysisObject[],
  ): boolean {
    if (feedId === feedDefinitions.geoFeeds.id) {
      return false;
    }
    const count = values.reduce((sum, value) => {
      const isDimension = value.type() === AnalyticalType.DIMENSION;
      return sum + (isDimension ? 1 : value.shownLevels().length);
    }, 0);
    return typeof maxStackedDims !== 'number' || count <= maxStackedDims;
  },
};

/** The index of the first that fits, which leaves the list. */
function takeEntry(entries: Entry[], fits: (entry: Entry) => boolean): number | undefined {
  const position = entries.findIndex(fits);
  return position < 0 ? undefined : entries.splice(position, 1)[0].index;
}

interface Need {
  feedId: string;
  type: string;
  /** Those that the entry of the data has. */
  names: string[];
  /** Where the names of the measures stand among the values; -1 if they don't. */
  mnd: number;
  index?: number;
}

function needOf(definition: ChartFeedDefinition, values: readonly AnalysisObject[]): Need {
  const isFull = engineFeeding._useFullHierarchies(definition.id, definition, values);
  const isMeasure = definition.type === FeedItemType.MEASURE;

  return {
    feedId: definition.id,
    type: isMeasure ? ChartConst.MEASURE_VALUES_GROUP : ChartConst.ANALYSIS_AXIS,
    names: values.flatMap((value) => {
      switch (value.type()) {
        case AnalyticalType.MND:
          return [];
        case AnalyticalType.HIERARCHY:
          return (isFull ? value.shownLevels() : value.shownLevels().slice(-1)).map((level) =>
            level.name(),
          );
        default:
          return value.name();
      }
    }),
    mnd: measureNames.indexOfMNDInValues(values),
  };
}

function withMND(binding: EngineBinding[], position: number): EngineBinding[] {
  if (position < 0) {
    return binding;
  }
  return position === 0 ? [{ ...MND }, ...binding] : [...binding, { ...MND }];
}

export default engineFeeding;
