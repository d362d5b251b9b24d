import GlobalizationDateConstant from '../../../../../common/globalization/GlobalizationDateConstant.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import LevelTexts from './LevelTexts.ts';
import type { LabelItem, LevelText, LevelUnit, TimeAxisContext } from './types.ts';

const DECEMBER = 11;
const LANGUAGES_WITH_DAY_SUFFIX = /^(zh|ja|ko)/;

/** How each level of the calendar is written where the settings name no format. */
const calendarFormats = {
  second: (item, context) =>
    inPattern(item, LevelTexts.shouldUseShortFormat(item, context) ? "ss''" : 'hh:mm:ss', context),

  minute: (item, context) => inPattern(item, 'hh:mm', context),

  /** "Dez. 25" would be December 2025 to a German: the day stands where the language has it. */
  day: (item, context) =>
    LevelTexts.shouldUseShortFormat(item, context)
      ? inPattern(item, 'd', context)
      : inPattern(
          item,
          `MMM d${daySuffix()}`,
          context,
          GlobalizationDateConstant.getMonthDayFormat() ?? undefined,
        ),

  week({ value }, context) {
    const { week, month, year } = weekOf(value, context);
    const isNextYears = month === DECEMBER && week === 1 && beginsWeekOneInJanuary(context);
    const shown = isNextYears ? newYearsDay(year + 1, context.utc) : value;

    return {
      text: LevelTexts.format(shown, 'Week', context) ?? `W${month === 0 && week >= 52 ? 1 : week}`,
    };
  },

  month: (item, context) => inPattern(item, 'MMM', context),

  quarter: ({ value }, context) => ({
    text:
      LevelTexts.format(value, 'Quarter', context) ??
      `Q${Math.floor(monthOf(value, context) / 3) + 1}`,
  }),

  halfYear: ({ value }, context) => ({ text: monthOf(value, context) < 6 ? 'H1' : 'H2' }),

  /**
   * Beside weeks it is the year to which the week belongs. Alone it names a whole Gregorian year, most of
   * which another calendar can count as the next one: 2027 is 1406 in Iran, though it begins in 1405.
   */
  year({ value, labelLevels }, context) {
    const given = labelLevels.includes('week') && LevelTexts.format(value, 'WeekYear', context);
    const shown = labelLevels[0] === 'year' ? middleOfYear(value, context) : value;
    const year = TimeUtil.getFullYear(TimeUtil.getUniversalDateInstance(shown), context.utc);
    if (given || !countsInWeeks(labelLevels, context)) {
      return { text: given || String(year) };
    }
    const { week, month } = weekOf(value, context);
    const shift = month === DECEMBER && week === 1 ? 1 : month === 0 && week >= 53 ? -1 : 0;

    return { text: String(year + shift) };
  },
} satisfies Record<string, LevelUnit['format']>;

function inPattern(
  { value }: LabelItem,
  format: string,
  context: TimeAxisContext,
  code?: string,
): LevelText {
  return { text: LevelTexts.format(value, format, context, code) ?? '', format };
}

/** A language whose texts are not loaded has the English word, which is no suffix. */
function daySuffix(): string {
  const suffix =
    LANGUAGES_WITH_DAY_SUFFIX.test(LangManager.current()) && LangManager.get('IDS_DAY');
  return suffix && !/[a-z]/i.test(suffix) ? suffix : '';
}

/** In the configured calendar. */
function monthOf(value: number, { utc }: TimeAxisContext): number {
  return TimeUtil.getMonth(TimeUtil.getUniversalDateInstance(value), utc);
}

function weekOf(value: number, { utc, weekConfig }: TimeAxisContext) {
  const { month, year } = TimeUtil.getTimeTable(value, utc);
  return { week: TimeUtil.getWeek(value, utc, weekConfig), month, year };
}

function beginsWeekOneInJanuary({ weekConfig }: TimeAxisContext): boolean {
  if (!TimeUtil.getZT5Date()) {
    return weekConfig?.type === 'Gregorian' && weekConfig.region === 'US';
  }
  const { Default, WesternTraditional } = TimeUtil.WEEK_NUMBER;
  const numbering = TimeUtil.getCalendarWeekNumbering();
  return numbering === Default || numbering === WesternTraditional;
}

function middleOfYear(value: number, { utc }: TimeAxisContext): number {
  const start = TimeUtil.truncate(value, 'year', utc) ?? value;
  return TimeUtil.getNperiodByTimeLevel('month', start, 6, utc) ?? value;
}

function newYearsDay(year: number, utc: boolean): number {
  return utc ? Date.UTC(year, 0, 1) : TimeUtil.createDateInstance(year, 0, 1).getTime();
}

function countsInWeeks(shown: readonly string[], { levels, weekConfig }: TimeAxisContext): boolean {
  return (
    ['week', 'day,week'].includes(shown.slice(0, -1).join()) ||
    (weekConfig?.type === 'Gregorian' && levels.includes('week'))
  );
}

export default calendarFormats;
