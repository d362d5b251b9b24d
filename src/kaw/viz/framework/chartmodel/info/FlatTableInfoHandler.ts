import type { InfoEntry } from '../datasetTypes.ts';

/** By type. */
export type InfoSet = Map<string, unknown>;

export interface FlatTableInfoProcessor {
  process(infos: InfoSet | undefined, entry: InfoEntry): InfoSet;
  /** The side data of these cells of a row. */
  find(infos: InfoSet, row: number, columns: readonly number[]): unknown[] | undefined;
}

const PROCESSORS = new Map(['geo', 'additionalData'].map((type) => [type, cellTable(type)]));

/** The kinds of side data that a flat table keeps beside its rows. */
const FlatTableInfoHandler = {
  get(type: string): FlatTableInfoProcessor | undefined {
    return PROCESSORS.get(type);
  },

  register(type: string, processor: FlatTableInfoProcessor): void {
    PROCESSORS.set(type, processor);
  },
};

/** For side data that is a table by row and column. */
function cellTable(type: string): FlatTableInfoProcessor {
  return {
    process: (infos = new Map(), entry) => infos.set(type, entry.info),
    find(infos, row, columns) {
      const cells = (infos.get(type) as unknown[][] | undefined)?.[row];
      return cells && columns.length > 0 ? columns.map((column) => cells[column]) : undefined;
    },
  };
}

export default FlatTableInfoHandler;
