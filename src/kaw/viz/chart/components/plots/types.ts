import type { DataContext, SeriesItem, Tuple } from '../../../framework/chartmodel/types.ts';
import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import type Constants from '../../../framework/common/util/Constants.ts';
import type { Box } from '../contracts.ts';
import type { BulletMark } from '../renderers/BulletRenderer.ts';

/** The records in which plots, their renderers and the readers of drawn nodes describe a data point. */

export type NullValue = typeof Constants.NULL_VALUE;
export type PointContext = DataContext | NullValue;
export type PointNode = SVGGElement;

/** By series, then by item; both lists may have gaps. */
export type RawSeries = readonly (readonly (SeriesItem | null | undefined)[] | null | undefined)[];

/** In pixels. An extent is negative where a value runs against its axis. */
export type Stretch = [start: number, extent: number];

/** Item indexes; both ends belong to it. */
export interface IndexRange {
  min: number;
  max: number;
}

/** Angles are radians, clockwise from twelve o'clock. */
export interface Sector {
  innerRadius: number;
  outerRadius: number;
  startAngle: number;
  endAngle: number;
}

/** How a mark looks. Each renderer reads the members of its own kind of mark. */
export interface Graphic extends Partial<Sector> {
  width: number;
  height: number;
  fill?: string | null;
  color?: string | null;
  borderColor?: string;
  borderWidth?: number;
  opacity?: number;
  fillOpacity?: number;
  /** Of a bubble whose size is below zero. */
  negativeValue?: boolean;
  drawingEffect?: string;
  stroke?: string;
  strokeWidth?: number | string;
  /** "noFill" asks for an outline in the mark's colour; the others are hatches. */
  pattern?: string | null;
  /** What shows inside an outline. */
  bgColor?: string;
  pathStrokeWidth?: number;
  isNegative?: boolean;
  shapeRendering?: string;
  /** Of a marker: its outline, and the name of that. */
  d?: string;
  shape?: string;
  size?: number;
}

/** What a renderer needs. */
export interface ShapeConfig {
  graphic: Graphic;
  effectManager?: EffectManager;
  /** The outline of a bar without fill. */
  path?: string;
  horizontal?: boolean;
  /** The shape is as thick as the smaller of its sides. */
  twoDirection?: boolean;
  /** The plot has so many points that their shapes are kept plain. */
  isBigData?: boolean;
  /** Of a bullet. */
  marks?: BulletMark[];
}

export interface TrellisInfo {
  trellisRow?: Tuple;
  trellisColumn?: Tuple;
}

/** All that is worked out about one data point before it is drawn. */
export interface WrapperConfig extends ShapeConfig {
  data: { color?: string | null; width: number; height: number; translate: [x: number, y: number] };
  ctx?: PointContext | null;
  additionCtx?: DataContext;
  /** The id of the point in the data model. */
  dataId?: number;
  rawData?: SeriesItem;
  trellisInfo?: TrellisInfo;
  position?: Box;
  seriesIndex?: number;
  negative?: boolean;
  /** For an application's renderer of markers: how much room there is. */
  horizontal?: boolean;
  bandLength?: number;
  plotSize?: readonly [width: number, height: number];

  /** A rule has decided the colour; the next three describe that rule. */
  matchSemantic?: boolean;
  isOthers?: boolean;
  useDefaultOtherName?: boolean;
  displayName?: string;
  /** False for a point that a highlight leaves out, which no rule styles. */
  isMatchedHighlightContext?: boolean;

  /** Of a stacked segment: it does not rest on the zero line, and it has no length. */
  isClose?: boolean;
  isZero?: boolean;
  /** Of a 100% segment or a slice: its share of the whole. */
  percentage?: number;
  /** The colour with which a time axis marks the point's period. */
  vbcContext?: { color?: string | null };
}

export interface SeriesPointStyle {
  dpPattern?: string | null;
  color?: string;
}

export interface ConfigOptions {
  seriesIndex?: number;
  itemIndex?: number;
  /** "bar", "line" or "area". */
  seriesType?: string;
  seriesStyle?: SeriesPointStyle;
  disableSemantic?: boolean;
  /** Of the light configurations of big data, which ask no scale. */
  color?: string;
  drawingEffect?: string;
}

/** The data of a drawn data point's node. */
export interface NodeData {
  color?: string | null;
  seriesIndex?: number;
  itemIndex?: number;
  /** Where the mark lies in the plot, so that nobody has to measure it. */
  box?: Box;
  trellisInfo?: TrellisInfo;
  pattern?: string | null;
  /** The paint of a hatched mark. */
  patternFill?: string | null;
  isNegative?: boolean;
  strokeWidth?: number;
  /** Of a horizontal bar with labels: the names of its colour members. */
  colorLegendData?: unknown[];
  percentageValue?: number;
  /** Of a line's point: the ids of the points to which the line leads. */
  prev?: number;
  next?: number;
  flexibleStackId?: string;
  [member: string]: unknown;
}

export interface ShapeOperations {
  renderer(config: ShapeConfig): SVGElement | null;
  /** Brings a shape that it has drawn up to date; false when that needs another kind of element. */
  update?(shape: SVGElement, config: ShapeConfig): boolean;
}

/** Draws the shape of one data point, at the origin. */
export interface DataPointRenderer extends Pick<ShapeOperations, 'update'> {
  (config: ShapeConfig): SVGElement | null;
  /** What a custom renderer may build on. */
  expose?: ShapeOperations;
}

/** An application's renderer; an empty answer leaves the point to the default one. */
export type CustomRenderer = (
  config: WrapperConfig,
  operations: ShapeOperations | undefined,
) => SVGElement | null | undefined;
