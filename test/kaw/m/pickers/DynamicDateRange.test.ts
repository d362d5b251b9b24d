/*
 * Drives a date range field through simulated typing, clicks and taps, then compares its text,
 * value, reported changes and focus. Typed text goes into the inner `_input`, while picks go
 * through the popover, whose parts are found by ids built on the control's id, such as
 * `r-option-TODAY` and `r-confirm`. Pages render after a delay, so tests settle before they read
 * what an action has drawn. The expected dates take Sunday, December 31, 2023 as today: yesterday
 * is Dec 30, and this week begins with today itself.
 */
import { describe, expect, it } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { DynamicDateOption } from '../../../../src/kaw/m/DynamicDateOption.ts';
import { DynamicDateRange } from '../../../../src/kaw/m/DynamicDateRange.ts';
import type { DynamicDateValue } from '../../../../src/kaw/m/DynamicDateUtil.ts';
import { DynamicDateValueHelpUIType } from '../../../../src/kaw/m/DynamicDateValueHelpUIType.ts';
import type { Select } from '../../../../src/kaw/m/Select.ts';
import localization from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, tap, type } from '../../../support/gestures.ts';
import { options, settle, textsOf } from '../fields/fields.ts';
import { focusedId, show, useDevice, wait } from '../popups/page.ts';
import { at, changesOf, click, day, enter, plain, wall } from './pickers.ts';

/**
 * The offered options come as one string split at its blanks, so 'DATE TODAY' offers two. The
 * fixed id r is what the ids in the tests below rest on.
 */
const create = (keys: string, value?: DynamicDateValue) =>
  show(new DynamicDateRange('r', { standardOptions: keys.split(' '), value }));
/**
 * Reads the inner field and not the value, so a test also sees text that could not be turned into
 * a date range.
 */
const textOf = (range: DynamicDateRange) => plain(range._input.getValue());
const labels = () => textsOf('.kawMDynamicDateRangePopover .kawMLabel').map(plain);

/**
 * Goes the way of a user: opens the list by the icon and picks an option, which leaves the popover
 * on the fields for its parameters. It suits options that ask for something; a fixed one such as
 * THISYEAR is applied at once and closes the popover.
 */
async function openOption(keys: string, option: string, value?: DynamicDateValue) {
  const range = await create(keys, value);
  await click('r-input-vhi');
  await click(`r-option-${option}`);
  return range;
}

