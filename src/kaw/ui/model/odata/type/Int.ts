/*
 * Holds what the small integer types share, while each subclass gives its limits through
 * `getRange`. NumberType drives formatting and parsing and calls the hooks overridden here.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';

/** The base of the integer types whose values fit into numbers. */
export abstract class Int extends NumberType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Int', { metadata: { abstract: true } });
  }

  /** The least and the greatest value of the type. */
  abstract getRange(): { minimum: number; maximum: number };

  override _createFormat(options: NumberFormatOptions): NumberFormat {
    return NumberFormat.getIntegerInstance(options);
  }

  override _getInvalidKey(): string {
    return 'EnterInt';
  }

  override _toPrecision(number: number): number {
    // Rounds down, not towards zero: 2.7 becomes 2, but -2.5 becomes -3.
    return Math.floor(number);
  }

  override validateValue(value: unknown): void {
    if (value === null && this.isNullable()) {
      return;
    }
    // Also refuses undefined, NaN, number texts and a null that isn't allowed.
    if (!Number.isInteger(value)) {
      throw new ValidateValueException(this._getMessage('EnterInt'));
    }
    const { minimum, maximum } = this.getRange();
    // Moves the value to the nearest end of the range, so any change means it lay outside. For 0
    // to 255, 300 gives 255 and the message names the maximum.
    const limit = Math.min(Math.max(value as number, minimum), maximum);

    if (limit !== value) {
      const key = limit === minimum ? 'EnterNumberMin' : 'EnterNumberMax';
      throw new ValidateValueException(this._getMessage(key, this.getFormat().format(limit)));
    }
  }
}
export default Int;
