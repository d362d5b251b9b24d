/*
 * Ties names to the code that makes or describes scales, so that the registries can be asked by
 * scale name, chart family, feed or chart type. Scale classes go in by type, and the functions
 * that build scales by name. Further entries, some for certain families only, map roles and types,
 * supply options and parse data. Dynamic processors go in by chart type. The entries are made when
 * registerScales runs, not on import, so it has to run before a chart asks for its scales.
 */
import type { DimensionResult } from '../../framework/chartmodel/types.ts';
import DynamicScaleRepository from '../../framework/scale/DynamicScaleRepository.ts';
import ScaleDataParseFactory from '../../framework/scale/ScaleDataParseFactory.ts';
import ScaleOptionFactory from '../../framework/scale/ScaleOptionFactory.ts';
import ScaleRepository from '../../framework/scale/ScaleRepository.ts';
import ScaleRoleTypeMapFactory from '../../framework/scale/ScaleRoleTypeMapFactory.ts';
import { BaseColumnDyScaleProcessor } from '../dynamicScales/BaseColumnDyScaleProcessor.ts';
import BulletDyScaleProcessor from '../dynamicScales/BulletDyScaleProcessor.ts';
import PieDyScaleProcessor from '../dynamicScales/PieDyScaleProcessor.ts';
import StackedDyScaleProcessor from '../dynamicScales/StackedDyScaleProcessor.ts';
import BulletColorScaleProcessor from './BulletColorScaleProcessor.ts';
import { CategoryScale } from './CategoryScale.ts';
import CategoryScaleProcessor from './CategoryScaleProcessor.ts';
import { ColorScale } from './ColorScale.ts';
import ColorScaleProcessor from './ColorScaleProcessor.ts';
import FrameScaleProcessor from './FrameScaleProcessor.ts';
import QuantizeScaleProcessor from './QuantizeScaleProcessor.ts';
import ScaleOptionsProcessor from './ScaleOptionsProcessor.ts';
import ScalesFactory from './ScalesFactory.ts';
import ShapeScaleProcessor from './ShapeScaleProcessor.ts';
import TimeScaleProcessor from './TimeScaleProcessor.ts';
import { ValueScale } from './ValueScale.ts';
import ValueScaleProcessor from './ValueScaleProcessor.ts';
import WaterFallTypeScale from './WaterFallTypeScale.ts';

/** The families of the charts with two value axes. */
const dualFamilies = ['xyy', 'tyy'];

/** Fills the registries from which the scale manager builds the scales of a chart. */
function registerScales(): void {
  ScalesFactory.register(null, 'value', ValueScale);
  ScalesFactory.register(null, 'category', CategoryScale);
  ScalesFactory.register(null, 'color', ColorScale);

  ScaleRepository.set('frameScale', FrameScaleProcessor);
  ScaleRepository.set('quantizeScale', QuantizeScaleProcessor);
  ScaleRepository.set('shapeScale', ShapeScaleProcessor);
  // These functions are handed over detached from their processors, so they must not count on
  // `this` being the processor.
  ScaleRepository.set('valueScale', ValueScaleProcessor.createValueScale);
  ScaleRepository.set('categoryScale', CategoryScaleProcessor.createCategoryScale);
  ScaleRepository.set('timeScale', TimeScaleProcessor.createTimeScale);
  ScaleRepository.set('colorScale', ColorScaleProcessor.createColorScale);

  ScaleRoleTypeMapFactory.register(null, null, ColorScaleProcessor.mapScaleRoleAndType);
  ScaleRoleTypeMapFactory.register(null, 'color2', ColorScaleProcessor.mapSecondColorScale);
  // With two value axes the first colour feed gets a mapping of its own, beside the one for
  // "color2" above.
  for (const family of dualFamilies) {
    ScaleRoleTypeMapFactory.register(family, 'color', ColorScaleProcessor.mapFirstColorScale);
  }

  // A row is spread into the arguments of the call, so the order of its entries must be that of
  // the parameters.
  for (const row of ScaleOptionsProcessor) {
    ScaleOptionFactory.register(...row);
  }
  ScaleDataParseFactory.register(null, 'valueAxis', ValueScaleProcessor.nestTrellisValues);

  // The scale's constructor takes a plain domain, so this picks the first list of the dimension's
  // values. Type values "total", "subtotal:2" and "A" give the kinds 1, 2 and 0.
  ScaleRepository.set(
    'waterfallScale',
    ({ values }: DimensionResult) => new WaterFallTypeScale(values[0]),
  );
  ScaleRepository.set(BulletColorScaleProcessor.TYPE, BulletColorScaleProcessor.create);
  ScaleOptionFactory.register(/bullet/, 'color', BulletColorScaleProcessor.addMeasureIds);
  for (const family of ['bullet', 'tBullet']) {
    ScaleRoleTypeMapFactory.register(
      family,
      'color',
      BulletColorScaleProcessor.mapScaleRoleAndType,
    );
  }

  for (const processor of [
    BaseColumnDyScaleProcessor,
    StackedDyScaleProcessor,
    BulletDyScaleProcessor,
    PieDyScaleProcessor,
  ]) {
    // Each processor carries its own list of chart types, so a further type is added there and not
    // here.
    for (const chartType of processor.CHART_TYPES) {
      DynamicScaleRepository.set(chartType, processor);
    }
  }
}

export default registerScales;
