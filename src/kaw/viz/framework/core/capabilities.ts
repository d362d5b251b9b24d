import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import type { ExtensionChartClass } from '../extension/BaseChart.ts';
import type ChartApp from './ChartApp.ts';
import type { Customization, GraphicModel, ViewClass } from './seams.ts';

export interface CustomizationSupport {
  isSupported(id: string, chartType: string): boolean;
  /** A new customization; nothing when the id is not registered. */
  create(id: string): Customization | undefined;
  createInstanceInfo(app: ChartApp): unknown;
  createModelInfo(app: ChartApp): unknown;
  createRenderInfo(app: ChartApp): unknown;
}

interface Capabilities {
  /** Without it, no customization is supported. */
  customizations?: CustomizationSupport;
  /** Without it, a chart has no graphic model. */
  createGraphicModel?(): GraphicModel;
  /** The view that frames an extension chart. Without it, such charts are not registered. */
  createExtensionView?(chart: ExtensionChartClass, metadata?: ServiceMetadata): ViewClass;
}

/** What the engine works without. Whoever brings one of these puts it here when charts are installed. */
const capabilities: Capabilities = {};

export default capabilities;
