import type { AnalysisAxisData, MeasureValuesGroupData } from './types.ts';

/** The axes and measure groups of a module, counted from 1. */
export interface ModuleDataSpec {
  aa?: readonly number[];
  mg?: readonly number[];
}

interface Accessor<Value> {
  (): Value;
  (value: Value): void;
}

/**
 * The data of a chart's module: an entry for each fed feed, by the feed's index. Adapters share their
 * columns and cells, so a change in place reaches every module that has them.
 */
export class MultiAxesDataAdapter {
  readonly _aa: AnalysisAxisData[] = [];
  readonly _mg: MeasureValuesGroupData[] = [];
  readonly _bindingInfo: readonly boolean[] | undefined;

  /** The dataset holds placeholder values. */
  readonly fakeData = accessor(false);
  /** The dataset has no members; the chart then is hidden. */
  readonly emptyDataset = accessor(false);
  /** Of the whole dataset, also where less of it was taken over. */
  readonly dataPointCount = accessor(0);

  /** The flags tell for each dimension feed whether it has an axis of the dataset. */
  constructor(bindingInfo?: readonly boolean[]) {
    this._bindingInfo = bindingInfo;
  }

  addAnalysisAxis(entry?: AnalysisAxisData | null): void {
    add(this._aa, entry);
  }

  addMeasureValuesGroup(entry?: MeasureValuesGroupData | null): void {
    add(this._mg, entry);
  }

  getAnalysisAxisDataByIdx(): AnalysisAxisData[];
  getAnalysisAxisDataByIdx(index: number): AnalysisAxisData | null;
  getAnalysisAxisDataByIdx(index?: number) {
    return find(this._aa, index);
  }

  getMeasureValuesGroupDataByIdx(): MeasureValuesGroupData[];
  getMeasureValuesGroupDataByIdx(index: number): MeasureValuesGroupData | null;
  getMeasureValuesGroupDataByIdx(index?: number) {
    return find(this._mg, index);
  }

  getBindingInfo(): readonly boolean[] | undefined {
    return this._bindingInfo;
  }

  /** These axes and groups alone, with their places in the lists as indexes. */
  createDataAdapterForModule({ aa = [], mg = [] }: ModuleDataSpec): MultiAxesDataAdapter {
    const adapter = new MultiAxesDataAdapter();

    for (const [index, number] of aa.entries()) {
      const axis = this.getAnalysisAxisDataByIdx(number - 1);
      adapter.addAnalysisAxis(axis && { index, values: axis.values });
    }
    for (const [index, number] of mg.entries()) {
      const group = this.getMeasureValuesGroupDataByIdx(number - 1);
      adapter.addMeasureValuesGroup(group && { index, values: group.values });
    }
    return adapter;
  }
}

function accessor<Value>(value: Value): Accessor<Value> {
  return ((...given: [Value?]) => {
    if (given.length === 0) {
      return value;
    }
    value = given[0]!;
    return undefined;
  }) as Accessor<Value>;
}

function add<Entry>(entries: Entry[], entry: Entry | null | undefined): void {
  if (entry) {
    entries.push(entry);
  }
}

function find<Entry extends { index: number }>(
  entries: Entry[],
  index: number | undefined,
): Entry[] | Entry | null {
  return index === undefined ? entries : (entries.find((entry) => entry.index === index) ?? null);
}

export default MultiAxesDataAdapter;
