/** Offers customizations as an author would, through the public interface, and draws charts with them. */
import type extensionCore from '../../../../../src/kaw/viz/extapi/core.ts';
import type customization from '../../../../../src/kaw/viz/extapi/customization.ts';
import type { Customizations } from '../../../../../src/kaw/viz/framework/core/options.ts';
import type { CustomizationClass } from '../../../../../src/kaw/viz/framework/customization/CustomizationManager.ts';
import type { RenderInfo } from '../../../../../src/kaw/viz/framework/customization/VizRenderInfo.ts';
import startEngine from '../../../../../src/kaw/viz/startEngine.ts';
import { type ChartRequest, createChart } from '../../../../support/charts.ts';

// Has to run before the constants below, which read the global kaw; the engine's types are
// imported as types only and load nothing.
startEngine();

export const core: typeof extensionCore = kaw.viz.extapi.core;
export const constants: typeof customization.constants = kaw.viz.extapi.customization.constants;

export const SERVICE = 'kaw.viz.impls.customization';

/**
 * Lima's negative sales give the chart one negative data point and a value axis that reaches below
 * zero.
 */
export const columns: ChartRequest = {
  type: 'column',
  rows: [
    { city: 'Oslo', sales: 40, costs: 10 },
    { city: 'Rome', sales: 100, costs: 30 },
    { city: 'Lima', sales: -20, costs: 20 },
  ],
  bindings: { categoryAxis: ['city'], valueAxis: ['sales'], color: ['measureNames'] },
};

/** So many points that the line has no markers. */
export const denseLine: ChartRequest = {
  type: 'timeseries_line',
  rows: Array.from({ length: 400 }, (_, day) => ({
    day: Date.UTC(2024, 0, 1 + day),
    sales: day === 200 ? 90 : 10,
  })),
  fields: { day: { dataType: 'Date' } },
  bindings: { timeAxis: ['day'], valueAxis: ['sales'], color: ['measureNames'] },
  size: [400, 300],
  properties: { plotArea: { marker: { hoverOnlyMode: true } } },
};

type Parts = Partial<
  Pick<CustomizationClass, 'customOverlay' | 'customInteraction' | 'customRenders'>
>;

let count = 0;

/**
 * The default id is worked out on each call that passes none, so the counter gives acme.custom1,
 * acme.custom2 and so on. The members are set on the class itself, not on its prototype.
 */
export function classFor(type: string, parts: Parts = {}, id = `acme.custom${++count}`) {
  return Object.assign(core.BaseCustomization.extend(), {
    id,
    chartType: `info/${type}`,
    ...parts,
  });
}

/** Answers the customization's id. */
export function offer(type: string, parts?: Parts): string {
  const instance = classFor(type, parts);

  // Each call registers the same bundle id and version with a different component. What goes in as
  // instance is the class, not an object made from it.
  core.registerBundle({
    id: 'acme',
    version: '1.2.0',
    components: [{ id: instance.id, provide: SERVICE, instance }],
  });
  return instance.id;
}

export function customChart(request: ChartRequest, parts: Parts, values?: Customizations) {
  // The values are spread last, so an id among them replaces the one just offered.
  return createChart({ ...request, customizations: { id: offer(request.type, parts), ...values } });
}

/** A chart with the render information that its overlay is given. */
export function inspectedChart(request: ChartRequest) {
  const customOverlay = core.BaseCustomOverlay.extend();
  let info: RenderInfo = {};

  customOverlay.prototype.render = (_properties, _model, given) => void (info = given);
  // The chart must be drawn before info is read: render assigns the variable during customChart,
  // and the spread is evaluated first. Later drawings do not replace the returned info, so callers
  // rely on its functions to answer for the current state.
  return { ...customChart(request, { customOverlay }), info: info as Required<RenderInfo> };
}
