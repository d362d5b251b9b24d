import type EngineFlow from '../flow/Flow.ts';
import type { FlowDefinition } from '../flow/Flow.ts';
import type { ModuleManifest } from '../manifests/types.ts';

// Few applications have flows, so their modules run at the first use.
const manager = () => kaw.ui.requireSync('kaw/viz/classic/flow/FlowManager');

/** Makes a new classic chart type out of elements that are placed around a centre. */
const Flow = {
  createFlow: (definition?: FlowDefinition) => manager().createFlow(definition),
  createElement: (definition: ModuleManifest) => manager().createElement(definition),
  registerFlow: (flow: EngineFlow): void => manager().register(flow),
  unregisterFlow: (chartType: string): void => manager().unregister(chartType),
};

export default Flow;
