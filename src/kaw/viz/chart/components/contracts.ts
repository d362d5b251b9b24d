import type { Box, Size } from '../../../ui/dom/Geometry.ts';
import type Selection from '../../framework/common/svg/Selection.ts';
import type BaseComponent from './BaseComponent.ts';
import type Scrollbar from './scrollbar/Scrollbar.ts';
import type { TextStyle } from './util/StyleUtils.ts';

/** What the components of a chart, their containers and the layouts expect of each other. */

export type { Box, Size };

export type Edge = 'left' | 'right' | 'top' | 'bottom';
export type Position = Edge | 'center';

/** A plot's offset is 0 or negative: how far the drawn plot is shifted to the left and up. */
export interface Point {
  x: number;
  y: number;
}

/** Free pixels at each edge. */
export type Margins = Record<Edge, number>;

export interface SizeLimits {
  minWidth: number;
  maxWidth: number;
  minHeight: number;
  maxHeight: number;
}

/** A stretch of thickness. A step is taken whole or not at all; a range may be cut. */
export interface Interval {
  interval: number;
  type: 'step' | 'range';
}

/** The smallest, the typical and the largest useful thickness of one layer of labels. */
export interface LayerBands {
  minLayerBand: number;
  niceLayerBand: number;
  maxLayerBand: number;
}

export type Spacings = Interval[] | LayerBands[];

export interface PreferredSize extends Partial<Size>, Partial<SizeLimits> {
  /** Rather nothing than a thickness below the preferred one. */
  hideOversize?: boolean;
  /** The largest share of the container's thickness, where no maximum is set. */
  maxSizeConstant?: number;
  /** The thickness in stretches, which are summed in their order. */
  spacings?: Spacings;
}

export interface Pagination {
  /** "reset" begins a new paging, "update" is a further page of the same. */
  mode?: string;
  /** The share of the whole that this page stands for. */
  ratio?: number;
}

/** The status "ChartPaddingInfo": the paddings with which the chart was laid out. */
export type ChartPaddingInfo = Record<
  'padding' | 'paddingLeft' | 'paddingRight' | 'paddingTop' | 'paddingBottom',
  number
>;

/** Styles that semantic rules lay over the properties. */
export interface DisplayStyleRules {
  title?: TextStyle;
  background?: { color?: string };
}

/** What the application says of a render, completed by the view on its way to the layouts. */
export interface RenderOptions {
  isSizeChanged?: boolean;
  dataChanged?: boolean;
  propertiesChanged?: boolean;
  isRTL?: boolean;
  pagination?: Pagination;
  /** The sizes that the plot container's children had on the previous page. */
  plotAreaLayout?: Record<string, Size> | null;
  /** Where the plot container lies in the chart. */
  origin?: Point;
  /** The free room around the plot container, into which labels may hang. */
  margins?: Margins;
  _paginationScrollbar?: Scrollbar | null;
  _semanticDisplayStyleRules?: DisplayStyleRules | null;
}

/** Pixels, a percentage text, or a fraction of the total. */
export type SizeSetting = number | string;

/** What a layout reads of a child; each layout has its own selection of these. */
export interface ChildOption {
  /** The lowest gets its room first. */
  priority?: number;
  position?: Position;
  defaultPosition?: Position;
  width?: SizeSetting | null;
  height?: SizeSetting | null;
  maxWidth?: SizeSetting;
  maxHeight?: SizeSetting;
  /** The size that an axis had on the previous page of paged data. */
  keptSize?: Size;
  /** The gap towards the centre: a share of the container's size, and its cap. */
  spacing?: { spacingWithMainToRough: number; spacingMaxInPX: number; fixedInPX?: number };
  /** The place in an axis, from the plot outwards. */
  order?: number;
  /** The gap before a part of an axis, as a share of the chart's size. */
  offset?: number;
  offsetType?: string;
  unique?: boolean;
}

export interface Child<Module extends BaseComponent = BaseComponent> {
  module: Module;
  option: ChildOption;
}

/** By name, in the order in which they were set. */
export type Children = ReadonlyMap<string, Child>;

/** Where each child lies in its container. */
export type LayoutResult = Record<string, Box>;

/**
 * A component at an edge of the chart. The dock layout asks `getPreferredSize(available, options)`,
 * where `available` is already cut to the child's maximum, and reads `width` and `height` (else the
 * maxima) and the minima. It then calls `setSize`, with 0 × 0 when the child gets no room.
 */
export interface Docked extends BaseComponent {
  setPosition(position: Edge): unknown;
  getPosition(): Edge | null;
  /** Removes what the component has drawn. */
  clear(): void;
}

/** Made with `{ name }`; each legend, made with `{ name, options }`, is set as a child. */
export interface LegendHolder extends Docked {
  setChild(name: string, legend: BaseComponent): unknown;
}

/** The labels that stand beside a plot and point into it. */
export interface Callouts extends BaseComponent {
  /** Those chosen in the last layout, by the ids of their data points. */
  readonly _callouts: readonly { dpId: number }[];
  postRender(root: Selection | null, size: Size): void;
  /** Follows a zoom or a scroll of the plot. */
  update(): void;
}
