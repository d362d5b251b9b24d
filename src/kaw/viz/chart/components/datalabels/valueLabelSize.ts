import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type { Size } from '../contracts.ts';
import TextUtils from '../util/TextUtils.ts';
import buildDataLabelText from './buildDataLabelText.ts';
import type { DataLabelSettings } from './types.ts';

/** The room for the label of a value that no single item need have, such as the end of a domain. */
function valueLabelSize(value: number, properties: PropertyManager, format: unknown): Size {
  const { unitFormatType, style = {} } = properties.get<DataLabelSettings>('plotArea.dataLabel');
  const text = buildDataLabelText(
    { value: NumberUtils.round(value) },
    {
      wording: { getTypes: () => ['value'], mergeDataLabels: ([only = '']) => only },
      format,
      unitFormatType,
    },
  );
  return TextUtils.fastMeasure(
    text,
    style.fontSize,
    style.fontWeight,
    style.fontFamily,
    null,
    style.fontStyle,
  );
}

export default valueLabelSize;
