import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import Measurement from '../../../../../ui/performance/Measurement.ts';
import type { EngineOptions, GraphRecord } from '../../../../../ui/thirdparty/layeredEngine.ts';
import type { NodePlacement } from '../../library.ts';
import type { Graph } from '../Graph.ts';
import GroupBox from './GroupBox.ts';
import LayeredEngineWrapper from './LayeredEngineWrapper.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import type { LayoutTask } from './LayoutTask.ts';
import { EngineGraph } from './layered/EngineGraph.ts';

const MEASUREMENT = 'NetworkGraph - LayeredLayout';

const STRATEGIES: Record<NodePlacement, string> = {
  BrandesKoepf: 'BRANDES_KOEPF',
  LinearSegments: 'LINEAR_SEGMENTS',
  NetworkSimplex: 'NETWORK_SIMPLEX',
  Simple: 'SIMPLE',
};

/**
 * Arranges the graph in layers along its orientation, so that most lines lead forward. Groups lie around
 * their nodes; they can't be nested.
 */
export class LayeredLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.LayeredLayout', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Between nodes, in pixels. */
          nodeSpacing: { type: 'float', group: 'Behavior', defaultValue: 48 },
          /** How nodes line up with those of the next layer. */
          nodePlacement: {
            type: 'kaw.suite.ui.commons.networkgraph.NodePlacement',
            group: 'Behavior',
            defaultValue: 'BrandesKoepf',
          },
          /** Between lines, as a part of the spacing of nodes. */
          lineSpacingFactor: { type: 'float', group: 'Behavior', defaultValue: 0.25 },
          /** Lines that share an end leave it as one. */
          mergeEdges: { type: 'boolean', group: 'Behavior', defaultValue: false },
        },
      },
    });
  }

  /** The engine's latest answer, or nothing where nobody needed it any more. */
  declare _answer: Promise<GraphRecord | undefined>;
  /** What the engine has answered last. A change that moves nothing, as of a status, needs no other answer. */
  declare _known: { question: string; answer: GraphRecord } | undefined;

  constructor(...args: Arguments<LayeredLayout>) {
    super(...args);
  }

  override init(): void {
    this._answer = Promise.resolve(undefined);
  }

  override _findObstacle(): string | undefined {
    return this._hasHierarchicalGroups()
      ? "Layered layout algorithm doesn't support hierarchical groups."
      : undefined;
  }

  override async _layOut(graph: Graph, task: LayoutTask): Promise<void> {
    Measurement.start(MEASUREMENT, `Layouting of a graph ${graph.getId()}`);
    const engineGraph = new EngineGraph(graph);
    const options = this._getOptions(graph);
    const question = JSON.stringify([engineGraph.record, options]);
    const ask = async () => {
      if (!task.isTerminated() && this._known?.question !== question) {
        const answer = await new Promise<GraphRecord>((success, error) => {
          LayeredEngineWrapper.layout({ graph: engineGraph.record, options, success, error });
        });
        this._known = { question, answer };
      }
      return this._known?.answer;
    };
    // the engine can't be stopped: of the changes that come while it works, only the last one is laid out
    this._answer = this._answer.then(ask, ask);
    const answer = await this._answer;

    if (answer && !task.isTerminated()) {
      engineGraph.apply(answer);
      this._finish(graph);
      Measurement.end(MEASUREMENT);
    }
  }

  _getOptions(graph: Graph): EngineOptions {
    const isVertical = ['TopBottom', 'BottomTop'].includes(graph.getOrientation());
    return {
      direction: isVertical ? 'DOWN' : 'RIGHT',
      spacing: this.getNodeSpacing(),
      nodePlace: STRATEGIES[this.getNodePlacement()],
      edgeSpacingFactor: this.getLineSpacingFactor(),
      mergeEdges: this.getMergeEdges(),
    };
  }

  /** The engine knows only two ways, and sees to groups only as far as to leave room for them. */
  _finish(graph: Graph): void {
    const orientation = graph.getOrientation();
    if (graph._bIsRtl !== (orientation === 'RightLeft')) {
      this._verticalMirror(true);
    }
    if (orientation === 'BottomTop') {
      this._horizontalMirror(true);
    }
    for (const group of graph.getGroups().filter((each) => !each.getCollapsed())) {
      const corners = this._getNodesPoints(group.aNodes);
      if (corners.length > 0) {
        GroupBox.putAround(group, corners);
        GroupBox.moveTopDown(group);
      }
    }
    this._stretchLinesToCircleNodeAxes();
    this._alignCoordinatesWithView();
  }
}
export default LayeredLayout;
