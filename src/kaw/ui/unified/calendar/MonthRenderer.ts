/*
 * Writes a month as an ARIA grid: an optional headline, a row of weekday names, then one row for
 * each week, with week numbers where the month shows them. The steps call one another through
 * this, so an object that takes them over can replace a single step and keep the rest. Day cells
 * come from the spread-in dayCell and share one helper object prepared for the whole grid.
 * Computing the days also stores them in the month, which later uses them to map cells back to
 * days.
 */
import Log from '../../../base/Log.ts';
import { Element } from '../../core/Element.ts';
import { InvisibleText } from '../../core/InvisibleText.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { CalendarLegend } from '../CalendarLegend.ts';
import type { DayDate } from '../DayDate.ts';
import getText from '../getText.ts';
import CalendarUtils from './CalendarUtils.ts';
import dayTexts from './dayTexts.ts';
import type { Month } from './Month.ts';
import dayCell, { type DayHelper } from './month/dayCell.ts';
import weekdayNames from './month/weekdayNames.ts';

const HINTS = ['CALENDAR_MONTH_PICKER_OPEN_HINT', 'CALENDAR_YEAR_PICKER_OPEN_HINT'];

/** Writes a month in steps, which the renderers of similar views can replace. */
const MonthRenderer = {
  apiVersion: 2,
  ...dayCell,

  render(rm: RendererInterface, month: Month): void {
    rm.openStart('div', month);
    for (const name of this.getClass(rm, month)) {
      rm.class(name);
    }
    this.addWrapperAdditionalStyles(rm, month);
    const tooltip = month.getTooltip_AsString();
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    const isAlone = !month._calendar;
    // A month inside a calendar is described by the two picker hints, while one that stands alone
    // gets a role description instead. The label points to the id Head, which renderHeaderLine
    // writes only under the same getShowHeader condition.
    rm.style('width', month.getWidth()).accessibilityState(month, {
      role: 'grid',
      roledescription: isAlone ? getText('CALENDAR_DIALOG') : null,
      multiselectable: !month.getSingleSelection() || month.getIntervalSelection(),
      labelledby: { value: month.getShowHeader() ? month.getId('Head') : '', append: isAlone },
      describedby: isAlone ? null : HINTS.map(staticId).join(' '),
    });
    rm.openEnd();
    // The same day goes to the headline and the grid, so the month's name and the cells agree.
    this.renderMonth(rm, month, this.getStartDate(month));
    rm.close('div');
  },

  getStartDate(month: Month): DayDate {
    return month._getDate();
  },

  getClass(_rm: RendererInterface, month: Month): string[] {
    return [
      'kawUiCalMonthView',
      ...(month._showsWeekNumbers() ? [] : ['kawUiCalNoWeekNum']),
      ...(month._getSecondaryCalendarType() ? ['kawUiCalMonthSecType'] : []),
    ];
  },

  addWrapperAdditionalStyles(_rm: RendererInterface, _month: Month): void {},

  renderMonth(rm: RendererInterface, month: Month, day: DayDate): void {
    this.renderHeader(rm, month, day);
    this.renderDays(rm, month, day);
  },

  renderHeader(rm: RendererInterface, month: Month, day: DayDate): void {
    this.renderHeaderLine(rm, month, day);
    rm.openStart('div').attr('role', 'row').style('overflow', 'hidden').openEnd();
    this.renderDayNames(rm, month);
    rm.close('div');
  },

  renderHeaderLine(rm: RendererInterface, month: Month, day: DayDate): void {
    if (month.getShowHeader()) {
      rm.openStart('div', month.getId('Head')).class('kawUiCalHeadText').openEnd();
      rm.text(dayTexts.month(day, 'wide')).close('div');
    }
  },

  renderDayNames(rm: RendererInterface, month: Month): void {
    const short = weekdayNames.get(month);
    const localeData = CalendarUtils._getLocaleData();
    const wide = localeData.getDaysStandAlone('wide', month._getPrimaryCalendarType());
    const firstDay = month._getFirstDayOfWeek();

    // Each week row starts with a number cell when week numbers are shown, so the row of names
    // needs a filler cell in front to stay in line.
    if (month._showsWeekNumbers()) {
      this.renderDummyCell(rm, 'kawUiCalWH', true, 'columnheader');
    }
    for (let position = 0; position < 7; position += 1) {
      // Both lists of names are indexed by weekday, with 0 for Sunday. With a first day of 1,
      // positions 0 to 6 give weekdays 1, 2, 3, 4, 5, 6 and 0.
      const weekday = (firstDay + position) % 7;
      // The id carries the weekday and not the position, so it stays with the same name when the
      // week starts on another day.
      rm.openStart('div', month.getId(`WH${weekday}`)).class('kawUiCalWH');
      rm.class(position === 0 ? 'kawUiCalFirstWDay' : '')
        .attr('role', 'columnheader')
        .openEnd();
      // The short name is for the eye only; screen readers get the wide one from the hidden span.
      rm.openStart('span').attr('aria-hidden', 'true').openEnd().text(short[weekday]).close('span');
      renderHiddenText(rm, wide[weekday]);
      rm.close('div');
    }
  },

  renderDays(rm: RendererInterface, month: Month, shown: DayDate): void {
    if (Number.isNaN(shown.getYear())) {
      throw new Error(`Date is invalid ${month}`);
    }
    const helper = this.getDayHelper(month, shown);
    // Passing true keeps the leading days before the year 1 in the list. Without them the first
    // row would be too short and the later days would slip under the wrong weekdays.
    const days = month._getVisibleDays(shown, true);

    for (let start = 0; start < days.length; start += 7) {
      rm.openStart('div').attr('role', 'row').openEnd();
      if (month._showsWeekNumbers()) {
        // The row's first day decides the number, whichever month that day belongs to.
        this._renderWeekNumber(rm, days[start], month);
      }
      for (const day of days.slice(start, start + 7)) {
        this.renderDay(rm, month, day, helper);
      }
      rm.close('div');
    }
    // keeps a month of four weeks as high as its neighbours
    if (days.length === 28) {
      // Exactly 28 days arise when only the month's own weeks are shown and a month of 28 days
      // begins on the first day of the week. The hidden cell takes up space without being seen.
      this.renderDummyCell(rm, 'kawUiCalItem', false, '');
    }
  },

  renderDummyCell(
    rm: RendererInterface,
    styleClass: string,
    isVisible: boolean,
    role: string,
  ): void {
    rm.openStart('div').class(styleClass).class('kawUiCalDummy');
    rm.style('visibility', isVisible ? 'visible' : 'hidden')
      .attr('role', role)
      .openEnd();
    renderHiddenText(rm, getText('CALENDAR_WEEK'));
    rm.close('div');
  },

  _renderWeekNumber(rm: RendererInterface, firstDay: DayDate, month: Month): void {
    const number = month._calculateWeekNumber(firstDay);
    const id = month.getId(`WNum-${number}`);
    rm.openStart('div', id).class('kawUiCalWeekNum');
    // Labelled by the static word for week and then by the cell itself, so that both the word and
    // the number are read out.
    rm.accessibilityState({ role: 'rowheader', labelledby: `${staticId('CALENDAR_WEEK')} ${id}` });
    rm.openEnd().text(String(number)).close('div');
  },

  // Gathers what is the same for every cell, so the texts, formats, special dates and legend are
  // looked up once and not for each of up to 42 days.
  getDayHelper(month: Month, shown: DayDate): DayHelper {
    const localeData = CalendarUtils._getLocaleData();
    const secondaryType = month._getSecondaryCalendarType();
    return {
      shown,
      today: month._toDay(),
      todayText: localeData.getRelativeDay(0),
      weekendStart: localeData.getWeekendStart(),
      weekendEnd: localeData.getWeekendEnd(),
      format: month._getFormatLong(),
      secondary: secondaryType && {
        type: secondaryType,
        format: month._getFormatLong(secondaryType),
      },
      specialDates: month._getSpecialDates(),
      legend: findLegend(month),
      filter: month._calendar?._typeFilter,
    };
  },
};

export default MonthRenderer;

/**
 * Returns an id, not a text. The ARIA attributes that take it expect ids separated by spaces.
 */
function staticId(key: string): string {
  return InvisibleText.getStaticId('kaw.ui.unified', key);
}

function renderHiddenText(rm: RendererInterface, text: string): void {
  rm.openStart('span').class('kawUiPseudoInvisibleText').openEnd().text(text).close('span');
}

function findLegend(month: Month): CalendarLegend | undefined {
  // Inside a calendar the calendar's legend counts, even if the month has one of its own.
  const id = (month._calendar ?? month).getLegend();
  const legend: CalendarLegend | undefined = id ? Element.getElementById(id) : undefined;
  // An id without an element is only logged, and the month is rendered without a legend. An
  // element of another type stops the rendering with an error.
  if (id && !legend) {
    Log.warning(`CalendarLegend ${id} does not exist!`, String(month));
  } else if (legend && !legend.isA('kaw.ui.unified.CalendarLegend')) {
    throw new Error(`${legend} is not an kaw.ui.unified.CalendarLegend. ${month}`);
  }
  return legend;
}
