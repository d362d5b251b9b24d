import isPlainObject from '../../../../base/util/isPlainObject.ts';
import FormatManager from '../../../framework/common/format/FormatManager.ts';
import isShareCode from '../../../framework/common/format/isShareCode.ts';
import UnitFormat from '../../../framework/common/format/UnitFormat.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { LabelInfo } from './types.ts';

export type LabelKind = 'value' | 'percentage' | 'color';

/** What the labels of a family say, by the setting "type". */
export interface Wording {
  getTypes(type: string | null | undefined): LabelKind[];
  /** Joins the texts of the kinds, which come in their order. */
  mergeDataLabels(texts: (string | undefined)[]): string;
}

export interface TextRequest {
  wording: Wording;
  type?: string | null;
  /** The format of the labels. */
  format?: unknown;
  /** Serves the value where the labels have no format; it never suits a percentage. */
  measureFormat?: string | null;
  unitFormatType?: string | null;
  shareDecimals?: number;
  colorText?: string;
}

/** The text of a label. Each number in it takes the next code of the format, and is noted in the info. */
function buildDataLabelText(info: LabelInfo, request: TextRequest): string {
  const { wording, type, format, measureFormat, colorText } = request;
  const codes = codesOf(format, info.key);

  return wording.mergeDataLabels(
    wording.getTypes(type).map((kind) => {
      if (kind === 'color') {
        return colorText;
      }
      const code = codes.shift();

      return kind === 'percentage'
        ? (info.formattedPercentage = percentageText(info, code, request))
        : (info.formattedValue = valueText(info, code || measureFormat, request));
    }),
  );
}

function codesOf(format: unknown, key = ''): unknown[] {
  if (isPlainObject(format)) {
    return Object.hasOwn(format, key) ? [format[key]].flat() : [];
  }
  return [Array.isArray(format) && Array.isArray(format[0]) ? format[0] : format].flat();
}

function percentageText(
  { percentage }: LabelInfo,
  code: unknown,
  { unitFormatType, shareDecimals = 1 }: TextRequest,
): string | undefined {
  const pattern = isShareCode(code) ? code : FormatManager.getPercentagePattern(shareDecimals);
  return UnitFormat.format(percentage, pattern, unitFormatType, formatOptions())?.toString();
}

function valueText(info: LabelInfo, code: unknown, request: TextRequest): string {
  const { value, key = '', unit, dynamicScale } = info;
  const withUnit = (text: unknown) => (unit ? `${text} ${unit}` : String(text));

  if (value === null || value === undefined) {
    return withUnit(LangManager.get('IDS_ISNOVALUE'));
  }
  const factor = dynamicScale?.getScaleFactor(key);
  const text = (factor ?? UnitFormat).format(value, code, request.unitFormatType, formatOptions());

  if (!factor) {
    return withUnit(text);
  }
  const scaled = `${text}${dynamicScale?.showSymbolOnDatalabel ? factor.symbol : ''}`;
  return dynamicScale?.showUnitOnDataLabel ? withUnit(scaled) : scaled;
}

function formatOptions() {
  const { DATALABEL } = UnitFormat.SUPPORT_CUSTOM_COMPONENTS;
  return { decimalFormatString: UnitFormat.getDecimalFormatString(DATALABEL) };
}

export default buildDataLabelText;
