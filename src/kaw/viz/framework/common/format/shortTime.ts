import GlobalizationDateConstant from '../../../../common/globalization/GlobalizationDateConstant.ts';
import createDateInstance from '../util/createDateInstance.ts';
import FormatManager from './FormatManager.ts';

export type TimeUnitName = 'minute' | 'day' | 'month' | 'year';

/**
 * A time that is a value, down to the given unit, in the short form of the user's language. In another
 * order of day and month it would be read as another day.
 */
function shortTime(time: number, unit: TimeUnitName = 'minute'): string {
  const code = GlobalizationDateConstant.getShortFormat(unit);
  return String(FormatManager.format(createDateInstance(time), code));
}

export default shortTime;
