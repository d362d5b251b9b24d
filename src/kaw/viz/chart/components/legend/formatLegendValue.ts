/*
 * Writes a legend's number as text with its format and unit, or a text from the language resources
 * if the value is null.
 */
import FormatManager from '../../../framework/common/format/FormatManager.ts';
import UnitFormat from '../../../framework/common/format/UnitFormat.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type BaseLegend from './BaseLegend.ts';

/** A value in the legend's format, else in that of its measure. The component names the default. */
function formatLegendValue(legend: BaseLegend, value: number | null, component: string): string {
  if (value === null) {
    return LangManager.get('IDS_ISNOVALUE');
  }
  // The format may be a single code or a list, of which the first counts. An empty legend format
  // also falls through to the measure's.
  const [code] = [
    legend._properties.get<string | null>('formatString') || legend._bindingFields[0]?.formatString,
  ].flat();
  const unit = legend._properties.get<string | null>('unitFormatType');
  const decimalFormatString = FormatManager.getDecimalFormatString(component);

  return String(UnitFormat.format(value, code, unit, { decimalFormatString }) ?? value);
}

export default formatLegendValue;
