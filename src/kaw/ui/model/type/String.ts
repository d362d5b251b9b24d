/** Texts, which can also stand in a control as the number or truth value that they spell. */
import { declareClass } from '../../base/declareClass.ts';
import { FormatException } from '../FormatException.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { ControlValue } from '../SimpleType.ts';
import { SimpleType, type TypeOptions } from '../SimpleType.ts';

/** Constraints: minLength, maxLength, and search, a regular expression that must match. */
export class StringType extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.model.type.String');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'String';
  }

  /**
   * Null and undefined stay null; other values become text first and are then converted to the
   * primitive type asked for, and what doesn't fit ends in the FormatException.
   */
  override formatValue(value: unknown, internalType: string): ControlValue {
    if (value === null || value === undefined) {
      return null;
    }

    const text = String(value);
    switch (this.getPrimitiveType(internalType)) {
      case 'any':
      case 'string':
        return text;
      case 'int':
      case 'float':
        // Blank text is kept out because Number('') is 0 and would show as a number. "12.5" gives
        // 12.5 even for int, since nothing is rounded here.
        if (text.trim() !== '' && !Number.isNaN(Number(text))) {
          return Number(text);
        }
        break;
      case 'boolean':
        // The empty alternative lets '' through as false; "x" and "X" both give true, while "yes"
        // leaves the switch and throws.
        if (/^(true|X|false|)$/i.test(text)) {
          return /^(true|X)$/i.test(text);
        }
        break;
    }
    throw new FormatException(`"${text}" cannot be shown as ${internalType}`);
  }

  override parseValue(value: unknown, internalType: string): string | null {
    if (value === null || value === undefined) {
      return null;
    }
    if (
      !['any', 'string', 'int', 'float', 'boolean'].includes(this.getPrimitiveType(internalType))
    ) {
      throw new ParseValueException(`${internalType} cannot be read as a text`);
    }
    return String(value);
  }

  /**
   * Null counts as empty text, so a minLength of 1 rejects it. Broken constraints are collected
   * under their names first, so that _raiseViolations gets them together.
   */
  override validateValue(value: string | null): void {
    const { minLength = 0, maxLength = Number.POSITIVE_INFINITY, search } = this.oConstraints;
    const text = value ?? '';
    const messages: Record<string, string> = {};

    if (text.length < minLength) {
      messages.minLength = this._getMessage('EnterTextMinLength', String(minLength));
    }
    if (text.length > maxLength) {
      messages.maxLength = this._getMessage('EnterTextMaxLength', String(maxLength));
    }
    // A match anywhere in the text is enough unless the expression has anchors. String.search
    // ignores lastIndex, so a g flag doesn't change the answer between calls.
    if (search && text.search(search) < 0) {
      messages.search = this._getMessage('EnterTextLike');
    }
    this._raiseViolations(messages);
  }
}
export default StringType;
