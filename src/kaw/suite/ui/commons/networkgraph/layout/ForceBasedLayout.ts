/*
 * Places the nodes of a graph by a simulation of forces. The graph is first turned into plain
 * nodes and index-based links, which ForceEngineWrapper moves in short pieces while the layout
 * waits. The resulting positions are then scaled and written back to the nodes by key, and
 * inherited steps adjust the lines and the coordinates. As the wait leaves time for other work,
 * the task is checked before the graph is touched.
 */
import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import Measurement from '../../../../../ui/performance/Measurement.ts';
import type { SimulatedGraph } from '../../../../../ui/thirdparty/forceSimulation.ts';
import type { LayoutRenderType } from '../../library.ts';
import type { Graph } from '../Graph.ts';
import ForceEngineWrapper from './ForceEngineWrapper.ts';
import Geometry, { type Point } from './Geometry.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import type { LayoutTask } from './LayoutTask.ts';

const MEASUREMENT = 'NetworkGraph - ForceBasedLayout';
/** From the simulation to the graph. */
const SCALE = 12;
/**
 * Added after scaling, so the leftmost and the topmost node lie at 100.
 */
const MARGIN = 100;

/** Has nodes repel each other, and lines pull them together. Groups are not shown. */
export class ForceBasedLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.ForceBasedLayout', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** The temperature at the start; the nodes move until they are cold. */
          alpha: { type: 'float', group: 'Behavior', defaultValue: 0.3 },
          /** The force between nodes. Negative values repel. */
          charge: { type: 'float', group: 'Behavior', defaultValue: -30 },
          /** What is left of a node's speed after each step, from 0 to 1. */
          friction: { type: 'float', group: 'Behavior', defaultValue: 0.9 },
          /** In milliseconds. */
          maximumDuration: { type: 'int', group: 'Behavior', defaultValue: 1000 },
        },
      },
    });
  }

  constructor(...args: Arguments<ForceBasedLayout>) {
    super(...args);
  }

  override getLayoutRenderType(): LayoutRenderType {
    return 'Forces';
  }

  override isLayered(): boolean {
    return false;
  }

  override async _layOut(graph: Graph, task: LayoutTask): Promise<void> {
    Measurement.start(MEASUREMENT, `Layouting of a graph ${graph.getId()}`);
    const result = await ForceEngineWrapper.layout({
      graph: toSimulation(graph),
      alpha: this.getAlpha(),
      charge: this.getCharge(),
      friction: this.getFriction(),
      maximumDuration: this.getMaximumDuration(),
    });

    // The task may have been terminated during the wait; its result is then dropped and the nodes
    // keep their places.
    if (!task.isTerminated()) {
      // The nodes go first, since the two steps after it work on the graph as it is then placed.
      placeNodes(graph, result);
      this._normalizeLines();
      this._alignCoordinatesWithView();
      Measurement.end(MEASUREMENT);
    }
  }
}
export default ForceBasedLayout;

function toSimulation(graph: Graph): SimulatedGraph {
  const nodes = graph.getNodes();
  // Links name their ends by position in the node list, not by key. With nodes A, B and C, a line
  // from A to C becomes source 0, target 2. Two such lines give two links, as aChildren then holds
  // C twice.
  const indexes = new Map(nodes.map((node, index) => [node, index]));
  return {
    nodes: nodes.map((node) => ({ id: node.getKey()! })),
    links: nodes.flatMap((node, source) =>
      node.aChildren.map((child) => ({ source, target: indexes.get(child)!, value: 1 })),
    ),
  };
}

function placeNodes(graph: Graph, { nodes }: SimulatedGraph): void {
  // Subtracting the top left corner makes the smallest coordinates 0, wherever the simulation
  // drifted. If x runs from -5 to 20, the ends become 12 · 0 + 100 = 100 and 12 · 25 + 100 = 400.
  // Without nodes the box is infinite, but the loop never uses it.
  const { p1 } = Geometry.getBoundingBox(nodes as Point[]);
  for (const { id, x, y } of nodes) {
    const node = graph.getNodeByKey(id);
    node?.setX(SCALE * (x! - p1.x) + MARGIN);
    node?.setY(SCALE * (y! - p1.y) + MARGIN);
  }
}
