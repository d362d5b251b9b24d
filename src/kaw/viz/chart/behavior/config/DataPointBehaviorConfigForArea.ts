/*
 * Paints the points of area charts by their state and keeps the overlay between selected points in
 * step with them. Selecting and deselecting paint first and then redraw the overlay, while
 * clearing removes it. Hovers and clicks on an area itself are handed on to a point.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import AreaOverlay from './family/AreaOverlay.ts';
import AreaPoints from './family/AreaPoints.ts';
import chartIds from './family/chartIds.ts';
import Rows from './family/Rows.ts';
import States from './family/States.ts';

const { AREA, AREA_SELECTED } = Constants.CSS.CLASS;
/**
 * Spread into the table for the states that need nothing more, and called by the three overrides
 * below, which would otherwise lose the painting of the points.
 */
const painted = States.paintedBy(AreaPoints.paint);

/** The table of area charts, in which the band between selected points is selected with them. */
const DataPointBehaviorConfigForArea: BehaviorDefinition[] = [
  ...Rows.ofStates('area', {
    ...painted,

    selectDataPoint(event, service) {
      painted.selectDataPoint(event, service);
      AreaOverlay.draw(service);
    },

    deselectDataPoint(event, service) {
      painted.deselectDataPoint(event, service);
      AreaOverlay.draw(service);
    },

    clearPlot(event, service) {
      painted.clearPlot(event, service);
      // The areas get the look that States gives for this clearing, since painted covers the
      // points only.
      AreaPoints.paintAreas(service, States.afterClearing(service, event.data).look);
      AreaOverlay.remove(service);
    },
  }),
  ...(['hover', 'click'] as const).map((name) => ({
    id: `${name}_on_area`,
    triggerEvent: {
      name,
      targets: [AREA, AREA_SELECTED],
      supportedChartTypes: chartIds.of('area'),
    },
    handler: AreaPoints.handOnToPoint,
  })),
];

export default DataPointBehaviorConfigForArea;
