/*
 * Chooses between a member's value and its custom label, fills in for missing text, then applies
 * the format if there is one.
 */
import LangManager from '../../../framework/common/lang/LangManager.ts';
import UnitFormat from '../../format/UnitFormat.ts';
import type { AxisItem, AxisLabelProperties } from './contract.ts';

interface CustomLabel {
  type?: string;
  val?: unknown;
}

/** What the label of a member says. */
function categoryText(
  { val, info }: AxisItem,
  { formatString, unitFormatType }: AxisLabelProperties = {},
): string {
  const custom = info?.customlabel as CustomLabel | null | undefined;
  const value = !custom || custom.type === 'url' ? val : ownTextOf(custom);
  // A custom label that is neither 'url' nor 'string' arrives here as null and gets the no-value
  // text; 0 stays 0.
  const text = value === '' ? ' ' : (value ?? LangManager.get('IDS_ISNOVALUE'));

  return String(formatString ? UnitFormat.format(text, formatString, unitFormatType) : text);
}

function ownTextOf({ type, val }: CustomLabel): unknown {
  return type === 'string' ? val : null;
}

export default categoryText;