describe('the text of a dynamic date range', () => {
  // The columns are the offered options, the operator, its values and the text. The text is put in
  // terms of what is offered: LASTDAYS with 1 reads "Yesterday" where YESTERDAY is offered, and
  // YESTERDAY reads "Last 1 Days" where only LASTDAYS is. THISWEEK has no such equal here and
  // leaves the field empty.
  it.each([
    ['TODAY', 'TODAY', [], 'Today (Dec 31, 2023)'],
    ['LASTDAYS YESTERDAY', 'LASTDAYS', [1], 'Yesterday (Dec 30, 2023)'],
    ['LASTDAYS', 'YESTERDAY', [], 'Last 1 Days (Dec 30, 2023)'],
    ['LASTDAYS', 'LASTDAYS', [7], 'Last 7 Days'],
    ['LASTDAYS', 'THISWEEK', [], ''],
  ])('with %s is for %s %j "%s"', async (keys, operator, values, text) => {
    expect(textOf(await create(keys, { operator, values }))).toBe(text);
  });

  it('is read without its dates, and kept where no offered option reads it', async () => {
    const range = await create('TODAY NEXTDAYS TOMORROW');
    const changes = changesOf(range);
    // What stands in parentheses is not compared with the real dates. "next 1 days" ends as
    // TOMORROW although NEXTDAYS is offered too, because one day ahead has a name of its own.
    for (const text of ['today (whenever)', 'next 1 days', 'This Week']) {
      enter(range._input, text);
      await settle();
    }
    expect(textOf(range)).toBe('This Week');
    // A blank counts as empty input: it reports null as a valid change, whereas the unread "This
    // Week" was reported as invalid.
    enter(range._input, ' ');
    expect(changes).toEqual([
      [{ operator: 'TODAY', values: [] }, true],
      [{ operator: 'TOMORROW', values: [] }, true],
      [{ operator: 'PARSEERROR', values: ['Incorrect value', 'This Week'] }, false],
      [null, true],
    ]);
  });

  it.each(['3/5/2024-3/7/2024', 'Mar 5, 2024 – Mar 7, 2024'])(
    'reads "%s" as a range',
    async (text) => {
      // DATE and TODAYFROMTO come first in the list, so the text has to get past both before
      // DATERANGE reads it.
      const range = await create('DATE TODAYFROMTO DATERANGE');
      enter(range._input, text);
      // The dates are written back with a hyphen between them, also where an en dash was typed.
      expect(textOf(range)).toBe('Mar 5, 2024 - Mar 7, 2024');
    },
  );

  it('stays what the user is typing, unless code sets another value', async () => {
    const model = new JSONModel({ value: { operator: 'TODAY', values: [] } });
    const range = await show(new DynamicDateRange({ value: '{/value}' }).setModel(model));
    range.focus();
    // Selects the former text, so that "Tom" replaces it instead of being added to it.
    range._input.selectText(0);
    type('Tom');
    // This update arrives in the middle of typing. It must not overwrite "Tom", but it must not be
    // lost either: Escape brings up Yesterday, not the Today from before.
    model.setProperty('/value', { operator: 'YESTERDAY', values: [] });
    await settle();
    expect(textOf(range)).toBe('Tom');
    key('ESCAPE');
    expect(textOf(range)).toContain('Yesterday');
    type('Tom');
    // A direct call of the setter wins over half-typed text, unlike the update through the binding
    // above.
    range.setValue(null);
    expect(textOf(range)).toBe('');
  });

  it('is written and read in a language that comes later', async () => {
    const range = await create('DATE', { operator: 'DATE', values: [at('2024-03-05')] });
    // Makes the range known to the helper before the language changes, so that the change can
    // reach it.
    localization.registerForUpdate('Elements', () => ({ range: range as object }));
    Localization.setLanguage('fr');
    await settle();
    expect(textOf(range)).toBe('5 mars 2024');

    // French puts the day first, so 6/3 is the 6th of March and not the 3rd of June.
    enter(range._input, '6/3/2024');
    expect(range.getValue()).toEqual({ operator: 'DATE', values: [at('2024-03-06')] });
  });

  it('keeps an Arabic date whole behind English words, and reads it back', async () => {
    Localization.setLanguage('ar-EG');
    const from = { operator: 'FROM', values: [at('2024-03-05')] };
    const range = await create('FROM TODAY', from);
    // The right-to-left marks (U+200F) are part of the expected text. They have to survive next to
    // the English word, and the last step types them back in to get the same date.
    expect(textOf(range)).toBe('From \u200f05\u200f/03\u200f/2024');

    enter(range._input, 'today');
    expect(textOf(range)).toBe('Today (\u200f31\u200f/12\u200f/2023)');
    enter(range._input, 'From \u200f05\u200f/03\u200f/2024');
    expect(range.getValue()).toEqual(from);
  });

  // A row's title and dates run together because the text is read without a separator. In the
  // second case the Arabic-Indic digit counts as 3 and fills the X of both options: the last 3
  // days end yesterday, and the next 3 weeks begin after the current one, on Jan 7.
  it.each([
    ['wee', ['Weeks', 'This WeekDec 31, 2023 – Jan 6, 2024'], 'THISWEEK'],
    [
      'x ٣',
      [
        'Date Ranges',
        'Last 3 DaysDec 28, 2023 – Dec 30, 2023',
        'Next 3 WeeksJan 7, 2024 – Jan 27, 2024',
      ],
      'NEXTWEEKS',
    ],
  ])('"%s" brings suggestions', async (typed, rows, operator) => {
    const range = await create('NEXTWEEKS TODAY THISWEEK LASTDAYS');
    range.focus();
    type(typed);
    // The suggestions come with a delay after typing, so reading the list earlier would find none.
    await wait(310);
    await settle();
    expect(options().map(plain)).toEqual(rows);
    await click([...document.querySelectorAll('.kawMSuggestionsPopover .kawMLIB')].at(-1));
    expect(range.getValue()?.operator).toBe(operator);
    // A week is written with its dates, but a count above one, as in "Next 3 Weeks", is written
    // without them.
    expect(textOf(range)).toBe(
      operator === 'THISWEEK' ? 'This Week (Dec 31, 2023 – Jan 6, 2024)' : 'Next 3 Weeks',
    );
  });
});

