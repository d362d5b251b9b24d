import type FormatManager from '../../../framework/common/format/FormatManager.ts';
import type Runtime from '../../../framework/core/Runtime.ts';

interface AxisScaling extends Pick<typeof FormatManager, 'format'> {
  postfix?: string;
}

type ChartScaling = { onlyChartTitle?: boolean; postfix?: string } & Record<
  `valueAxis${string}`,
  AxisScaling | undefined
>;

/** The factor by which a chart's values are shown scaled; there is none unless the settings ask. */
const Scaling = {
  of(runtime: Runtime): ChartScaling | undefined {
    return runtime.statusManager().get<ChartScaling | undefined>('dynamicScale');
  },

  /** Only value axes have one. */
  ofAxis(runtime: Runtime, name: string): AxisScaling | undefined {
    return isValueAxis(name) ? Scaling.of(runtime)?.[name] : undefined;
  },
};

function isValueAxis(name: string): name is `valueAxis${string}` {
  return name.startsWith('valueAxis');
}

export default Scaling;
