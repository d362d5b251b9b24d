/*
 * Lets DateType work with a time of day by replacing its format factory, which serves both the
 * shown text and the model's text.
 */
import { declareClass } from '../../base/declareClass.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { DateType } from './Date.ts';

/** Dates with their time. */
export class DateTimeType extends DateType {
  static {
    declareClass(this, 'kaw.ui.model.type.DateTime');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'DateTime';
  }

  override _createFormat(options: TypeOptions): DateFormat {
    return DateFormat.getDateTimeInstance(options);
  }

  /**
   * Used only when `source` is given without a pattern; the model then holds texts like
   * "2024-03-05T14:30:00".
   */
  override _getSourcePattern(): string {
    return "yyyy-MM-dd'T'HH:mm:ss";
  }
}
export default DateTimeType;
