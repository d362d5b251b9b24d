/** The symbols of numbers: those that format codes are written with, or those that are shown. */
export class NumericLocaleInfo {
  readonly _thousandsSeparator: string;
  readonly _decimalSeparator: string;
  readonly _currencySymbol: string;
  readonly _minusSign: string;
  readonly _groupSize: number;

  constructor(
    thousands?: string | null,
    decimal?: string | null,
    currency?: string | null,
    minus?: string | null,
    groupSize?: number | null,
  ) {
    this._thousandsSeparator = thousands || ',';
    this._decimalSeparator = decimal || '.';
    this._currencySymbol = currency || '';
    this._minusSign = minus || '-';
    this._groupSize = groupSize || 3;
  }

  thousandsSeparator(): string {
    return this._thousandsSeparator;
  }

  decimalSeparator(): string {
    return this._decimalSeparator;
  }

  currencySymbol(): string {
    return this._currencySymbol;
  }

  minusSign(): string {
    return this._minusSign;
  }

  /** How many digits are in a group before the last one, which always has three. */
  groupSize(): number {
    return this._groupSize;
  }
}

export default NumericLocaleInfo;
