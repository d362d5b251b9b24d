/*
 * Shows calendars and works them through header buttons, pickers, keys and the mouse, then reads
 * header, focused day and selection back as text. Most tests go through showCalendar, which
 * displays a chosen day, and go, which presses one part after another and waits for a rendering
 * each time. Tests that send keys without waiting check that input is not lost between renderings.
 * The expectations count on today being 2024-12-31, and the parts are found by ids that start with
 * that of the calendar, c.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import ElementRegistry from '../../../../../src/kaw/ui/core/ElementRegistry.ts';
import localization from '../../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Calendar } from '../../../../../src/kaw/ui/unified/Calendar.ts';
import { CalendarLegend } from '../../../../../src/kaw/ui/unified/CalendarLegend.ts';
import { CalendarLegendItem } from '../../../../../src/kaw/ui/unified/CalendarLegendItem.ts';
import { DateRangeItem } from '../../../../../src/kaw/ui/unified/DateRangeItem.ts';
import { SpecialDateItem } from '../../../../../src/kaw/ui/unified/SpecialDateItem.ts';
import { key, mouse, press } from '../../../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../../../support/testControls.ts';
import { cell, date, item, range, selectionOf, textOf, textsOf } from './calendars.ts';

beforeEach(startPage);

/**
 * The width is handed to the months before the first rendering, in place of a measured one. With
 * the default of 0 the months stand in a single column.
 */
async function showCalendar(focused: string, settings: Settings<Calendar> = {}, width = 0) {
  const calendar = new Calendar('c', settings).displayDate(date(focused));
  calendar._months.setWidth(width);
  await show(calendar);
  return calendar;
}

/** Presses parts of the header by their suffix, and items of pickers by their text. */
async function go(...steps: string[]) {
  for (const step of steps) {
    // Header parts win over items: B1 or next is found by its id, while April has no such id and
    // is looked up among the items of the open picker.
    press(byId(`c--Head-${step}`) ?? item(step));
    await nextRendering();
  }
}

/**
 * Formatted names can contain special spaces, which are turned into plain ones so that the
 * expected strings stay readable.
 */
const header = () => textsOf('.kawUiCalHeadBText').join('|').replace(/\s/g, ' ');
const focusOf = (calendar: Calendar) => textOf(calendar._getFocusedDate());
const disabledArrows = () =>
  ['prev', 'next'].filter((id) => byId(`c--Head-${id}`).hasAttribute('aria-disabled'));

it('opens on today without taking the focus, and leaves nothing behind', async () => {
  const specialDates = [
    new SpecialDateItem({ startDate: date('2024-12-24'), secondaryType: 'NonWorking' }),
  ];
  const calendar = new Calendar('c', { specialDates, months: 2 });
  await show(calendar);
  expect([header(), document.activeElement]).toEqual(['December|2024|January|2025', document.body]);

  // The special dates and the inner months and pickers must go along with the calendar. Invisible
  // texts are left out of the count.
  calendar.destroy();
  expect(ElementRegistry.filter((element) => !element.isA('kaw.ui.core.InvisibleText'))).toEqual(
    [],
  );
});

it('follows the language, which can begin the week with another day and count other years', async () => {
  await showCalendar('2024-05-20');
  // Tells the helper where the living elements are, so that a change of language reaches the
  // calendar.
  localization.registerForUpdate('Elements', () => ElementRegistry.all() as Record<string, object>);
  Localization.setLanguage('de-DE');
  await nextRendering();

  // May 2024 begins on a Wednesday. With weeks that start on Monday, the first cell shown is
  // therefore 29 April.
  const [firstDay] = document.querySelectorAll('[data-kaw-day]');
  expect([
    header(),
    textsOf('.kawUiCalWH:not(.kawUiCalDummy) > :first-child')[0],
    firstDay,
  ]).toEqual(['Mai|2024', 'Mo', cell('2024-04-29')]);

  // its abbreviated names are longer
  vi.spyOn(Element.prototype, 'scrollWidth', 'get').mockReturnValue(80);
  // In the Persian calendar 20 May 2024 is the 31st of the second month of 1403, and the week
  // begins on Saturday.
  Localization.setLanguage('fa');
  await nextRendering();
  expect([header(), textsOf('.kawUiCalWH [aria-hidden]').join('')]).toEqual([
    'اردیبهشت|1403',
    'شیدسچپج',
  ]);
});

