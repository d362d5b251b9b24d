/*
 * Binds the lasso events and the events of a time range to TimeLassoBehaviorHandler. The entries
 * for loading and unloading carry no limit, while the others spread onTimeSeries and so share one
 * target and one list of chart types.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import TimeLassoBehaviorHandler from './handler/TimeLassoBehaviorHandler.ts';
import timeSeriesTypes from './timeSeriesTypes.ts';

/**
 * Spread first in each entry, so a key written after it would win over the shared one. Only
 * lassostart adds an exclusion, which keeps a drag that begins on a scroll bar's thumb from
 * starting a lasso.
 */
const onTimeSeries = { targets: 'v-m-root', supportedChartTypes: timeSeriesTypes };

/** The lasso of time series, in the place of the one for all charts. */
const TimeLassoBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'timeLassoBehaviorDefinition',
    handler: TimeLassoBehaviorHandler,
    triggerEvent: [
      { name: 'afterBehaviorLoaded', method: 'initialized' },
      { name: 'beforeBehaviorUnloaded', method: 'unloadClear' },
      {
        ...onTimeSeries,
        name: 'lassostart',
        excludeTargets: 'v-m-scrollbarThumb',
        method: 'lassoStart',
      },
      { ...onTimeSeries, name: 'lassomove', method: 'lassoMove' },
      { ...onTimeSeries, name: 'lassoend', method: 'lassoEnd' },
      { ...onTimeSeries, name: 'afterChartRendered', method: 'refreshTimeRange' },
      { ...onTimeSeries, name: 'rangeRecover', method: 'rangeRecover' },
      { ...onTimeSeries, name: 'timeRangeChanged', method: 'processTimeRange' },
      { ...onTimeSeries, name: 'changeRangeEffect', method: 'changeRangeEffect' },
    ],
  }),
];

export default TimeLassoBehaviorConfig;
