import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import DataPointNodes from './DataPointNodes.ts';
import chartIds from './family/chartIds.ts';
import Rows from './family/Rows.ts';
import States from './family/States.ts';
import Paint from './Paint.ts';
import PieBehaviorHelper from './PieBehaviorHelper.ts';

/** A slice of no size has a border all the same, by which it is seen. */
const painted = States.paintedBy((service, slice, { look }) => {
  Paint.drawStroke(service, slice, 'path', look.stroke);
  Paint.drawFill(service, slice, 'path', look);
});

/** The table of pies and donuts, whose selected slices stand out. */
const DataPointBehaviorConfigForPie: BehaviorDefinition[] = [
  ...Rows.ofStates('pie', {
    ...painted,

    selectDataPoint(event, service) {
      painted.selectDataPoint(event, service);
      PieBehaviorHelper.selectDataPoint(DataPointNodes.nodesOf(event.data.targets, service));
    },

    deselectDataPoint(event, service) {
      painted.deselectDataPoint(event, service);
      PieBehaviorHelper.deselectDataPoint(DataPointNodes.nodesOf(event.data.targets, service));
    },
  }),
  BehaviorUtil.getDeselectEvent('click_on_non_selection_pie', chartIds.of('pie')),
];

export default DataPointBehaviorConfigForPie;
