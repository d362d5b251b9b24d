/** What a legend lists, and what its items are made from. */
import type { Selector } from '../../chartmodel/DataSelector.ts';
import type {
  DimensionValue,
  FieldMetadata,
  MeasureResult,
  Series,
  Tuple,
} from '../../chartmodel/types.ts';

/** A colour or shape feed with its scale. */
export interface LegendFeed {
  scale: { getDomain(): Tuple[]; getRange(): string[]; getColorId?(): string };
  metaData?: FieldMetadata[];
  rowArray?: Tuple[];
}

/** What the items need to know of the chart's data. */
export interface LegendData {
  valueAxis?: MeasureResult;
  valueAxis2?: MeasureResult;
  series?: readonly Series[];
}

export interface LegendItem {
  /** The name of a rule, or the members that name a series, with names in place of measure ids. */
  data: string | DimensionValue[];
  color: string;
  /** The name of a marker shape; a trend line has its style here. */
  shape: string | { type: 'line'; style: Record<string, unknown> };
  /** Selects the data points that it stands for. */
  context: Selector;
  isSemanticItem?: boolean;
  pattern?: string | null;
  lineColor?: string | null;
  lineType?: string | null;
  /** How its series is drawn, where the plot has said so: "line", "bar". */
  seriesShape?: string;
  /** The class of the part of a bullet that it stands for. */
  bulletClass?: string;
  /** Written by the legend: its position, and classes to switch on or off. */
  id?: number;
  cls?: Record<string, boolean>;
}
