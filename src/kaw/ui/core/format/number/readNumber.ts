import FormatUtils from '../FormatUtils.ts';
import type { NumberFormat } from '../NumberFormat.ts';
import compactForms from './compactForms.ts';
import decimalText from './decimalText.ts';
import type { NumberFormatOptions } from './options.ts';

/** The separators that come with Arabic digits. */
const ARABIC_DECIMAL = '\u066b';
const ARABIC_GROUP = '\u066c';

const EVERYDAY_UNITS = [
  'length-millimeter',
  'length-centimeter',
  'length-meter',
  'length-kilometer',
  'mass-tonne',
];

/** Litres and tonnes, which people write with either letter, whatever their locale does. */
const LETTERS_OF_UNITS = /^[lt]$/i;

const POINTED_GROUPS = /^[-+]?[1-9]\d{0,2}(?:\.\d{3})+$/;

/**
 * A space between two digits that sets no group of three apart. So it is in two numbers that were copied
 * from neighbouring cells: a browser puts a space in the place of their line break.
 */
const STRAY_SPACE = /\d{4} \d|\d (?!\d{3}(?!\d))\d/;

/** Reads localized number texts such as "-1.234,5" and "1,2 Mio.". */
const readNumber = {
  /** The decimal text of a normalised input; undefined if that is no number. */
  read(input: string, format: NumberFormat): string | undefined {
    const plain = readPlain(input, format);
    if (plain !== undefined) {
      return plain;
    }

    const text = input.replaceAll(' ', '');
    const compact = STRAY_SPACE.test(input)
      ? undefined
      : compactForms.findCompactFactor(text, format.oLocaleData, true);
    if (!compact || isMeasure(text.replace(compact.number, ''), format)) {
      return undefined;
    }
    const number = readPlain(compact.number, format);

    return number && decimalText.shift(number, Math.round(Math.log10(compact.factor)), true)!;
  },
};

/**
 * Whether a scale word may be a unit. "5m" are five millions for some British people, and five metres for others,
 * as are an Indian's "5 L" lakhs or litres: neither must get the other. The word of an amount is no unit, nor
 * is that of a format which writes it itself.
 */
function isMeasure(word: string, { oFormatOptions, oLocaleData }: NumberFormat): boolean {
  if (oFormatOptions.type === 'currency' || compactForms.isCompact(oFormatOptions)) {
    return false;
  }
  const patterns = oLocaleData.getUnitFormats();
  const withoutPoint = (text: string) => text.replace(/\.$/, '');

  const isPatternOf = (code: string) => {
    const pattern = FormatUtils.normalize(patterns[code]!['unitPattern-count-other']!, true);
    return withoutPoint(pattern) === `{0}${withoutPoint(word)}`;
  };
  return LETTERS_OF_UNITS.test(word) || EVERYDAY_UNITS.some(isPatternOf);
}

function readPlain(input: string, format: NumberFormat): string | undefined {
  const options = format.oFormatOptions;
  const canHaveExponent = options.type !== 'integer';
  // an input may have been typed with plain spaces
  const groupingSeparator = FormatUtils.normalize(options.groupingSeparator!);
  const ownDecimalSeparator = FormatUtils.normalize(options.decimalSeparator!);
  const typed = withPlainSigns(input, options)
    .replaceAll(ARABIC_DECIMAL, ownDecimalSeparator)
    .replaceAll(ARABIC_GROUP, groupingSeparator);
  const isFree = ![groupingSeparator, ownDecimalSeparator].includes('.');
  const point = isFree && typed.includes('.') ? meaningOfPoint(typed, format) : undefined;
  const text = point === 'group' ? typed.replaceAll('.', groupingSeparator) : typed;
  const decimalSeparator = point === 'decimal' ? '.' : ownDecimalSeparator;
  const symbols = { ...options, groupingSeparator, decimalSeparator };

  // in "Fr. 5" the point belongs to the currency
  if (
    point === 'unclear' ||
    text.includes(`${decimalSeparator} `) ||
    !format._checkGrouping(text.replace(/^\+/, ''), symbols, canHaveExponent)
  ) {
    return undefined;
  }
  const decimals = decimalSeparator === groupingSeparator ? -1 : text.indexOf(decimalSeparator);
  const end = decimals < 0 ? text.length : decimals;
  const hasStraySpace = groupingSeparator !== ' ' && STRAY_SPACE.test(text.slice(0, end));
  if (hasStraySpace || /\d \d/.test(text.slice(end))) {
    return undefined;
  }
  if (decimals < 0 && !endsInGroup(text, symbols)) {
    return undefined;
  }
  const integer = text.slice(0, end).replaceAll(groupingSeparator || ' ', '');
  const number = (integer + text.slice(end).replace(decimalSeparator, '.')).replaceAll(' ', '');
  const isNumber = decimalText.isDecimalText(number) && (canHaveExponent || !/e/i.test(number));
  const result = isNumber ? decimalText.shift(number, 0, true)! : undefined;

  return result === '-0' ? '0' : result;
}

/**
 * Whether the last group of a whole number has its length. Else it is the end of something else: of an amount
 * whose decimals follow the wrong sign, as in a German "1.000.50", or of "24.12.2026".
 */
function endsInGroup(text: string, options: NumberFormatOptions): boolean {
  const { groupingSeparator, groupingSize, groupingBaseSize } = options;
  const [, ...groups] = groupingSeparator ? text.split(/ ?e/i)[0]!.split(groupingSeparator) : [];

  return groups.length === 0 || groups.at(-1)!.length === (groupingBaseSize || groupingSize || 3);
}

/**
 * What a point stands for where the locale writes numbers without any. It begins the decimals, since
 * many keyboards have no other key for it beside their digits. But where groups are set apart by
 * spaces, many people type "10.000" for ten thousand, and others for ten: neither must get the other.
 */
function meaningOfPoint(typed: string, format: NumberFormat): 'group' | 'decimal' | 'unclear' {
  const { groupingSeparator, decimalSeparator, type, maxFractionDigits } = format.oFormatOptions;
  const [group, comma] = [groupingSeparator, decimalSeparator].map((separator) =>
    FormatUtils.normalize(separator!),
  );

  if (typed.includes(group)) {
    return 'decimal';
  }
  if (typed.includes(comma)) {
    return typed.lastIndexOf('.') < typed.indexOf(comma) ? 'group' : 'decimal';
  }
  // Austrian amounts are written as "10.000", and numbers as "10 000"
  if (format.oLocaleData.getAmountSeparator('group') === '.') {
    return 'group';
  }
  if (!POINTED_GROUPS.test(typed)) {
    return 'decimal';
  }
  const isWhole = type === 'integer' || maxFractionDigits === 0;
  if (isWhole || typed.indexOf('.') < typed.lastIndexOf('.')) {
    return 'group';
  }
  return group === ' ' ? 'unclear' : 'decimal';
}

/** Writes "-" and "+" for the locale's signs, and for the minus sign and the dashes of typography. */
function withPlainSigns(text: string, { minusSign, plusSign }: NumberFormatOptions): string {
  return text
    .replaceAll(FormatUtils.normalize(minusSign!), '-')
    .replace(/[\u2212\u2012\u2013]/g, '-')
    .replaceAll(FormatUtils.normalize(plusSign!), '+')
    .replace(/^([-+]) +/, '$1');
}

export default readNumber;
