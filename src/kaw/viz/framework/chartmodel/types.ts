/** The records that binding a dataset gives: feed results, series, their items, and contexts. */

import type ModelDataPoint from './ModelDataPoint.ts';

export type PlainValue = string | number | boolean | null;

/** A member with a display text, or a parsed time. */
export interface DimensionObject {
  v?: PlainValue;
  d?: string | null;
  /** Milliseconds or a fiscal quantity, cut to the finest level of the time axis. */
  parsedValue?: number;
}

export type DimensionValue = PlainValue | DimensionObject;

/** A text only for a number that is too large to be kept exactly. */
export type MeasureValue = number | string | null;

/** One combination of a dimension feed: a member for each of the feed's fields. */
export interface Tuple extends Array<DimensionValue> {
  /** The data rows in which it occurs. */
  reference?: number[];
  /** The position of its measure among those of the measure-names field; null without that field. */
  mndIndex?: number | null;
}

/**
 * What identifies and describes a data point, by field id. A display text stands under id + ".d", a
 * parsed time under id + ".parsedValue", and "measureNames" is the id of the measure that is shown.
 */
export interface DataContext {
  measureNames?: string;
  [key: string]: unknown;
}

export interface FieldMetadata {
  id: string;
  name?: string;
  type?: 'Dimension' | 'Measure';
  dataType?: string;
  showInTooltip?: boolean;
  formatString?: string;
  min?: number | null;
  max?: number | null;
  hidden?: boolean;
  unit?: string;
  /** Only of the field "measureNames": the measures that it stands for. */
  values?: { id: string; name?: string }[];
}

export interface DimensionResult {
  metaData: FieldMetadata[];
  /** The tuples transposed: one list for each field. */
  values: DimensionValue[][];
  rowArray: Tuple[];
}

/** Lists nested by the positions of the dimension feeds' tuples; a gap is a combination not met. */
export type Placed<T> = (T | Placed<T> | undefined)[];

export interface MeasureResult {
  metaData: FieldMetadata[];
  /** Outermost first: trellis or frame, category, colour, shape. On a time axis one list a row. */
  values: Placed<MeasureValue>;
  /** [minimum, maximum] for each measure; both undefined for a measure without any value. */
  range: ValueRange[];
  /** For each category the sum of its positive values, or without any of its negative ones. */
  categorySum?: number[];
  /** Of a trellis: the category sums of each cell, by row and column. */
  cellSums?: number[][][];
  /** Of a pie: the sum of the values that have a slice. */
  totalSum?: number;
  /** By `mndIndex`, 0 without one: the range of the values in the series of that measure. */
  lineRawRange?: ValueRange[];
  /** Of a bullet chart: the range that its value feeds share. */
  minValue?: number;
  maxValue?: number;
  maximizedDomain?: [number, number] | null;
}

export type ValueRange = [number, number] | [undefined, undefined];

/** The context fields of a dataset: `values` has one list of placed values for each. */
export interface ContextResult {
  metaData: FieldMetadata[];
  values: Placed<DimensionValue>[];
}

export type FeedResult = DimensionResult | MeasureResult | ContextResult;

export type MeasureFeedId =
  | 'valueAxis'
  | 'valueAxis2'
  | 'size'
  | 'bubbleWidth'
  | 'weight'
  | 'actualValues'
  | 'additionalValues'
  | 'targetValues'
  | 'forecastValues'
  | 'variance1'
  | 'variance2';

/** "color" is a measure feed in tree maps and heat maps. */
export type DimensionFeedId =
  | 'categoryAxis'
  | 'categoryAxis2'
  | 'timeAxis'
  | 'color'
  | 'color2'
  | 'shape'
  | 'title'
  | 'dataFrame'
  | 'waterfallType'
  | 'trellisRow'
  | 'trellisColumn';

/** What one mark shows, by feed id. Tuples are those of the feed results, never copies. */
export interface SeriesItem
  extends Partial<Record<MeasureFeedId, MeasureValue>>,
    Partial<Record<DimensionFeedId, Tuple>> {
  /** One value for each context field. */
  context?: DimensionValue[];
  /** One value for each field of additional information. */
  addition?: DimensionValue[];
  /** A placeholder for a gap; it gets no data point. */
  isNullValue?: boolean;
  /** A line breaks here. */
  _break?: boolean;
  /** It has no value, and is there for its time alone. */
  ignore?: boolean;
  dp?: ModelDataPoint;
  [member: string]: unknown;
}

/** The items by category position, with gaps; on a time axis in the order of time. */
export interface Series extends Array<SeriesItem | undefined> {
  /** The ids of the measure feeds that it shows. */
  measureMeta?: string[];
  /** Its tuple of each feed that tells series apart. */
  seriesMeta?: Record<string, Tuple>;
  /** Its measure feed, and the position of its measure there. */
  spec?: { mndKey?: string; mndIdx?: number };
  trellisRow?: Tuple;
  trellisColumn?: Tuple;
  /** Such a series is not drawn. */
  isEmpty?: boolean;
  /** Its index among all series, the empty ones included. */
  rIndex?: number;
  /** Written for combination charts: its context, and how it is drawn. */
  data?: DataContext;
  settings?: { type?: string; stack?: string; group?: string; [member: string]: unknown };
}

export type SeriesList = Series[];

/** By trellis row, then trellis column. */
export type TrellisSeries = SeriesList[][];

export interface TreeNode {
  title: DimensionValue;
  weight?: MeasureValue;
  color?: MeasureValue;
  context?: DimensionValue[];
  children?: TreeNodes;
  dp?: ModelDataPoint;
}

/** A record without prototype, keyed by the members' values. */
export type TreeNodes = Record<string, TreeNode>;

export type SeriesType = 'bullet' | 'percentage' | 'yy';

export interface BindingResults
  extends Partial<Record<MeasureFeedId, MeasureResult>>,
    Partial<Record<DimensionFeedId, DimensionResult>> {
  context?: ContextResult;
  additionInfo?: ContextResult;
  series?: SeriesList | TrellisSeries | TreeNodes;
  /** For each series its members by field id; null for a series without items. */
  seriesContext?: (DataContext | null)[];
  /** With a data frame: the series and the sums of each frame. */
  allSeries?: SeriesList[];
  allCategorySum?: number[][];
  allCategorySum2?: number[][];
  allTotalSum?: number[];
  seriesType?: SeriesType;
  chartType?: string;
  /** The ids of the bound feeds of either kind. */
  dimensions?: string[];
  measures?: string[];
  [feed: string]: unknown;
}

/** By id; as ids are whole numbers, the record lists them in ascending order. */
export type DataPoints = Record<number, ModelDataPoint>;
