/*
 * Checks the pickers for months and years, first by themselves and then inside the calendars that
 * combine them with a header. Items are found by their visible text, and selections are read back
 * as dates on the first day of a month or year. The mocked current date makes 2024 the year where
 * a test names none.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { MonthPicker } from '../../../../../src/kaw/ui/unified/calendar/MonthPicker.ts';
import { YearPicker } from '../../../../../src/kaw/ui/unified/calendar/YearPicker.ts';
import { CustomMonthPicker } from '../../../../../src/kaw/ui/unified/internal/CustomMonthPicker.ts';
import { CustomYearPicker } from '../../../../../src/kaw/ui/unified/internal/CustomYearPicker.ts';
import { type KeyName, key, mouse, press } from '../../../../support/gestures.ts';
import { nextRendering, show, startPage } from '../../../../support/testControls.ts';
import { date, item, range, selectionOf, textsOf } from './calendars.ts';

beforeEach(startPage);

describe('MonthPicker', () => {
  it('ends its last page with December, and refuses what is no month before storing it', async () => {
    // Pages of five would put December on one that starts with November; the last page is moved
    // back to start with August, so that it stays full.
    const picker = new MonthPicker({ month: 11, months: 5 });
    expect(() => picker.setMonth(12)).toThrow('Property month must be between 0 and 11; ');
    await show(picker);
    expect([picker.getMonth(), textsOf('.kawUiCalItem')[0], document.activeElement]).toEqual([
      11,
      'August',
      item('December'),
    ]);
  });

  it('picks intervals within its range, by two presses or by a drag', async () => {
    const select = vi.fn();
    // The limits are given in reverse and put in order, which allows February to October. So the
    // press on January is ignored, and the one on February completes the interval begun in May.
    // With the drag that makes three events.
    const picker = new MonthPicker({ intervalSelection: true, select }).setMinMax(9, 1);
    await show(picker);
    press(item('May'));
    mouse('mouseover', item('February'));
    expect(textsOf('.kawUiCalItemSelBetween')).toEqual(['March', 'April']);
    press(item('January'));
    press(item('February'));
    expect(selectionOf(picker)).toEqual(['2024-02-01..2024-05-01']);

    press(item('July'), { releaseOn: item('September') });
    expect([selectionOf(picker), select.mock.calls.length]).toEqual([
      ['2024-07-01..2024-09-01'],
      3,
    ]);
  });

  it('pages on from its last page to the first, and not back beyond that', () => {
    const picker = new MonthPicker({ months: 4, month: 9 });
    const turns = ['nextPage', 'previousPage', 'nextPage'] as const;
    // Each turn acts on the same picker: from September to December it goes to the first page,
    // stays there, then moves on to May.
    expect(turns.map((turn) => picker[turn]().getStartMonth())).toEqual([0, 0, 4]);
  });

  it('abbreviates names that do not fit', async () => {
    vi.spyOn(Element.prototype, 'scrollWidth', 'get').mockReturnValue(80);
    await show(new MonthPicker());
    expect(item('Sep')?.getAttribute('aria-label')).toBe('September');
  });
});

describe('YearPicker', () => {
  // A page holds 20 years and begins ten before the given one, unless that passes year 1 or 9999.
  // The arrows move by rows of four: 2024, 2020, 2016, and then 2012, which is on the page before.
  it.each<[string, KeyName[], string, string]>([
    ['2024', [], '2014', '2024'],
    ['0005', [], '0001', '0005'],
    ['9995', [], '9980', '9995'],
    ['2024', ['PAGE_UP'], '1994', '2004'],
    ['2024', ['ARROW_UP', 'ARROW_UP', 'ARROW_UP'], '1994', '2012'],
    ['9980', ['PAGE_DOWN'], '9980', '9999'],
    ['0001', ['ARROW_LEFT'], '0001', '0001'],
  ])('around %s after %j begins with %s', async (year, keys, first, focused) => {
    await show(new YearPicker({ date: date(`${year}-06-01`) }));
    for (const name of keys) {
      key(name);
      await nextRendering();
    }
    expect([textsOf('.kawUiCalItem')[0], document.activeElement?.textContent]).toEqual([
      first,
      focused,
    ]);
  });
});

describe('calendars of months and years', () => {
  it('select a month, also of another year, in the one selected date', async () => {
    const [select, cancel] = [vi.fn(), vi.fn()];
    const picker = new CustomMonthPicker('c', {
      selectedDates: [range('2021-08-31')],
      select,
      cancel,
    });
    await show(picker);
    expect([textsOf('.kawUiCalHeadB'), textsOf('.kawUiCalItemSel')]).toEqual([
      ['2021'],
      ['August'],
    ]);

    // The targets are functions because each item exists only once the press before it has been
    // rendered. Choosing the year 2019 fires no select; the month does.
    for (const target of [() => 'c--Head-B2', () => item('2019'), () => item('February')]) {
      press(target());
      await nextRendering();
    }
    key('ESCAPE');
    expect([selectionOf(picker), textsOf('.kawUiCalItemSel')]).toEqual([
      ['2019-02-01'],
      ['February'],
    ]);
    expect([select.mock.calls.length, cancel.mock.calls.length]).toEqual([1, 1]);
  });

  it.each([
    [false, '2020-01-01'],
    [true, '2020-01-01..2030-01-01'],
  ])('select years, as an interval: %s', async (intervalSelection, expected) => {
    const picker = new CustomYearPicker({ intervalSelection });
    await show(picker);
    for (const year of ['2030', '2020']) {
      press(item(year));
      await nextRendering();
    }
    // The later, smaller year becomes the start of the interval, whereas single selection just
    // replaces 2030. The page stays around 2024 in both cases.
    expect([selectionOf(picker), textsOf('.kawUiCalHeadB')]).toEqual([[expected], ['2014 - 2033']]);
  });
});
