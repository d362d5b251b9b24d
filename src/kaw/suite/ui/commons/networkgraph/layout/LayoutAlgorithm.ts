import '../../library.ts';
import { declareClass } from '../../../../../ui/base/declareClass.ts';
import { Element } from '../../../../../ui/core/Element.ts';
import type { LayoutRenderType } from '../../library.ts';
import type { Graph } from '../Graph.ts';
import type { Line } from '../Line.ts';
import Geometry from './Geometry.ts';
import type { LayoutTask } from './LayoutTask.ts';

/** How near to the rim of the smaller node the outermost of parallel lines may come, as a part of its radius. */
const SPREAD_MARGIN = 0.5;

/** Gives the nodes, groups and lines of the graph that owns it their places. */
export abstract class LayoutAlgorithm extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.LayoutAlgorithm', {
      metadata: { library: 'kaw.suite.ui.commons', abstract: true },
    });
  }

  /** One run over the graph. */
  abstract layout(): LayoutTask;

  getLayoutRenderType(): LayoutRenderType {
    return 'LayeredWithGroups';
  }

  /** Whether groups have a place, and are drawn. */
  isLayered(): boolean {
    return true;
  }

  _getGraph(): Graph | null {
    return this.getParent() as Graph | null;
  }

  /** Spreads the lines that join the same two nodes, whichever way they lead. */
  _normalizeLines(): void {
    const buckets = new Map<string, Line[]>();
    for (const line of this._getGraph()?.getLines() ?? []) {
      const ends = JSON.stringify([line.getFrom(), line.getTo()].toSorted());
      buckets.set(ends, [...(buckets.get(ends) ?? []), line]);
    }
    for (const lines of buckets.values()) {
      if (lines.length === 1 || lines[0]._isLoop()) {
        for (const line of lines) {
          line._normalizePath();
        }
      } else {
        spread(lines);
      }
    }
  }
}
export default LayoutAlgorithm;

function spread(lines: Line[]): void {
  const [from, to] = [lines[0].getFromNode(), lines[0].getToNode()];
  if (!from || !to) {
    return;
  }
  const radius = Math.min(from._getCircleSize(), to._getCircleSize()) / 2;
  const reach = 1 - SPREAD_MARGIN;
  const step = (2 * reach) / (lines.length - 1);

  for (const [index, line] of lines.entries()) {
    const [center, apex] = [line.getFromNode()!, line.getToNode()!].map((node) =>
      node.getCenterPosition(),
    );
    const along = Geometry.getNormalizedVector({ center, apex }, radius);
    const { x, y } = Geometry.getRotatedVector(along, Math.PI / 2).apex;
    const factor = index * step - reach;
    const offset = { x: x * factor, y: y * factor };
    line.setSource(Geometry.getPointSum(center, offset));
    line.setTarget(Geometry.getPointSum(apex, offset));
  }
}
