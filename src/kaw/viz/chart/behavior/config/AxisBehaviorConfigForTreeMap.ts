import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import TreeMapLabelHandler from './handler/TreeMapLabelHandler.ts';

const { NON_LEAF_DIMENSION_LABEL, LABEL_AREA } = Constants.CSS.CLASS.TREE_MAP;
const targets = [NON_LEAF_DIMENSION_LABEL, LABEL_AREA];

/** The name of a group of a tree map, with the band on which it stands, is its axis label. */
const AxisBehaviorConfigForTreeMap: BehaviorTable = [
  classDefinition({
    id: 'treeMapAxisBehaviorDefinition',
    handler: TreeMapLabelHandler,
    supportedChartTypes: ['info/treemap'],
    triggerEvent: [
      { name: 'hover', targets, method: 'hover' },
      { name: 'down', targets, method: 'press' },
      { name: 'up', targets, method: 'release' },
      { name: 'click', targets, method: 'click' },
      { name: 'cleanAxisHoverEffect', method: 'clean' },
    ],
  }),
];

export default AxisBehaviorConfigForTreeMap;
