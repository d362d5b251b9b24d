/*
 * Builds the handlers that take bars and line markers out of a selection, as additions to the
 * painting that States supplies. Each handler first runs its namesake from States, which hands the
 * event on and repaints the nodes. After that, a deselected line point also loses its highlight
 * and light line, and a cleared plot its decorations.
 */
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { DataShape } from '../../../components/plots/combination/DataShapes.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import DataPointNodes from '../DataPointNodes.ts';
import BigDataSelection from '../dataPoint/BigDataSelection.ts';
import LightLine from '../dataPoint/LightLine.ts';
import NormalMode from '../dataPoint/NormalMode.ts';
import States, { type StateHandlers } from './States.ts';

/** How bars, the markers on lines, and both in one plot leave a selection. */
const BarsAndLines = {
  /** Without a shape, each point says its own. */
  leaving(shape?: DataShape): Pick<StateHandlers, 'deselectDataPoint' | 'clearPlot'> {
    // A given shape wins. Only without one is the data of the node read, so one event may cover
    // bars and lines together.
    const shapeOf = (node: Element) => shape ?? BarsAndLines.shapeOf(node);
    const { deselectDataPoint, clearPlot } = States.paintedBy((service, node, { look }) => {
      NormalMode.paint(service, node, shapeOf(node), look);
      if (shapeOf(node) === 'line') {
        NormalMode.setMakerOpacity(node);
      }
    });

    return {
      deselectDataPoint(event, service) {
        deselectDataPoint(event, service);
        for (const node of DataPointNodes.nodesOf(event.data.targets, service)) {
          if (shapeOf(node) === 'line') {
            dropLightLines(service, node);
          }
        }
      },

      clearPlot(event, service) {
        clearPlot(event, service);
        service._getDecorationLayer().clear();
        // Without a shape both this condition and the next one hold, so a combination runs both
        // clean-ups.
        if (shape !== 'bar') {
          NormalMode.cleanLine(event, service);
        }
        if (shape !== 'line') {
          BigDataSelection.cleanBar(event, service);
        }
      },
    };
  },

  /** Of a point of a combination. */
  shapeOf(node: Element): DataShape {
    // A node without data, or of a type other than 'line', counts as a bar.
    return DataGraphics.getData<NodeData>(node)?.type === 'line' ? 'line' : 'bar';
  },
};

export default BarsAndLines;

function dropLightLines(service: InteractionService, node: Element): void {
  DataPointNodes.unhighlight(node);
  LightLine.renderLightLine(service, node, false);
}
