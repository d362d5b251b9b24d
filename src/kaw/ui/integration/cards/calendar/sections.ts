/** The content section of calendar cards. */
import type { CalendarWeekNumbering } from '../../../../base/i18n/date/CalendarWeekNumbering.ts';
import type { Bindable, CardAction, ContentSection } from '../../manifest.ts';

/** An ISO text, "/Date(…)/", or milliseconds. */
export type DateValue = string | number | Date;

/** One for each entry of the list at the path. */
export interface Repeated<Template> {
  path?: string;
  template?: Template;
}

export interface DatesSection {
  startDate?: Bindable<DateValue>;
  endDate?: Bindable<DateValue>;
  type?: Bindable<string>;
}

export interface AppointmentSection extends DatesSection {
  title?: Bindable<string>;
  text?: Bindable<string>;
  icon?: { src?: Bindable<string> };
  actions?: CardAction[];
}

export interface SpecialDateSection extends DatesSection {
  secondaryType?: Bindable<string>;
  color?: Bindable<string>;
  tooltip?: Bindable<string>;
}

/** The `category` of its data entry says what it explains: "calendar", "appointment", or both. */
export interface LegendItemSection {
  text?: Bindable<string>;
  type?: Bindable<string>;
}

export interface CalendarSection extends ContentSection {
  item?: Repeated<AppointmentSection>;
  specialDate?: Repeated<SpecialDateSection>;
  legendItem?: Repeated<LegendItemSection>;
  /** The day that is selected at first. */
  date?: Bindable<DateValue>;
  maxLegendItems?: Bindable<number | string>;
  use12HourFormat?: Bindable<boolean>;
  noItemsText?: Bindable<string>;
  moreItems?: { actions?: CardAction[] };
  calendarWeekNumbering?: Bindable<CalendarWeekNumbering>;
}
