import type { LevelOption, PropertyTree, ScaleDefinition } from '../framework/core/options.ts';

/** As much of a chart's options, or of its saved form, as the migration reads and writes. */
export interface ChartDocument {
  type?: string;
  /** The version of the engine that wrote it. */
  version?: unknown;
  properties?: PropertyTree | null;
  scales?: Readonly<ScaleList> | null;
  scalesOption?: LevelOption | null;
  /** The style sheet of an old document. */
  css?: string;
}

export type ScaleList = (ScaleDefinition | null | undefined)[];

/** One conversion of a document. It is given a copy, which it may change. */
export interface Migrator {
  migrate(document: ChartDocument, hadNoVersion?: boolean): ChartDocument;
}
