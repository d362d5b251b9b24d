/*
 * Passes GUID texts between model and control without changing their case or form. Parsing only
 * trims, so a malformed text gets through it and is stopped by `validateValue` alone.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { FormatException } from '../../FormatException.ts';
import type { TypeOptions } from '../../SimpleType.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { ODataType } from './ODataType.ts';

const NAME = 'kaw.ui.model.odata.type.Guid';
/**
 * Groups of 8, 4, 4, 4 and 12 hexadecimal digits in either case; braces or missing hyphens don't
 * match.
 */
const GUID = /^[\dA-F]{8}(?:-[\dA-F]{4}){3}-[\dA-F]{12}$/i;
const EXAMPLE = '01234567-89AB-CDEF-0123-456789ABCDEF';

/** Edm.Guid; the model holds texts. */
export class Guid extends ODataType {
  static {
    declareClass(this, NAME);
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this._setUp(formatOptions, constraints);
  }

  override formatValue(value: unknown, internalType: string): unknown {
    const target = this.getPrimitiveType(internalType);
    if (target !== 'any' && target !== 'string') {
      throw new FormatException(`Don't know how to format ${NAME} to ${internalType}`);
    }
    return value ?? null;
  }

  override parseValue(value: unknown): string | null {
    // Blanks alone count as empty: "  " is trimmed to an empty text and becomes null, which
    // `nullable` then allows or not.
    return value === null || value === undefined ? null : String(value).trim() || null;
  }

  override validateValue(value: unknown): void {
    if (value === null ? !this.isNullable() : typeof value !== 'string' || !GUID.test(value)) {
      throw new ValidateValueException(this._getMessage('EnterLike', EXAMPLE));
    }
  }
}
export default Guid;
