/*
 * Routes pointer events and state events to one handler class. Clicks and hovers are matched by
 * the class of the element, with separate methods for points and their labels. Events such as
 * selectDataPoint and clearPlot name no targets, so they reach the handler wherever they are
 * fired. Initialisation hangs on two events, and the hover over the root or the band applies to
 * time series charts alone.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import DataPointBehaviorHandler from './handler/DataPointBehaviorHandler.ts';
import timeSeriesTypes from './timeSeriesTypes.ts';

/**
 * The three area classes are excluded from hoverOnNonDataPoint, so moving onto an area does not
 * count as leaving the data points. The click rows exclude BAND in the same way.
 */
const { DATAPOINT, DATALABEL, AREA, AREA_POINT, AREA_SELECTED } = Constants.CSS.CLASS;
/** The band of a range of time. */
const BAND = 'v-m-action-layerrange';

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
        supportedChartTypes: timeSeriesTypes,
        method: 'hoverOnTimeArea',
      },
    ],
  }),
];

export default DataPointBehaviorConfig;
