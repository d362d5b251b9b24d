import EnumRegistry from '../../EnumRegistry.ts';

/** The ways to count calendar weeks. `Default` leaves it to the locale. */
const values = {
  Default: 'Default',
  /** Weeks begin on Monday; the first one has at least four days in the year. */
  ISO_8601: 'ISO_8601',
  /** Weeks begin on Saturday; the first one contains 1 January. */
  MiddleEastern: 'MiddleEastern',
  /** Weeks begin on Sunday; the first one contains 1 January. */
  WesternTraditional: 'WesternTraditional',
} as const;

type CalendarWeekNumbering = keyof typeof values;

export interface WeekConfiguration {
  /** 0 is Sunday. */
  readonly firstDayOfWeek: number;
  readonly minimalDaysInFirstWeek: number;
}

const weekConfigurations = new Map<unknown, WeekConfiguration>([
  [values.ISO_8601, { firstDayOfWeek: 1, minimalDaysInFirstWeek: 4 }],
  [values.MiddleEastern, { firstDayOfWeek: 6, minimalDaysInFirstWeek: 1 }],
  [values.WesternTraditional, { firstDayOfWeek: 0, minimalDaysInFirstWeek: 1 }],
]);

interface WeekConfigurationAccess {
  /** The week rules of a numbering; nothing for `Default`, whose rules are those of the locale. */
  getWeekConfigurationValues(numbering?: string | null): WeekConfiguration | undefined;
}

// not enumerable: who lists the values of the enumeration sees the four names only
const CalendarWeekNumbering = Object.defineProperty(values, 'getWeekConfigurationValues', {
  value: (numbering?: string | null) => weekConfigurations.get(numbering),
}) as typeof values & WeekConfigurationAccess;

EnumRegistry.register('kaw.base.i18n.date.CalendarWeekNumbering', CalendarWeekNumbering);

export type { CalendarWeekNumbering };
export default CalendarWeekNumbering;
