/** What passes between the scale manager and the functions that the chart library registers with it. */
import type { FeedRoles } from '../binding/types.ts';
import type { DataModel } from '../chartmodel/DataModel.ts';
import type { FeedResult, SeriesList, SeriesType, Tuple } from '../chartmodel/types.ts';
import type { Runtime } from '../core/Runtime.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type ScaleMapping from './ScaleMapping.ts';

export interface FeedScale {
  getDomain(): unknown[];
  scale(value: unknown): unknown;
  destroy(): void;
}

/** By feed id. */
export type FeedScales = Record<string, FeedScale>;

/** What a feed's scale is built with. */
export interface ScaleOptions {
  /** The key of the processor that builds it. */
  type?: string;
  role?: string;
  /** The path of its settings among the chart's scales. */
  name: string;
  /** Which of the two palettes of a chart with two value axes it takes. */
  colorPaletteNum?: number;
  customerColorPalette?: readonly string[];

  // from the option builders
  allowEqual?: boolean;
  dataTimeLevel?: string | null;
  showAsUTC?: boolean;
  isStacked?: boolean;
  rangeIndex?: number[];
  isDual?: boolean;
  /** The rows of the colour feed. */
  color?: Tuple[] | null;
  colorId?: string;
  /** The colour rows without any value; those of "color2" are counted on from those of "color". */
  noValueIndex?: number[];
  isTrellis?: boolean;
  comboexStackSeries?: boolean;
  isFlexibleStack?: boolean;
  /** Of a bullet chart: the ids of the measures of each value feed. */
  mnds?: Record<string, string[]>;

  // set after the builders have run
  isPaging?: boolean;
  seriesType?: SeriesType;
  series?: SeriesList;
  isGhost?: boolean;
  chartFamily?: string;
  isTime?: boolean;
}

export type RoleTypeMap = (
  mapping: typeof ScaleMapping,
  feeds: FeedRoles,
  model: DataModel,
  feed: string,
) => ScaleOptions;

export type OptionBuilder = (
  options: ScaleOptions,
  model: DataModel,
  runtime: Runtime,
  properties: PropertyManager,
  valueAxes: readonly string[],
  chartType: string,
) => void;

/** Prepares the model for a feed's scale, in place. */
export type DataParser = (model: DataModel, chartType: string, runtime: Runtime) => void;

export type PostProcessor = (scales: FeedScales, properties: PropertyManager) => void;

export type ProcessorArguments<Result = FeedResult> = [
  result: Result,
  name: string,
  settings: PropertyManager,
  properties: PropertyManager,
  options: ScaleOptions,
  model: DataModel,
  runtime: Runtime,
];

/** A method, so that each processor may name the kind of result that its feeds have. */
export type ScaleProcessor = {
  create(...args: ProcessorArguments): FeedScale | undefined;
}['create'];

/** Searched for anywhere in a chart's id. */
export type ChartPattern = string | RegExp | null | undefined;
