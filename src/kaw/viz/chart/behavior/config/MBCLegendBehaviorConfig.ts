/*
 * Routes hover, press and click on this legend's items to one handler, for treemaps, heatmaps and
 * tag clouds only. Hovers outside the items go to `nonHover`, except over the parts in `HOVERED`.
 * Two further events carry no targets and serve to clean the hover effect and to sync the selected
 * items.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { ClassDefinition } from '../../../framework/interaction/types.ts';
import MBCLegendBehaviorHandler from './handler/MBCLegendBehaviorHandler.ts';

/**
 * Renamed to `targets` so that the entries below can take it by shorthand; it also heads
 * `HOVERED`, which keeps an item's hover from reaching `nonHover`.
 */
const { AXIS, TREE_MAP, MBCLEGENDITEM: targets } = Constants.CSS.CLASS;
/** These highlight data points themselves. */
const HOVERED = [targets, AXIS.ITEM, TREE_MAP.NON_LEAF_DIMENSION_LABEL, TREE_MAP.LABEL_AREA];

/** The legend whose colours stand for ranges of a measure. */
const MBCLegendBehaviorConfig: readonly ClassDefinition[] = [
  classDefinition({
    id: 'mbcLegendBehaviorDefinition',
    handler: MBCLegendBehaviorHandler,
    supportedChartTypes: ['info/treemap', 'info/heatmap', 'info/tagcloud'],
    triggerEvent: [
      { name: 'hover', targets, method: 'hover' },
      { name: 'hover', excludeTargets: HOVERED, method: 'nonHover' },
      { name: 'cleanMBCHoverEffect', method: 'cleanMBCHoverEffect' },
      { name: 'click', targets, method: 'click' },
      { name: 'syncSelectedMBCLegendItems', method: 'syncSelectedMBCLegendItems' },
      { name: 'down', targets, method: 'mouseDown' },
      { name: 'up', targets, method: 'mouseUp' },
    ],
  }),
];

export default MBCLegendBehaviorConfig;
