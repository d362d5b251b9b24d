/** What an axis and those who draw its body agree on. */

import type { Size } from '../../../../ui/dom/Geometry.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { FeedValueCell, SelectionContext } from '../../data/types.ts';
import type ElementStyle from '../../style/ElementStyle.ts';
import type { ContinuousScale, TimeScale } from '../../svg/continuousScale.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { Axis, AxisScale } from '../axis.ts';
import type { Accessor, Module } from '../contract.ts';

export type AxisType = 'category' | 'value' | 'timeValue';

/** The side of the plot on which the axis stands. */
export type AxisPosition = 'top' | 'bottom' | 'left' | 'right';

export interface AxisLabelProperties {
  visible?: boolean;
  formatString?: unknown;
  numberFormat?: string;
  unitFormatType?: 'FinancialUnits' | 'MetricUnits';
  /** Numbers are as short as can be. */
  isShort?: boolean;
  hideSubLevels?: boolean;
  hideStrategy?: string;
}

export interface GridlineProperties {
  visible?: boolean;
  type?: string;
  color?: string;
  size?: number;
  showFirstLine?: boolean;
  showLastLine?: boolean;
  /** Set for axes whose gridlines are never drawn. */
  disable?: boolean;
  /** How far the lines run across the plot, in pixels. */
  length?: number;
}

/** The properties of an axis, with what it has worked out for its body. */
export interface AxisProperties {
  type?: AxisType;
  position?: AxisPosition;
  visible?: boolean;
  title?: { visible?: boolean; text?: string | null; applyAxislineColor?: boolean };
  label?: AxisLabelProperties;
  gridline?: GridlineProperties;
  axisline?: { visible?: boolean };
  axisTick?: { visible?: boolean };
  scale?: {
    fixedRange?: boolean;
    minValue?: unknown;
    maxValue?: unknown;
    fixedTicks?: readonly { value: number }[];
  };
  indicator?: { enable?: boolean };
  color?: string;
  /** The colour that the user has set. */
  customizedColor?: string;
  hideTitleFirst?: boolean;
  isIndependentMode?: boolean;
  /** Of the chart's main area, across the axis. */
  maxSizeRatio?: number;
  isPercentMode?: boolean;
  forceVerticalFont?: boolean;
  isTruncateAvailable?: boolean;
  shapeRendering?: boolean;
  /** Of the axis line. */
  lineSize?: number;
  /** Whether the user has chosen to show or to hide the first or the last gridline. */
  initializeFirstLine?: boolean;
  initializeLastLine?: boolean;
}

interface TextStyles {
  title: ElementStyle;
  hiddenTitle: ElementStyle;
  label: ElementStyle;
  titleString: string;
  labelString: string;
}

export interface AxisStyle {
  /** What is in force; texts are measured in it. */
  realStyle: TextStyles;
  /** What labels and titles are written with; rules of the document go over it. */
  defaultStyle: TextStyles;
}

/** A value or a time that has a label. */
export interface AxisTick {
  value: number;
  text: string;
}

/** A label of a category axis: the last member that it stands for. */
export interface AxisItem extends FeedValueCell {
  /** Of all members that it stands for. */
  labelContexts?: SelectionContext[];
  /** It is the sum of its category, and not the name. */
  isTotal?: boolean;
  /** The axis has its thickness for it. */
  drawLabel?: boolean;
}

/** The labels of one dimension. */
export interface AxisLevel {
  domain: AxisItem[];
  /** The start and the end of each label, ascending, in pixels along the axis. */
  range: [number, number][];
  /** With several levels: the first and the last of the innermost labels that each label covers. */
  itemIndexRange?: [number, number][];
}

/** Outermost first. */
export type AxisLevels = AxisLevel[] & {
  /** The bands of the categories differ in width. */
  noEqual?: boolean;
};

export interface AxisBodySize {
  width: number;
  height: number;
  /** The thickness of each level. */
  spacings: number[];
  /** Of a category axis: from which thickness on labels can be cut; 0 when they cannot. */
  minTruncateSize?: number;
  /** Of a category axis: how many levels fit. */
  layerNumber?: number;
}

/**
 * Measures and draws the body of an axis: line, ticks, labels and gridlines. The group's origin is the
 * top left corner of the body's box. The line is at the side of the plot: at y = 0 of a bottom axis and
 * x = 0 of a right one, at the far end of the box for the others.
 */
export interface AxisCore<Scale = ContinuousScale | TimeScale> {
  (group: NodeSelection): void;

  // Set before anything is asked; each answers the core
  properties(properties: AxisProperties): this;
  style(style: AxisStyle): this;
  position(position: AxisPosition): this;
  axScale(scale: Scale): this;
  /** Of an axis in a 3D chart, in degrees; 0 for a plain one. */
  angle(degrees: number): this;
  tickAngle(degrees: number): this;

  getPreferredSize(): AxisBodySize;
  /** For how many there is room. */
  countLabels(): number;
  destroy?(): void;
}

export interface ValueAxisCore extends AxisCore {
  /** The room that the first and the last label need beyond the ends of the axis. */
  startPadding(): number;
  endPadding(): number;
}

export interface CategoryAxisCore extends AxisCore<AxisLevels> {
  /** The greatest thickness that the body may have; without it there is no limit. */
  sizeLimit(pixels: number | undefined): this;
  /** The colour of an axis for which the user has chosen none. */
  defaultColor(color: string): this;
  /** Whether the first and the last label are always shown. */
  firstAndLast(isForced: boolean): this;
  /** Forgets the levels, which it has been given for itself. */
  scaleAndDrawDestroy(): void;
}

/** What those who arrange axes around a plot ask of each, and of what else our own can do. */
type Needed = 'range' | 'space' | 'plotSize' | 'startPadding' | 'endPadding' | 'stretchFromPlot';
type Possible =
  'color' | 'columns' | 'shares' | 'labels' | 'withoutLabels' | 'drawable' | 'replaced';

/** The module that draws an axis. */
export interface AxisModule extends Module, Pick<Axis, Needed>, Partial<Pick<Axis, Possible>> {
  properties: Accessor<AxisProperties, AxisProperties | null | undefined>;
  data: Accessor<MultiAxesDataAdapter | null>;
  scale: Accessor<AxisScale | null, AxisScale | null | undefined>;
  title: Accessor<string, string | null | undefined>;
  width: Accessor<number>;
  height: Accessor<number>;
  getPreferredSize(): Size;
  destroy(): void;
}

/** An axis in the picture of a space. */
export interface SpaceAxisModule extends AxisModule, Pick<Axis, 'angle' | 'tickAngle'> {
  drawable: Axis['drawable'];
  /** Where it is not ours, it may write its labels at an angle of their own. */
  labelAngle?(degrees: number): unknown;
  labelAlign?(align: 'start'): unknown;
}
