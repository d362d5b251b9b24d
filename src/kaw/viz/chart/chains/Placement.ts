import type { MeasurePlacement } from '../../framework/binding/types.ts';
import type { MeasureValue, Placed, ValueRange } from '../../framework/chartmodel/types.ts';
import type BindingPass from './BindingPass.ts';
import type { IndexLevel } from './BindingPass.ts';

export interface PlacementOptions {
  /** Every value that falls on a place is kept, in a list; otherwise the first that is not null. */
  enableDuplicated?: boolean;
  /** The column is no measure: its value goes to the places of all measures. */
  buildContextId?: boolean;
  /** Measures that the measure names do not tell apart stay together, as a list. */
  isBullet?: boolean;
}

type Columns<Value> = readonly (readonly Value[])[];

/** Puts the values of the rows at the positions of their tuples, and reads them from there. */
const Placement = {
  /** One walk over the rows. Rows whose tuple has been dropped are left out. */
  handleMeasure<Value>(
    pass: BindingPass,
    columns: Columns<Value>,
    options: PlacementOptions = {},
  ): MeasurePlacement<Value> {
    const levels = pass.multiDimensionIndex;
    const rows = Placement.rowsOf(columns);
    if (levels.length === 0) {
      return { measureArray: rows, multiArray: rows.map((row) => [...row]) };
    }
    const count = Math.max(pass.measureNames.length, 1);
    const isReplicated = options.buildContextId || columns.length !== pass.measureNames.length;
    const multiArray: Placed<Value> = [];
    const byPlace = new Map<number, Value[]>();

    for (const [row, values] of rows.entries()) {
      const place = placeOf(levels, row);
      if (place < 0) {
        continue;
      }
      for (let measure = 0; measure < count; measure++) {
        const value =
          isReplicated && options.isBullet
            ? [...values]
            : values[isReplicated ? values.length - 1 : measure];
        put(multiArray, levels, row, measure, value, options.enableDuplicated);
      }
      const key = options.enableDuplicated ? row : place;
      byPlace.set(
        key,
        byPlace.get(key)?.map((earlier, index) => earlier ?? values[index]) ?? values,
      );
    }
    return { measureArray: [...byPlace.values()], multiArray };
  },

  /** One list for each row, with its value in each column. */
  rowsOf<Value>(columns: Columns<Value>): Value[][] {
    return columns[0].map((_value, row) => columns.map((column) => column[row]));
  },

  /** What stands at these positions. A value that is met on the way stands for all below it. */
  at<Value>(
    placed: Placed<Value> | Value | undefined,
    positions: readonly number[],
  ): Placed<Value> | Value | undefined {
    let found = placed;
    for (const position of positions) {
      found = Array.isArray(found) ? found[position] : found;
    }
    return found;
  },

  /** The one value at these positions; of a list its first. Null where there is none. */
  valueAt<Value>(placed: Placed<Value> | undefined, positions: readonly number[]): Value | null {
    let found = Placement.at(placed, positions);
    while (Array.isArray(found)) {
      found = found[0];
    }
    return found ?? null;
  },

  /** For each category the sum of its positive values, or without any the sum of its negative ones. */
  sumByCategory(placed: Placed<MeasureValue>): number[] {
    return Array.from(placed, (entry) => {
      if (!Array.isArray(entry)) {
        return Number(entry ?? 0);
      }
      let positive = 0;
      let negative = 0;

      entry.forEach((value) => {
        const number = Array.isArray(value) ? 0 : Number(value) || 0;
        positive += Math.max(number, 0);
        negative += Math.min(number, 0);
      });
      return positive || negative;
    });
  },

  rangeOf(values: readonly (MeasureValue | undefined)[]): ValueRange {
    let min = Infinity;
    let max = -Infinity;

    for (const value of values) {
      if (value !== null && value !== undefined) {
        min = Math.min(min, Number(value));
        max = Math.max(max, Number(value));
      }
    }
    return min <= max ? [min, max] : [undefined, undefined];
  },
};

/** One number for the tuples of a row on all levels; negative if one of them has been dropped. */
function placeOf(levels: readonly IndexLevel[], row: number): number {
  let place = 0;
  for (const { size, width, positions } of levels) {
    if (positions[row * width] < 0) {
      return -1;
    }
    place = place * size + positions[row * width];
  }
  return place;
}

function put(
  placed: unknown[],
  levels: readonly IndexLevel[],
  row: number,
  measure: number,
  value: unknown,
  asList?: boolean,
): void {
  let list = placed;

  for (let depth = 0; depth < levels.length; depth++) {
    const { width, positions } = levels[depth];
    const position = positions[row * width + (measure < width ? measure : 0)];

    if (depth < levels.length - 1 || asList) {
      list = (list[position] ??= []) as unknown[];
    } else {
      list[position] ??= value;
    }
  }
  if (asList) {
    list.push(value);
  }
}

export default Placement;
