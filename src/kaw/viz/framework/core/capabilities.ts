import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ExtensionChartClass } from '../extension/BaseChart.ts';
import type { Flow } from '../flow/Flow.ts';
import type { FlowViewClass, View, ViewClass } from './seams.ts';

interface Capabilities {
  /** The view that frames an extension chart. Without it, such charts are not registered. */
  createExtensionView?(chart: ExtensionChartClass, metadata?: ServiceMetadata): ViewClass;
  /** The view of the flow as it is now. */
  createFlowView?(flow: Flow): FlowViewClass;
  /** What one module of a chart shows, as it is drawn now; an unknown name gives no members. */
  describeModule?(name: string, view: View | undefined, size: Size): object;
  /** Gives the behaviours of the charts to the `BehaviorManager`. */
  registerBehaviors?(): void;
}

/** What the engine works without. Whoever brings one of these puts it here when charts are installed. */
const capabilities: Capabilities = {};

export default capabilities;
