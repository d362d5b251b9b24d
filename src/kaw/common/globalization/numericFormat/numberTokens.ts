import type { NumericLocaleInfo } from '../defaultFormat/NumericLocaleInfo.ts';
import decimalDigits from './decimalDigits.ts';
import type { FNumber } from './FNumber.ts';
import Helper from './Helper.ts';

/** The tokens of numeric sections. */

export interface NumberToken {
  /** What it shows; a digit placeholder only where the number has no digit for it. */
  readonly display: string;
  /**
   * Reads the rest of the section's code, which begins with the token, and answers how many
   * characters it takes: as a negative number for a token that holds no digit, 0 for none.
   */
  parse(section: FNumber, text: string): number;
}

export type ExponentToken = InstanceType<typeof FExponent>;

export type NumberTokenClass = new (
  parseInfo: NumericLocaleInfo,
  displayInfo: NumericLocaleInfo,
) => NumberToken;

/** It takes the thousands separators behind it, which either group the digits or divide the number. */
abstract class Placeholder implements NumberToken {
  abstract readonly display: string;
  private readonly _separator: string;

  constructor(parseInfo: NumericLocaleInfo) {
    this._separator = parseInfo.thousandsSeparator();
  }

  parse(section: FNumber, text: string): number {
    let count = 0;
    let length = 1;
    for (; Helper.isThousandsSeparator(text, length, this._separator); count++) {
      length += this._separator.length;
    }

    if (this.groups(count, text[length])) {
      section.bcomma = true;
    } else if (count > 0) {
      section.scale /= count === 1 ? 1e3 : 1e6;
    }
    return length;
  }

  protected groups(separators: number, next: string | undefined): boolean {
    return separators === 1 && Helper.isPlaceholder(next);
  }
}

/** "0" */
class FNum0 extends Placeholder {
  readonly display = '0';
}

/** "#" */
class FNumS extends Placeholder {
  readonly display = '';
}

/** "?" */
class FNumQ extends Placeholder {
  readonly display = ' ';

  protected override groups(separators: number, next: string | undefined): boolean {
    return separators > 1 || super.groups(separators, next);
  }
}

/** The decimal separator, which is a token only before a placeholder or at the end. */
class FPeriod implements NumberToken {
  readonly display: string;

  constructor(_parseInfo: NumericLocaleInfo, displayInfo: NumericLocaleInfo) {
    this.display = displayInfo.decimalSeparator();
  }

  parse(section: FNumber, text: string): number {
    if (text.length > 1 && !Helper.isPlaceholder(text[1])) {
      return 0;
    }
    if (section.period < 0) {
      section.period = section.mask.length;
    }
    return -1;
  }
}

/** "%" */
class FNumP implements NumberToken {
  readonly display = '%';

  parse(section: FNumber): number {
    section.scale *= 100;
    return -1;
  }
}

/** "E+00": the power of ten by which the digits before it are to be multiplied. */
class FExponent implements NumberToken {
  display = '';
  private _width = 0;
  private _plusSign = '';
  private readonly _minusSign: string;

  constructor(_parseInfo: NumericLocaleInfo, displayInfo: NumericLocaleInfo) {
    this._minusSign = displayInfo.minusSign();
  }

  parse(section: FNumber, text: string): number {
    const [code, sign, digits] = /^e([+-])([0#?]+)/i.exec(text) ?? [''];
    if (code) {
      this._width = digits.length;
      this._plusSign = sign.replace('-', '');
      section.exponent = this;
    }
    return 0 - code.length;
  }

  /** Shows the power of a value and answers the rest, which has up to so many digits before the point. */
  extract(value: number, digits: number, decimals: number): number {
    const [mantissa, power] = value.toExponential().split('e');
    let exponent = Math.floor(Number(power) / digits) * digits;
    let rest = Number(`${mantissa}e${Number(power) - exponent}`);
    if (Math.abs(decimalDigits.round(rest, decimals)) >= 10 ** digits) {
      rest /= 10 ** digits;
      exponent += digits;
    }

    const sign = exponent < 0 ? this._minusSign : this._plusSign;
    this.display = `E${sign}${String(Math.abs(exponent)).padStart(this._width, '0')}`;
    return rest;
  }
}

/** The currency symbol. Its count is positive, and `currencyIndex` keeps it out of the digits. */
class FCurr implements NumberToken {
  readonly display: string;

  constructor(_parseInfo: NumericLocaleInfo, displayInfo: NumericLocaleInfo) {
    this.display = displayInfo.currencySymbol();
  }

  parse(section: FNumber): number {
    section.currencyIndex = section.mask.length;
    return 1;
  }
}

export default { FNum0, FNumS, FNumQ, FPeriod, FNumP, FExponent, FCurr };
