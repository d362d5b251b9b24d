import type { MeasureResult, SeriesList, TreeNodes } from '../../framework/chartmodel/types.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type { ProcessorArguments } from '../../framework/scale/types.ts';
import QuantizeScale from './QuantizeScale.ts';
import QuantizeScaleUtil from './QuantizeScaleUtil.ts';
import ScaleTypeHandler from './ScaleTypeHandler.ts';

/** Builds the scale of a colour measure. Where none is bound, all marks take the middle colour. */
function QuantizeScaleProcessor(
  ...[result, name, settings, , , model]: ProcessorArguments<MeasureResult>
): QuantizeScale {
  const own = QuantizeScaleUtil.readSettings(settings, name);

  if (result.metaData.length === 0) {
    return new QuantizeScale({ range: [QuantizeScaleUtil.getMiddleColor(own)] });
  }
  const values = colorValuesOf(model.series<SeriesList | TreeNodes>());
  const { min, max } = ScaleTypeHandler.getValueExtent(values);
  const hasNoValue = values.some(NumberUtils.isNoValue);

  return new QuantizeScale(QuantizeScaleUtil.getColorScale(min, max, hasNoValue, own));
}

/** Of the cells or leaves, since the feed knows nothing of a cell for which there is no row. */
function colorValuesOf(series: SeriesList | TreeNodes): unknown[] {
  return Array.isArray(series)
    ? series.flat().map((item) => item?.color)
    : Object.values(series).flatMap((node) =>
        node.children ? colorValuesOf(node.children) : [node.color],
      );
}

export default QuantizeScaleProcessor;
