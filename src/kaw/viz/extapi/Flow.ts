import type EngineFlow from '../framework/flow/Flow.ts';
import type { FlowDefinition } from '../framework/flow/Flow.ts';
import type { ElementDefinition } from '../framework/flow/FlowElement.ts';

// Few applications have flows, so their modules are loaded at the first use.
const manager = () => kaw.ui.requireSync('kaw/viz/framework/flow/FlowManager');

/** `kaw.viz.extapi.Flow`: makes a new chart type out of elements that are placed around a centre. */
const Flow = {
  createFlow: (definition?: FlowDefinition) => manager().createFlow(definition),
  createElement: (definition: ElementDefinition) => manager().createElement(definition),
  registerFlow: (flow: EngineFlow): void => manager().register(flow),
  unregisterFlow: (chartType: string): void => manager().unregister(chartType),
};

export default Flow;
