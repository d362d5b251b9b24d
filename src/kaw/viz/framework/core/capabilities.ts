import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import type { ExtensionChartClass } from '../extension/BaseChart.ts';
import type { ViewClass } from './seams.ts';

interface Capabilities {
  /** The view that frames an extension chart. Without it, such charts are not registered. */
  createExtensionView?(chart: ExtensionChartClass, metadata?: ServiceMetadata): ViewClass;
}

/** What the engine works without. Whoever brings one of these puts it here when charts are installed. */
const capabilities: Capabilities = {};

export default capabilities;
