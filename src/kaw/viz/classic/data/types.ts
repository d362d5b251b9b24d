/** The records in which the modules of a classic chart get their data. */

/**
 * Where a value or label comes from, all counted from 0. A value names its measure (group `mg`, position
 * `mi`) and its members on the two axes of the dataset; a label of a dimension names the dataset's axis,
 * its dimension there and its member; a measure's name only its measure. What is absent matches any.
 */
export interface SelectionPath {
  mg?: number | null;
  mi?: number | null;
  dii_a1?: number | null;
  dii_a2?: number | null;
  aa?: number;
  di?: number;
  dii?: number;
}

export interface SelectionContext {
  type?: 'Dimension' | 'Measure';
  path: SelectionPath;
  /** Where the measure stands in the dataset, when that is another place than in its feed. */
  source?: { mg: number; mi: number };
}

type Name = string | number | null;

export interface FeedValueCell<Value = Name> {
  val: Value;
  ctx: SelectionContext;
  /** The side data of the label or value, by type. */
  info?: Record<string, unknown> | null;
  /** Of the member in which binning has summed up others: how many members it stands for. */
  dataTransformInfo?: { autoBinning: { othersNum: number } };
  [member: string]: unknown;
}

/** The labels of one dimension, or with the type "MND" the names of the measures. */
export interface LabelColumn {
  col: { val: Name };
  type?: 'MND';
  rows: FeedValueCell[];
}

export type ValueCell = FeedValueCell<number | null>;

/** One measure: a row for each member of the second axis, in it a cell for each of the first. */
export interface MeasureColumn {
  col: Name;
  rows: ValueCell[][];
}

export interface AnalysisAxisData {
  index: number;
  values: LabelColumn[];
}

export interface MeasureValuesGroupData {
  index: number;
  values: MeasureColumn[];
}

interface NamedField {
  key: Name;
  value: unknown;
}

/** A data point by the names that its members and measures have in the dataset. */
export interface NamedPoint {
  dimension?: NamedField[] | null;
  measure?: NamedField[] | null;
  context?: unknown;
}
