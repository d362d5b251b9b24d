/** The records that say how the fields of a dataset are bound to the feeds of a chart type. */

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
  weekConfig?: { minDays?: number; firstDayOfWeek?: number; [setting: string]: unknown };
  skipDateChecking?: boolean;
  /** Times are grouped like categories, so that their values can be stacked. */
  isTimeStacked?: boolean;
  isTrellis?: boolean;
  /** All bindings, while those of one value axis are parsed. */
  allBinding?: readonly ChartBinding[];
  /** May change the placed values of a measure feed. */
  funMeasuresCalculator?: (options: object, placement: object) => void;
}
