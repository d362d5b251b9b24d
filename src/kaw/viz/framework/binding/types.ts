/** The records that say how the fields of a dataset are bound to the feeds of a chart type. */

import type { MeasureValue, Placed } from '../chartmodel/types.ts';
import type { WeekConfig } from '../common/util/TimeUtil.ts';
import type PropertyManager from '../property/PropertyManager.ts';

/** Stands for a dimension whose members are the measures of the listed feeds. */
export interface MeasureNamesItem {
  measureNames: readonly string[];
}

export interface CrosstableItem {
  type: 'analysisAxis' | 'measureValuesGroup' | 'measureNamesDimension';
  /** Counted from 1. */
  index?: number;
}

/** A text is a field id. */
export type SourceItem = string | MeasureNamesItem | CrosstableItem;

export interface ChartBinding {
  feed: string;
  source: readonly SourceItem[];
}

export interface ChartFeedDefinition {
  id: string;
  /** The key of its display name. */
  name?: string;
  type: 'Dimension' | 'Measure';
  min?: number;
  max?: number;
  /** A group and a kind, such as "layout.category"; it decides on the feed's scale. */
  role?: string;
  /** Whether it takes the measure names; "exclusive" only with one bound feed in `MNDDependency`. */
  acceptMND?: boolean | 'exclusive';
  MNDOnly?: boolean;
  MNDDependency?: string;
  groupId?: string;
  /** Read row by row instead of being grouped. */
  continuous?: boolean;
  sort?: boolean;
  configurable?: boolean;
  description?: string;
}

export type FeedTable = readonly Readonly<ChartFeedDefinition>[];

/** The feed definitions of a chart type by id. */
export type FeedRoles = Record<string, Readonly<ChartFeedDefinition>>;

export interface GroupOption {
  /** Brings equal outer members together. */
  groupData?: boolean;
  respectOrderInGroup?: boolean;
  /** Set when the legend has an order of its own. */
  legendOrder?: unknown;
}

export interface DataModelOptions {
  /** A missing value breaks a line; otherwise the line is drawn across it. */
  breakOnEmptyMeasure?: boolean;
  /** A row without a value is kept on a time axis, with a data point that is ignored. */
  allowEmptyMeasure?: boolean;
  /** The finest level of the time axis, to which times are cut. */
  dataTimeLevel?: string | null;
  /** The chart's properties, when the dataset is fiscal. */
  fiscalObj?: PropertyManager | null;
  showAsUTC?: boolean;
  weekConfig?: WeekConfig | null;
  skipDateChecking?: boolean;
  /** Times are grouped like categories, so that their values can be stacked. */
  isTimeStacked?: boolean;
  isTrellis?: boolean;
  /** All bindings, while those of one value axis are parsed. */
  allBinding?: readonly ChartBinding[];
  /** May change the placed values of a measure feed. */
  funMeasuresCalculator?: (options: object, placement: MeasurePlacement) => void;
}

export interface MeasurePlacement<Value = MeasureValue> {
  /** A value of each measure for every row; rows that land on the same places count as one. */
  measureArray: Value[][];
  /** The values nested by the positions of their tuples. */
  multiArray: Placed<Value>;
}

/** What a bound feed is to the chains and the scales. */
export interface FeedRecord {
  feedingType: ChartFeedDefinition['type'];
  scaleType: string | undefined;
  role: string | undefined;
  continuous: boolean;
}

/** The bindings of one pass, sorted out. */
export interface BindingInformation {
  /** In the order in which they are read, which is that of the levels of the placed values. */
  bindings: ChartBinding[];
  feeds: Map<string, FeedRecord>;
  dimensions: string[];
  measures: string[];
}
