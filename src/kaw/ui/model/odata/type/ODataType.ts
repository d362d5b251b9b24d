import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { SimpleType, type TypeOptions } from '../../SimpleType.ts';

/**
 * The base of the types for values of the OData entity data model. Options and constraints are fixed
 * at construction: a concrete type passes them to `_setUp` there.
 */
export abstract class ODataType extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.ODataType', { metadata: { abstract: true } });
  }

  /** The format that writes the values, made when it is first needed. */
  declare oFormat: object | null;

  /** Types with a format make it here. */
  getFormat?(): object;

  override getName(): string {
    return this.getMetadata().getName();
  }

  override setConstraints(): void {}

  override setFormatOptions(): void {}

  _setUp(formatOptions?: TypeOptions, constraints: TypeOptions = {}): void {
    this.oFormatOptions = formatOptions!;
    this.oConstraints = constraints;
    this.checkParseEmptyValueToZero();
  }

  isNullable(): boolean {
    return this.oConstraints.nullable !== false;
  }

  checkParseEmptyValueToZero(): void {
    if (this.oFormatOptions?.parseEmptyValueToZero && this.isNullable()) {
      Log.warning(
        'The parseEmptyValueToZero format option is ignored as the nullable constraint is not false.',
        undefined,
        this.getName(),
      );
    }
  }

  /** The model value of an empty input, null or zero; undefined for an input that is not empty. */
  getEmptyValue(value: unknown, isNumeric?: boolean): null | 0 | '0' | undefined {
    if (value !== null && value !== '') {
      return undefined;
    }
    if (this.oFormatOptions?.parseEmptyValueToZero && !this.isNullable()) {
      return isNumeric ? 0 : '0';
    }
    return null;
  }

  /** That of the format, where it has one. */
  override getPlaceholderText(): string {
    const format = this.getFormat?.() as { getPlaceholderText?(): string } | undefined;

    return format?.getPlaceholderText?.() as string;
  }
}
export default ODataType;
