import { DefaultBooleanFormatLocaleFactory } from '../defaultFormat/DefaultBooleanFormatLocaleFactory.ts';
import BooleanUtil from '../utils/BooleanUtil.ts';
import { FT } from './FT.ts';

/** The format that shows true and false in the words of the present locale. */
export class FTBoolean extends FT {
  /** Its one code; with any other it shows all values as plain text. */
  static readonly BOOLEAN_TOKEN = 'KAW_DEFAULT_BOOLEAN_FORMAT';

  override parse(code: string): this {
    this._isParsedSuccess = code === FTBoolean.BOOLEAN_TOKEN;
    return this;
  }

  override display(value: unknown): string {
    const text = String(value);
    if (!this._isParsedSuccess || !BooleanUtil.isBooleanValue(value)) {
      return text;
    }
    const words = DefaultBooleanFormatLocaleFactory.getInstance().getBooleanDisplayLocaleInfo();
    return (text.toLowerCase() === 'true' ? words.trueString() : words.falseString()) ?? text;
  }
}

export default FTBoolean;
