/*
 * Serves bindings that only read: a value reaches a property of type "any" as it is, and every
 * other target is refused. Parsing and validating throw for any input, null included, each with
 * the exception class of its step, so nothing can be written back through this type.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { FormatException } from '../../FormatException.ts';
import { ParseValueException } from '../../ParseValueException.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { ODataType } from './ODataType.ts';

const NAME = 'kaw.ui.model.odata.type.Raw';

/** Passes model values through unchanged, to properties that take any value. */
export class Raw extends ODataType {
  static {
    declareClass(this, NAME);
  }

  override formatValue<T>(value: T, internalType: string): T {
    if (this.getPrimitiveType(internalType) !== 'any') {
      throw new FormatException(`Type '${NAME}' does not support formatting`);
    }
    return value;
  }

  override parseValue(): never {
    throw new ParseValueException(`Type '${NAME}' does not support parsing`);
  }

  override validateValue(): never {
    throw new ValidateValueException(`Type '${NAME}' does not support validating`);
  }
}
export default Raw;
