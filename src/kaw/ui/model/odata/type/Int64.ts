/*
 * Keeps 64-bit integers as texts all the way between model and control, since numbers are exact
 * only up to 9007199254740991. It therefore replaces the number-based `formatValue` and
 * `parseValue` of its base. `_checkRange` compares by BigInt and serves both sides: validation
 * with the full range, and formatting to a number with the smaller one.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { FormatException } from '../../FormatException.ts';
import type { ControlValue } from '../../SimpleType.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';

type Range = [minimum: string, maximum: string];

const INT64: Range = ['-9223372036854775808', '9223372036854775807'];
const SAFE_INTEGER: Range = ['-9007199254740991', '9007199254740991'];

/** Edm.Int64; the model holds decimal texts, as a number has not enough digits. */
export class Int64 extends NumberType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Int64');
  }

  override _createFormat(options: NumberFormatOptions): NumberFormat {
    return NumberFormat.getIntegerInstance({ ...options, parseAsString: true });
  }

  override _getInvalidKey(): string {
    return 'EnterInt';
  }

  override formatValue(value: unknown, internalType: string): unknown {
    if (value === null || value === undefined) {
      return null;
    }

    switch (this.getPrimitiveType(internalType)) {
      case 'any':
        return value;
      case 'int':
      case 'float': {
        // Beyond this range the conversion would silently change the value: 9007199254740993 would
        // become 9007199254740992. An exception is raised instead.
        const message = this._checkRange(String(value), SAFE_INTEGER);
        if (message) {
          throw new FormatException(message);
        }
        return Number(value);
      }
      case 'string':
        return this.getFormat().format(String(value));
      default:
        throw this._cannotFormatTo(internalType);
    }
  }

  override parseValue(value: ControlValue, internalType: string): string | null {
    const emptyValue = this.getEmptyValue(value);
    if (emptyValue !== undefined) {
      // Called without `isNumeric`, `getEmptyValue` gives the text '0' and not the number, as the
      // model holds texts.
      return emptyValue as '0' | null;
    }

    switch (this.getPrimitiveType(internalType)) {
      case 'string':
        return this._parseText(value);
      case 'int':
      case 'float':
        // Writes a number from the control in the model's form. Grouping or a minus sign of the
        // language would fail the pattern in `_checkRange`.
        return NumberFormat.getIntegerInstance({
          maxIntegerDigits: Infinity,
          groupingEnabled: false,
          minusSign: '-',
        }).format(value);
      default:
        throw this._cannotParseFrom(internalType);
    }
  }

  override validateValue(value: unknown): void {
    if (value === null && this.isNullable()) {
      return;
    }
    // A number is refused here even if it is whole, though `formatValue` accepts it.
    const message =
      typeof value === 'string' ? this._checkRange(value, INT64) : this._getMessage('EnterInt');
    if (message) {
      throw new ValidateValueException(message);
    }
  }

  /** A message if a text is no integer or lies outside a range. */
  private _checkRange(value: string, [minimum, maximum]: Range): string | undefined {
    if (!/^[-+]?\d+$/.test(value)) {
      return this._getMessage('EnterInt');
    }
    // BigInt can't read a leading plus, which the pattern above allows, and would throw on "+5".
    const number = BigInt(value.replace('+', ''));
    const format = this.getFormat();

    if (number < BigInt(minimum)) {
      return this._getMessage('EnterNumberMin', format.format(minimum));
    }
    return number > BigInt(maximum)
      ? this._getMessage('EnterNumberMax', format.format(maximum))
      : undefined;
  }
}
export default Int64;
