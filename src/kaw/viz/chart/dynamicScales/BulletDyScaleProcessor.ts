/*
 * Reduces each bullet to one number for the base class, the smallest of its actual, additional,
 * forecast and target values.
 */
import type { SeriesItem } from '../../framework/chartmodel/types.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import DynamicScaleProcessor from '../../framework/scale/DynamicScaleProcessor.ts';

/** Chooses the scaling factor of bullets by the smallest value of each. */
export class BulletDyScaleProcessor extends DynamicScaleProcessor {
  static readonly CHART_TYPES = ['bullet', 'vertical_bullet', 'timeseries_bullet'];

  protected override _mainValue = 'actualValues';

  override getValue({
    actualValues,
    additionalValues,
    forecastValues,
    targetValues,
  }: SeriesItem): number {
    const values = [actualValues, additionalValues, forecastValues, targetValues];
    // Missing values have to go before the conversion, since Number(null) is 0 and could pass for
    // the smallest. Values of 40, 55 and 60 give 40.
    return Math.min(...values.filter((value) => !NumberUtils.isNoValue(value)).map(Number));
  }
}

export default BulletDyScaleProcessor;
