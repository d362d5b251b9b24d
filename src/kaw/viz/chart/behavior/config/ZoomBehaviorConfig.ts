import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import ZoomBehaviorHandler from './handler/ZoomBehaviorHandler.ts';

/**
 * The zoom by keys, and the plot's geometry from one drawing to the next. It follows the selection's
 * table: a selection that a drawing ends must be gone before the plot is drawn at its former place.
 */
const ZoomBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'zoomBehaviorDefinition',
    handler: ZoomBehaviorHandler,
    triggerEvent: [
      { name: 'plus', method: 'zoomByKey' },
      { name: 'minus', method: 'zoomByKey' },
      { name: 'saveZoom', method: 'saveZoom' },
      { name: 'afterChartRendered', method: 'restoreZoom' },
    ],
  }),
];

export default ZoomBehaviorConfig;
