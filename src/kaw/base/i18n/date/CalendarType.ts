import EnumRegistry from '../../EnumRegistry.ts';
import enumOf from '../../util/enumOf.ts';

/** The calendars in which dates can be reckoned, shown and entered. */
const CalendarType = enumOf('Gregorian', 'Islamic', 'Japanese', 'Persian', 'Buddhist');

type CalendarType = keyof typeof CalendarType;

EnumRegistry.register('kaw.base.i18n.date.CalendarType', CalendarType);

export type { CalendarType };
export default CalendarType;
