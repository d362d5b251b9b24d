/*
 * Registers chains, scales and chart types right away, but hands the engine mere functions for
 * views, records and behaviors.
 */
import capabilities from '../framework/core/capabilities.ts';
import registerChains from './chains/registerChains.ts';
import registerChartTypes from './metadata/registerChartTypes.ts';
import registerScales from './scales/registerScales.ts';

/** Fills the engine's registries with the built-in charts. The engine's start runs it, once. */
function installCharts(): void {
  registerChains();
  registerScales();
  registerChartTypes();
  // The module is required inside the function, so it is fetched when the capability is used and
  // not during installation; the ones below work alike.
  capabilities.createExtensionView = (chart) =>
    kaw.ui.requireSync('kaw/viz/chart/views/ExtensionChartView').for(chart);
  capabilities.createFlowView = (flow) =>
    kaw.ui.requireSync('kaw/viz/chart/views/flow/FlowView').for(flow);
  capabilities.describeModule = (...module) =>
    kaw.ui.requireSync('kaw/viz/chart/graphics/describeModule')(...module);
  capabilities.registerBehaviors = () =>
    kaw.ui.requireSync('kaw/viz/chart/behavior/registerBehaviors')();
}

export default installCharts;
