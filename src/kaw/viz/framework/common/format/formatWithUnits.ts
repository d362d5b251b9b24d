import formatInOwnWords from './formatInOwnWords.ts';
import SIPrefix, { type PrefixRule } from './SIPrefix.ts';

/** How a value is formatted beside what its code says. */
export interface UnitFormatting {
  /** Unless it is "MetricUnits", a thousand millions are "B" and not "G". */
  unitFormatType: string | null | undefined;
  prefixRule: PrefixRule;
  /** Formats by a code without markers. */
  formatPlain<Value>(value: Value, code: unknown): string | Value;
}

/** More zeros behind the decimal separator can't be told apart. */
const MAX_ZEROS = 12;

const PREFIX_MARKER = '[ZARN#PFIX]';
const SUFFIX_MARKER = '[ZARN#SFIX]';
const UNIT_MARKER = '[ZARN#UNIT]';

const FIXED_UNITS = new Map([
  ['K', 1e3],
  ['M', 1e6],
  ['B', 1e9],
  ['T', 1e12],
]);

/**
 * Formats by a code that may have, in this order: a prefix text between two prefix markers, a plain
 * format code, letters "u" that each scale by an SI prefix or else the unit marker with the letter
 * of a fixed unit, and a suffix text between two suffix markers. A value that cannot be scaled is
 * left as it is.
 */
function formatWithUnits<Value>(
  value: Value,
  code: unknown,
  formatting: UnitFormatting,
): string | Value {
  if (typeof code !== 'string') {
    return formatUnscaled(value, code, formatting);
  }

  const prefix = findEnclosed(code, PREFIX_MARKER);
  const rest = prefix?.after ?? code;
  const suffix = findEnclosed(rest, SUFFIX_MARKER);
  const result = formatScaled(value, suffix?.before ?? rest, formatting);
  return prefix?.text || suffix?.text
    ? `${prefix?.text ?? ''}${result}${suffix?.text ?? ''}`
    : result;
}

/** The text between the first and the last marker. The authoring tools spell out a minus sign in it. */
function findEnclosed(
  code: string,
  marker: string,
): { before: string; text: string; after: string } | undefined {
  const first = code.indexOf(marker);
  const last = code.lastIndexOf(marker);
  if (first === last) {
    return undefined;
  }
  return {
    before: code.slice(0, first),
    text: code.slice(first + marker.length, last).replaceAll('#minus#', '-'),
    after: code.slice(last + marker.length),
  };
}

function formatScaled<Value>(
  value: Value,
  code: string,
  formatting: UnitFormatting,
): string | Value {
  const isAutomatic = code.endsWith('u');
  if (!isAutomatic && !code.endsWith(UNIT_MARKER, code.length - 1)) {
    return formatUnscaled(value, code, formatting);
  }
  if (typeof value !== 'number' || !Number.isFinite(value)) {
    return value;
  }
  if (isAutomatic) {
    return formatWithPrefixes(value, code, formatting);
  }

  const letter = code.slice(-1).toUpperCase();
  const factor = FIXED_UNITS.get(letter);
  const plainCode = code.slice(0, -UNIT_MARKER.length - 1);
  return factor ? formatScaled(value / factor, plainCode, formatting) + letter : value;
}

function formatWithPrefixes(value: number, code: string, formatting: UnitFormatting): string {
  const text = /^u+$/.test(code) ? formatWithoutPrefix(value, formatting) : undefined;
  if (text !== undefined) {
    return text;
  }
  let number = value;
  let symbols = '';
  let plainCode = code;
  for (; plainCode.endsWith('u'); plainCode = plainCode.slice(0, -1)) {
    const prefix = SIPrefix.of(number, formatting.prefixRule);
    number = prefix.scale(number);
    symbols = prefix.symbol + symbols;
    if (symbols === 'G' && formatting.unitFormatType !== 'MetricUnits') {
      symbols = 'B';
    }
  }

  number = Number(number.toPrecision(8));
  const magnitude = Math.abs(number);
  if (magnitude >= 1e12 || (magnitude > 0 && magnitude < 0.001)) {
    const [mantissa, exponent] = number.toExponential().split('e');
    number = Number(mantissa);
    symbols = `e${exponent}${symbols}`;
  }
  return formatScaled(number, plainCode, formatting) + symbols;
}

/**
 * A code that sets no decimals writes small numbers out, as 0.5 and not 500m, and large ones in the
 * words of a language that would misread their letter.
 */
function formatWithoutPrefix(value: number, formatting: UnitFormatting): string | undefined {
  if (Math.abs(value) < 1) {
    return String(formatUnscaled(value, '', formatting));
  }
  return formatting.unitFormatType === 'MetricUnits' ? undefined : formatInOwnWords(value);
}

/**
 * A very large or very small number keeps its exponent behind the formatted mantissa. Without a code,
 * as "u" leaves none behind, small ones are written out like their neighbours on an axis. So are
 * percentages: the mantissa of a tiny share would read as 500%.
 */
function formatUnscaled<Value>(
  value: Value,
  given: unknown,
  { formatPlain }: UnitFormatting,
): string | Value {
  const code = given || undefined;
  const [mantissa, exponent] = typeof value === 'number' ? String(value).split('e') : [];
  const isSmall = Number(exponent) < 0 && Number(exponent) > -MAX_ZEROS;
  const isWrittenOut = code ? String(code).includes('%') : isSmall;
  return exponent && !isWrittenOut
    ? `${formatPlain(Number(mantissa), code)}e${exponent}`
    : formatPlain(value, code);
}

export default formatWithUnits;
