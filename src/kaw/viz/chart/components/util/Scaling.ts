import type Runtime from '../../../framework/core/Runtime.ts';
import type { DynamicScale, ScaleFactor } from '../../../framework/scale/DynamicScaleProcessor.ts';

/** The factor by which a chart's values are shown scaled; there is none unless the settings ask. */
const Scaling = {
  of(runtime: Runtime): DynamicScale | undefined {
    return runtime.statusManager().get<DynamicScale | undefined>('dynamicScale');
  },

  /** Only value axes have one. */
  ofAxis(runtime: Runtime, name: string): ScaleFactor | undefined {
    return name === 'valueAxis' || name === 'valueAxis2' ? Scaling.of(runtime)?.[name] : undefined;
  },
};

export default Scaling;