describe('getting about', () => {
  // The last column counts the changes of the start date; choosing the month already shown gives
  // 0. Days are cut to the length of the month, so 31 March becomes 30 April. In the second of two
  // months, choosing 2030 for January puts December 2029 first. December 9999 cannot come first of
  // two, as the month after it would leave the range, so November does.
  it.each<[string, Settings<Calendar>, string[], string, number]>([
    ['2024-03-15', {}, ['prev'], '2024-02-29', 1],
    ['2024-03-15', {}, ['prev', 'next'], '2024-03-01', 2],
    ['2024-03-31', {}, ['B1', 'April'], '2024-04-30', 1],
    ['2024-03-31', {}, ['B1', 'March'], '2024-03-31', 0],
    ['2024-03-31', {}, ['B1', 'next', 'March'], '2025-03-31', 1],
    ['2024-02-29', {}, ['B2', '2023'], '2023-02-28', 1],
    ['2024-03-15', {}, ['B2', 'B2', '1974 - 1993', '1980'], '1980-03-15', 1],
    ['2024-03-15', { showCurrentDateButton: true }, ['today'], '2024-12-31', 1],
    ['9999-03-15', { months: 2 }, ['B1', 'December'], '9999-11-15', 1],
    ['2024-12-15', { months: 2 }, ['B3', 'January'], '2024-12-15', 0],
    ['2024-12-15', { months: 2 }, ['B4', '2030'], '2029-12-15', 1],
    ['2024-12-15', { months: 2 }, ['B1', 'B4', '2030'], '2029-12-15', 1],
    ['2024-03-15', { primaryCalendarType: 'Japanese' }, ['B2', '27 Heisei'], '2015-03-15', 1],
  ])('from %s with %j by %j', async (start, settings, steps, expected, changes) => {
    const startDateChange = vi.fn();
    const calendar = await showCalendar(start, { ...settings, startDateChange }, 800);
    await go(...steps);
    expect([focusOf(calendar), startDateChange.mock.calls.length]).toEqual([expected, changes]);
    expect(document.activeElement).toBe(cell(expected));
  });

  it.each([
    [['PAGE_DOWN', 'ARROW_DOWN', 'ENTER'], '2025-02-07'],
    [['F4', 'ARROW_LEFT', 'ENTER', 'ENTER'], ''],
  ] as const)('picks what is meant by %j, however fast the keys come', async (names, expected) => {
    const calendar = await showCalendar('2024-12-31');
    calendar.focus();
    for (const name of names) {
      // Nothing is awaited between the keys. Page Down leads from 31 December to 31 January and
      // Arrow Down to 7 February, which Enter selects. In the second case the Enter after the
      // picker's own must not select a day.
      key(name);
    }
    expect(selectionOf(calendar).join()).toBe(expected);
  });

  it('moves the focus into the second month, and the months only beyond it', async () => {
    const calendar = await showCalendar('2024-01-31', { months: 2 });
    calendar.focus();
    const starts = [];
    for (const name of ['ARROW_RIGHT', 'PAGE_DOWN'] as const) {
      key(name);
      await nextRendering();
      starts.push([textOf(calendar.getStartDate()), document.activeElement?.id]);
    }
    // Arrow Right goes from 31 January to 1 February, which is already visible, so the months
    // stay. Page Down leads to 1 March, beyond both, and March becomes the first month.
    expect(starts).toEqual([
      ['2024-01-01', 'c--Month1-20240201'],
      ['2024-03-01', 'c--Month0-20240301'],
    ]);
  });

  it('keeps its months and the focus when a picker is left, and in another theme', async () => {
    const calendar = await showCalendar('2024-01-31', { months: 2 });
    calendar.focus();
    for (const name of ['ARROW_RIGHT', 'F4', 'ESCAPE'] as const) {
      key(name);
      await nextRendering();
    }
    // A theme change renders again; the focus must return to 1 February in the second month, not
    // to the first one.
    calendar.onThemeChanged();
    await nextRendering();
    expect(document.activeElement?.id).toBe('c--Month1-20240201');
  });

  it('opens pickers by F4, and closes them by Escape before it cancels', async () => {
    const cancel = vi.fn();
    const calendar = await showCalendar('2024-03-15', { cancel });
    calendar.focus();
    const seen = [];
    for (const [name, shiftKey] of [
      ['F4', false],
      ['F4', true],
      ['F4', true],
      ['ESCAPE', false],
      ['ESCAPE', false],
    ] as const) {
      key(name, undefined, { shiftKey });
      await nextRendering();
      seen.push(header());
    }
    // F4 opens the months, so the header shows the year alone; with Shift it opens the years and
    // then the ranges of years, which have no heading. The first Escape leads from there straight
    // back to the days, and the second one cancels.
    expect([seen, cancel.mock.calls.length]).toEqual([
      ['2024', '2014 - 2033', '', 'March|2024', 'March|2024'],
      1,
    ]);
  });
});

