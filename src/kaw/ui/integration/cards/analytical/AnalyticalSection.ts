/** The content section of an analytical card. */
import type { CardAction, ContentSection } from '../../manifest.ts';

export interface FieldSection {
  /** By this the feeds name it; `label` is the older key. */
  name?: string;
  label?: string;
  /** These two are bound to the row. */
  value?: unknown;
  displayValue?: unknown;
  dataType?: string;
}

export interface FeedSection {
  uid?: string;
  type?: string;
  values?: string[];
}

export interface AnalyticalSection extends ContentSection {
  chartType?: string;
  chartProperties?: Record<string, unknown>;
  dimensions?: FieldSection[];
  measures?: FieldSection[];
  feeds?: FeedSection[];
  /** With "Chart" the data points fire the action, else the whole content. */
  actionableArea?: string;
  popover?: { active?: boolean; actionsStrip?: { text?: string; actions?: CardAction[] }[] };
  minHeight?: string;

  // deprecated
  title?: { text?: string; visible?: boolean; alignment?: string };
  legend?: { visible?: boolean; position?: string; alignment?: string };
  plotArea?: {
    dataLabel?: object;
    categoryAxisText?: { visible?: boolean };
    valueAxisText?: { visible?: boolean };
  };
  measureAxis?: string;
  dimensionAxis?: string;
}
