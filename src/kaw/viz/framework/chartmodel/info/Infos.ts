import type { CrosstableValue, InfoRow, LabelSet, MeasureSet } from '../datasetTypes.ts';

/** Writes side data into the sets of a cross table. A record that becomes empty is removed. */
const Infos = {
  labelSets(value: CrosstableValue): LabelSet[] {
    return value.analysisAxis?.flatMap(({ data }) => data) ?? [];
  },

  measureSets(value: CrosstableValue): MeasureSet[] {
    return value.measureValuesGroup?.flatMap(({ data }) => data) ?? [];
  },

  /** Takes all values and side data out of the record that is given, and answers it. */
  empty(value: CrosstableValue): CrosstableValue {
    for (const set of [...Infos.labelSets(value), ...Infos.measureSets(value)]) {
      set.values = [];
      delete set.infos;
    }
    return value;
  },

  /** Sets one type in one record of a row; undefined takes it out. */
  write(row: InfoRow, position: number, type: string, info: unknown): void {
    const { [type]: _earlier, ...others } = row[position] ?? {};
    const record = info === undefined ? others : { ...others, [type]: info };
    row[position] = Object.keys(record).length > 0 ? record : undefined;
  },

  writeLabels(set: LabelSet, type: string, infos: readonly unknown[]): void {
    if (set.infos || infos.length > 0) {
      writeRow((set.infos ??= []), set.values.length, type, infos);
    }
  },

  /** A row given as null sets the type to null where it is held; a missing row takes it out. */
  writeMeasure(set: MeasureSet, type: string, infos: readonly unknown[]): void {
    if (!set.infos && infos.length === 0) {
      return;
    }
    const rows = (set.infos ??= []);

    for (const index of set.values.keys()) {
      const given = infos[index];
      const held = rows[index];

      if (Array.isArray(given)) {
        writeRow((rows[index] ??= []), set.values[0].length, type, given);
      } else if (held) {
        const cleared = held.map((record) =>
          given === null && record && type in record ? null : undefined,
        );
        writeRow(held, held.length, type, cleared);
      } else {
        rows[index] = given === null ? null : undefined;
      }
    }
  },
};

function writeRow(row: InfoRow, length: number, type: string, infos: readonly unknown[]): void {
  for (let position = 0; position < length; position++) {
    Infos.write(row, position, type, infos[position]);
  }
}

export default Infos;
