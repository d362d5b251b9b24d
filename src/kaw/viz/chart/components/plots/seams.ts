import type DataModel from '../../../framework/chartmodel/DataModel.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Point, Size } from '../contracts.ts';
import type BaseReferenceLines from '../referencelines/BaseReferenceLines.ts';
import type { DefaultStyle, LineSettings } from '../referencelines/types.ts';
import type BasePlot from './BasePlot.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import type { SeriesGroup } from './stacked/SeriesGroups.ts';
import type { PointNode } from './types.ts';

/** What a plot asks of the components that draw over its marks. */

/** The labels of one plot. Every setter has been called before `render`. */
export interface PlotLabels {
  setData(data: ChartData): unknown;
  /** Both sizes are the plot's real one. */
  setSize(size: Size): unknown;
  setRealSize(size: Size): unknown;
  setDataShapesGroupNode(group: SVGGElement): unknown;
  /** The colour behind the marks; "transparent" where the chart paints none. */
  setBackgroundColor?(color: string): unknown;
  /** From values to pixels; only plots with a zero line have it. */
  setGridlineScale?(scale: ValueScale): unknown;
  /** The groups of a plot with several stacks to a category, and the type of each series. */
  setSeriesSettings?(groups: readonly SeriesGroup[], types: readonly string[]): unknown;
  /**
   * Labels these nodes: all of them after a drawing, the newly shown ones after a scroll. The parent
   * holds the group of the data points, and may still hold labels of these very nodes after a zoom.
   */
  render(parent: Selection, nodes: PointNode[]): void;
  updatePosition?(parent: Selection, nodes: PointNode[]): void;
  destroy(): void;
}

export interface ReferenceLineSettings {
  defaultStyle?: DefaultStyle;
  /** By the id of their axis. */
  line?: Record<string, (LineSettings | null)[] | null | undefined> | null;
}

export interface ReferenceLineProps {
  referenceLine: ReferenceLineSettings;
  offset: Point;
  realSize: Size;
  textAnchor: string | null;
  ellipsisOptions: { reverseDots: boolean; needRealLength: boolean };
  [axisColor: `${string}Color`]: string | undefined;
}

export interface ReferenceLineRequest extends Size {
  dataModel: DataModel | undefined;
  xHandlers: readonly AxisHandler[];
  yHandlers: readonly AxisHandler[];
  props: ReferenceLineProps;
  selection: Selection;
  isPercentage: boolean;
  originalProps: PropertyManager;
  plotInstance: BasePlot;
  clipPath: SVGClipPathElement | undefined;
}

export interface ReferenceLineRenderer {
  render(request: ReferenceLineRequest): void;
}

/** Where the renderer of reference lines keeps what it knows about one plot. */
export type ReferenceLineStore = BaseReferenceLines;
