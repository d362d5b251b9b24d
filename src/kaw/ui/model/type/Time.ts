import { declareClass } from '../../base/declareClass.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { DateType } from './Date.ts';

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
}
export default TimeType;
