import type { CrosstableValue, LabelSet } from '../datasetTypes.ts';
import Infos from './Infos.ts';

export interface InfoProcessor {
  type: string;
  process(infos: unknown, value: CrosstableValue): void;
}

/** By dimension id a label or "*", and under "Measure" the id of a measure. */
type Selection = Record<string, unknown>;

/** One value for each position on the first axis, written to all cells there. */
const columnData: InfoProcessor = {
  type: 'columnData',

  process(infos, value) {
    clear(value, this.type);
    for (const set of Array.isArray(infos) ? Infos.measureSets(value) : []) {
      Infos.writeMeasure(
        set,
        this.type,
        set.values.map(() => infos),
      );
    }
  },
};

/** Marks the cells that are selected at first. A cell that one selection selects stays selected. */
const defaultSelection: InfoProcessor = {
  type: 'defaultSelection',

  process(selections, value) {
    clear(value, this.type);
    for (const [index, selection] of Array.isArray(selections) ? selections.entries() : []) {
      select(value, selection ?? {}, index);
    }
  },
};

/** The processors of a cross table's single info records; each replaces the earlier data of its type. */
const Handler = {
  get(type: string): InfoProcessor | undefined {
    return [columnData, defaultSelection].find((processor) => processor.type === type);
  },
};

function clear(value: CrosstableValue, type: string): void {
  for (const set of Infos.measureSets(value)) {
    Infos.writeMeasure(set, type, []);
    if (!set.infos?.flat().some(Boolean)) {
      delete set.infos;
    }
  }
}

function select(value: CrosstableValue, selection: Selection, index: number): void {
  const [columnSets, rowSets] = [1, 2].map(
    (axis) => value.analysisAxis?.find((entry) => entry.index === axis)?.data ?? [],
  );
  const matches = (sets: LabelSet[], position: number) =>
    sets.every(
      ({ name, values }) =>
        selection[name] === '*' || (selection[name] ?? Number.NaN) === values[position],
    );

  for (const set of Infos.measureSets(value)) {
    const marks = set.values.map((cells, row) =>
      cells.map((_cell, column) => {
        const earlier = set.infos?.[row]?.[column]?.defaultSelection as
          | { isSelected: boolean }
          | undefined;
        if (earlier?.isSelected) {
          return earlier;
        }
        return set.name === selection.Measure
          ? { isSelected: matches(rowSets, row) && matches(columnSets, column), index }
          : { isSelected: false };
      }),
    );
    Infos.writeMeasure(set, defaultSelection.type, marks);
  }
}

export default Handler;
