import FormatUtils from '../FormatUtils.ts';
import type { NumberFormat } from '../NumberFormat.ts';
import compactForms from './compactForms.ts';
import currencyTexts from './currencyTexts.ts';
import decimalText from './decimalText.ts';
import readNumber from './readNumber.ts';
import unitTexts, { type UnitMatch } from './unitTexts.ts';

/** The end of the number, with a unit right behind it. */
const GLUED_UNIT = /(\d)(?=[^\d\s.,'])/;

/** Behind a number that may have a unit, it is none of the scale words: in Spanish, "5 k" are five kilos. */
const LONE_LETTER = /(?:^|\P{L})[\p{Lu}\p{Ll}]$/u;

/**
 * Few keyboards have the sign of degrees: "37 C" of a record with a temperature are no coulombs. And "37°" are
 * those that the record has.
 */
const DEGREES = /^(.*\d)(?:[\s°º]*([CF])|\s*[°º])$/i;
const SCALES: Record<string, string> = { C: 'temperature-celsius', F: 'temperature-fahrenheit' };

const GOODS = /^(?:area|concentr-item|length|mass|volume)/;

type ParsedNumber = number | string;

/** A number with its currency or unit code, which is undefined where the text doesn't tell it. */
export type ParsedMeasure = [value: ParsedNumber | null, code: string | undefined];

/** Several countries call their money so, and India has another sign for it in the locale data. */
const RUPEES = /(^|\P{L})rs(?!\p{L})\.?/iu;
const RUPEE_CODES = new Set(['INR', 'LKR', 'MUR', 'NPR', 'PKR', 'SCR']);

/** Alone, "$", "¥" and "kr" stand for several currencies; "US$" and the French "$CA" and "$ US" for one. */
const SIGN = /(^|[^\p{L}\p{Sc}])(\p{Sc}|kr\.?)(?!\s?\p{L})/iu;

/** Reads a text in the way of a number format. The unit or currency in use tells what a text leaves open. */
function parseText(
  format: NumberFormat,
  text: string,
  usedUnit?: string,
): ParsedNumber | ParsedMeasure | null | undefined {
  const { type, parseAsString, emptyString } = format.oFormatOptions;
  const input = FormatUtils.normalize(text).trim();
  const hasMeasure = type === 'currency' || type === 'unit';

  if (input === '' && emptyString !== undefined) {
    const value = emptyString === 0 && parseAsString ? '0' : emptyString;
    return hasMeasure ? [value, undefined] : value;
  }
  if (hasMeasure) {
    const parse = type === 'currency' ? parseAmount : parseMeasure;
    return parse(format, input, usedUnit);
  }
  return parseNumber(format, input) ?? (parseAsString ? undefined : Number.NaN);
}

function parseAmount(format: NumberFormat, input: string, usedCurrency = ''): ParsedMeasure | null {
  const { showMeasure, customCurrencies } = format.oFormatOptions;
  const told = withUsedCode(format, input, usedCurrency);
  // brackets are the minus sign of accountants
  const value = told.replace(/^\((.*)\)$/, '-$1');
  const extracted = showMeasure
    ? currencyTexts.extractCurrency({
        value,
        currencySymbols: format.mKnownCurrencySymbols,
        customCurrencyCodes: format.mKnownCurrencyCodes,
        customCurrenciesAvailable: Boolean(customCurrencies),
        duplicatedSymbols: format.mDuplicatedSymbols,
        usedCurrency,
      })
    : { numberValue: value, currencyCode: undefined };
  const code = extracted?.currencyCode;

  // in Spanish, "5 mil" are five thousand, and no currency with the code "MIL"
  if (code && !(code in format.mKnownCurrencyCodes) && !(code in format.mKnownCurrencySymbols)) {
    const scaled = parseNumber(format, value);
    if (scaled !== undefined) {
      return [scaled, undefined];
    }
    if (isScaleWord(code, format)) {
      return null;
    }
  }
  const number = extracted && parseNumber(format, extracted.numberValue.trim());

  return number === undefined ? null : [number, code];
}

/** The text with the code of the currency in use in place of a sign that others may have, too. */
function withUsedCode(format: NumberFormat, input: string, code: string): string {
  if (RUPEE_CODES.has(code)) {
    return input.replace(RUPEES, `$1${code}`);
  }
  const hasOwnSigns = Boolean(format.oFormatOptions.customCurrencies);

  return hasOwnSigns || !(code in format.mKnownCurrencyCodes)
    ? input
    : input.replace(SIGN, (text, before: string, sign: string) =>
        sign.toLowerCase().replace('.', '') === getPlainSign(code) ? before + code : text,
      );
}

/** As people at home write it: "$" also where the locale data has "CA$". */
function getPlainSign(currency: string): string | undefined {
  const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const;
  const parts = new Intl.NumberFormat('en', options).formatToParts(0);

  return parts.find(({ type }) => type === 'currency')?.value;
}

/**
 * As people write a lakh, millions of pesos or dollars, and German thousands and milliards, also where
 * the locale has other words. No currency has such a code.
 */
const SCALE_WORDS = new Set(['LAC', 'MDP', 'MDD', 'TSD', 'MRD']);

/**
 * Whether an unknown code tells how many, in a way that the locale data lacks: "Tsd" is short for
 * "Tausend", and "tkr" for a thousand kronor.
 */
function isScaleWord(code: string, { oLocaleData, mKnownCurrencySymbols }: NumberFormat): boolean {
  const money = code.slice(1);

  return (
    SCALE_WORDS.has(code) ||
    compactForms.canShortenWord(code, oLocaleData) ||
    Object.values(mKnownCurrencySymbols).some(
      (symbol) => symbol?.replace(/\.$/, '').toUpperCase() === money,
    )
  );
}

/**
 * Where a text can mean several units, it is the one in use. That may be known to the application alone: then
 * "5 ST" are still five pieces, and no stones.
 */
function parseMeasure(
  format: NumberFormat,
  input: string,
  usedUnit: string | undefined,
): ParsedMeasure | null {
  const { oFormatOptions: options, oLocaleData } = format;
  const patterns = oLocaleData.getUnitFormats();
  const isOwnUnit = usedUnit !== undefined && !(usedUnit in patterns);

  if (options.showMeasure && !isOwnUnit) {
    const matches = findMeasures(format, input, usedUnit);
    for (const { numberValue = '', cldrCode: units } of matches) {
      const number = parseNumber(format, numberValue.trim());
      if (number !== undefined) {
        const fitting = units.filter((unit) => !usedUnit || kindOf(unit) === kindOf(usedUnit));
        const isClear =
          fitting.length === 1 && !canBeMetric(fitting[0]!, oLocaleData.sCLDRLocaleId);
        const unit = isClear ? fitting[0] : fitting.find((each) => each === usedUnit);
        if (!usedUnit || unit === usedUnit) {
          return [number, unit];
        }
        // for a record in kilograms, "5K" may be five thousand
        const isUnclear = parseNumber(format, input) !== undefined;
        return unit && !isUnclear ? [number, unit] : null;
      }
    }
    if (matches.length > 0) {
      return null;
    }
  }
  const text = isOwnUnit ? withoutEnd(input, usedUnit) : input;
  const isUnclear = LONE_LETTER.test(text) && !compactForms.isCompact(options);
  const number = isUnclear ? undefined : parseNumber(format, text);

  return number === undefined ? null : [number, undefined];
}

/**
 * Goods may be weighed or measured, but a time remains one: "30 m" of a record in minutes are no metres, nor
 * "5 T" of one in tonnes teslas.
 */
function kindOf(unit: string): string {
  return GOODS.test(unit) ? 'goods' : unit.split('-')[0]!;
}

/** Only Americans mean 907 kilograms by a ton, but in Arabic, Dutch and others the plain word stands for those. */
function canBeMetric(unit: string, locale: string): boolean {
  return unit === 'mass-ton' && !locale.startsWith('en');
}

/** The unit may have been typed without the space before it. */
function findMeasures(
  { oLocaleData }: NumberFormat,
  input: string,
  usedUnit: string | undefined,
): UnitMatch[] {
  const degrees = usedUnit?.startsWith('temperature-') && DEGREES.exec(input);
  if (degrees) {
    const [, numberValue, scale] = degrees;
    return [{ numberValue, cldrCode: [scale ? SCALES[scale.toUpperCase()]! : usedUnit!] }];
  }
  return [input, input.replace(GLUED_UNIT, '$1 ')]
    .map((text) =>
      unitTexts.findUnitAndNumber(
        oLocaleData.getUnitFormats(),
        text,
        true,
        oLocaleData.sCLDRLocaleId,
      ),
    )
    .filter(({ cldrCode }) => cldrCode.length > 0);
}

function withoutEnd(text: string, end: string): string {
  const isAtEnd = text.toUpperCase().endsWith(end.toUpperCase());

  return isAtEnd ? text.slice(0, -end.length).trim() : text;
}

function parseNumber(format: NumberFormat, input: string): ParsedNumber | undefined {
  const { type, parseAsString } = format.oFormatOptions;
  const decimal =
    type === 'percent' ? readPercentage(format, input) : readNumber.read(input, format);

  if (!decimal || (type === 'integer' && decimal.includes('.'))) {
    return undefined;
  }
  const number = Number(decimal);

  return parseAsString ? decimal : Number.isFinite(number) ? number : undefined;
}

/** The sign may be missing, or be the plain or the Arabic one in the place of the locale's. */
function readPercentage(format: NumberFormat, input: string): string | undefined {
  const own = FormatUtils.normalize(format.oFormatOptions.percentSign!);
  const number = input.replace(input.includes(own) ? own : /[%\u066a]/, '').trim();
  const read = readNumber.read(number, format);

  return read && decimalText.shift(read, -2, true)!;
}

export default parseText;
