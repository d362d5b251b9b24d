import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import DataPointNodes from './DataPointNodes.ts';
import RadarNets from './family/RadarNets.ts';
import Rows from './family/Rows.ts';
import States from './family/States.ts';
import Paint from './Paint.ts';

/** A marker that the chart does not show is seen only while it is selected or hovered. */
const painted = States.paintedBy((service, marker, { state, look, strokeWidth }) => {
  const isAtRest = state === 'normal' || state === 'deselected';
  const isHidden = isAtRest && !service.getProperties().get('plotArea.marker.visible');

  Paint.drawStroke(service, marker, 'path', look.stroke, strokeWidth);
  Paint.drawFill(service, marker, 'path', isHidden ? { ...look, opacity: 0 } : look);
});

/** The table of radar charts: markers, and the nets that join those of a series. */
const DataPointBehaviorConfigForRadar: BehaviorDefinition[] = Rows.ofStates('radar', {
  ...painted,

  selectDataPoint(event, service) {
    const markers = DataPointNodes.nodesOf(event.data.targets, service);

    painted.selectDataPoint(event, service);
    markers.forEach(DataPointNodes.highlight);
    RadarNets.select(service, markers);
  },

  /** When the last point leaves, the plot is cleared, and the nets with it. */
  deselectDataPoint(event, service) {
    const markers = DataPointNodes.nodesOf(event.data.targets, service);

    painted.deselectDataPoint(event, service);
    markers.forEach(DataPointNodes.unhighlight);
    if (event.data.isAnyOtherSelected) {
      RadarNets.deselect(service, markers);
    }
  },

  clearPlot(event, service) {
    painted.clearPlot(event, service);
    RadarNets.clear(service, event.data.isGray);
  },
});

export default DataPointBehaviorConfigForRadar;
