/** The steps of a month's renderer that write one day. */
import type CalendarType from '../../../../base/i18n/date/CalendarType.ts';
import type { DateFormat } from '../../../core/format/DateFormat.ts';
import type { RendererInterface } from '../../../core/rendering/RendererInterface.ts';
import type { CalendarLegend } from '../../CalendarLegend.ts';
import CalendarLegendRenderer from '../../CalendarLegendRenderer.ts';
import { DayDate } from '../../DayDate.ts';
import type { SpecialDateItem } from '../../SpecialDateItem.ts';
import CalendarUtils from '../CalendarUtils.ts';
import type { Month } from '../Month.ts';
import type { DayType } from './dayMarks.ts';

type Text = string | null | undefined;

/** The only special dates that are marked. The colour is in lower case. */
export interface TypeFilter {
  type: string;
  color: Text;
}

/** What is the same for all days of one rendering. */
export interface DayHelper {
  /**
   * A day outside the month and year of this one gets the class for other months.
   */
  shown: DayDate;
  today: DayDate;
  todayText: string;
  /**
   * Weekday number as day.getDay() counts it, like weekendEnd, which may be the smaller of the
   * two.
   */
  weekendStart: number;
  weekendEnd: number;
  format: DateFormat;
  secondary: { type: CalendarType; format: DateFormat } | null;
  specialDates: SpecialDateItem[];
  legend: CalendarLegend | undefined;
  /**
   * While undefined, the first ordinary type of a day is marked whatever it is.
   */
  filter: TypeFilter | undefined;
}

/** By the state of selection. */
const SELECTION_CLASSES = [
  [],
  ['kawUiCalItemSel'],
  ['kawUiCalItemSel', 'kawUiCalItemSelStart'],
  ['kawUiCalItemSel', 'kawUiCalItemSelEnd'],
  ['kawUiCalItemSelBetween'],
  ['kawUiCalItemSel', 'kawUiCalItemSelStart', 'kawUiCalItemSelEnd'],
];