describe('the popover of a dynamic date range', () => {
  it('lists the options in groups, folded, and applies a fixed one at once', async () => {
    // The keys are out of order on purpose of the check below: the list follows the groups, not
    // the order given here. The options for last days and weeks fold into one row.
    const keys =
      'THISYEAR LASTWEEKSINCLUDED LASTDAYS LASTDAYSINCLUDED NEXTHOURS DATETIMERANGE DATERANGE TODAY';
    const range = await create(keys, { operator: 'LASTWEEKSINCLUDED', values: [2] });
    await click('r-input-vhi');
    expect(
      textsOf('.kawMDDRPopover .kawMLIB').map((text) => text?.replace(/\p{Co}/gu, '')),
    ).toEqual([
      'Single Dates',
      'Today',
      'Date Ranges',
      'From / To',
      'From / To (Date and Time)',
      'Last X Days / Weeks',
      'Next X Hours',
      'Years',
      'This Year',
    ]);
    // The value is LASTWEEKSINCLUDED, but its folded row carries the id of LASTDAYS, so the focus
    // is found there.
    expect(focusedId()).toBe('r-option-LASTDAYS');
    await click('r-option-THISYEAR');
    expect([range.getValue()?.operator, range._popup?.isOpen(), focusedId()]).toEqual([
      'THISYEAR',
      false,
      'r-input-inner',
    ]);
  });

  it('asks for count, unit and the current one only as far as there is a choice', async () => {
    const range = await openOption('LASTDAYS LASTDAYSINCLUDED LASTWEEKSINCLUDED', 'LASTDAYS', {
      operator: 'LASTDAYSINCLUDED',
      values: [3],
    });
    // Three days without today are Dec 28 to 30, and with today Dec 29 to 31. The given value
    // includes today, hence the selected line.
    expect(labels()).toEqual(
      expect.arrayContaining([
        'Dec 28, 2023 – Dec 30, 2023',
        'Dec 29, 2023 – Dec 31, 2023',
        'Selected: Dec 29, 2023 – Dec 31, 2023',
      ]),
    );
    const unit = range._parameters.get('LASTDAYS')?.[1].control as Select;
    await click(unit);
    await click(unit.getItemByKey('WEEKS'));
    // For weeks only the variant with the current week is offered, so nothing is left to choose
    // and the question disappears. The count of 3 outlives the change of unit.
    expect(labels()).not.toContain('Time Periods');
    await click('r-confirm');
    expect(range.getValue()).toEqual({ operator: 'LASTWEEKSINCLUDED', values: [3] });
  });

  it('offers the twin of its only unit', async () => {
    const range = await openOption('NEXTDAYS NEXTDAYSINCLUDED', 'NEXTDAYS');
    expect(labels()).not.toContain('Unit of Time');
    // The last radio button stands for the variant that includes today. The count was not touched,
    // so it is the initial 1.
    await click([...document.querySelectorAll('[role=radio]')].at(-1));
    await click('r-confirm');
    expect(range.getValue()).toEqual({ operator: 'NEXTDAYSINCLUDED', values: [1] });
  });

  it('waits for the days of a range, and makes them whole', async () => {
    const range = await openOption('DATERANGE', 'DATERANGE');
    expect(document.getElementById('r-confirm')?.hasAttribute('disabled')).toBe(true);
    await click(day('20231220'));
    // The second day lies before the first. The range still comes out in order, from the start of
    // the earlier day to the last minute of the later one.
    await click(day('20231212'));
    await click('r-confirm');
    expect(range.getValue()?.values.map((date) => wall(date as Date))).toEqual([
      '2023-12-12 00:00',
      '2023-12-20 23:59',
    ]);
  });

  // The values are functions, called once for the range and once for the expectation. If the
  // control altered the array or dates it was given, the comparison would therefore notice.
  it.each([
    ['SPECIFICMONTH', () => [0]],
    ['SPECIFICMONTHINYEAR', () => [1, 2031]],
    ['TODAYFROMTO', () => [-1, 3]],
    ['FROM', () => [at('2024-05-10')]],
    ['DATETIME', () => [at('2024-05-10T13:14:15')]],
    ['DATETIMERANGE', () => [at('2024-05-10T13:14:15'), at('2024-05-11T01:00')]],
  ])('gives back the value of %s that it was opened with', async (operator, values) => {
    const range = await openOption(operator, operator, { operator, values: values() });
    const changes = changesOf(range);
    await click('r-confirm');
    // Confirming reports a change even though the value is the same as before.
    expect(changes).toEqual([[{ operator, values: values() }, true]]);
  });

  it('gives the focus to the days of a calendar', async () => {
    await openOption('DATE', 'DATE');
    expect(document.activeElement).toBe(day('20231231'));
  });

  it('stays open under the picker of one of its fields', async () => {
    const range = await openOption('DATETIMERANGE', 'DATETIMERANGE');
    // Both fields open a picker of their own above the popover. Clicks in there must not count as
    // clicks outside, which would close the popover before the second field is filled.
    for (const { control } of range._parameters.get('DATETIMERANGE') ?? []) {
      await click(control.getId('icon'));
      await click(control.getId('cal--Month0-20231209'));
      await click(control.getId('OK'));
    }
    expect(range._popup?.isOpen()).toBe(true);
    await click('r-confirm');
    // Only the day was picked, so both times are the ones the pickers proposed.
    expect(range.getValue()?.values).toEqual([
      at('2023-12-09T22:30:15'),
      at('2023-12-09T22:30:15'),
    ]);
  });

  it('lists an option of the application in a group of its own, and asks for its parameters', async () => {
    class Sprint extends DynamicDateOption {
      override getGroup = () => 'Team';
      override getValueHelpUITypes = () => [new DynamicDateValueHelpUIType({ type: 'int' })];
      override format = ({ values }: DynamicDateValue) => `Sprint ${values}`;
      /**
       * With no result from parse, typed text cannot become a sprint; the value can come only from
       * the popover or from code.
       */
      override parse = () => undefined;
      override toDates = () => [];
    }
    const range = await create('THISYEAR');
    range.setGroupHeader('Team', 'Our Dates').addCustomOption(new Sprint({ key: 'My Sprint' }));
    await click('r-input-vhi');
    expect(textsOf('.kawMDDRPopover .kawMGHLI')).toEqual(['Years', 'Our Dates']);
    // The id leaves out the blank of the key "My Sprint".
    await click('r-option-MySprint');
    await click('r-confirm');
    expect(textOf(range)).toBe('Sprint 1');
  });

  it('changes nothing on Cancel, and opens with the options again, on a phone too', async () => {
    useDevice('phone');
    const range = await create('DATE TODAY');
    // The last tap reopens the popover after Cancel. It has to show the list again and not the
    // fields of DATE, which is why no confirm button may exist.
    for (const target of ['r-input-vhi', 'r-option-DATE', 'r-cancel', 'r-input-vhi']) {
      tap(target);
      await settle();
    }
    expect([range.getValue(), document.getElementById('r-confirm')]).toEqual([null, null]);
    tap('r-option-TODAY');
    await settle();
    expect(textOf(range)).toBe('Today (Dec 31, 2023)');
  });
});
