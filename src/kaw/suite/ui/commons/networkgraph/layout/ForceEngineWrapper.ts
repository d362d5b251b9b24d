/** Runs the simulation of forces, piece by piece, so that the page goes on answering its user. */
import requireModule from '../../../../../base/util/requireModule.ts';
import type {
  SimulatedGraph,
  SimulationSettings,
} from '../../../../../ui/thirdparty/forceSimulation.ts';

export interface SimulationRecord extends SimulationSettings {
  graph: SimulatedGraph;
  /** After so many milliseconds it ends, however warm it is. */
  maximumDuration: number;
}

/** Milliseconds without a pause. */
const PIECE = 10;

const ForceEngineWrapper = {
  /** Fails only where the simulation can't be loaded. */
  layout(record: SimulationRecord): Promise<SimulatedGraph> {
    return new Promise((resolve, reject) => {
      ForceEngineWrapper.run(record, resolve).catch(reject);
    });
  },

  /** Calls back once, later. */
  async run(record: SimulationRecord, callback: (graph: SimulatedGraph) => void): Promise<void> {
    const forceSimulation = await requireModule('kaw/ui/thirdparty/forceSimulation');
    const { graph, maximumDuration } = record;
    const simulation = forceSimulation(graph, record);
    const end = Date.now() + maximumDuration;

    const go = () => {
      const pause = Math.min(Date.now() + PIECE, end);
      let isMoving = true;
      while (isMoving && Date.now() < pause) {
        isMoving = simulation.step();
      }
      if (isMoving && Date.now() < end) {
        setTimeout(go);
      } else {
        callback(graph);
      }
    };
    setTimeout(go);
  },
};

export default ForceEngineWrapper;
