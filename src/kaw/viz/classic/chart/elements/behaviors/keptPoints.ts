import type { Point } from '../../../../chart/components/contracts.ts';
import RuntimeSelectionDataHandler from '../../../data/handler/RuntimeSelectionDataHandler.ts';
import type MultiAxesDataAdapter from '../../../data/MultiAxesDataAdapter.ts';
import type { DetailMode } from '../tooltip/types.ts';
import eventPayloads, { type PointEntry } from './eventPayloads.ts';
import memberPoints from './memberPoints.ts';

/** A selected data point, known by its members and its measure, whatever its value and its place. */
export interface KeptPoint {
  key: string;
  /** As its listeners were told of it. */
  entry: PointEntry;
}

/** What was told of a data point, and where. */
export interface KeptDetail {
  point: KeptPoint;
  mode: DetailMode;
  position: Point;
}

/** What a chart hands to the one that takes its place. */
export interface KeptSelection extends ReadonlyArray<KeptPoint> {
  detail?: KeptDetail;
}

/** Lets a selection outlast drawings, new data, and the chart that it was made in. */
const keptPoints = {
  of(adapter: MultiAxesDataAdapter | null, nodes: readonly Element[]): KeptPoint[] {
    const entries = eventPayloads.ofPoints(nodes);
    return keysOf(adapter, nodes).map((key, index) => ({ key, entry: entries[index] }));
  },

  /** The nodes that stand for them now, and those that nothing stands for any more. */
  find(
    adapter: MultiAxesDataAdapter | null,
    nodes: readonly Element[],
    kept: readonly KeptPoint[],
  ) {
    // a dimension on both axes gives empty marks the members of the one that has a value
    const marks = [...nodes.filter(isEmpty), ...nodes.filter((node) => !isEmpty(node))];
    const byKey = new Map(keysOf(adapter, marks).map((key, index) => [key, marks[index]]));

    return {
      present: kept.flatMap(({ key }) => byKey.get(key) ?? []),
      lost: kept.filter(({ key }) => !byKey.has(key)),
    };
  },
};

function isEmpty(node: Element): boolean {
  const [{ data }] = eventPayloads.ofPoints([node]);
  return data.every(({ val }) => val === null || val === undefined);
}

function keysOf(adapter: MultiAxesDataAdapter | null, nodes: readonly Element[]): string[] {
  if (!adapter || nodes.length === 0) {
    return [];
  }
  const items = RuntimeSelectionDataHandler.buildCtxItems(nodes);
  // the adapter may have got other data since
  RuntimeSelectionDataHandler.buildMaps(adapter);
  const records = RuntimeSelectionDataHandler.ctxArrayToObjArray(adapter, items);

  return records.map((record, index) => {
    const meanings = record.map(({ __value__, ...meaning }) => meaning);
    return JSON.stringify([meanings, memberPoints.read(adapter, nodes[index])]);
  });
}

export default keptPoints;
