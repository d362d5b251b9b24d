/** The content section of an analytical card. */
import type { CardAction, ContentSection } from '../../manifest.ts';

export interface FieldSection {
  /** By this the feeds name it. */
  name?: string;
  /** The older key of `name`. */
  label?: string;
  /** Bound to the row. */
  value?: unknown;
  /** Is shown in place of the value. */
  displayValue?: unknown;
  /** "date" for a dimension of days and times, which a time axis needs. */
  dataType?: string;
}

export interface FeedSection {
  /** The part of the chart: "categoryAxis", "valueAxis", "color", "size" and so on, as its type has them. */
  uid?: string;
  /** Which of the two its values are. */
  type?: 'Dimension' | 'Measure';
  /** The names of the dimensions or measures. */
  values?: string[];
}

export interface AnalyticalSection extends ContentSection {
  /** "Column", "Bar", "Line", "StackedColumn", "Donut" and so on, or the id of any type of the engine. */
  chartType?: string;
  /** Title, legend, axes, plot area, and the formats of numbers. */
  chartProperties?: Record<string, unknown>;
  /** What the numbers are shown by, such as the month. */
  dimensions?: FieldSection[];
  /** The numbers. */
  measures?: FieldSection[];
  /** Puts dimensions and measures on the parts of the chart. */
  feeds?: FeedSection[];
  /** With "Chart" the data points fire the action, else the whole content. */
  actionableArea?: string;
  /** Shows the details of a data point that is pressed, with actions. */
  popover?: { active?: boolean; actionsStrip?: { text?: string; actions?: CardAction[] }[] };
  /** As "20rem". "14rem" by default. */
  minHeight?: string;

  // deprecated
  /** Use `chartProperties`. */
  title?: { text?: string; visible?: boolean; alignment?: string };
  /** Use `chartProperties`. */
  legend?: { visible?: boolean; position?: string; alignment?: string };
  /** Use `chartProperties`. */
  plotArea?: {
    dataLabel?: object;
    categoryAxisText?: { visible?: boolean };
    valueAxisText?: { visible?: boolean };
  };
  /** Use `feeds`. */
  measureAxis?: string;
  /** Use `feeds`. */
  dimensionAxis?: string;
}
