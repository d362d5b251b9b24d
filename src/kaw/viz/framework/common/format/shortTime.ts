import GlobalizationDateConstant from '../../../../common/globalization/GlobalizationDateConstant.ts';
import createDateInstance from '../util/createDateInstance.ts';
import FormatManager from './FormatManager.ts';

export type TimeUnitName = 'minute' | 'day' | 'month' | 'year';

/** By these Arabic dates turn around; in charts that run from left to right "6/4/2026" becomes "62026/4/". */
const DIRECTION_MARKS = /[\u200e\u200f]/g;

/**
 * A time that is a value, down to the given unit, in the short form of the user's language. In another
 * order of day and month it would be read as another day.
 */
function shortTime(time: number, unit: TimeUnitName = 'minute'): string {
  const code = GlobalizationDateConstant.getShortFormat(unit);
  return String(FormatManager.format(createDateInstance(time), code)).replace(DIRECTION_MARKS, '');
}

export default shortTime;
