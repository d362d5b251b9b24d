import capabilities from '../core/capabilities.ts';
import type { FlowViewClass } from '../core/seams.ts';
import type { Flow } from './Flow.ts';

const ChartViewFactory = {
  /** The view of the flow as it is now; it carries the flow's id. */
  createChartView(flow: Flow): FlowViewClass {
    return capabilities.createFlowView!(flow);
  },
};

export default ChartViewFactory;
