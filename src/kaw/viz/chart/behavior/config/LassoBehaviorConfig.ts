/*
 * Binds the lasso gesture to one handler, from its start on the chart's root through its moves to
 * its end. The end is listed three times: once for no chart type in particular, and once each for
 * area charts and "info/combinationEx", which have their own methods. A press on a scrollbar thumb
 * is excluded from the start.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import LassoBehaviorHandler from './handler/LassoBehaviorHandler.ts';

const targets = 'v-m-root';
/**
 * Each type yields a plain and a trellis id: "area" gives "info/area" and "info/trellis_area".
 */
const AREA_TYPES = ['area', 'horizontal_area', '100_area', '100_horizontal_area'].flatMap(
  (type) => [`info/${type}`, `info/trellis_${type}`],
);

/** Dragging over a chart selects data points. */
const LassoBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'lassoBehaviorDefinition',
    handler: LassoBehaviorHandler,
    triggerEvent: [
      { name: 'afterBehaviorLoaded', method: 'initialized' },
      { name: 'beforeBehaviorUnloaded', method: 'unloadClear' },
      { name: 'lassostart', targets, excludeTargets: 'v-m-scrollbarThumb', method: 'lassoStart' },
      { name: 'lassomove', targets, method: 'lassoMove' },
      { name: 'lassoend', targets, method: 'lassoEnd' },
      { name: 'lassoend', targets, supportedChartTypes: AREA_TYPES, method: 'lassoEndForArea' },
      {
        name: 'lassoend',
        targets,
        supportedChartTypes: 'info/combinationEx',
        method: 'lassoEndForComboEx',
      },
    ],
  }),
];

export default LassoBehaviorConfig;
