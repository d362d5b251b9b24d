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
  /** A day or a moment, as an ISO text. */
  startDate?: Bindable<DateValue>;
  /** The last day or moment. The start by default. */
  endDate?: Bindable<DateValue>;
  /** "Type01" to "Type20", which gives the colour that the legend explains. */
  type?: Bindable<string>;
}

export interface AppointmentSection extends DatesSection {
  /** The first line. */
  title?: Bindable<string>;
  /** The line below the title. */
  text?: Bindable<string>;
  /** The moment at which it ends; a day alone is the beginning of that day. The start by default. */
  endDate?: Bindable<DateValue>;
  /** Stands before the texts. */
  icon?: { src?: Bindable<string> };
  /** What a press does. */
  actions?: CardAction[];
}

export interface SpecialDateSection extends DatesSection {
  /** A second colour. */
  secondaryType?: Bindable<string>;
  /** A colour of its own, as CSS has it. */
  color?: Bindable<string>;
  /** Says what the day is. */
  tooltip?: Bindable<string>;
}

/** The `category` of its data entry says what it explains: "calendar", "appointment", or both. */
export interface LegendItemSection {
  /** What the colour means. */
  text?: Bindable<string>;
  /** "Type01" to "Type20". */
  type?: Bindable<string>;
}

export interface CalendarSection extends ContentSection {
  /** The appointments: where they are in the data, and what is shown of each. */
  item?: Repeated<AppointmentSection>;
  /** Days that have a colour. */
  specialDate?: Repeated<SpecialDateSection>;
  /** What the colours mean. */
  legendItem?: Repeated<LegendItemSection>;
  /** The day that is selected at first. */
  date?: Bindable<DateValue>;
  /** The number of appointments that a page shows of a day at most: 2 by default. An app gets all. */
  maxItems?: Bindable<number | string>;
  /** The number of entries that the legend shows at most. 2 by default. */
  maxLegendItems?: Bindable<number | string>;
  /** False by default. */
  use12HourFormat?: Bindable<boolean>;
  /** Stands below a day without appointments. */
  noItemsText?: Bindable<string>;
  /** What a press on "more" does, where a day has more than `maxItems`. */
  moreItems?: { actions?: CardAction[] };
  /** Which week of a year is its first. As the language has it by default. */
  calendarWeekNumbering?: Bindable<CalendarWeekNumbering>;
}
