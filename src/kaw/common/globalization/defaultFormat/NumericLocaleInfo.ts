/** The symbols of numbers: those that format codes are written with, or those that are shown. */
export class NumericLocaleInfo {
  readonly _thousandsSeparator: string;
  readonly _decimalSeparator: string;
  readonly _currencySymbol: string;
  readonly _minusSign: string;

  constructor(
    thousands?: string | null,
    decimal?: string | null,
    currency?: string | null,
    minus?: string | null,
  ) {
    this._thousandsSeparator = thousands || ',';
    this._decimalSeparator = decimal || '.';
    this._currencySymbol = currency || '';
    this._minusSign = minus || '-';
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
}

export default NumericLocaleInfo;
