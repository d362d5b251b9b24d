/** Calendar tests run on New Year's Eve in Los Angeles, when it is next year on most machines, and with a mouse. */
import { afterEach, beforeEach, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import Device from '../../../../../src/kaw/ui/Device.ts';
import { DateRangeItem } from '../../../../../src/kaw/ui/unified/DateRangeItem.ts';
import { DayDate } from '../../../../../src/kaw/ui/unified/DayDate.ts';

beforeEach(() => {
  Localization.setTimezone('America/Los_Angeles');
  Localization.setLanguage('en-US');
  Object.assign(Device.support, { touch: false });
  Object.assign(Device.system, { phone: false });
  vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2024-12-31T20:00:00-08:00'));
});
afterEach(() => vi.restoreAllMocks());

/** Of "2024-05-20" or "2024-05-20T13:00", in the configured zone. */
export const date = (text: string) =>
  ZT5Date.getInstance(text.includes('T') ? text : `${text}T00:00`);

export const day = (text: string) => DayDate.fromLocalJSDate(date(text));

export function textOf(given: Date | DayDate | null | undefined): string {
  return given
    ? DayDate.from(given, 'Gregorian')
        .toKey()
        .replace(/(..)(..)$/, '-$1-$2')
    : '';
}

export const range = (start: string, end?: string) =>
  new DateRangeItem({ startDate: date(start), endDate: end ? date(end) : null });

/** Each as "start" or "start..end". */
export const selectionOf = (owner: { getSelectedDates(): DateRangeItem[] }) =>
  owner
    .getSelectedDates()
    .map((item) => [item.getStartDate(), item.getEndDate()].filter(Boolean).map(textOf).join('..'));

export const cell = (text: string) =>
  document.querySelector<HTMLElement>(`[data-kaw-day="${text.replaceAll('-', '')}"]`)!;

export const textsOf = (selector: string) =>
  Array.from(document.querySelectorAll(selector), (element) => element.textContent);

/** The item of a picker with that text. */
export const item = (text: string) =>
  [...document.querySelectorAll('.kawUiCalItem')].find((element) => element.textContent === text);
