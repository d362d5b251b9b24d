import CalendarUtils, {
  type CalendarWeek,
  type WeekRules,
} from '../../../../../ui/core/date/CalendarUtils.ts';
import gregorianReckoning from '../../../../../ui/core/date/gregorianReckoning.ts';
import globalSettings from '../../../core/globalSettings.ts';
import type { FiscalSettings } from '../fiscal/fiscalSettings.ts';

/** The entry `week` of the property "timeAxis.levelConfig". */
export interface WeekConfig {
  /** With "Gregorian" in it, weeks follow the two numbers below. */
  type?: string;
  region?: string;
  /** From 1 for Monday to 7 for Sunday, the default. */
  firstDayOfWeek?: number;
  /** How many days of the new year its first week has at least; 1 by default. */
  minDays?: number;
}

const ISO_RULES: WeekRules = { firstDayOfWeek: 1, minimalDaysInFirstWeek: 4, split: false };

/** One way to count weeks, over days since 1970. Weeks are numbered from 1. */
export class Weeks {
  private readonly rules: WeekRules;

  /**
   * The framework's numbering where the engine was given the framework's dates; else the week
   * configuration, which the chart's properties may supply; else ISO 8601. All weeks have seven days:
   * beside one that the new year cuts short, columns would overlap.
   */
  static inForce(config?: WeekConfig | null, settings?: FiscalSettings): Weeks {
    if (globalSettings.get('ZT5Date') && globalSettings.get('UniversalDate')) {
      return new Weeks({ ...CalendarUtils.getWeekRules(), split: false });
    }

    const { type, firstDayOfWeek = 7, minDays = 1 } = config ?? readConfig(settings) ?? {};
    if (typeof type !== 'string' || !type.includes('Gregorian')) {
      return Weeks.iso();
    }
    return new Weeks({
      firstDayOfWeek: [1, 2, 3, 4, 5, 6].includes(firstDayOfWeek) ? firstDayOfWeek : 0,
      minimalDaysInFirstWeek: minDays,
      split: false,
    });
  }

  static iso(): Weeks {
    return new Weeks(ISO_RULES);
  }

  private constructor(rules: WeekRules) {
    this.rules = rules;
  }

  numberOf(day: number): number {
    return Number.isFinite(day) ? this.weekOf(day).week + 1 : Number.NaN;
  }

  /** The year among whose weeks a day's week is counted. */
  yearOf(day: number): number {
    return this.weekOf(day).year;
  }

  /** The first day of the week that holds a day. */
  startOf(day: number): number {
    return CalendarUtils.getFirstDay(gregorianReckoning, this.weekOf(day), this.rules);
  }

  firstDay(year: number, week: number): number {
    return Number.isFinite(year)
      ? CalendarUtils.getFirstDay(gregorianReckoning, { year, week: week - 1 }, this.rules)
      : Number.NaN;
  }

  countIn(year: number): number {
    return this.numberOf(this.firstDay(year + 1, 1) - 1);
  }

  private weekOf(day: number): CalendarWeek {
    return CalendarUtils.getWeek(gregorianReckoning, gregorianReckoning.fromDays(day), this.rules);
  }
}

function readConfig(settings: FiscalSettings): WeekConfig | undefined {
  return settings && 'get' in settings
    ? settings.get<{ week?: WeekConfig } | undefined>('timeAxis.levelConfig')?.week
    : undefined;
}

export default Weeks;
