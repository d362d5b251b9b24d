import capabilities from '../framework/core/capabilities.ts';
import registerBehaviors from './behavior/registerBehaviors.ts';
import registerChains from './chains/registerChains.ts';
import registerNavigators from './components/accessibility/registerNavigators.ts';
import registerPlots from './components/plots/registerPlots.ts';
import registerChartTypes from './metadata/registerChartTypes.ts';
import registerScales from './scales/registerScales.ts';
import ExtensionChartView from './views/ExtensionChartView.ts';

/** Fills the engine's registries with the built-in charts. The engine's start runs it, once. */
function installCharts(): void {
  registerChains();
  registerScales();
  registerPlots();
  registerChartTypes();
  registerNavigators();
  capabilities.createExtensionView = ExtensionChartView.for;
  capabilities.createFlowView = (flow) =>
    kaw.ui.requireSync('kaw/viz/chart/views/flow/FlowView').for(flow);
  capabilities.describeModule = (...module) =>
    kaw.ui.requireSync('kaw/viz/chart/graphics/describeModule')(...module);
  registerBehaviors();
}

export default installCharts;
