/*
 * Passes truth values between model and control, as they are or as the texts "true" and "false",
 * which don't follow the user's language. What formatValue writes, parseValue reads back.
 */
import { declareClass } from '../../base/declareClass.ts';
import { FormatException } from '../FormatException.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { ControlValue } from '../SimpleType.ts';
import { SimpleType, type TypeOptions } from '../SimpleType.ts';

/** Truth values. */
export class BooleanType extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.model.type.Boolean');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Boolean';
  }

  override formatValue(value: unknown, internalType: string): ControlValue {
    if (value === null || value === undefined) {
      return null;
    }
    switch (this.getPrimitiveType(internalType)) {
      case 'any':
      case 'boolean':
        return value;
      case 'string':
        return String(value);
      default:
        throw new FormatException(`A truth value cannot be shown as ${internalType}`);
    }
  }

  /**
   * Null and undefined both become null, while an empty text means false. Case doesn't matter, so
   * "X" and "TRUE" give true; other texts, such as "yes", are refused, and so is a number where
   * the control's type is not a string.
   */
  override parseValue(value: unknown, internalType: string): boolean | null {
    if (value === null || value === undefined || typeof value === 'boolean') {
      return value ?? null;
    }
    if (this.getPrimitiveType(internalType) === 'string') {
      switch (String(value).toLowerCase()) {
        case 'true':
        case 'x':
          return true;
        case 'false':
        case '':
          return false;
      }
    }
    throw new ParseValueException(this._getMessage('EnterBoolean'));
  }

  override validateValue(): void {}
}
export default BooleanType;
