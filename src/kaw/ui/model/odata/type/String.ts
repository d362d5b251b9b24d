/*
 * Converts between the texts of a model property and what a control shows or enters. On the way to
 * the control, `formatValue` turns the text into the property's primitive type. On the way back,
 * `parseValue` yields a text or null, and `validateValue` checks that result against the
 * constraints, so an emptied field is judged by whether null is allowed.
 */
import { DataType } from '../../../base/DataType.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { FormatException } from '../../FormatException.ts';
import type { TypeOptions } from '../../SimpleType.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { ODataType } from './ODataType.ts';

const NAME = 'kaw.ui.model.odata.type.String';

/**
 * Edm.String. An empty input is no text, thus null, unless the format option `parseKeepsEmptyString` keeps
 * it. The constraint `maxLength` limits the text.
 */
export class EdmString extends ODataType {
  static {
    declareClass(this, NAME);
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this._setUp(formatOptions, constraints);
  }

  override formatValue(value: unknown, internalType: string): unknown {
    const target = this.getPrimitiveType(internalType);
    if (target === 'any') {
      return value;
    }
    if (value === null || value === undefined) {
      // an enumeration has no empty text: its properties have their default then
      return target === 'string' && !DataType.getType(internalType)?.isEnumType() ? '' : null;
    }
    if (target === 'string') {
      return String(value);
    }

    // Numeric texts can feed number properties, so "12.7" gives 12.7 for float and 12 for int. As
    // the rounding goes down, "-1.5" becomes -2.
    const number = Number(value);
    if ((target !== 'int' && target !== 'float') || Number.isNaN(number)) {
      throw new FormatException(`Don't know how to format ${NAME} to ${internalType}`);
    }
    return target === 'int' ? Math.floor(number) : number;
  }

  override parseValue(value: unknown): string | null {
    if (value === '' && this.oFormatOptions?.parseKeepsEmptyString) {
      return value;
    }
    return value === '' || value === null || value === undefined ? null : String(value);
  }

  override validateValue(value: unknown): void {
    const { maxLength } = this.oConstraints;
    if (value === null && this.isNullable()) {
      return;
    }
    // A null that isn't allowed ends here too, hence the message that asks for at least one
    // character. A kept empty string passes.
    if (typeof value !== 'string') {
      throw new ValidateValueException(this._getMessage('EnterTextMinLength', '1'));
    }
    // A missing or zero `maxLength` sets no limit.
    if (maxLength && value.length > maxLength) {
      throw new ValidateValueException(this._getMessage('EnterTextMaxLength', String(maxLength)));
    }
  }
}
export default EdmString;
