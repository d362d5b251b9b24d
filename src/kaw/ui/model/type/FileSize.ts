/*
 * Pairs two formats behind the one that NumericType expects, since sizes are written and read
 * differently: a FileSizeFormat writes the text, a float format reads it.
 */
import { declareClass } from '../../base/declareClass.ts';
import { FileSizeFormat } from '../../core/format/FileSizeFormat.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { ModelFormat, TypeOptions } from '../SimpleType.ts';
import { NumericType } from './NumericType.ts';

/** Sizes in bytes, shown with the unit that suits them. An input is a plain number of bytes. */
export class FileSizeType extends NumericType {
  static {
    declareClass(this, 'kaw.ui.model.type.FileSize');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'FileSize';
  }

  override _createFormat(options: TypeOptions): ModelFormat {
    const sizes = FileSizeFormat.getInstance(options);
    // Made without the options, which only shape how a size is written.
    const numbers = NumberFormat.getFloatInstance();
    return {
      format: (size) => sizes.format(size),
      parse: (text) => numbers.parse(text),
    };
  }

  /**
   * NumericType looks up this message when an input gives no number.
   */
  override _getInvalidKey(): string {
    return 'EnterNumber';
  }
}
export default FileSizeType;
