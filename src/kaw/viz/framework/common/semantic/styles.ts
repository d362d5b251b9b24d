/** The records in which a chart's properties say how data points and series are styled by rules. */
import type { Selector } from '../../chartmodel/DataSelector.ts';

export interface StyleProperties {
  color?: string | null;
  pattern?: string | null;
  stroke?: string;
  strokeWidth?: string | number;
  lineColor?: string | null;
  lineType?: string | null;
  dataLabel?: boolean | { visible?: boolean };
  dimensionLabel?: boolean | { visible?: boolean };
  [name: string]: unknown;
}

export interface StyleRule {
  /** The data points that it selects. */
  dataContext?: Selector;
  properties?: StyleProperties;
  /** Its text in the legend. */
  displayName?: string;
  /** The names under which tooltips show the fields of its data points, by field id. */
  dataName?: Record<string, string>;
}

/** The style of the data points that no rule selects. */
export interface OthersStyle extends Omit<StyleRule, 'dataContext'> {
  hideInLegend?: boolean;
  /** The display name is the engine's. */
  useDefaultOtherName?: boolean;
}

export interface RuleStyle {
  rules?: StyleRule[] | null;
  others?: OthersStyle | null;
}

/** What the rules give a data point, and which of them did. */
export interface Analysis {
  properties: StyleProperties;
  isOthers: boolean;
  useDefaultOtherName: boolean;
  displayName?: string;
  dataName?: Record<string, string>;
}

/** What the rules give a series, by the part that is drawn. */
export interface SeriesStyle {
  line?: { color?: string; width?: number; type?: string };
  area?: { color?: string; opacity?: number; visible?: boolean };
  dataPoint?: { color?: string; pattern?: string };
}

/** One name, several joined by commas, or a list. */
export type PropertyNames = string | readonly string[];
