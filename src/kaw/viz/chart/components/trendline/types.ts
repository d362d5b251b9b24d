import type { DataContext, SeriesItem, Tuple } from '../../../framework/chartmodel/types.ts';
import type { Point } from '../contracts.ts';

/** The settings of trend lines, and what is made of them. */

export interface TrendLineStyle {
  color?: string | null;
  type?: string | null;
  size?: number | null;
  /** The number of periods by which the line goes on. */
  forecast?: number | string | null;
}

export interface TrendLineSetting extends TrendLineStyle {
  seriesContext?: DataContext | null;
  displayName?: string | null;
}

export interface TrendLineSettings {
  /** "all", or a list of settings. */
  lines?: unknown;
  defaultStyle?: TrendLineStyle;
}

export type Fit = (x: number) => number;

export interface TrendLine {
  seriesId: number;
  seriesContext: DataContext | null;
  series: SeriesItem[];
  /** By rising x, the forecast last. An x is a value, a time, or a category's position from 1. */
  raw: Point[];
  fx: Fit;
  forecast: number;
}

export interface TrendLineLook {
  /** Its display name. */
  text?: string | null;
  /** SVG attributes of its stroke. */
  style: { stroke: string } & Record<string, string | number>;
  colorBind: Tuple | undefined;
  seriesContext: DataContext | null;
}
