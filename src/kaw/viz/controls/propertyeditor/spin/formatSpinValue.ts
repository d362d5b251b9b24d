export interface SpinLimits {
  decimals: number;
  min?: number;
  max?: number;
}

/** The number as the field shows it, within its limits. Nothing stays nothing, and other texts are 0. */
function formatSpinValue(value: unknown, { decimals, min, max }: SpinLimits): string {
  if (value === null || value === undefined || value === '') {
    return '';
  }
  const atLeast = min ?? Number.NEGATIVE_INFINITY;
  const atMost = max ?? Number.POSITIVE_INFINITY;
  const wanted = Math.min(Math.max(Number(value) || 0, atLeast), atMost);
  const scale = 10 ** decimals;
  const rounded = Math.round(Math.abs(wanted) * scale) / scale;
  return (wanted < 0 && rounded > 0 ? '-' : '') + rounded.toFixed(decimals);
}

export default formatSpinValue;
