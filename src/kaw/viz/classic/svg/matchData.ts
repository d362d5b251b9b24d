import type { DrawnElement } from '../../framework/common/svg/Selection.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';

/** Tells nodes apart by what they stand for, so that a datum finds its node wherever it moves. */
export type Key<D> = (datum: D, index: number) => unknown;

/** The first two are by the position of the datum, the last by that of the node. */
export interface Match<E, D> {
  /** The nodes that stay; they hold their new datum. */
  present: (E | undefined)[];
  /** The data that have no node. */
  missing: Map<number, D>;
  /** The nodes that have no datum any more. */
  surplus: (E | undefined)[];
}

/** Brings nodes and data together: by position, or by key. Of nodes with equal keys the first counts. */
function matchData<E extends DrawnElement, D>(
  nodes: readonly (E | undefined)[],
  data: readonly D[],
  key?: Key<D>,
): Match<E, D> {
  const surplus = [...nodes];
  const missing = new Map<number, D>();
  const positionOf = key && positionsByKey(nodes, key);

  const present = data.map((datum, index) => {
    const position = positionOf ? positionOf.get(String(key!(datum, index))) : index;
    const node = position === undefined ? undefined : surplus[position];

    if (!node) {
      missing.set(index, datum);
      return undefined;
    }
    surplus[position!] = undefined;
    DataGraphics.setDatum(node, datum);
    return node;
  });
  return { present, missing, surplus };
}

function positionsByKey<E extends DrawnElement, D>(
  nodes: readonly (E | undefined)[],
  key: Key<D>,
): Map<string, number> {
  const positions = new Map<string, number>();

  nodes.forEach((node, position) => {
    const datum = DataGraphics.getContext<D>(node);
    if (datum !== undefined) {
      const name = String(key(datum, position));
      if (!positions.has(name)) {
        positions.set(name, position);
      }
    }
  });
  return positions;
}

export default matchData;
