/** The names over the columns of a month: abbreviated where that fits, else narrow. */
import CalendarUtils from '../CalendarUtils.ts';
import isCutOff from '../isCutOff.ts';
import type { Month } from '../Month.ts';

const weekdayNames = {
  /** From Sunday. */
  get(month: Month): string[] {
    const width = month._bLongWeekDays ? 'abbreviated' : 'narrow';
    return CalendarUtils._getLocaleData().getDaysStandAlone(width, month._getPrimaryCalendarType());
  },

  fit(month: Month): void {
    month._bNamesLengthChecked = true;
    if (cellsOf(month).some(isCutOff)) {
      show(month, false);
    }
  },

  fitAnew(month: Month): void {
    show(month, true);
    weekdayNames.fit(month);
  },
};

export default weekdayNames;

function cellsOf(month: Month): Element[] {
  return [...(month.getDomRef()?.querySelectorAll('.kawUiCalWH:not(.kawUiCalDummy)') ?? [])];
}

/** The full name for screen readers stays. */
function show(month: Month, areLong: boolean): void {
  month._bLongWeekDays = areLong;
  const names = weekdayNames.get(month);
  const firstDay = month._getFirstDayOfWeek();
  cellsOf(month).forEach((cell, position) => {
    cell.children[0].textContent = names[(firstDay + position) % 7];
  });
}
