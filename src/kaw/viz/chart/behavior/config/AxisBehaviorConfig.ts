/*
 * Ties hover, press, release and click on axis labels to the methods of one handler class.
 * Category labels and time labels have separate methods for hover and click but share those for
 * down and up. A hover on anything that is neither such a label nor a legend item goes to
 * hoverOnNonAxisLabel.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import AxisBehaviorHandler from './handler/AxisBehaviorHandler.ts';

const { AXIS, LEGENDITEM } = Constants.CSS.CLASS;
const TIME_LABELS = [AXIS.TIME_ITEM, AXIS.TIME_ITEM_UPPERLEVEL];
const LABELS = [AXIS.ITEM, ...TIME_LABELS];
/**
 * Left out of the hover, click, down and up rows for category labels, so an element of this class
 * gets none of those reactions even if it also has the class AXIS.ITEM.
 */
const MEKKO_ITEM = 'v-axis-mekko-item';

/** The labels of category axes and of time axes. */
const AxisBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'axisBehaviorDefinition',
    handler: AxisBehaviorHandler,
    triggerEvent: [
      { name: 'hover', targets: AXIS.ITEM, excludeTargets: MEKKO_ITEM, method: 'hoverOnAxisLabel' },
      { name: 'hover', excludeTargets: [...LABELS, LEGENDITEM], method: 'hoverOnNonAxisLabel' },
      { name: 'hover', targets: TIME_LABELS, method: 'hoverOnTimeAxisLabel' },
      { name: 'cleanAxisHoverEffect', method: 'cleanAxisHoverEffect' },
      {
        name: 'click',
        targets: AXIS.ITEM,
        excludeTargets: [MEKKO_ITEM, 'v-mbc-axis-item'],
        method: 'clickOnAxisLabel',
      },
      { name: 'click', targets: TIME_LABELS, method: 'clickOnTimeAxisLabel' },
      { name: 'down', targets: LABELS, excludeTargets: MEKKO_ITEM, method: 'downOnAxisLabel' },
      { name: 'up', targets: LABELS, excludeTargets: MEKKO_ITEM, method: 'upOnAxisLabel' },
    ],
  }),
];

export default AxisBehaviorConfig;
