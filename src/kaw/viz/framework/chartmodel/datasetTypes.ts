/** The two forms in which a chart is given its data: a flat table and a cross table. */

import type CrosstableDataset from './CrosstableDataset.ts';
import type FlatTableDataset from './FlatTableDataset.ts';
import type { DimensionValue } from './types.ts';

/** A dataset of the public interface, which holds one of the engine's own. */
export interface ChartDataset {
  readonly type?: string;
  readonly _FlatTableD?: FlatTableDataset | null;
  readonly _CrosstableD?: CrosstableDataset | null;
}

export type Cell = DimensionValue | undefined;

export interface FieldSorter {
  bDescending?: boolean;
  fnComparator?: (a: DimensionValue, b: DimensionValue) => number;
}

export interface FieldDefinition {
  id: string;
  name?: string;
  /** "Dimension" or "Measure". */
  semanticType?: string;
  dataType?: string;
  timeUnitType?: string;
  formatString?: string;
  unit?: string;
  min?: number | null;
  max?: number | null;
  sorter?: FieldSorter;
  /** The members to show, in their order. */
  domain?: readonly DimensionValue[];
  /** It tells data points apart, but is not shown. */
  inResult?: boolean;
  isFake?: boolean;
}

export type ContextEntry = string | { id: string; showInTooltip?: boolean };

/** Present while the rows are one page of more; the ratio is that page's share of the whole. */
export interface PaginationOptions {
  mode?: string;
  ratio?: number;
  [option: string]: unknown;
}

export interface FlatTableMetadata {
  fields: FieldDefinition[];
  /** The fields that only travel with the data points. */
  context?: ContextEntry | ContextEntry[];
  options?: { pagination?: PaginationOptions };
}

export interface InfoEntry {
  type: string;
  info?: unknown;
}

export interface FlatTableValue {
  metadata: FlatTableMetadata;
  data?: Cell[][];
  info?: InfoEntry[];
  context?: FlatTableMetadata['context'];
}

export interface DatasetJSON<Value> {
  id: string;
  data: Value;
  info?: InfoEntry[];
}

/** The side data of one label or cell, by its type. */
export type InfoRecord = Record<string, unknown>;
export type InfoRow = (InfoRecord | null | undefined)[];

export interface LabelSet {
  name: string;
  type?: string;
  values: DimensionValue[];
  isFake?: unknown;
  infos?: InfoRow;
}

export interface MeasureSet {
  name: string;
  type?: string;
  /** One row for each position on the second axis, one cell for each on the first. */
  values: Cell[][];
  isFake?: unknown;
  infos?: (InfoRow | null | undefined)[];
}

export interface CrosstableValue {
  analysisAxis?: { index: number; data: LabelSet[] }[];
  measureValuesGroup?: { index: number; data: MeasureSet[] }[];
}

/** Where a named set stands: the position of its axis or group in the list, and its own in that. */
export interface MetaName {
  name: string;
  index: number;
  location: number;
}

/** A cell: its measure's group and position there, and its positions on the two axes. */
export interface CrosstablePath {
  mg: number;
  mi: number;
  dii_a1: number;
  dii_a2: number;
  /** Of a label: its axis, its dimension there, and its own position. */
  aa?: number;
  di?: number;
  dii?: number;
}

export interface CrosstableContext {
  type?: string;
  path: CrosstablePath;
  /** Where the measure stands in the dataset, when the path counts the groups as they are fed. */
  source?: Pick<CrosstablePath, 'mg' | 'mi'>;
}
