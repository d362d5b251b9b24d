/** What a legend, its readers of data and its areas agree on. */

import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { FeedValueCell } from '../../data/types.ts';
import type { Edge } from '../layout/types.ts';

/**
 * Which data points an item stands for: their members on the axes of the dataset, and their measure. Any
 * member of a list counts. What is absent matches any.
 */
export interface LegendPath {
  dii_a1?: number | number[];
  dii_a2?: number | number[];
  dii_a3?: number | number[];
  mg?: number | null;
  mi?: number | null;
}

/** The values for which a colour stands. An open end does not belong to them. */
export interface LegendRange {
  startValue?: number;
  endValue?: number;
  isLeftOpen?: boolean;
  isRightOpen?: boolean;
  isAsending?: boolean;
}

/** One item. Drawn nodes are bound to it. */
export interface LegendLabel {
  /** Of a range it is the start; one that is open there has none. */
  val?: string | number;
  /** The end of the first range. */
  val1?: string | number;
  /** The path, or several of which any counts. */
  ctx: { path: LegendPath | readonly unknown[]; ranges?: LegendRange };
  /** The members that make up the item, outermost first. */
  orignialVal?: string[];
  info?: FeedValueCell['info'];
  /** Of the text, once it has been measured. */
  size?: Size;
  /** Of the item in the area, once it has been laid out. */
  pos?: { x: number; y: number; textWidth: number };
}

export interface ParsedLegend {
  title: string;
  labels: LegendLabel[];
}

/** What a legend tells its area. */
export interface LegendAreaOptions {
  isHierarchy?: boolean;
  isScrollable?: boolean;
  /** The shapes go with the colours, and not with a dimension of their own. */
  isShapedByItem?: boolean;
  position?: Edge;
  formatString?: string | null;
  drawingEffect?: string;
}

/** What an area asks for, and the least with which it can be drawn. */
export interface AreaSize extends Size {
  minWidth: number;
  minHeight: number;
}
