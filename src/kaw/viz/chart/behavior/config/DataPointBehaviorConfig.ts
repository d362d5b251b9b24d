import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import DataPointBehaviorHandler from './handler/DataPointBehaviorHandler.ts';

const { DATAPOINT, DATALABEL, AREA, AREA_POINT, AREA_SELECTED } = Constants.CSS.CLASS;
/** The band of a range of time. */
const BAND = 'v-m-action-layerrange';

const TIME_CHARTS = [
  'info/timeseries_line',
  'info/timeseries_column',
  'info/timeseries_scatter',
  'info/timeseries_bubble',
  'info/timeseries_combination',
  'info/dual_timeseries_combination',
  'info/timeseries_stacked_column',
  'info/timeseries_stacked_combination',
  'info/timeseries_100_stacked_column',
  'info/timeseries_bullet',
  'info/timeseries_waterfall',
];

/** The table by which the data points of all charts answer the pointer, and are marked with their states. */
const DataPointBehaviorConfig: BehaviorDefinition[] = [
  classDefinition({
    id: 'dataPointBehaviorDefinition',
    handler: DataPointBehaviorHandler,
    triggerEvent: [
      { name: 'standAloneInitialized', method: 'initialize' },
      { name: 'afterBehaviorLoaded', method: 'initialize' },
      { name: 'click', targets: DATAPOINT, excludeTargets: BAND, method: 'clickOnDataPoint' },
      { name: 'hover', targets: DATAPOINT, method: 'hoverOnDataPoint' },
      { name: 'click', targets: DATALABEL, excludeTargets: BAND, method: 'clickOnDataLabel' },
      { name: 'hover', targets: DATALABEL, method: 'hoverOnDataLabel' },
      {
        name: 'hover',
        excludeTargets: [DATAPOINT, DATALABEL, AREA, AREA_POINT, AREA_SELECTED],
        method: 'hoverOnNonDataPoint',
      },
      { name: 'selectDataPoint', method: 'selectDataPoint' },
      { name: 'deselectDataPoint', method: 'deselectDataPoint' },
      { name: 'hoverOnDataPoint', method: 'hoverEffectOnDataPoint' },
      { name: 'unhoverOnDataPoint', method: 'unhoverOnDataPoint' },
      { name: 'clearPlot', method: 'clearPlot' },
      {
        name: 'hover',
        targets: ['v-m-root', BAND],
        supportedChartTypes: TIME_CHARTS,
        method: 'hoverOnTimeArea',
      },
    ],
  }),
];

export default DataPointBehaviorConfig;