describe('limits', () => {
  it('disable arrows, months and years', async () => {
    await showCalendar('2024-06-10', { minDate: date('2023-11-30'), maxDate: date('2024-06-20') });
    expect([disabledArrows(), cell('2024-06-21').hasAttribute('aria-disabled')]).toEqual([
      ['next'],
      true,
    ]);

    // Next is disabled at 2024, so pressing it must do nothing. Prev then reaches 2023, where the
    // limit of 30 November leaves two months; had next worked, prev would have led back to 2024.
    await go('B1', 'next', 'prev');
    expect([disabledArrows(), textsOf('.kawUiCalItem:not(.kawUiCalItemDsbl)')]).toEqual([
      ['prev'],
      ['November', 'December'],
    ]);
    // One page of years holds both limits, so neither arrow has anywhere to go.
    await go('B2');
    expect([disabledArrows(), textsOf('.kawUiCalItem:not(.kawUiCalItemDsbl)')]).toEqual([
      ['prev', 'next'],
      ['2023', '2024'],
    ]);
  });

  it('repair each other and take the focused day along', async () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const calendar = await showCalendar('2024-01-10', { maxDate: date('2024-03-01') });
    // The new minimum lies after the maximum of 1 March. The maximum moves to the end of the
    // minimum's month, 31 May, and the focused 10 January moves up to the minimum.
    calendar.setMinDate(date('2024-05-20'));

    expect([textOf(calendar.getMaxDate()), focusOf(calendar)]).toEqual([
      '2024-05-31',
      '2024-05-20',
    ]);
    expect(warning.mock.calls[0][0]).toBe('minDate > maxDate -> maxDate set to end of the month');
    // This day is one past the repaired maximum, so focusDate must already check against the new
    // limit.
    expect(() => calendar.focusDate(date('2024-06-01'))).toThrow('Date must not be in valid range');
  });
});

describe('header and columns', () => {
  // Two months get a heading each, whereas three share one that names the first and the last month
  // and the year of the first.
  it.each<[Settings<Calendar>, string]>([
    [{ months: 2, primaryCalendarType: 'Japanese' }, 'December|6 Reiwa|January|7 Reiwa'],
    [{ months: 3 }, 'December – February|2024'],
  ])('name %j', async (settings, expected) => {
    await showCalendar('2024-12-15', settings, 800);
    expect(header()).toBe(expected);
  });

  it('add the months and years of a second calendar', async () => {
    await showCalendar('2024-07-15', { secondaryCalendarType: 'Islamic' });
    // July 2024 reaches over the turn of the Islamic year, so months and years both appear as
    // ranges.
    expect(textsOf('.kawUiCalHeadBAddText').join('|')).toMatch(
      /^Dhuʻl-H\.\s–\sMuh\.\|1445 AH\s–\s1446 AH$/,
    );
  });

  it.each([
    [5, 1500, 3],
    [6, 1500, 3],
    [8, 1500, 4],
    [3, 700, 2],
    [3, 0, 1],
  ])('put %i months at %i px into %i columns', async (months, width, columns) => {
    await showCalendar('2024-01-01', { months }, width);
    // The share of the first month tells the number of columns: four give 25%. The count of months
    // matters besides the width, as at 1500 pixels six months take three columns and eight take
    // four.
    expect(byId('c--Month0').style.width).toBe(`${100 / columns}%`);
  });
});

