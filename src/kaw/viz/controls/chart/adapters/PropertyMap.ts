/*
 * Chooses the field config for a part of a chart from its kind and from whether the bars lie. Axes
 * and their titles swap configs when they do, because the categories then run along the Y axis and
 * the values along the X axis. Other kinds have one config for both cases.
 */
import ChartPart from '../zones/ChartPart.ts';
import CategoryAxisPropConfig from './config/CategoryAxisPropConfig.ts';
import CategoryAxisTitlePropConfig from './config/CategoryAxisTitlePropConfig.ts';
import ChartAreaPropConfig from './config/ChartAreaPropConfig.ts';
import ChartTitlePropConfig from './config/ChartTitlePropConfig.ts';
import DataLabelPropConfig from './config/DataLabelPropConfig.ts';
import DataPointPropConfig from './config/DataPointPropConfig.ts';
import LegendPropConfig from './config/LegendPropConfig.ts';
import LinePropConfig from './config/LinePropConfig.ts';
import PlotAreaPropConfig from './config/PlotAreaPropConfig.ts';
import type { PropConfig } from './config/propFields.ts';
import ValueAxisPropConfig from './config/ValueAxisPropConfig.ts';
import ValueAxisTitlePropConfig from './config/ValueAxisTitlePropConfig.ts';

interface Provider {
  instance(): PropConfig;
}

/** By the kind of a chart's part; the second holds where the bars lie. */
const PROVIDERS = new Map<string, readonly [upright: Provider, lying?: Provider]>([
  [ChartPart.DATA_LABEL, [DataLabelPropConfig]],
  [ChartPart.DATA_POINT, [DataPointPropConfig]],
  [ChartPart.X_AXIS, [CategoryAxisPropConfig, ValueAxisPropConfig]],
  [ChartPart.Y_AXIS, [ValueAxisPropConfig, CategoryAxisPropConfig]],
  [ChartPart.X_AXIS_TITLE, [CategoryAxisTitlePropConfig, ValueAxisTitlePropConfig]],
  [ChartPart.Y_AXIS_TITLE, [ValueAxisTitlePropConfig, CategoryAxisTitlePropConfig]],
  [ChartPart.CHART_TITLE, [ChartTitlePropConfig]],
  [ChartPart.CHART_AREA, [ChartAreaPropConfig]],
  [ChartPart.PLOT_AREA, [PlotAreaPropConfig]],
  [ChartPart.LEGEND, [LegendPropConfig]],
  [ChartPart.LINE, [LinePropConfig]],
]);

/** What the fields of the property editor are for each part of a chart. */
const PropertyMap = {
  getPropConfig(kind: string, isHorizontal: boolean): PropConfig | undefined {
    // A kind with a single provider uses it for lying bars too, and an unknown kind leaves both
    // empty, so the result is undefined. For X_AXIS, upright bars give the category config and
    // lying bars the value config.
    const [upright, lying = upright] = PROVIDERS.get(kind) ?? [];
    return (isHorizontal ? lying : upright)?.instance();
  },
};

export default PropertyMap;
