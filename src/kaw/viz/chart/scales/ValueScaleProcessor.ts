/** Builds the scales of the measure feeds from the reach of their marks and the ends that are fixed. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type { MeasureResult, Series, TrellisSeries } from '../../framework/chartmodel/types.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { ProcessorArguments, ScaleOptions } from '../../framework/scale/types.ts';
import dataExtent, { type StackOf } from './dataExtent.ts';
import { PercentageValueScale } from './PercentageValueScale.ts';
import ScaleTypeHandler, { type Extent, type ValueFlags } from './ScaleTypeHandler.ts';
import type { ValueScale } from './ValueScale.ts';
import ValueScaleUtil from './ValueScaleUtil.ts';

interface Ends {
  min?: unknown;
  max?: unknown;
}

/** The properties that belong to the feed of a value axis. */
const axes = new Map([
  ['valueAxis', { range: 'plotArea.primaryScale', shapes: 'plotArea.dataShape.primaryAxis' }],
  ['actualValues', { range: 'plotArea.primaryScale', shapes: '' }],
  ['valueAxis2', { range: 'plotArea.secondaryScale', shapes: 'plotArea.dataShape.secondaryAxis' }],
]);

/** Trellis row, trellis column, category and series. */
const trellisDepth = 4;

const ValueScaleProcessor = {
  createValueScale(
    ...[result, name, settings, properties, options, model]: ProcessorArguments<MeasureResult>
  ): ValueScale {
    const axis = axes.get(name);
    if (!axis) {
      return plainScale(result);
    }
    if (!settings.getDefault(name)) {
      const defaultValue = { feed: name, type: 'linear', min: 'auto', max: 'auto' };
      settings.add(name, { serializable: true, defaultValue });
    }

    const scale =
      options.seriesType === 'percentage'
        ? new PercentageValueScale([0, 1])
        : ValueScaleUtil.generateValueScale(
            { maximizedDomain: result.maximizedDomain ?? declaredDomain(result, options) },
            {
              ...fixedEnds(name, settings, properties.proxy(axis.range)),
              minMax: extentOf(
                result,
                model,
                options,
                stacksOf(model, options, properties, axis.shapes),
              ),
            },
          );
    publishAutoDomain(scale.getAutoDomain(), properties.proxy(axis.range));
    return scale;
  },

  /** Gives the values of a trellis chart the levels that its unbound feeds would have added. */
  nestTrellisValues(model: DataModel, chartType: string): DataModel {
    const values = model.valueAxis?.()?.values;
    while (values && chartType.includes('trellis') && depthOf(values) < trellisDepth) {
      deepen(values);
    }
    return model;
  },
};

/** For feeds without an axis of their own, such as sizes. */
function plainScale(result: MeasureResult): ValueScale {
  const minMax = sharedExtent(result) ?? ScaleTypeHandler.getValueExtent(result.values);
  const valueFlags: ValueFlags = { allNoValue: true };
  ScaleTypeHandler.scanValueFlags(result.values, minMax.min, minMax.max, valueFlags);
  return ValueScaleUtil.generateValueScale(result, { minMax, valueFlags, allowZeroMinMax: true });
}

/** The value feeds of a bullet chart have one range. */
function sharedExtent({ minValue, maxValue }: MeasureResult): Extent | undefined {
  return minValue === undefined ? undefined : { min: minValue, max: maxValue };
}

/** Over all data frames, so that these can be compared. */
function extentOf(
  result: MeasureResult,
  model: DataModel,
  options: ScaleOptions,
  stackOf: StackOf,
): Extent {
  const lists = options.isTrellis
    ? model.series<TrellisSeries>().flat()
    : (model.allSeries?.() ?? [model.series()]);
  return sharedExtent(result) ?? dataExtent(lists, options.name, stackOf);
}

function stacksOf(
  model: DataModel,
  options: ScaleOptions,
  properties: PropertyManager,
  shapesPath: string,
): StackOf {
  const chartType = model.chartType();
  if (options.isFlexibleStack || options.comboexStackSeries) {
    return (series) => series.settings?.group;
  }
  if (!options.isStacked && !chartType.includes('area')) {
    return () => undefined;
  }
  if (!chartType.includes('combination')) {
    return () => '';
  }
  // of a combination only the bars are stacked
  const shapes = properties.get<string[] | undefined>(shapesPath);
  return ({ spec }: Series) => (shapes?.[spec?.mndIdx ?? 0] === 'bar' ? '' : undefined);
}

/** The ends that the user's scale fixes, else those of a fixed range, else the template's scale. */
function fixedEnds(name: string, settings: PropertyManager, range: PropertyManager): Ends {
  const own = settings.get<Ends | undefined>(name, 'value', true);
  const hasOwnEnd = [own?.min, own?.max].some((end) => end !== undefined && end !== 'auto');
  if (!hasOwnEnd && range.get('fixedRange')) {
    // a property that is not set reads null, which a scale would take for 0
    const end = (path: string) =>
      NumberUtils.isNoValue(range.get(path)) ? 'auto' : range.get(path);
    return { min: end('minValue'), max: end('maxValue') };
  }
  const { min, max } = settings.get<Ends | undefined>(name) ?? {};
  return { min, max };
}

/** What the fields of paged data say of the values on all pages. */
function declaredDomain(
  { metaData }: MeasureResult,
  { isPaging, isStacked }: ScaleOptions,
): number[] | null {
  const ends = metaData.flatMap(({ min, max }) => [min, max]);
  if (!isPaging || ends.some(NumberUtils.isNoValue)) {
    return null;
  }
  const domain = [0, 0];
  const sides = [metaData.map(({ min }) => min), metaData.map(({ max }) => max)];
  ValueScaleUtil.getStackedArrayValues(isStacked ? sides : ends.map((end) => [end]), domain);
  return domain;
}

function publishAutoDomain([min, max]: number[], range: PropertyManager): void {
  range.add({
    autoMinValue: { defaultValue: min, readonly: true, serializable: false },
    autoMaxValue: { defaultValue: max, readonly: true, serializable: false },
  });
}

function depthOf(value: unknown): number {
  return Array.isArray(value) ? 1 + depthOf(value[0]) : 0;
}

function deepen(list: unknown[]): void {
  const isInner = Array.isArray(list[0]);
  for (let index = 0; index < Math.max(list.length, 1); index++) {
    const entry = list[index];
    if (!isInner) {
      list[index] = list.length > 0 ? [entry] : [];
    } else if (Array.isArray(entry)) {
      deepen(entry);
    }
  }
}

export default ValueScaleProcessor;
