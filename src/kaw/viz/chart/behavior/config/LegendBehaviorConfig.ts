/*
 * Routes pointer, wheel and custom events of the legend to one handler. Hover is split in two: an
 * item goes to `hover`, and whatever is not in `HOVERED` goes to `nonHover`. Because `LEGENDITEM`
 * is itself in that list, one hover does not reach both methods, and a hover over a data point,
 * data label or axis item reaches neither.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import LegendBehaviorHandler from './handler/LegendBehaviorHandler.ts';

const { AXIS, LEGENDITEM, DATAPOINT, DATALABEL } = Constants.CSS.CLASS;
/**
 * A drag starts only on these, while its moves and end are bound without targets, so nothing in
 * the table ties those to a drag that began here.
 */
const DRAGGED = [LEGENDITEM, 'v-legend-bullet'];
/** These highlight data points themselves. */
const HOVERED = [
  LEGENDITEM,
  DATAPOINT,
  DATALABEL,
  AXIS.ITEM,
  AXIS.TIME_ITEM,
  AXIS.TIME_ITEM_UPPERLEVEL,
];

/** The items of a colour legend, and its scrolling. */
const LegendBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'legendBehaviorDefinition',
    handler: LegendBehaviorHandler,
    triggerEvent: [
      { name: 'dragstart', targets: DRAGGED, method: 'dragStart' },
      // a drag goes on when the pointer has left the items
      { name: 'dragmove', method: 'dragMove' },
      { name: 'dragend', method: 'dragEnd' },
      { name: 'hover', targets: LEGENDITEM, method: 'hover' },
      { name: 'highlightLegendItem', method: 'highlightLegendItem' },
      { name: 'syncSelectedLegendItems', method: 'syncSelectedLegendItems' },
      { name: 'hover', excludeTargets: HOVERED, method: 'nonHover' },
      { name: 'cleanLegendHoverEffect', method: 'cleanLegendHoverEffect' },
      { name: 'click', targets: LEGENDITEM, method: 'click' },
      { name: 'down', targets: LEGENDITEM, method: 'mouseDown' },
      { name: 'up', targets: LEGENDITEM, method: 'mouseUp' },
      { name: 'wheelmove', targets: 'v-content', method: 'mouseWheel' },
    ],
  }),
];

export default LegendBehaviorConfig;
