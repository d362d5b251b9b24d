/** The room for links in a quarter of a ring, row by row from the horizontal axis outwards. */

/** In pixels. */
export interface Row<T = unknown> {
  /** How far from the vertical axis its free space begins. */
  start: number;
  width: number;
  /** How far from the horizontal axis it begins. */
  offset: number;
  height: number;
  /** From the vertical axis outwards. */
  placed: T[];
}

export interface Area {
  outerRadius: number;
  height: number;
  innerRadius: number;
  /** How far from the horizontal axis the first row begins. */
  offset: number;
  margin: number;
}

interface Look {
  isCompact: boolean;
  isPhone: boolean;
}

const quadrantArea = {
  rowsOf<T>(area: Area, { isCompact, isPhone }: Look): Row<T>[] {
    const { outerRadius, innerRadius, margin } = area;
    const count = isCompact ? 5 : 3;
    const height = (Math.max(area.height, 0) - margin - area.offset) / count;

    return Array.from({ length: count }, (_, index) => {
      const offset = area.offset + index * Math.ceil(height);
      const start = widthOfCircle(innerRadius, offset) + margin;
      const end = isPhone ? outerRadius : widthOfCircle(outerRadius, offset + height);
      return { start, width: Math.max(end - start, 0), offset, height, placed: [] };
    });
  },

  /**
   * Puts each thing into the first row that has room for it. One that is wider than any row gets an
   * empty one, and what its width has to be. Answers those for which there is no room.
   */
  fill<T>(rows: Row<T>[], things: { thing: T; width: number }[], gap: number): Placement<T>[] {
    const used = new Map(rows.map((row) => [row, 0]));
    const widest = Math.max(...rows.map((row) => row.width));

    return things.map(({ thing, width }) => {
      const needed = Math.min(width, widest);
      const row = rows.find((each) => each.width > 0 && used.get(each)! + needed <= each.width);
      if (!row) {
        return { thing };
      }
      const start = row.start + used.get(row)!;
      row.placed.push(thing);
      used.set(row, used.get(row)! + needed + gap);
      return { thing, row, start, width: needed };
    });
  },
};

/** Without a row there was no room. */
interface Placement<T> {
  thing: T;
  row?: Row<T>;
  start?: number;
  width?: number;
}

export default quadrantArea;

function widthOfCircle(radius: number, height: number): number {
  return Math.ceil(Math.sqrt(Math.max(radius ** 2 - height ** 2, 0)));
}