const dayCell = {
  // Classes and attributes go between openStart and openEnd. So writeTypes runs while the tag is
  // still open, and the colour it answers waits until the texts are written.
  renderDay(rm: RendererInterface, month: Month, day: DayDate, helper: DayHelper): void {
    // A day that the calendar cannot represent still takes up its cell, so the days after it stay
    // in their columns. It has no id and no key, and the month is not asked about it.
    if (!day.isSupported()) {
      rm.openStart('div').class('kawUiCalItem').class('kawUiCalItemOtherMonth');
      rm.class('kawUiCalItemDsbl').attr('role', 'gridcell').openEnd().close('div');
      return;
    }
    const state = month._checkDateSelected(day);
    const isEnabled = month._checkDateEnabled(day);
    // Holds at most one ordinary type and one "NonWorking" entry, in the order of the items.
    const types = month._getDateTypes(day, helper.specialDates);
    const key = day.toKey();

    rm.openStart('div', month.getId(key)).attr('data-kaw-day', key).attr('tabindex', '-1');
    rm.class('kawUiCalItem').class(isEnabled ? '' : 'kawUiCalItemDsbl');
    // The state is the index: 5, an interval of one day, gets both the start and the end class.
    for (const name of [...classesOf(day, helper), ...SELECTION_CLASSES[state]]) {
      rm.class(name);
    }
    const color = this.writeTypes(rm, types, helper.filter);
    rm.accessibilityState({
      role: 'gridcell',
      selected: state > 0,
      disabled: isEnabled ? null : true,
      label: labelOf(day, types, helper),
    });
    rm.openEnd();

    renderText(rm, day);
    if (helper.secondary) {
      // The same day converted to the secondary calendar, so its number may differ from the first.
      renderText(rm, new DayDate(day, helper.secondary.type), 'kawUiCalItemSecText');
    }
    if (color) {
      rm.openStart('div').class('kawUiCalSpecialDate').style('background-color', color);
      rm.openEnd().close('div');
    }
    rm.close('div');
  },

  /** Answers the colour of its own that the day is to show. */
  writeTypes(rm: RendererInterface, types: DayType[], filter: TypeFilter | undefined): Text {
    const ordinary = types.filter(({ type }) => type !== 'NonWorking');
    const [record] = ordinary;
    // Taken from whichever entry has one first, "NonWorking" included, and written even if the
    // filter then rejects the type.
    const tooltip = types.find((type) => type.tooltip)?.tooltip;
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    // A shorter list means that a "NonWorking" entry was left out. This mark comes before the
    // filter is asked, so filtering does not remove it.
    if (ordinary.length < types.length) {
      rm.class('kawUiCalItemWeekEnd');
    }
    if (
      !record ||
      !this.isTypeAttributeRequired(!!filter?.color, filter?.type, filter?.color, record)
    ) {
      return undefined;
    }
    rm.class(record.type === 'None' ? '' : `kawUiCalItem${record.type}`);
    // The filter's colour is in lower case, so "#FF0000" of an item has to become "#ff0000" to
    // match it.
    const color = record.color?.toLowerCase();
    const isColored = this.isColorAttributeRequired(
      color,
      filter?.color,
      filter?.color,
      filter?.type,
      ordinary,
    );
    return isColored ? color : undefined;
  },

  // With a colour in the filter, both colour and type must match. Without one the type decides,
  // and an empty type or "None" lets every record pass.
  isTypeAttributeRequired(byColor: boolean, type: Text, color: Text, record: DayType): boolean {
    return byColor
      ? color === record.color?.toLowerCase() && type === record.type
      : isNoType(type) || type === record.type;
  },

  isColorAttributeRequired(
    color: Text,
    other: Text,
    reference: Text,
    type: Text,
    records: DayType[],
  ): boolean {
    // A filter with a colour shows that colour only on records that have it. Without one, the
    // first half of the return lets any colour of the record through.
    const isReferred = color === reference && (isNoType(type) || type === records[0]?.type);
    return (!!color && !other) || isReferred;
  },
};

export default dayCell;

function isNoType(type: Text): boolean {
  return !type || type === 'None';
}

/**
 * Both sides count days from the start of the weekend. From Saturday (6) to Sunday (0) the length
 * is (0 - 6 + 7) % 7 = 1: Saturday gives 0 and Sunday 1, which belong to it, while Monday gives 2
 * and does not.
 */
function classesOf(day: DayDate, { shown, today, weekendStart, weekendEnd }: DayHelper): string[] {
  // a weekend may run over the end of the week
  const isWeekend = (day.getDay() - weekendStart + 7) % 7 <= (weekendEnd - weekendStart + 7) % 7;
  return [
    CalendarUtils._isSameMonthAndYear(shown, day) ? '' : 'kawUiCalItemOtherMonth',
    day.isSame(today) ? 'kawUiCalItemNow' : '',
    isWeekend ? 'kawUiCalItemWeekEnd' : '',
  ];
}

function labelOf(day: DayDate, types: DayType[], helper: DayHelper): string {
  const date = day.toUTCJSDate();
  // The legend's own text wins. Only null or undefined leads to the built-in text; an empty one is
  // kept here and dropped by the filter below.
  const typeNames = types.map(
    ({ type }) =>
      helper.legend?._getItemByType(type)?.getText() ??
      CalendarLegendRenderer.getTypeAriaText(type),
  );
  return [
    day.isSame(helper.today) && helper.todayText,
    helper.format.format(date, true),
    helper.secondary?.format.format(date, true),
    ...typeNames,
  ]
    .filter(Boolean)
    .join('; ');
}

function renderText(rm: RendererInterface, day: DayDate, styleClass = ''): void {
  rm.openStart('span').class('kawUiCalItemText').class(styleClass).openEnd();
  rm.text(String(day.getDate())).close('span');
}
