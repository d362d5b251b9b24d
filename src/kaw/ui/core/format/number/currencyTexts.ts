import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import FormatUtils from '../FormatUtils.ts';
import numberPattern from './numberPattern.ts';

/** Puts currencies into the texts of amounts, and finds them there. */

export interface CurrencyMatch {
  code: string;
  /** As it is spelled in the text. */
  recognizedCurrency: string;
  /** The symbol or code as it is known. */
  symbol: string;
}

export interface CurrencyRequest {
  value: string;
  /** Code → symbol. */
  currencySymbols: Record<string, string | undefined>;
  /** Code → code. */
  customCurrencyCodes: Record<string, string>;
  customCurrenciesAvailable: boolean;
  /** Symbols that belong to more than one code. */
  duplicatedSymbols?: Record<string, boolean>;
  /** Code of the record's currency, if it has one. */
  usedCurrency?: string;
}

export interface ExtractedCurrency {
  /** The text without the currency. */
  numberValue: string;
  currencyCode?: string;
  duplicatedSymbolFound: boolean;
}

/** Keeps a line from breaking between a currency and the minus sign behind it. */
const NO_BREAK = '\ufeff';

const currencyTexts = {
  /** Fills a currency pattern; the text of a negative number begins with the minus sign. */
  compose(
    pattern: string,
    number: string,
    currency: string,
    minusSign: string,
    isNegative: boolean,
  ): string {
    const end = pattern.indexOf(';');
    const hasOwnNegative = isNegative && end >= 0;
    const own = hasOwnNegative
      ? pattern.slice(end + 1)
      : end >= 0
        ? pattern.slice(0, end)
        : pattern;
    const text = hasOwnNegative ? number.slice(minusSign.length) : number;
    const result = numberPattern
      .insertNumber(
        own.replace('-', () => minusSign),
        text,
      )
      .replace('¤', () => currency);

    return isNegative && currency
      ? result.replace(currency + minusSign, () => currency + NO_BREAK + minusSign)
      : result;
  },

  /** The number-only form of a currency pattern. */
  withoutCurrency(pattern: string): string {
    return pattern.replace(/[\s\u061c\u200e\u200f]*¤\s*/g, '');
  },

  /** Whether a letter or digit of the currency would touch the number, as in "USD1". */
  isAlphaNextToNumber(pattern: string, currency: string): boolean {
    return (
      (/¤[#0]/.test(pattern) && /[\p{L}\d]$/u.test(currency)) ||
      (/[#0]¤/.test(pattern) && /^[\p{L}\d]/u.test(currency))
    );
  },

  /**
   * The longest of the known symbols that the text contains. In another letter case it counts only
   * as long as no other of its length does. Part of a word is no symbol: the "R" of "EUR" is no
   * rand.
   */
  findCurrencySymbol(
    text: string,
    symbols: Record<string, string | undefined>,
    isCaseInsensitive = false,
  ): CurrencyMatch | undefined {
    const language = isCaseInsensitive ? getLanguage() : '';
    const upperCased = isCaseInsensitive ? text.toLocaleUpperCase(language) : '';
    let best: CurrencyMatch | undefined;
    let isExact = false;
    let isAmbiguous = false;

    for (const code in symbols) {
      const symbol = symbols[code] && FormatUtils.normalize(symbols[code]);
      const length = best?.symbol.length ?? 0;
      if (!symbol || symbol.length < length) {
        continue;
      }

      if (findWord(text, symbol) >= 0) {
        best = { code, recognizedCurrency: symbol, symbol };
        isExact = true;
        isAmbiguous = false;
        continue;
      }
      const index = isCaseInsensitive
        ? findWord(upperCased, symbol.toLocaleUpperCase(language))
        : -1;

      if (index >= 0 && symbol.length > length) {
        const recognizedCurrency = text.slice(index, index + symbol.length);
        best = { code, recognizedCurrency, symbol };
        isExact = false;
        isAmbiguous = false;
      } else if (index >= 0 && !isExact) {
        isAmbiguous = true;
      }
    }

    return isAmbiguous ? undefined : best;
  },

  /** Takes the currency out of a text; nothing if it is glued to the digits or parts them. */
  extractCurrency(request: CurrencyRequest): ExtractedCurrency | undefined {
    const { value, duplicatedSymbols } = request;
    const match =
      (request.customCurrenciesAvailable ? undefined : findEverydaySign(request)) ??
      currencyTexts.findCurrencySymbol(value, request.currencySymbols) ??
      currencyTexts.findCurrencySymbol(value, request.customCurrencyCodes, true) ??
      (request.customCurrenciesAvailable
        ? undefined
        : (findScaledCode(value, request.customCurrencyCodes) ?? findUnknownCode(value)));

    if (!match) {
      return { numberValue: value, duplicatedSymbolFound: false };
    }
    if (isGlued(value, match.recognizedCurrency) || partsDigits(value, match.recognizedCurrency)) {
      return undefined;
    }
    // "Rs.500" is no half rupee: the point belongs to the word
    const isWord = match.symbol !== match.code && /\p{L}$/u.test(match.recognizedCurrency);
    const withPoint = `${match.recognizedCurrency}.`;
    const numberValue = value.replace(
      isWord && value.includes(withPoint) ? withPoint : match.recognizedCurrency,
      '',
    );
    // the code of a currency means that one, though in Chinese "ILS" is also the sign of its forerunner
    const isCode =
      !request.customCurrenciesAvailable && match.symbol in request.customCurrencyCodes;

    if (duplicatedSymbols?.[match.symbol]) {
      Log.error(
        `The parsed currency symbol '${match.symbol}' is defined multiple times in custom currencies.Therefore the result is not distinct.`,
      );
      return { numberValue, duplicatedSymbolFound: true };
    }
    const currencyCode = isCode ? match.symbol : match.code;
    return { numberValue, currencyCode, duplicatedSymbolFound: false };
  },
};

/**
 * What people type for their money where the locale data has something else: the Swiss have EUR for
 * euros there, and the Russians "р." for a rouble that ended in 1998. Words of three letters would pass
 * for codes. Neighbours may have the same word.
 */
const EVERYDAY_SIGNS = {
  '€': ['EUR'],
  円: ['JPY'],
  원: ['KRW'],
  'Р.': ['BYN', 'RUB'],
  ГРН: ['UAH'],
  'ש"ח': ['ILS'],
  Đ: ['VND'],
  TL: ['TRY'],
  DHS: ['AED'],
  DIN: ['RSD'],
  LEI: ['MDL', 'RON'],
  LEU: ['MDL', 'RON'],
  NIS: ['ILS'],
  NTD: ['TWD'],
  NT$: ['TWD'],
  RMB: ['CNY'],
  RP: ['IDR'],
  WON: ['KRW'],
  YEN: ['JPY'],
};

/** Of several currencies it is the one in use, or that has a symbol here, else the last. */
function findEverydaySign({
  value: text,
  currencySymbols: symbols,
  usedCurrency = '',
}: CurrencyRequest): CurrencyMatch | undefined {
  const capitals = text.toUpperCase();
  for (const [sign, codes] of Object.entries(EVERYDAY_SIGNS)) {
    const index = findWord(capitals, sign);
    if (index >= 0) {
      const recognizedCurrency = text.slice(index, index + sign.length);
      const code = codes.includes(usedCurrency)
        ? usedCurrency
        : (codes.find((each) => symbols[each]) ?? codes.at(-1)!);
      return { code, recognizedCurrency, symbol: recognizedCurrency };
    }
  }
  return undefined;
}

/** A "T" isn't among them: "5 TEUR" are thousands in German, and trillions in English. */
const SCALED_CODE = /(?:^|\P{L})[KMkm]([A-Z]{3})$/u;

/** A code right behind the letter for thousands or millions, as in "5 MEUR". */
function findScaledCode(text: string, codes: Record<string, string>): CurrencyMatch | undefined {
  const code = SCALED_CODE.exec(text)?.[1];

  return code && code in codes ? { code, recognizedCurrency: code, symbol: code } : undefined;
}

/** Letters that are no part of a word: "5 Baht" are no five billion of an "AHT", and "SFr.50" no half "SFR". */
const CODE = /^([a-z]{3})(?![\p{L}.])|(?:^|\P{L})([a-z]{3})$/iu;

/** Three letters at the start or the end count as a code that the locale data doesn't know. */
function findUnknownCode(text: string): CurrencyMatch | undefined {
  const match = CODE.exec(text);
  const recognizedCurrency = match?.[1] ?? match?.[2];
  // codes know no language: for a Turkish user too, "iqd" is the dinar of Iraq, and no "İQD"
  const code = recognizedCurrency?.toUpperCase();

  return code ? { code, recognizedCurrency: recognizedCurrency!, symbol: code } : undefined;
}

/** A symbol with a digit at its edge must be set apart from the number. */
function isGlued(text: string, currency: string): boolean {
  const isApart = (neighbour: string) => /[\s-]/.test(neighbour);

  return (
    (/\d$/.test(currency) && text.startsWith(currency) && !isApart(text.charAt(currency.length))) ||
    (/^\d/.test(currency) &&
      text.endsWith(currency) &&
      !isApart(text.charAt(text.indexOf(currency) - 1)))
  );
}

/** In French, "5€50" are five euros and fifty cents: without the sign it would be 550. */
function partsDigits(text: string, currency: string): boolean {
  const start = text.indexOf(currency);

  return /\d/.test(text.slice(0, start)) && /\d/.test(text.slice(start + currency.length));
}

/** The first place of a symbol where its letters don't go on in a longer word. */
function findWord(text: string, symbol: string): number {
  const isJoined = (a: string, b: string) => CASED_LETTER.test(a) && CASED_LETTER.test(b);
  let index = text.indexOf(symbol);

  while (
    index >= 0 &&
    (isJoined(text.charAt(index - 1), symbol[0]!) ||
      isJoined(symbol.at(-1)!, text.charAt(index + symbol.length)))
  ) {
    index = text.indexOf(symbol, index + 1);
  }
  return index;
}

/** Scripts without letter case write words without spaces between them. */
const CASED_LETTER = /[\p{Lu}\p{Ll}\p{Lt}]/u;

function getLanguage(): string {
  return Localization.getLanguageTag().toString();
}

export default currencyTexts;
