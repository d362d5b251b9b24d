import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { FeedValueCell, SelectionContext, ValueCell } from '../../data/types.ts';

/** What a bubble is bound to. Its lists are for x, y, width and height. */
export interface BubblePoint {
  x: number;
  y: number;
  /** Null where there is no such measure. */
  w: number | null;
  h: number | null;
  /** The places of its members among the colours and the shapes. */
  colorIndex: number;
  shapeIndex: number;
  colorValue?: string;
  shapeValue?: string;
  val: (number | null)[];
  ctx: (SelectionContext | null)[];
  info: (FeedValueCell['info'] | null)[];
  /** Which of the values is a time. */
  timeMeasure?: number;
}

/** The groups of measures, by what they say of a bubble. */
const GROUPS = [0, 1, 2, 3];

const bubblePoints = {
  /** One for each pair of members that has an x and a y. */
  read(adapter: MultiAxesDataAdapter): BubblePoint[] {
    const measures = GROUPS.map((group) => rowsOf(adapter, group));

    return (measures[0] ?? []).flatMap((row, shapeIndex) =>
      row.flatMap((_cell, colorIndex) => {
        const cells = measures.map((rows) => rows?.[shapeIndex]?.[colorIndex] ?? null);
        const val = cells.map((cell) => cell?.val ?? null);
        const [x, y, w, h] = val;

        return x === null || y === null
          ? []
          : {
              ...{ x, y, w, h, colorIndex, shapeIndex, val },
              ctx: cells.map((cell) => cell?.ctx ?? null),
              info: cells.map((cell) => cell?.info ?? null),
            };
      }),
    );
  },

  /** By the place of a member the number of its colour: members of one name share it. */
  colorNumbers(adapter: MultiAxesDataAdapter): number[] {
    const members = adapter.getAnalysisAxisDataByIdx(0)?.values[0]?.rows ?? [];
    const names = [...new Set(members.map(({ val }) => val))];
    return members.map(({ val }) => names.indexOf(val));
  },

  /** The name of a measure; nothing where there is none. */
  measureOf: (adapter: MultiAxesDataAdapter, group: number) =>
    adapter.getMeasureValuesGroupDataByIdx(group)?.values[0],
};

function rowsOf(adapter: MultiAxesDataAdapter, group: number): ValueCell[][] | undefined {
  return bubblePoints.measureOf(adapter, group)?.rows;
}

export default bubblePoints;
