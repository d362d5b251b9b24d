/** The answers of the graphic model. Places are pixels of the chart's root; the caller owns each record. */

import type { Box } from '../../../ui/dom/Geometry.ts';
import type { DataContext } from './types.ts';

/** What is not there has no size and is not visible. */
export interface GraphicRecord extends Box {
  name: string;
  visible: boolean;
}

/** A text of several lines is a list. */
export type DisplayText = string | string[];

export interface ModuleRecord extends GraphicRecord {
  title: GraphicRecord & { displayText: string };
  body?: GraphicRecord;
}

export interface LegendRecord extends ModuleRecord {
  items(): LegendItemRecord[];
  items(node: SVGGraphicsElement): LegendItemRecord;
}

export interface LegendItemRecord extends GraphicRecord {
  color?: string;
  shape?: unknown;
  context: unknown;
  displayText: DisplayText;
}

export interface SizeLegendRecord extends ModuleRecord {
  bubbleSize: { value?: number; bubbleWidth?: number }[];
}

export interface AxisRecord extends ModuleRecord {
  axisLine: AxisLineRecord;
  direction?: 'horizontal' | 'vertical';
}

export interface AxisLineRecord extends Record<'x1' | 'y1' | 'x2' | 'y2', number> {
  name: string;
  visible: boolean;
  ticksVisible: boolean;
}

export interface CategoryAxisRecord extends AxisRecord {
  /** Not set for an axis that shows only its title. */
  labelVisible?: boolean;
  /** By layer, then by cell, with gaps for what is not drawn; nothing without labels. */
  labels(): LabelRecord[][] | undefined;
}

export interface LabelRecord extends GraphicRecord {
  context: DataContext | undefined;
  displayText?: DisplayText;
  index: [row: number, column: number];
  hasCustomRenderer: boolean;
  /** The label's own box, which is turned by `r` degrees about its corner. */
  rotation?: Box & { r: number };
  skewX?: Record<'r' | 'x' | 'y', number>;
}

/** The range is that of the labels shown. */
export interface ValueAxisRecord extends AxisRecord {
  min: number;
  max: number;
}

export interface TimeAxisRecord extends AxisRecord {
  startTime?: number;
  endTime?: number;
  level?: string;
}

/** A plot without an area has no queries. */
export type PlotRecord = GraphicRecord & Partial<PlotQueries>;

/** Each describes all of its kind, or the one node that it is given. */
export interface PlotQueries {
  dataPoints: Query<DataPointRecord, BySeries<DataPointRecord>>;
  dataLabels: Query<DataLabelRecord, BySeries<DataLabelRecord>>;
  dataLines: Query<DataLineRecord>;
  referenceLines: Query<ReferenceLineRecord>;
}

export interface Query<One, All = One[]> {
  (): All;
  (node: SVGGraphicsElement): One;
}

/** By series, then by item, with gaps. */
export type BySeries<T> = T[][];

export interface DataPointRecord extends GraphicRecord {
  context: DataContext | undefined;
  /** Of its label. */
  displayText: string;
  shape?: string;
  color?: string | null;
  hasCustomRenderer: boolean;
}

export interface DataLabelRecord extends Omit<DataPointRecord, 'shape'> {
  dataPointId: number;
}

export interface DataLineRecord {
  name: string;
  context: DataContext | undefined;
  color?: string;
  /** A pair of nulls stands between two stretches. */
  points: ([x: number, y: number] | [null, null])[];
}

export interface ReferenceLineRecord extends GraphicRecord {
  value?: number;
  /** Its place among the lines of its axis. */
  index?: number;
  displayText: string;
}

export interface ModuleRecords {
  chartRoot: GraphicRecord;
  background: GraphicRecord;
  title: ModuleRecord;
  legend: LegendRecord;
  sizeLegend: SizeLegendRecord;
  categoryAxis: CategoryAxisRecord;
  valueAxis: ValueAxisRecord;
  valueAxis2: ValueAxisRecord;
  timeAxis: TimeAxisRecord;
  plot: PlotRecord;
}
