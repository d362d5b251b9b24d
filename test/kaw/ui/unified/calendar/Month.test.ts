/*
 * Renders a Month control into a page and checks its grid, the marks on its days, selection by
 * mouse, touch and keyboard, and the day that each navigation key leads to. Tests build the
 * control through showMonth, find day cells by their data-kaw-day key and compare dates as texts.
 * Importing calendars.ts also registers hooks that fix the zone, the language and the current
 * time, and they run before startPage.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import Device from '../../../../../src/kaw/ui/Device.ts';
import { CalendarLegend } from '../../../../../src/kaw/ui/unified/CalendarLegend.ts';
import { CalendarLegendItem } from '../../../../../src/kaw/ui/unified/CalendarLegendItem.ts';
import { Month } from '../../../../../src/kaw/ui/unified/calendar/Month.ts';
import { SpecialDateItem } from '../../../../../src/kaw/ui/unified/SpecialDateItem.ts';
import { type KeyName, key, mouse, press, tap, touch } from '../../../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../../../support/testControls.ts';
import { cell, date, day, range, selectionOf, textOf, textsOf } from './calendars.ts';

beforeEach(startPage);

async function showMonth(shown: string, settings: Settings<Month> = {}) {
  const select = vi.fn();
  const month = new Month('m', { date: date(shown), select, ...settings });
  await show(month);
  return { month, select };
}

describe('the grid', () => {
  it('begins with the first day of the week, and numbers the weeks', async () => {
    await showMonth('2021-01-15', { calendarWeekNumbering: 'ISO_8601' });
    expect(textsOf('.kawUiCalWH [aria-hidden]').join(' ')).toBe('Mon Tue Wed Thu Fri Sat Sun');
    // 1 January 2021 is a Friday, so ISO 8601 still counts its week as week 53 of 2020; week 1
    // begins on Monday, 4 January.
    expect(textsOf('.kawUiCalWeekNum').join(' ')).toBe('53 1 2 3 4 5');
    expect(byId('m-WNum-53').nextElementSibling).toBe(cell('2020-12-28'));
    expect(cell('2020-12-28').classList).toContain('kawUiCalItemOtherMonth');
  });

  it("numbers the locale's weeks by the locale, whatever numbering is configured", async () => {
    vi.spyOn(Formatting, 'getCalendarWeekNumbering').mockReturnValue('ISO_8601');
    await showMonth('2021-02-15');
    expect(byId('m-WNum-6').nextElementSibling).toBe(cell('2021-01-31'));
  });

  // February 2026 begins on a Sunday and fills exactly four weeks, 28 days; otherwise the grid has
  // six weeks, 42 days. At the limits of the calendar, days are left out: 1 January of year 1 is a
  // Monday, so its row lacks the Sunday, and nothing follows 31 December 9999.
  it.each([
    ['2026-02-10', true, 28, '2026-02-28'],
    ['2026-02-10', false, 42, '2026-03-14'],
    ['0001-01-10', false, 41, '0001-02-10'],
    ['9999-12-10', false, 34, '9999-12-31'],
  ])('of %s, own weeks only: %s', async (shown, weeksOnly, count, last) => {
    const { month } = await showMonth(shown);
    month.setProperty('_renderMonthWeeksOnly', weeksOnly);
    await nextRendering();
    const days = document.querySelectorAll('[data-kaw-day]');
    expect([days.length, days[days.length - 1]]).toEqual([count, cell(last)]);
  });

  it('marks special dates, and names them as the legend does', async () => {
    const legend = new CalendarLegend({ items: [new CalendarLegendItem({ text: 'Holiday' })] });
    const dates = { startDate: date('2024-12-30T23:00'), endDate: date('2024-12-31') };
    const specialDates = [new SpecialDateItem({ ...dates, secondaryType: 'NonWorking' })];
    await showMonth('2024-12-01', { legend, specialDates });

    // At the mocked time it is already 1 January in UTC, but still the 31st in the configured
    // zone. That is a Tuesday, so the weekend class comes from NonWorking.
    expect(cell('2024-12-31').className).toMatch(/Now.*WeekEnd.*Type01/);
    expect(cell('2024-12-31').getAttribute('aria-label')).toBe(
      'today; December 31, 2024; Holiday; Non-Working Day',
    );
    expect(document.querySelectorAll('.kawUiCalItemType01')).toHaveLength(2);
  });

  it('reads an interval that is given backwards', async () => {
    const { month } = await showMonth('2024-03-01', {
      selectedDates: [range('2024-03-10', '2024-03-05'), range('2024-03-20')],
    });
    const states = ['05', '07', '10', '20'].map((n) =>
      month._checkDateSelected(day(`2024-03-${n}`)),
    );
    // The ends are put in order: the 5th is the start (2), the 10th the end (3), the 7th lies
    // between (4). The 20th gives 0, because single selection reads the first range alone.
    expect(states).toEqual([2, 4, 3, 0]);
  });
});

describe('selecting', () => {
  it.each<[Settings<Month>, string[]]>([
    [{}, ['2024-06-05']],
    [{ singleSelection: false }, ['2024-06-03', '2024-06-05']],
    [{ intervalSelection: true }, ['2024-06-05..2024-06-10']],
  ])('with %j, passing over a disabled day', async (settings, expected) => {
    // A range with two ends disables just the days between them, here the 4th.
    const disabledDates = [range('2024-06-03', '2024-06-05')];
    const { month, select } = await showMonth('2024-06-01', { ...settings, disabledDates });
    for (const n of ['10', '03', '04', '10', '05']) {
      press(cell(`2024-06-${n}`));
    }
    // Five presses give four events, as the 4th is passed over. With several days allowed, the
    // second press on the 10th removes it. With intervals, 10 and 3 complete one, then 10 opens
    // another that 5 completes.
    expect([selectionOf(month), select.mock.calls.length]).toEqual([expected, 4]);
  });

  it('completes an interval that is dragged backwards and released outside', async () => {
    const { month, select } = await showMonth('2024-06-01', {
      intervalSelection: true,
      disabledDates: [range('2024-06-10')],
    });
    mouse('mousedown', cell('2024-06-20'));
    for (const n of ['19', '11', '10']) {
      mouse('mousemove', cell(`2024-06-${n}`).firstElementChild);
      await nextRendering();
    }
    mouse('mouseup', document.body);
    mouse('mousemove', cell('2024-06-25'));
    // The 10th is disabled, so the drag stops at the 11th. The release outside ends it with a
    // single event, and the later move over the 25th changes nothing.
    expect([selectionOf(month), select.mock.calls.length]).toEqual([['2024-06-11..2024-06-20'], 1]);
  });

  it('marks the days up to the one under the mouse while an interval is open', async () => {
    await showMonth('2024-06-01', {
      intervalSelection: true,
      selectedDates: [range('2024-06-20')],
    });
    mouse('mouseover', cell('2024-06-25'));
    mouse('mouseover', cell('2024-06-17'));
    expect(textsOf('.kawUiCalItemSelBetween')).toEqual(['18', '19']);
  });

  it('takes a tap once, and no finger that has travelled', async () => {
    Object.assign(Device.support, { touch: true });
    const { month, select } = await showMonth('2024-06-01', { singleSelection: false });
    tap(cell('2024-06-10'));
    touch('touchstart', cell('2024-06-11'));
    touch('touchend', cell('2024-06-11'), { x: 11 });
    mouse('mousedown', cell('2024-06-12'));
    mouse('mouseup', cell('2024-06-12'), { clientY: 11 });
    press(cell('2024-06-13'));
    // Handling the tap twice would toggle the 10th off again. The 11th and 12th are missing
    // because their pointers were released too far from where they went down.
    expect([selectionOf(month), select.mock.calls.length]).toEqual([
      ['2024-06-10', '2024-06-13'],
      2,
    ]);
  });

  it('toggles the enabled days of a week, and adds days up to one pressed with Shift', async () => {
    const told: string[] = [];
    const { month } = await showMonth('2024-06-01', {
      singleSelection: false,
      disabledDates: [range('2024-06-09')],
      weekNumberSelect: (event) => told.push(textOf(event.getParameter('weekDays').getEndDate())),
    });
    press('m-WNum-24');
    expect(selectionOf(month)).toHaveLength(6);
    // Shift with Space acts on the whole week of the day; its enabled days are all selected
    // already, so they are all removed.
    key('SPACE', cell('2024-06-12'), { shiftKey: true });
    expect([selectionOf(month), told]).toEqual([[], ['2024-06-15', '']]);

    press(cell('2024-06-20'));
    press(cell('2024-06-18'), { shiftKey: true });
    expect(selectionOf(month).sort()).toEqual(['2024-06-18', '2024-06-19', '2024-06-20']);
  });
});

// Months and years that lack the day fall back to their last one: 31 January leads to 28 February.
// Ctrl with PAGE_UP goes back ten years, and otherMonth is true there although both dates are in
// May, so the year counts too.
it.each<[string, KeyName, KeyboardEventInit, string, boolean]>([
  ['2025-01-31', 'PAGE_DOWN', {}, '2025-02-28', true],
  ['2024-03-31', 'PAGE_UP', {}, '2024-02-29', true],
  ['2024-05-15', 'PAGE_UP', { ctrlKey: true }, '2014-05-15', true],
  ['2024-02-29', 'PAGE_DOWN', { shiftKey: true }, '2025-02-28', true],
  ['2024-05-15', 'ARROW_DOWN', {}, '2024-05-22', false],
  ['2024-05-02', 'ARROW_UP', {}, '2024-04-25', true],
  ['2024-05-31', 'ARROW_RIGHT', {}, '2024-06-01', true],
  ['2024-05-15', 'END', { ctrlKey: true }, '2024-05-31', false],
])('from %s, %s with %j leads to %s', async (start, name, modifiers, target, otherMonth) => {
  const { month } = await showMonth(start);
  const told: unknown[] = [];
  month.focus();
  month.attachFocus((event) =>
    told.push([textOf(event.getParameter('date')), event.getParameter('otherMonth')]),
  );
  key(name, undefined, modifiers);
  expect(told).toEqual([[target, otherMonth]]);
});
