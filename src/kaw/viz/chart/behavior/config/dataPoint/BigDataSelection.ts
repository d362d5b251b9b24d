import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Paint from '../Paint.ts';
import SelectionUtil from '../SelectionUtil.ts';
import BigDataLayers from './BigDataLayers.ts';
import BigDataShapes from './BigDataShapes.ts';

/** Shows the selection where data points have no nodes. */
const BigDataSelection = {
  /** Draws the targets in place of those drawn last. */
  selectDuringBigData({ data }: LogicalEvent<'selectDataPoint'>, service: InteractionService) {
    const look = Paint.look(service, 'selected');

    BigDataLayers.drawSelection(service, (layer, plot) => {
      const points = SelectionUtil.getDpInfos(plot, DataPointNodes.idsOf(data.targets));
      BigDataShapes.addAll(layer, plot, points, look, service);
    });
  },

  /** Gives each series of bars, which is one stroke, the colour of what is not selected or its own. */
  cleanBar({ data }: LogicalEvent<'clearPlot'>, service: InteractionService): void {
    const isGray = data.isGray || BehaviorUtil.isRangeActive(data);
    const { color } = Paint.look(service, isGray ? 'deselected' : 'normal');
    const all = service.isBigDataMode() ? service.getNodes(service.NodeType.BAR_SERIES, false) : [];

    for (const series of all) {
      Paint.set(series, { stroke: Paint.getColors(service, series, color).customizedColor });
    }
  },
};

export default BigDataSelection;
