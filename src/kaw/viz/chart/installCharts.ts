import registerChains from './chains/registerChains.ts';
import registerPlots from './components/plots/registerPlots.ts';
import registerChartTypes from './metadata/registerChartTypes.ts';
import registerScales from './scales/registerScales.ts';

/** Fills the engine's registries with the built-in charts. The engine's start runs it, once. */
function installCharts(): void {
  registerChains();
  registerScales();
  registerPlots();
  registerChartTypes();
}

export default installCharts;
