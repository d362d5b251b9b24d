import type { Size } from '../../../ui/dom/Geometry.ts';
import type { Bounds } from './layout/types.ts';

interface GridOptions {
  columns?: number;
  rows?: number;
  cellpadding?: number;
  /** The share of a cell that its padding may take; above it, the padding is as small as it gets. */
  paddingThreshold?: number;
  size: Size;
}

interface PlacedSpec<Size_> {
  /** What the placement knows the module by. */
  info: PropertyKey;
  preferSize: Size_;
}

const LEAST_PADDING = 2;

/** Helps to lay out charts that consist of several. */
const layout = {
  /** Top, right, bottom, left. */
  padding: [0, 0, 0, 0],
  /** Whether lists of lengths begin with the one that stands last. */
  isRotated: false,

  /** Cells of one size, column by column, each in the middle of its slot. */
  cells({
    columns = 3,
    rows = 2,
    cellpadding = 5,
    paddingThreshold = 0.1,
    size,
  }: GridOptions): { bounds: Bounds }[][] {
    const [top, right, bottom, left] = layout.padding;
    const slot = {
      width: (size.width - right - left) / columns,
      height: (size.height - top - bottom) / rows,
    };
    const isTooWide = cellpadding > Math.min(slot.width, slot.height) * paddingThreshold;
    const padding = isTooWide ? LEAST_PADDING : cellpadding;
    const width = Math.max(slot.width - 2 * padding, 0);
    const height = Math.max(slot.height - 2 * padding, 0);

    return Array.from({ length: columns }, (_, column) =>
      Array.from({ length: rows }, (_cell, row) => {
        const x = (column + 0.5) * slot.width - width / 2;
        const y = (row + 0.5) * slot.height - height / 2;
        return { bounds: { x, y, width, height } };
      }),
    );
  },

  /** What a placement that goes by `info` answers, under the names of the specs. */
  placeByName<Wanted, Place>(
    specs: Readonly<Record<string, PlacedSpec<Wanted>>>,
    size: Size,
    place: (wanted: Record<PropertyKey, Wanted>, size: Size) => Record<PropertyKey, Place>,
  ): Record<string, Place> {
    const entries = Object.entries(specs);
    const wanted = Object.fromEntries(
      entries.map(([, { info, preferSize }]) => [info, preferSize]),
    );
    const placed = place(wanted, size);

    return Object.fromEntries(entries.map(([name, { info }]) => [name, placed[info]]));
  },

  /**
   * How much of the first list of lengths fits beside the others within the limit. Where only a part of
   * the next length fits, and there is something extra to show, that part counts as well.
   */
  fittingLength(limit: number, extra: number, ...lists: readonly number[][]): number {
    const ordered = lists.map((list) =>
      layout.isRotated ? [...list.slice(1), list[0]] : [...list],
    );
    const [first, second] = ordered;
    const partial = layout.isRotated ? 1 : 2;
    const sum = (list: readonly number[] = [], end: number) =>
      list.slice(0, end).reduce((total, length) => total + length, 0);
    let fitting = 0;

    for (let index = 0; index < Math.max(0, ...ordered.map(({ length }) => length)); index++) {
      const total = ordered.reduce((all, list) => all + sum(list, index + 1), 0);

      if (total > limit) {
        const others = sum(second, partial + 1);
        const isPartial = index === partial && extra > 0;
        const taken = layout.isRotated ? (second?.[1] ?? 0) : others;
        return isPartial && extra + others + sum(first, partial) <= limit ? limit - taken : fitting;
      }
      fitting += first[index] ?? 0;
    }
    return fitting;
  },
};

export default layout;
