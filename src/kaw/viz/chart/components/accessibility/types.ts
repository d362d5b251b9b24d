/** What navigators are built from. */
import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import type { Series, SeriesItem } from '../../../framework/chartmodel/types.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type { Edge } from '../contracts.ts';

export type Direction = 'up' | 'down' | 'left' | 'right';
export type Step = 1 | -1;

/** Ids are compared as texts, since the document holds them so. */
export type ElementId = number | string;

/** An item of a legend, or a label of an axis. */
export interface Cell {
  id: ElementId;
  /** Of a label: what it covers along its axis. */
  cellStart?: number;
  cellEnd?: number;
}

/** The items of heat maps and tree maps say where they lie. */
export interface NavigableItem extends SeriesItem {
  x?: number;
  y?: number;
}

export type NavigableSeries = readonly (NavigableItem | null | undefined)[] &
  Pick<Series, 'settings'>;

/** A data point on which the focus may land. */
export interface Stop {
  point: ModelDataPoint;
  item: NavigableItem;
  series: number;
  /** The index of its category, or on a time axis its time. */
  category: number;
}

export interface NavigatorOptions {
  /** The chart's render type, which the factory replaces by its kind. */
  renderType?: string;
  /** Whether the categories run along the horizontal axis. */
  isVerticalRender?: boolean;

  // written by the factory
  navigatorType?: string;
  isDual?: boolean;
  isPercentage?: boolean;
  isTimeColumn?: boolean;
  isTimeWaterfall?: boolean;
  isTimeBullet?: boolean;

  /** The rows of a legend, or the layers of an axis from its line outwards. */
  cells?: readonly (readonly Cell[])[];
  /** Of an axis. */
  position?: Edge;

  series?: readonly (NavigableSeries | null | undefined)[];
  /** Of a combination: "bar" or "line" for each series. */
  seriesTypes?: readonly string[];
  propertyManager?: Pick<PropertyManager, 'get'>;
  isTimeseries?: boolean;
  /** The series are the bars of a combination. */
  isCombination?: boolean;
}
