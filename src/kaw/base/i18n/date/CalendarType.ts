import EnumRegistry from '../../EnumRegistry.ts';

/** The calendars in which dates can be reckoned, shown and entered. */
const CalendarType = {
  Gregorian: 'Gregorian',
  Islamic: 'Islamic',
  Japanese: 'Japanese',
  Persian: 'Persian',
  Buddhist: 'Buddhist',
} as const;

type CalendarType = keyof typeof CalendarType;

EnumRegistry.register('kaw.base.i18n.date.CalendarType', CalendarType);

export type { CalendarType };
export default CalendarType;
