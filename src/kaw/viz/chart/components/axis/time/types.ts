import type { WeekConfig } from '../../../../framework/common/util/TimeUtil.ts';
import type PropertyManager from '../../../../framework/property/PropertyManager.ts';
import type { TimeSpan } from '../../../scales/TimeScaleUtil.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';

/** The records in which a time axis works out its ticks and labels. Places are pixels of its content. */

/** A way to step through time: every `step`-th unit of the level `name`. */
export interface Level {
  id: string;
  name: string;
  step: number;
  /** The ids of finer levels whose ticks may accompany its labels, the finest first. */
  readonly base?: readonly string[];
  /** It is offered only where this holds. */
  condition?(context: TimeAxisContext): boolean;
  /** Its labels never stand between ticks. */
  continuousOnly?: boolean;
  /** Its values run on from this time, in place of sitting on round positions of the calendar. */
  pivot?: number;
}

/** The label of one value at one level. */
export interface LabelItem {
  value: number;
  levelName: string;
  /** The levels that the label shows in all its rows, the finest first. */
  labelLevels: readonly string[];
  /** The value of the label before it. */
  prevValue?: number;
  /** Where the two labels stand, unless that is on their values. */
  position?: number;
  prevPosition?: number;
  /** Nothing is left out for being known from the label before. */
  isForcedFullFormat?: boolean;
  /** The level stands for several. */
  isCombination?: boolean;
}

export interface LevelText {
  text: string;
  /** The pattern or the function that wrote it. */
  format?: unknown;
}

/** What the axis knows of the unit of a level. */
export interface LevelUnit {
  /** Ascending, between the context's start and end and within its limit. */
  values(level: Level, context: TimeAxisContext, maxCount?: number): number[];
  format(item: LabelItem, context: TimeAxisContext): LevelText;
  /** How many units the test of a level moves on from one window to the next. */
  window: number;
}

/** The levels of one kind of time: that of the calendar, or fiscal time. */
export interface LevelCatalogue {
  /** In the order of the search, from the finest. */
  levelStore: readonly Level[];
  levelDict: ReadonlyMap<string, LevelUnit>;
}

export type FormatFunction = (
  value: number,
  prevValue: number | undefined,
  utc: boolean,
  labelLevels: string[],
) => unknown;

/** An entry of the properties "levelConfig" and "combinationConfig". */
export interface LevelSetting extends WeekConfig {
  formatString?: string | FormatFunction | null;
  /** From 1, next to the ticks. */
  row?: number | null;
}

/** The window widened by a margin on both sides, and then the window itself. */
export type Limit = [from: number, to: number, visibleFrom: number, visibleTo: number];

/** What the body tells of the chart for one computation. */
export interface TimeAxisInput {
  catalogue: LevelCatalogue;
  domain: readonly number[];
  dataBound?: readonly number[];
  width: number;
  /** The visible pixels. */
  window: readonly [from: number, to: number];
  /** Of the data. */
  levels?: readonly string[];
  style: TextStyle;
  config?: Record<string, LevelSetting | null> | null;
  combinationConfig?: Record<string, LevelSetting | null> | null;
  interval?: { unit?: unknown; number?: unknown; keyLabel?: unknown };
  utc: boolean;
  /** The chart's, for its fiscal settings. */
  properties: PropertyManager;
  isColumnLike?: boolean;
  /** Several columns stand at each time. */
  isMultiplySeriesColumn?: boolean;
  isKeepMinimalLevelContinuousTicks?: boolean;
  showFirstLastDataOnly?: boolean;
  forceToShowFirstLastData?: boolean;
  /** By level id: the shortest domain for which its labels were found to fit. */
  findLevelMemory: Map<string, number>;
}

export interface TimeAxisContext
  extends Omit<TimeAxisInput, 'domain' | 'dataBound' | 'levels' | 'config' | 'combinationConfig'> {
  start: number;
  end: number;
  /** The ends of the domain where the data has no time. */
  dataBound: TimeSpan;
  /** The finest first, without gaps. */
  levels: string[];
  config: ReadonlyMap<string, LevelSetting>;
  combinationConfig: ReadonlyMap<string, LevelSetting>;
  weekConfig: WeekConfig | undefined;
  /** From times to pixels. */
  scale: ValueScale;
  /** Null where all of the domain counts. */
  limit: Limit | null;
  /** The level of a fixed interval. */
  intervalUnit?: string;
  /** Labels stand between ticks. */
  categoryLook: boolean;
  /** By pattern and value, since the search for a level asks for the same texts again and again. */
  texts: Map<string, string | undefined>;
}

/** One row of a label. */
export interface Layer extends LevelText {
  /** The finest level that it names. */
  levelName: string;
  width: number;
  left: number;
  /** It has no text, or that is hidden. */
  isEmpty: boolean;
}

export interface TimeLabel {
  value: number;
  center: number;
  /** From the ticks outwards. */
  layers: Layer[];
  /** Marked only where these labels are forced. */
  isFirstData: boolean;
  isLastData: boolean;
}

export interface Tick {
  value: number;
  position: number;
  major: boolean;
}

/** The levels that were chosen, and the labels of the choice. */
export interface LevelChoice {
  labelLevel: Level;
  tickLevel: Level;
  labels: TimeLabel[];
}

export interface TicksAndLabels extends LevelChoice {
  ticks: Tick[];
  context: TimeAxisContext;
  /** With "CATEGORY" each label stands between two ticks. */
  displayMode: 'CONTINUOUS' | 'CATEGORY';
  /** Those of a chart of columns that are not drawn. */
  originalTicks?: Tick[];
}
