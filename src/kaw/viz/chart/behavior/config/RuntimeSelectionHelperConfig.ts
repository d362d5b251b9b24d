/*
 * Binds the life cycle of a chart, clicks and the selection events to methods of
 * RuntimeSelectionHelperHandler. Loading, unloading, rendering and rendering again each have their
 * own method. A click leads to deselectAll except on the targets that BehaviorUtil excludes, and
 * that list is fetched once, when the module is loaded.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import RuntimeSelectionHelperHandler from './handler/RuntimeSelectionHelperHandler.ts';

/**
 * Both dispatchDataEvent entries share this array, the general one and the one limited to
 * RANGE_CHARTS, so a name added here is declared by both.
 */
const declaredEvents = ['selectData', 'deselectData'];

/** The charts that tell of very many points in ranges. */
const RANGE_CHARTS = ['line', 'column', 'stacked_column', '100_stacked_column', 'waterfall'].map(
  (type) => `info/timeseries_${type}`,
);

/** The table by which a chart decides, keeps and reports its selection. */
const RuntimeSelectionHelperConfig: BehaviorDefinition[] = [
  classDefinition({
    id: 'runtimeSelectionHelperDefinition',
    handler: RuntimeSelectionHelperHandler,
    triggerEvent: [
      { name: 'afterBehaviorLoaded', method: 'initializedClearSelection' },
      { name: 'beforeBehaviorUnloaded', method: 'unloadedClearSelection' },
      { name: 'afterChartRendered', method: 'refreshedKeepSelection' },
      { name: 'reRenderComplete', method: 'reRenderKeepSelection' },
      { name: 'click', excludeTargets: BehaviorUtil.getDeselAllExTargets(), method: 'deselectAll' },
      { name: 'processMultipleSelectionTooltip', method: 'processMultipleSelectionTooltip' },
      { name: 'processSelection', method: 'processSelection' },
      { name: 'processHighlight', method: 'processHighlight' },
      { name: 'processUnhighlight', method: 'processUnhighlight' },
      { name: 'dispatchDataEvent', declaredEvents, method: 'dispatchDataEvent' },
      {
        name: 'dispatchDataEvent',
        declaredEvents,
        supportedChartTypes: RANGE_CHARTS,
        method: 'dispatchRangeDataEvent',
      },
    ],
  }),
];

export default RuntimeSelectionHelperConfig;