describe('selecting', () => {
  it('drags an interval into the next month, and keeps it while the pickers are used', async () => {
    const select = vi.fn();
    const calendar = await showCalendar('2024-01-01', {
      months: 2,
      intervalSelection: true,
      select,
    });
    mouse('mousedown', cell('2024-01-20'));
    mouse('mousemove', cell('2024-02-10'));
    mouse('mouseup', cell('2024-02-10'));
    // The pickers move the view to June 2020, far from the interval. They may change neither the
    // selection nor the number of select events.
    await go('B1', 'June', 'B2', '2020');
    expect([selectionOf(calendar), select.mock.calls.length]).toEqual([
      ['2024-01-20..2024-02-10'],
      1,
    ]);
  });

  it('keeps its days where a listener refuses the week, and focuses the week all the same', async () => {
    const calendar = await showCalendar('2024-06-01', {
      singleSelection: false,
      selectedDates: [range('2024-06-03')],
      weekNumberSelect: (event) => event.preventDefault(),
    });
    // With weeks from Sunday, week 24 of 2024 begins on 9 June. The refused event keeps 3 June
    // selected, but the focus still moves to that first day.
    press('c--Month0-WNum-24');
    expect([selectionOf(calendar), focusOf(calendar)]).toEqual([['2024-06-03'], '2024-06-09']);
  });
});

describe('the legend', () => {
  it('gives entries without a type the free ones, then further numbers', () => {
    const items = Array.from({ length: 22 }, () => new CalendarLegendItem());
    items[1].setType('Type01');
    const legend = new CalendarLegend({ items, standardItems: [''] });
    // The second entry holds Type01, so the first gets Type02. The one at index 19 is the
    // nineteenth without a type and takes Type20; from index 20 on the numbers simply continue.
    const types = [0, 1, 19, 20, 21].map((index) => legend._getItemType(items[index], items));
    expect(types).toEqual(['Type02', 'Type01', 'Type20', 'Type21', 'Type22']);
    // Every plain object inherits a member called constructor, so a careless lookup among the
    // known names would accept it.
    expect(() => legend.setStandardItems(['Today', 'constructor'])).toThrow(
      "Invalid value 'constructor'.",
    );
  });

  it('has only the days of the focused entry marked', async () => {
    const types = ['Type01', 'Type02'] as const;
    const legend = new CalendarLegend({
      items: types.map((type) => new CalendarLegendItem(type, { type })),
    });
    const specialDates = types.map(
      (type, index) => new SpecialDateItem({ type, startDate: date(`2024-06-1${index}`) }),
    );
    await show(legend);
    await showCalendar('2024-06-01', { legend, specialDates });
    const marked = () => textsOf('[class*="kawUiCalItemType"]');
    expect(marked()).toEqual(['10', '11']);

    press('Type02');
    await nextRendering();
    // Of the two special days, the 10th has Type01 and the 11th Type02, so the mark on the 10th
    // has to go while the second entry is focused.
    expect(marked()).toEqual(['11']);
  });
});

it('shortens the names that no longer fit in another theme', async () => {
  const calendar = await showCalendar('2024-09-01');
  // The names count as too wide only from here on, after the first rendering, so the theme change
  // has to make the views measure again.
  vi.spyOn(Element.prototype, 'scrollWidth', 'get').mockReturnValue(80);
  for (const view of [calendar, calendar._getMonthPicker(), ...calendar._months.getAll()]) {
    view.onThemeChanged();
  }
  await nextRendering();
  expect([header(), textsOf('.kawUiCalWH [aria-hidden]').join('')]).toEqual([
    'Sep|2024',
    'SMTWTFS',
  ]);
});

it('shows the days of the next record after its user has changed the selection', async () => {
  const calendar = await showCalendar('2024-06-01', { singleSelection: false });
  const days = [{ day: '2024-06-03' }, { day: '2024-06-04' }];
  calendar.setModel(new JSONModel([{ days }, { days }])).bindElement('/0');
  const template = new DateRangeItem({ startDate: { path: 'day', formatter: date } });
  calendar.bindAggregation('selectedDates', { path: 'days', template });
  // Pressing a selected day takes it out of the selection, and pressing a free one adds it.
  press(cell('2024-06-03'));
  press(cell('2024-06-12'));
  expect(selectionOf(calendar)).toEqual(['2024-06-04', '2024-06-12']);

  // Both records hold the same days, so comparing old and new data would find no difference. The
  // selection must be built anew all the same, or the user's changes would pass over to the next
  // record.
  calendar.bindElement('/1');
  expect(selectionOf(calendar)).toEqual(['2024-06-03', '2024-06-04']);
});
