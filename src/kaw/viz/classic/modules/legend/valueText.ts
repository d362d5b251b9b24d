import FormatManager from '../../format/FormatManager.ts';

/** Digits that a computed value keeps, unless it is a whole number. */
const DIGITS = 3;

/** A value as a legend shows it: by the pattern, or else without needless digits. */
function valueText(value: number, formatString?: string | null): string {
  return String(FormatManager.format(formatString ? value : shorten(value), formatString));
}

function shorten(value: number): number {
  const whole = Math.floor(Math.log10(Math.abs(value) || 1)) + 1;
  return Number(value.toFixed(Math.min(Math.max(DIGITS - whole, 0), 100)));
}

export default valueText;
