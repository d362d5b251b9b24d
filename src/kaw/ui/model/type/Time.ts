/*
 * Handles times of the day by giving DateType a time formatter and a source pattern of its own,
 * and by rewriting an end-of-day entry before the inherited parsing sees it.
 */
import { declareClass } from '../../base/declareClass.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import type { ModelData } from '../Model.ts';
import type { ControlValue, TypeOptions } from '../SimpleType.ts';
import { DateType } from './Date.ts';

/** The end of the day. */
const LAST_MIDNIGHT = /^24(?=\D?00(\D?00)?$)/;

/** Times of the day. */
export class TimeType extends DateType {
  static {
    declareClass(this, 'kaw.ui.model.type.Time');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Time';
  }

  override _createFormat(options: TypeOptions): DateFormat {
    return DateFormat.getTimeInstance(options);
  }

  override _getSourcePattern(): string {
    return 'HH:mm:ss';
  }

  /** A time has no day to end with, so 24:00 is 00:00. */
  override parseValue(value: ControlValue, internalType: string): ModelData {
    // "24:00" becomes "00:00" and "2400" becomes "0000", but "24:30" stays as typed, because the
    // lookahead accepts nothing but zeros up to the end.
    const text = typeof value === 'string' ? value.trim().replace(LAST_MIDNIGHT, '00') : value;
    return super.parseValue(text, internalType);
  }
}
export default TimeType;
