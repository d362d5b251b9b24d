import type { DataModel } from '../chartmodel/DataModel.ts';
import type { Runtime } from '../core/Runtime.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import DynamicScaleRepository from './DynamicScaleRepository.ts';
import type { FeedScales } from './types.ts';

/** Keeps the status "dynamicScale", from which titles and labels take their scaling factor. */
const DynamicScaleUtil = {
  /** The status exists only while scaling factors are switched on and the chart's values need one. */
  setUpdynamicScale(
    chartId: string,
    properties: PropertyManager,
    model: DataModel,
    runtime: Runtime,
    scales: FeedScales,
  ): void {
    const chartType = chartId.replace('info/', '');
    const Processor = properties.get('general.enableScalingFactor')
      ? DynamicScaleRepository.get(chartType)
      : undefined;
    const dynamicScale =
      Processor && new Processor(chartType, properties, model, runtime, scales).getdynamicScale();

    const statuses = runtime.statusManager();
    if (dynamicScale) {
      statuses.add('dynamicScale');
      statuses.set('dynamicScale', dynamicScale);
    } else {
      statuses.remove('dynamicScale');
    }
  },
};

export default DynamicScaleUtil;
