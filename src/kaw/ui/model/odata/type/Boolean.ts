/*
 * Hands formatting and parsing to a plain BooleanType kept in `_texts`, and adds what a nullable
 * value needs. An empty input becomes null before that type sees it, and `validateValue` then
 * decides whether null may stand.
 */
import { declareClass } from '../../../base/declareClass.ts';
import type { TypeOptions } from '../../SimpleType.ts';
import { BooleanType } from '../../type/Boolean.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { ODataType } from './ODataType.ts';

/** Edm.Boolean; shown and read as all truth values are. */
export class EdmBoolean extends ODataType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Boolean');
  }

  declare _texts: BooleanType;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this._texts = new BooleanType();
    this._setUp(formatOptions, constraints);
  }

  override formatValue(value: unknown, internalType: string): unknown {
    return this._texts.formatValue(value, internalType);
  }

  override parseValue(value: unknown, internalType: string): boolean | null {
    return value === '' ? null : this._texts.parseValue(value, internalType);
  }

  override validateValue(value: unknown): void {
    // Null passes unless `nullable` is false. Anything else must be a real boolean, so undefined
    // and the text "true" are both refused.
    if (value === null ? !this.isNullable() : typeof value !== 'boolean') {
      throw new ValidateValueException(this._getMessage('EnterBoolean'));
    }
  }
}
export default EdmBoolean;
