import UnitFormat from './UnitFormat.ts';

/** Below it, zeros take more room than an exponent. */
const LEAST_WRITTEN_OUT = 0.001;
/** More digits come from how numbers are computed. */
const DIGITS = 8;

/** A number for where room is short: 1.5B for 1500000000, and 2e-6 for 0.000002. */
function shortNumber(
  value: number,
  unitFormatType?: string | null,
  { format }: Pick<typeof UnitFormat, 'format'> = UnitFormat,
): string {
  if (value === 0 || Math.abs(value) >= LEAST_WRITTEN_OUT) {
    return String(format(value, 'u', unitFormatType));
  }
  const [mantissa, exponent] = Number(value.toPrecision(DIGITS)).toExponential().split('e');
  return `${format(Number(mantissa))}e${exponent}`;
}

export default shortNumber;
