import type { MeasureResult, SeriesList, TreeNodes } from '../../framework/chartmodel/types.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type { ProcessorArguments } from '../../framework/scale/types.ts';
import QuantizeScale from './QuantizeScale.ts';
import QuantizeScaleUtil, { type QuantizeSettings } from './QuantizeScaleUtil.ts';
import ScaleTypeHandler from './ScaleTypeHandler.ts';

/** Builds the scale of a colour measure. Where none is bound, all marks take the middle colour. */
function QuantizeScaleProcessor(
  ...[result, name, settings, , , model]: ProcessorArguments<MeasureResult>
): QuantizeScale {
  if (!settings.getDefault(name)) {
    settings.add(name, { serializable: true, defaultValue: { feed: name, type: 'quantize' } });
  }
  const own: QuantizeSettings = {
    ...settings.get<QuantizeSettings | undefined>(name, 'templateValue', true),
    ...settings.get<QuantizeSettings | undefined>(name),
  };

  if (result.metaData.length === 0) {
    const { range } = QuantizeScaleUtil.getColorScale(0, 1, false, own);
    return new QuantizeScale({ range: [range[range.length >> 1]] });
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
