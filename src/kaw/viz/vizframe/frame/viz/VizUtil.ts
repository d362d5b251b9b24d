import type { ChartOptions, ScaleDefinition } from '../../../framework/core/options.ts';
import PropertyService from '../../../vizservices/service/property/PropertyService.ts';
import ScaleService from '../../../vizservices/service/scale/ScaleService.ts';

/** What a frame is made of, or what changes in it. */
export interface FrameOptions extends Partial<ChartOptions> {
  scales?: ScaleDefinition[];
}

const REPLACED = [
  'data',
  'bindings',
  'customizations',
  'template',
  'size',
  'sharedRuntimeScales',
  'disableIntervalSizeCheck',
  'isSketch',
] as const;

const VizUtil = {
  /** Lays the source over the target and answers that. The target keeps its type. */
  mergeOptions(target: FrameOptions, source: FrameOptions): FrameOptions {
    const { properties, scales, scalesOption } = source;

    for (const name of REPLACED) {
      target[name] = source[name] ?? target[name];
    }
    if (properties) {
      target.properties = PropertyService.mergeProperties(
        target.type,
        target.properties,
        properties,
      );
    }
    if (scales) {
      target.scalesOption = scalesOption ? { ...scalesOption } : target.scalesOption;
      target.scales = ScaleService.mergeScales(target.type, target.scales, scales);
    }
    return target;
  },
};

export default VizUtil;
