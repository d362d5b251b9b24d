/** Questions about the values of a measure feed, which are lists nested to any depth. */
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../framework/common/util/TypeUtils.ts';

export interface ValueFlags {
  /** The caller starts with true. */
  allNoValue: boolean;
  withNoValue?: boolean;
  withZeroValue?: boolean;
  /** Some value is neither the minimum nor the maximum. */
  withMiddleValue?: boolean;
}

export interface Extent {
  min?: number;
  max?: number;
}

type Table = readonly (object | null | undefined)[];

const ScaleTypeHandler = {
  /** Whether it is a list whose first entry is none. */
  isFlatArray(value: unknown): boolean {
    const entries = Array.isArray(value) ? Object.values(value) : [];
    return entries.length > 0 && !Array.isArray(entries[0]);
  },

  scanValueFlags(
    values: readonly unknown[],
    min: number | undefined,
    max: number | undefined,
    flags: ValueFlags,
  ): void {
    values.some((value) => {
      if (Array.isArray(value)) {
        ScaleTypeHandler.scanValueFlags(value, min, max, flags);
      } else if (TypeUtils.isExist(value)) {
        flags.allNoValue = false;
        flags.withMiddleValue ||= value !== min && value !== max;
        flags.withZeroValue ||= value === 0;
      } else {
        flags.withNoValue = true;
      }
      return flags.withNoValue && flags.withMiddleValue && flags.withZeroValue;
    });
  },

  isEmptyValueTable(table: Table | null | undefined): boolean {
    return !table?.some((row) => row && Object.values(row).some(TypeUtils.isExist));
  },

  /** Whether the first cell of the table is a list; nothing for a table without cells. */
  isNestedValueTable(table: Table): boolean | undefined {
    const row = table.find((entry) => entry && Object.keys(entry).length > 0);
    return row ? Array.isArray(Object.values(row)[0]) : undefined;
  },

  /** Both ends are absent where there is no number. */
  getValueExtent(values: unknown, extent: Extent = {}): Extent {
    if (Array.isArray(values)) {
      for (const value of values) {
        ScaleTypeHandler.getValueExtent(value, extent);
      }
    } else if (!NumberUtils.isNoValue(values)) {
      const value = Number(values);
      extent.min = Math.min(extent.min ?? value, value);
      extent.max = Math.max(extent.max ?? value, value);
    }
    return extent;
  },

  /**
   * Widens [lowest, highest] to the running sums of each list, taken from its end. A single value
   * adds to the running sum in a third slot, or without one to the side of its sign.
   */
  accumulateStackExtent(values: unknown, sums: number[]): void {
    if (Array.isArray(values)) {
      const own = [0, 0, 0];
      for (const value of values.toReversed()) {
        ScaleTypeHandler.accumulateStackExtent(value, own);
      }
      widen(sums, own[0], own[1]);
      return;
    }

    const value = Number(values) || 0;
    if (sums.length > 2) {
      sums[2] += value;
      widen(sums, sums[2], sums[2]);
    } else {
      sums[value < 0 ? 0 : 1] += value;
    }
  },
};

function widen(sums: number[], low: number, high: number): void {
  sums[0] = Math.min(sums[0], low);
  sums[1] = Math.max(sums[1], high);
}

export default ScaleTypeHandler;
