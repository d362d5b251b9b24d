import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type { ColorSetting } from '../../../framework/common/util/ColorUtils.ts';
import type { DynamicScale } from '../../../framework/scale/DynamicScaleProcessor.ts';
import type { ComponentOptions } from '../BaseComponent.ts';
import type { Box, Size } from '../contracts.ts';
import type { BandPlace } from '../util/AreaBands.ts';
import type { TextStyle } from '../util/StyleUtils.ts';

/** The records of a pass over the data labels of a plot. */

export interface DataLabelOptions extends ComponentOptions {
  /** Values run from left to right. */
  horizontal?: boolean;
  isDonut?: boolean;
  /** Stacks are the data points that share a `flexibleStackId`, and have no node. */
  isFlexibleStack?: boolean;
  /** Labels that would lie across the zero line move to the side of their value. */
  allowMicroAdjust?: boolean;
}

export interface DataLabelSettings {
  visible?: boolean;
  hideWhenOverlap?: boolean;
  overlapBehavior?: string | null;
  showTotal?: boolean;
  showRecap?: boolean;
  type?: string | null;
  position?: string | null;
  /** A code, a list with one for each number shown, or a record of these by measure id. */
  formatString?: unknown;
  unitFormatType?: string | null;
  renderer?: LabelRenderer | null;
  style?: Omit<TextStyle, 'color'> & { color?: ColorSetting | null; colorRange?: string | null };
  distance?: number | string | null;
  line?: { visible?: boolean; color?: string | null };
}

/** What a label says. */
export interface LabelInfo {
  /** The id of the measure. */
  key?: string;
  name?: string;
  value: unknown;
  /** From 0 to 1. */
  percentage?: number | null;
  unit?: string;
  dynamicScale?: DynamicScale;
  colorLegendData?: string[];
  /** Written when the text is built. */
  formattedValue?: string;
  formattedPercentage?: string;
}

export interface LabelStyle {
  fill: string;
  'font-family'?: string | null;
  'font-size'?: string | null;
  'font-weight'?: string | null;
  'font-style'?: string | null;
  cssString: string;
}

export interface LabelConfig {
  dataLabelInfo: LabelInfo;
  val: unknown;
  text: string;
  ctx: DataContext;
  styles: LabelStyle;
  horizontal: boolean;
  plotSize: Size;
  dataPointWidth: number;
  dataPointHeight: number;
}

/** Answers what is drawn in place of the text, or nothing to keep the text. */
export type LabelRenderer = (config: LabelConfig) => SVGElement | null | undefined;

/** What plots note on the node of a data point, as far as labels read or write it. */
export interface PointData {
  id?: unknown;
  seriesIndex?: number;
  /** What the mark covers, where the plot knows it. */
  box?: Box;
  color?: string;
  pattern?: string;
  /** The paint of a hatched mark. */
  patternFill?: string | null;
  fillOpacity?: number;
  /** "line" for the markers of a combination. */
  type?: string;
  colorLegendData?: string[];
  dataLabelLocation?: 'inside' | 'outside';
  percentageValue?: number;
  flexibleStackId?: string | number;
  /** The data point ids of the neighbours on a line. */
  prev?: string | number;
  next?: string | number;
  /** Of an area: the point's band, and the side of the point on which its label finds the area. */
  position?: BandPlace;
  labelPosition?: string;
  isIsolate?: boolean;
  /** Of a cell that shows its name: how far below its top the name ends. */
  nameBottom?: number;
  /** Of a segment of a waterfall: the kind of its bar, and whether another segment lies beyond it. */
  waterfallKind?: number;
  isCovered?: boolean;
  /** What the segments of its bar on the same side of zero add up to. */
  stackValue?: number;
  /** Of the last bar of a period: the total at its end, and the place of the marker for it. */
  recap?: { value: number; x: number; y: number; isBeforeFall: boolean };
  /** Of a bullet: the id of the measure of its actual value. */
  actual?: string;
  /** Of a bullet: the bar of its actual value, within the box. */
  actualBar?: Box;
  /** Of a bullet: whether another bar or a gap goes on from there. */
  isContinued?: boolean;
  /** Of a bullet: how far beyond its bars the target lies. */
  targetDistance?: number;
  /** The label that moves with a selected slice. */
  decoras?: Element;
}
