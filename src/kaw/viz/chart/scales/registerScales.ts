import DynamicScaleRepository from '../../framework/scale/DynamicScaleRepository.ts';
import ScaleDataParseFactory from '../../framework/scale/ScaleDataParseFactory.ts';
import ScaleOptionFactory from '../../framework/scale/ScaleOptionFactory.ts';
import ScaleRepository from '../../framework/scale/ScaleRepository.ts';
import ScaleRoleTypeMapFactory from '../../framework/scale/ScaleRoleTypeMapFactory.ts';
import { BaseColumnDyScaleProcessor } from '../dynamicScales/BaseColumnDyScaleProcessor.ts';
import { CategoryScale } from './CategoryScale.ts';
import CategoryScaleProcessor from './CategoryScaleProcessor.ts';
import { ColorScale } from './ColorScale.ts';
import ColorScaleProcessor from './ColorScaleProcessor.ts';
import ScaleOptionsProcessor from './ScaleOptionsProcessor.ts';
import ScalesFactory from './ScalesFactory.ts';
import { ValueScale } from './ValueScale.ts';
import ValueScaleProcessor from './ValueScaleProcessor.ts';

/** The families of the charts with two value axes. */
const dualFamilies = ['xyy', 'tyy'];

/** Fills the registries from which the scale manager builds the scales of a chart. */
function registerScales(): void {
  ScalesFactory.register(null, 'value', ValueScale);
  ScalesFactory.register(null, 'category', CategoryScale);
  ScalesFactory.register(null, 'color', ColorScale);

  ScaleRepository.set('valueScale', ValueScaleProcessor.createValueScale);
  ScaleRepository.set('categoryScale', CategoryScaleProcessor.createCategoryScale);
  ScaleRepository.set('colorScale', ColorScaleProcessor.createColorScale);

  ScaleRoleTypeMapFactory.register(null, null, ColorScaleProcessor.mapScaleRoleAndType);
  ScaleRoleTypeMapFactory.register(null, 'color2', ColorScaleProcessor.mapSecondColorScale);
  for (const family of dualFamilies) {
    ScaleRoleTypeMapFactory.register(family, 'color', ColorScaleProcessor.mapFirstColorScale);
  }

  for (const row of ScaleOptionsProcessor) {
    ScaleOptionFactory.register(...row);
  }
  ScaleDataParseFactory.register(null, 'valueAxis', ValueScaleProcessor.nestTrellisValues);

  for (const chartType of BaseColumnDyScaleProcessor.CHART_TYPES) {
    DynamicScaleRepository.set(chartType, BaseColumnDyScaleProcessor);
  }
}

export default registerScales;
