/** What the headers of a calendar show. All of it follows from the calendar's state. */
import type { Calendar } from '../../Calendar.ts';
import dayTexts, { type DaySpan } from '../dayTexts.ts';
import { Header } from '../Header.ts';
import type { MonthsLayout } from './CalendarMonths.ts';

/** The visible buttons by layout and mode. */
const BUTTONS: Record<MonthsLayout, number[][]> = {
  twoInOneColumn: [[1, 2], [1, 2], [2], []],
  twoInTwoColumns: [[1, 2, 3, 4], [2, 3, 4], [2, 3, 4], []],
  other: [[1, 2], [2], [2], []],
};

/**
 * Headers are made by create; the other methods read the calendar anew at each call and write to
 * the headers they find in its aggregations.
 */
const calendarHeader = {
  /** Buttons 1 and 3 name months, 2 and 4 years. All of a second month's header are about that month. */
  create(calendar: Calendar, isSecond: boolean): Header {
    // The flag has to be set before the picker opens, because the pickers read it to choose
    // between the focused month and the one after it.
    const opening = (isOfSecondMonth: boolean, open: () => void) => () => {
      calendar._bActionTriggeredFromSecondHeader = isOfSecondMonth;
      open();
    };
    const months = () => calendar._showMonthPicker();
    const years = () => calendar._showWiderPicker();

    // The second header starts hidden, and showButtons reveals it when two months stand in one
    // column.
    return new Header(calendar.getId(isSecond ? '-SecondMonthHead' : '-Head'), {
      visible: !isSecond,
      pressPrevious: () => calendar._handlePrevious(),
      pressNext: () => calendar._handleNext(),
      pressCurrentDate: () => calendar._handleCurrentDate(),
      pressButton1: opening(isSecond, months),
      pressButton2: opening(isSecond, years),
    })
      .attachEvent('pressButton3', opening(true, months))
      .attachEvent('pressButton4', opening(true, years))
      .toggleStyleClass('kawUiCalHeadSecondMonth', isSecond);
  },

  /** Whether there is anything before and after what is shown. */
  getArrows(calendar: Calendar): [previous: boolean, next: boolean] {
    const { _iMode: mode, _oMinDate: min, _oMaxDate: max } = calendar;
    // The span is that of the months or of the open picker. The comparisons are strict: if the
    // first day shown is the minimum itself, there is nothing before it.
    const { start, end } = calendar._getShownSpan();
    const isPopup = calendar._getSucessorsPickerPopup();
    return [
      start.isAfter(min) && !(isPopup && mode === 1),
      end.isBefore(max) && !(isPopup && mode <= 1),
    ];
  },

  enableArrows(calendar: Calendar, previous: boolean, next: boolean): void {
    // Both headers page the same span, so they get the same answer.
    for (const header of headersOf(calendar)) {
      header.setEnabledPrevious(previous).setEnabledNext(next);
    }
  },

  write(calendar: Calendar): void {
    // Relies on the order of headersOf and needs both headers to exist.
    const [header, second] = headersOf(calendar);
    const shown = calendar._months.getShown();
    writeMonths(calendar, header, second, shown);
    writeYears(calendar, header, second, shown);
    showButtons(calendar, header, second);
    header.setVisibleCurrentDateButton(calendar.getShowCurrentDateButton());
  },
};

export default calendarHeader;

/**
 * Leaves out an aggregation that holds no Header, so the result may have fewer than two entries.
 */
function headersOf(calendar: Calendar): Header[] {
  return [calendar.getAggregation('header'), calendar.getAggregation('secondMonthHeader')].filter(
    (header) => header instanceof Header,
  );
}

function writeMonths(calendar: Calendar, header: Header, second: Header, shown: DaySpan): void {
  // The header uses long names only while the month picker does.
  const width = calendar._getMonthPicker()._bLongMonth ? 'wide' : 'abbreviated';
  const secondaryType = calendar._getSecondaryCalendarType();
  // The whole span is converted, so the additional text can name several months of the other
  // calendar.
  const secondary = secondaryType && dayTexts.inCalendar(shown, secondaryType);
  const additionalText = secondary ? dayTexts.months(secondary, 'abbreviated') : '';
  const isSpoken = secondary && !calendar._getSucessorsPickerPopup();
  const isPair = calendar._months.getLayout() !== 'other';

  // For a pair, the visible text names the first month only, as the last has a button of its own;
  // otherwise it names the whole span.
  header._setButton(1, {
    text: isPair ? dayTexts.month(shown.start, width) : dayTexts.months(shown, width),
    ariaLabel:
      dayTexts.months(shown, 'wide') + (isSpoken ? `, ${dayTexts.months(secondary, 'wide')}` : ''),
    additionalText,
  });
  // Written to both places: button 3 serves two columns, the second header one column.
  const last = dayTexts.month(shown.end, width);
  header._setButton(3, { text: last, ariaLabel: last, additionalText });
  second._setButton(1, { text: last, ariaLabel: last, additionalText });
}

/** The button that has opened the year picker tells its page. */
function writeYears(calendar: Calendar, header: Header, second: Header, shown: DaySpan): void {
  // The second year is that of the month after the first one shown: for December 2024 the texts
  // are 2024 and 2025.
  const texts = [dayTexts.year(shown.start), dayTexts.year(shown.start.startOfMonth(1))];
  if (calendar._iMode > 0) {
    texts[calendar._bActionTriggeredFromSecondHeader ? 1 : 0] = calendar._getYearString();
  }
  // Ranges of years, mode 3, get no secondary text.
  const secondaryType = calendar._iMode < 3 && calendar._getSecondaryCalendarType();
  // Covers what the open picker shows, which may be many years, and not just the visible months.
  const additionalText = secondaryType
    ? dayTexts.years(dayTexts.inCalendar(calendar._getShownSpan(), secondaryType))
    : '';

  header._setButton(2, { text: texts[0], additionalText });
  header._setButton(4, { text: texts[1], ariaLabel: texts[1], additionalText });
  second._setButton(2, { text: texts[1], additionalText });
}

function showButtons(calendar: Calendar, header: Header, second: Header): void {
  const layout = calendar._months.getLayout();
  const mode = calendar._iMode;
  const isMirrored =
    layout === 'twoInTwoColumns' &&
    calendar._bActionTriggeredFromSecondHeader &&
    (mode === 1 || mode === 2);
  // In two columns with the month or year picker open, the month button on the side that opened it
  // disappears: button 3 if that was the second month, else button 1. Mode 3 has an empty list, so
  // no button stays.
  const numbers = isMirrored ? [1, 2, 4] : BUTTONS[layout][mode];

  second.setVisible(layout === 'twoInOneColumn');
  for (const number of [1, 2, 3, 4] as const) {
    // A pop-up of pickers does without the year button, whatever the table says.
    const visible =
      numbers.includes(number) && !(number === 2 && calendar._getSucessorsPickerPopup());
    header._setButton(number, { visible });
    // The second header can take the same numbers: 3 and 4 occur only in two columns, where it is
    // hidden.
    second._setButton(number, { visible });
  }
}
