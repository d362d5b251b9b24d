/** Builds the scales of a chart. Which feed gets which scale, and how, is up to the registries. */
import bindingValidationUtil from '../binding/bindingValidationUtil.ts';
import type { ChartBinding, FeedRoles } from '../binding/types.ts';
import type { DataModel } from '../chartmodel/DataModel.ts';
import type { Runtime } from '../core/Runtime.ts';
import ScaleDataParseFactory from './ScaleDataParseFactory.ts';
import ScaleMapping from './ScaleMapping.ts';
import ScaleOptionFactory from './ScaleOptionFactory.ts';
import ScalePostFactory from './ScalePostFactory.ts';
import ScaleRepository from './ScaleRepository.ts';
import ScaleRoleTypeMapFactory from './ScaleRoleTypeMapFactory.ts';
import type { FeedScales } from './types.ts';

const ScaleManager = {
  /** One scale for each feed that has data, a role, and a processor for the type of that role. */
  create(
    model: DataModel,
    feeds: FeedRoles,
    family: string | null | undefined,
    chartType: string,
    runtime: Runtime,
    customerColorPalette?: readonly string[] | null,
    isGhost?: boolean,
    bindings?: readonly ChartBinding[] | null,
  ): FeedScales {
    const scales: FeedScales = {};
    if (!family) {
      return scales;
    }
    const settings = runtime.scaleManager();
    const properties = runtime.propertyManager();
    const valueAxes = bindingValidationUtil.getValueAxisBindings(bindings);

    for (const feed of feedsWithRole(model, feeds)) {
      const options = ScaleRoleTypeMapFactory.get(family, feed)?.(ScaleMapping, feeds, model, feed);
      if (!options) {
        continue;
      }
      if (customerColorPalette && options.type?.includes('color')) {
        options.customerColorPalette = customerColorPalette;
      }
      ScaleOptionFactory.addExtraOption(
        chartType,
        feed,
        options,
        model,
        runtime,
        properties,
        valueAxes,
      );
      ScaleDataParseFactory.getParseFunc(chartType, feed)?.(model, chartType, runtime);

      options.isPaging = Boolean(model.getPaginationOptions());
      options.seriesType = model.seriesType?.();
      options.series = model.series();
      options.isGhost = isGhost;
      options.chartFamily = family;
      options.isTime = chartType.includes('timeseries');

      const process = ScaleRepository.get(options.type);
      const scale = process?.(
        model.feed(feed)!,
        options.name,
        settings,
        properties,
        options,
        model,
        runtime,
      );
      if (scale) {
        scales[feed] = scale;
      }
    }

    ScalePostFactory.getPostFunc(chartType)?.(scales, properties);
    return scales;
  },
};

/** The colours of a second value axis are a feed of the model only. */
function feedsWithRole(model: DataModel, feeds: FeedRoles): string[] {
  // a chart that reads its dataset itself has a model without results
  return Object.keys(model._bindingResults ?? {}).filter(
    (feed) => (feed === 'color2' || feeds[feed]?.role) && model.feed(feed),
  );
}

export default ScaleManager;
