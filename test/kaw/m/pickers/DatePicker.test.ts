/*
 * Checks that a date picker, and its relatives for time, keep four things in step: the text in the
 * field, the string value, the Date value and the validity. The first groups cover typing, bounds,
 * key steps and changes of format, then bindings to a model, and finally the calendar and clocks,
 * where a day or hour is picked and confirmed. Most expectations depend on the local zone, which
 * is eight hours behind universal time in winter and seven in summer. The other zones named here
 * are chosen to differ from it.
 */
import { describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { DatePicker } from '../../../../src/kaw/m/DatePicker.ts';
import { DateTimePicker } from '../../../../src/kaw/m/DateTimePicker.ts';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { TimePicker } from '../../../../src/kaw/m/TimePicker.ts';
import { Element } from '../../../../src/kaw/ui/core/Element.ts';
import localization from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { EdmDate } from '../../../../src/kaw/ui/model/odata/type/Date.ts';
import { DateTime } from '../../../../src/kaw/ui/model/odata/type/DateTime.ts';
import { DateTimeOffset } from '../../../../src/kaw/ui/model/odata/type/DateTimeOffset.ts';
import { DateTimeWithTimezone } from '../../../../src/kaw/ui/model/odata/type/DateTimeWithTimezone.ts';
import type { SimpleType } from '../../../../src/kaw/ui/model/SimpleType.ts';
import { DateType } from '../../../../src/kaw/ui/model/type/Date.ts';
import { key, tap, type } from '../../../support/gestures.ts';
import { leave, listen, settle } from '../fields/fields.ts';
import { flush, focusedId, show, useDevice } from '../popups/page.ts';
import { at, changesOf, click, day, enter, plain, wall } from './pickers.ts';

const GERMAN = { displayFormat: 'dd.MM.yyyy' };
const catchWarnings = () => vi.spyOn(Log, 'warning').mockImplementation(() => {});
/**
 * One snapshot of what must agree: the string value, the Date as local wall time, the visible text
 * and the validity. Comparing them together catches a setter that updates just some of them.
 */
const state = (picker: DatePicker) => [
  picker.getValue(),
  wall(picker.getDateValue()),
  picker.getDOMValue(),
  picker.isValidValue(),
];

describe('the two values of a date picker', () => {
  it('follow each other, whatever the order of the settings', async () => {
    // The value comes before its format among the settings, yet it has to be read with that
    // format: 05-2024-10 is the tenth of May.
    const picker = await show(
      new DatePicker({ value: '05-2024-10', valueFormat: 'MM-yyyy-dd', ...GERMAN }),
    );
    expect(state(picker)).toEqual(['05-2024-10', '2024-05-10 00:00', '10.05.2024', true]);

    // Three in the morning universal time is 19:00 on the previous day in the local zone. The
    // string value takes that local day, and the Date keeps its hour.
    picker.setDateValue(new Date('2024-01-01T03:00:00Z'));
    expect(state(picker)).toEqual(['12-2023-31', '2023-12-31 19:00', '31.12.2023', true]);
    expect(() => picker.setDateValue('2024' as never)).toThrow(
      'Date must be a JavaScript or ZT5Date',
    );

    // No argument clears the value. An empty field counts as valid.
    picker.setDateValue();
    expect(state(picker)).toEqual(['', undefined, '', true]);
  });

  it('keep a text that is no date as an invalid value', async () => {
    const warning = catchWarnings();
    const picker = await show(new DatePicker({ value: 'soon' }));
    // Setting the same bad text again must not log a second warning.
    picker.setValue('soon');
    expect(state(picker)).toEqual(['soon', undefined, 'soon', false]);
    expect(warning).toHaveBeenCalledOnce();
  });

  it('take typed texts within the bounds, and keep the date for others', async () => {
    const picker = await show(new DatePicker({ ...GERMAN, maxDate: at('2024-05-10') }));
    const changes = changesOf(picker);
    // A four-digit year below 100 has to stay in the first century and must not turn into 1999.
    enter(picker, '1.3.0099');
    // Equal to maxDate, and so still allowed. The next entry is one day later: its text stays
    // visible and becomes the string value, but the Date remains at the last good day.
    enter(picker, '10.5.2024');
    enter(picker, '11.05.2024');
    await leave();
    expect(state(picker)).toEqual(['11.05.2024', '2024-05-10 00:00', '11.05.2024', false]);
    enter(picker, '');
    expect(changes).toEqual([
      ['0099-03-01', true],
      ['2024-05-10', true],
      ['11.05.2024', false],
      ['', true],
    ]);
  });

  it('are judged anew whenever a bound changes, by whole days', async () => {
    const warning = catchWarnings();
    const picker = await show(new DatePicker({ ...GERMAN, value: '2024-05-10' }));
    // The bound lies at 15:00 on the day of the value, which itself is at midnight. Bounds are
    // compared by day, so the value remains valid.
    expect(picker.setMinDate(at('2024-05-10T15:00')).isValidValue()).toBe(true);
    picker.setMinDate(at('2024-05-11'));
    await flush();
    expect([picker.isValidValue(), picker.getDOMValue()]).toEqual([false, '10.05.2024']);
    expect(warning.mock.calls[0][0]).toBe('DateValue not in valid date range');

    // This day is before the bound and therefore invalid at first. Removing the bound judges the
    // text again, and its date is taken over without the user typing it anew.
    enter(picker, '09.05.2024');
    expect(state(picker.setMinDate())).toEqual([
      '2024-05-09',
      '2024-05-09 00:00',
      '09.05.2024',
      true,
    ]);
    // A year with five digits is outside the supported range and is refused with an error.
    expect(() => picker.setMaxDate(at('+010000-01-01'))).toThrow(
      'between 0001-01-01 and 9999-12-31',
    );
  });

  it('come back on Escape, and typing is told live', async () => {
    const picker = await show(
      new DatePicker({ ...GERMAN, value: '10-2024-05', valueFormat: 'dd-yyyy-MM' }),
    );
    const log = listen(picker, 'liveChange', 'change');
    // Selecting from position 0 lets the typed character replace the whole text.
    picker.selectText(0).focus();
    type('1');
    key('ESCAPE');
    await leave();
    // Escape brings back the text in the display format, not in the value format, and reports it
    // as a live change. No change event follows on leaving, since the value is the same as before.
    expect(log).toEqual(['liveChange 1', 'liveChange 10.05.2024']);
  });

  it('are left alone by a text in a former format', async () => {
    const picker = await show(new DatePicker({ ...GERMAN, value: '2024-05-10' }));
    picker.focus();
    type('1');
    key('ESCAPE');
    picker.setDisplayFormatType('Buddhist');
    await flush();
    // The Buddhist calendar counts 543 years more, so 2024 is shown as 2567.
    expect(picker.getDOMValue()).toBe('10.05.2567');
    // The new format has no day, and toggleOpen follows before any flush. Whatever text is in the
    // field at that moment, it must not be read back as a value, or the tenth would be lost.
    picker.setDisplayFormat('MM/yyyy').toggleOpen(false);
    expect(state(picker)).toEqual(['2024-05-10', '2024-05-10 00:00', '05/2567', true]);
  });

  // Page keys step by a day, with Shift by a month and with Ctrl by a year. A day that the target
  // month lacks is cut to its last day, so 31 January becomes 29 February. One month before 15
  // January is 15 December, which lies before minDate, so the step ends at the bound, 20 December.
  it.each([
    ['2024-01-31', 'PAGE_UP', { shiftKey: true }, '2024-02-29'],
    ['2024-02-29', 'PAGE_UP', { ctrlKey: true }, '2025-02-28'],
    ['2024-01-01', 'PAGE_DOWN', {}, '2023-12-31'],
    ['2024-01-15', 'PAGE_DOWN', { shiftKey: true }, '2023-12-20'],
  ] as const)('move from %s by %s %o to %s', async (value, name, modifiers, expected) => {
    const picker = await show(new DatePicker({ value, minDate: at('2023-12-20') }));
    const changes = changesOf(picker);
    key(name, picker._getInner(), modifiers);
    expect(changes).toEqual([[expected, true]]);
  });
});

it.each<[string, string, typeof DatePicker | typeof TimePicker]>([
  ['2024-03-05', '05.03.24', DatePicker],
  ['2024-03-05T14:30:00', '05.03.24, 14:30', DateTimePicker],
  ['14:30:00', '14:30', TimePicker],
])('%s stays when language and zone change before a visit', async (value, text, Field) => {
  const field = await show(new Field({ value, displayFormat: 'short' }));
  // Makes the field known to the localization helper, so that the changes of language and zone
  // below reach it.
  localization.registerForUpdate('Elements', () => ({ field: field as object }));
  Localization.setLanguage('de');
  Localization.setTimezone('Asia/Tokyo');
  // The text already follows the German format at this point, without a flush. The hour remains
  // 14:30, because the value is a wall time and not a moment that would move with the zone.
  expect(field.getDOMValue()).toBe(text);

  field.focus();
  // Visiting and leaving the field without typing must not read the text again in a way that
  // alters the value.
  await leave();
  expect([field.getDOMValue(), field.getValue()]).toEqual([text, value]);
});

describe('a bound date picker', () => {
  const pattern = 'dd.MM.yyyy';
  // Each row has a type, the model value for 31 December 2023 and the one expected for 1 March of
  // the year 50. The values are functions, so they are worked out when the test runs and not while
  // the table is built. For DateTimeOffset, local midnight is 08:00 universal time in 2023, but
  // 07:52:58 in the year 50, when the zone data gives local mean time.
  it.each<[string, SimpleType, () => unknown, () => { valueOf(): unknown }]>([
    [
      'a timestamp',
      new DateType({ pattern, source: { pattern: 'timestamp' } }),
      () => at('2023-12-31').getTime(),
      () => at('0050-03-01').getTime(),
    ],
    [
      'a text',
      new DateType({ pattern, source: { pattern: 'yyyyddMM' } }),
      () => '20233112',
      () => '00500103',
    ],
    [
      'universal time',
      new DateType({ pattern, UTC: true }),
      () => new Date('2023-12-31'),
      () => new Date('0050-03-01'),
    ],
    ['Edm.Date', new EdmDate({ pattern }), () => '2023-12-31', () => '0050-03-01'],
    [
      'Edm.DateTime',
      new DateTime({ pattern }, { displayFormat: 'Date' }),
      () => new Date('2023-12-31'),
      () => new Date('0050-03-01'),
    ],
    [
      'Edm.DateTimeOffset',
      new DateTimeOffset({ pattern }, { V4: true }),
      () => '2023-12-31T08:00:00Z',
      () => '0050-03-01T07:52:58Z',
    ],
  ])('shows and writes the day of %s', async (_, boundType, first, second) => {
    const model = new JSONModel({ date: first() });
    const picker = await show(
      new DatePicker({ models: model, value: { path: '/date', type: boundType } }),
    );
    expect(state(picker)).toEqual(['31.12.2023', '2023-12-31 00:00', '31.12.2023', true]);
    enter(picker, '1.3.0050');
    // The model may hold a number, a string or a Date, and valueOf brings them to a form that can
    // be compared. The year check afterwards makes sure that 50 did not become 1950.
    expect(model.getProperty('/date').valueOf()).toEqual(second().valueOf());
    expect(picker.getDateValue()?.getFullYear()).toBe(50);
  });

  it.each<[string, SimpleType | undefined]>([
    ['text', undefined],
    ['date type', new EdmDate({ pattern })],
  ])('by %s takes no year of which a digit is missing', async (_, boundType) => {
    const model = new JSONModel({ date: '2023-12-31' });
    const value = { path: '/date', type: boundType };
    const picker = await show(new DatePicker({ models: model, value, displayFormat: pattern }));
    enter(picker, '3.12.202');
    expect([picker.isValidValue(), picker.getDOMValue()]).toEqual([false, '3.12.202']);
    // Without a type the raw text goes into the model even though it is invalid. With a type the
    // parse fails, and the model keeps the last good date.
    expect(model.getProperty('/date')).toBe(boundType ? '2023-12-31' : '3.12.202');
    enter(picker, '3.12.0202');
    expect([picker.isValidValue(), model.getProperty('/date')]).toEqual([true, '0202-12-03']);
  });

  it.each<[string, SimpleType | undefined]>([
    ['displayFormat', undefined],
    ['type', new DateType({ pattern: 'dd.MM.yy', source: {} })],
    ['type of a service', new EdmDate({ pattern: 'dd.MM.yy' })],
  ])('keeps the century of a birthday whose %s has a short year', async (_, boundType) => {
    const model = new JSONModel({ date: '1935-03-09' });
    const value = { path: '/date', type: boundType };
    const picker = await show(new DatePicker({ models: model, value, displayFormat: 'dd.MM.yy' }));
    // Changes the day in the text as it is shown, like a user correcting one part of it. The year
    // appears with four digits here despite the short pattern, so reading the text back leads to
    // 1935 again.
    enter(picker, picker.getDOMValue().replace('09', '10'));
    expect([picker.getDOMValue(), model.getProperty('/date')]).toEqual([
      '10.03.1935',
      '1935-03-10',
    ]);
    enter(picker, '11.03.1985');
    // For 1985 two digits are enough to get back to the same year, so the short pattern is used.
    expect([picker.getDOMValue(), model.getProperty('/date')]).toEqual(['11.03.85', '1985-03-11']);
  });

  it('keeps the century of an hour of birth in a date-time picker with a short year', async () => {
    const model = new JSONModel({ birth: '1935-03-09T10:00:00' });
    const displayFormat = 'dd.MM.yy HH:mm';
    const picker = await show(
      new DateTimePicker({ models: model, value: '{/birth}', displayFormat }),
    );
    enter(picker, picker.getDOMValue().replace('10:00', '11:00'));
    expect([picker.getDOMValue(), model.getProperty('/birth')]).toEqual([
      '09.03.1935 11:00',
      '1935-03-09T11:00:00',
    ]);
  });

  it('changes no record by showing it, also where both of its values are bound', async () => {
    // The model gets a clone, so the records stay as they were and can serve for the comparison
    // after the model has been written to.
    const records = ['2024-01-05', '2024-02-07'].map((value) => ({ value, date: at(value) }));
    const model = new JSONModel(structuredClone(records));
    const picker = await show(
      new DatePicker({ models: model, value: '{value}', dateValue: '{date}' }),
    );
    // Going back and forth moves both bindings from record to record. While they do so one after
    // the other, the value of one record must not be written into the other.
    for (const path of ['/0', '/1', '/0']) {
      picker.bindObject(path);
    }
    expect(model.getData()).toEqual(records);

    enter(picker, 'Mar 9, 2024');
    // Typing updates both properties, but just in the record that is bound now.
    expect(model.getData()).toEqual([{ value: '2024-03-09', date: at('2024-03-09') }, records[1]]);
  });

  it('follows its model while it has the focus, unless the user is typing', async () => {
    const model = new JSONModel({ date: '2024-05-10' });
    const picker = await show(new DatePicker({ models: model, value: '{/date}', ...GERMAN }));
    picker.focus();
    model.setProperty('/date', '2024-05-11');
    // Having the focus alone does not block the model. Once a character has been typed, a new
    // model value must not overwrite what the user is writing.
    expect(picker.getDOMValue()).toBe('11.05.2024');
    picker.selectText(0);
    type('7');
    model.setProperty('/date', '2024-05-12');
    await flush();
    expect(picker.getDOMValue()).toBe('7');
  });
});

describe('the calendar of a date picker', () => {
  it('commits the typed text, tells its days, and closes with a pick', async () => {
    const picker = await show(new DatePicker('p', GERMAN));
    const log = listen(picker, 'change');
    // Also logs the first day of the range that the calendar shows. For May 2024 that is Sunday 28
    // April, as the grid begins with a whole week.
    picker.attachNavigate((event) =>
      log.push(`from ${wall(event.getParameter('dateRange').getStartDate())}`),
    );
    picker.focus();
    type('10.5.2024');
    key('F4');
    await settle();
    expect(document.activeElement).toBe(day('20240510'));
    await click(day('20240521'));
    // The order matters: the typed text is committed before the calendar opens, so the calendar
    // can begin at that date, and the pick is a change of its own.
    expect(log).toEqual(['change 2024-05-10', 'from 2024-04-28 00:00', 'change 2024-05-21']);
    expect([picker.isOpen(), focusedId(), picker.getDOMValue()]).toEqual([
      false,
      'p-inner',
      '21.05.2024',
    ]);

    // The icon works as a toggle: the second click closes the calendar instead of opening it
    // again.
    await click('p-icon');
    expect(picker.isOpen()).toBe(true);
    await click('p-icon');
    expect(picker.isOpen()).toBe(false);
  });

  it('begins at the nearer bound, and with a footer waits for OK', async () => {
    // The bound is later than today, so the calendar has to open in March 2025 for the day clicked
    // below to be there.
    const picker = await show(new DatePicker('p', { showFooter: true, minDate: at('2025-03-10') }));
    await click('p-icon');
    // OK stays disabled as long as no day has been picked.
    expect(document.getElementById('p-OK')?.hasAttribute('disabled')).toBe(true);
    await click(day('20250312'));
    // Cancel drops the picked day. A new opening, another pick and OK are needed before the value
    // changes.
    await click('p-Cancel');
    expect(picker.getValue()).toBe('');
    await click('p-icon');
    await click(day('20250313'));
    await click('p-OK');
    expect(picker.getValue()).toBe('2025-03-13');
  });

  it('offers months where the format has no day', async () => {
    const picker = await show(new DatePicker('p', { displayFormat: 'MM/yyyy' }));
    await click('p-icon');
    const name = document.getElementById('p-RP-popover')?.getAttribute('aria-labelledby');
    expect(name?.split(' ').map((id) => document.getElementById(id)?.textContent)).toContain(
      'Choose Month',
    );
    // Months are counted from 0 here, so 2 is March. The value takes the first day of the month,
    // in the year that is current in these tests.
    await click(document.querySelector('[data-kaw-month="2"]'));
    expect(picker.getValue()).toBe('2023-03-01');
  });

  it('offers years, within the bounds, where the format has no month', async () => {
    const settings = { displayFormat: 'yyyy', value: '2021-06-07', minDate: at('2019-05-05') };
    const picker = await show(new DatePicker('p', settings));
    await click('p-icon');
    expect(document.activeElement?.textContent).toBe('2021');
    // The cell stands for 1 January 2019, which is before minDate. The result is moved to the
    // bound, 5 May, instead of being refused.
    await click(document.querySelector('[data-kaw-year-start="20190101"]'));
    expect(picker.getValue()).toBe('2019-05-05');
  });

  it('shows and steps in the calendar of the display, and keeps the value Gregorian', async () => {
    const picker = await show(
      new DatePicker('p', { ...GERMAN, displayFormatType: 'Islamic', value: '2024-02-01' }),
    );
    // The month step follows the displayed calendar: 20.07.1445 becomes 20.08.1445. The arrow key
    // then adds one day, and the value is written as the matching Gregorian date.
    key('PAGE_UP', 'p-inner', { shiftKey: true });
    await click('p-icon');
    key('ARROW_RIGHT');
    key('ENTER');
    expect([picker.getDOMValue(), picker.getValue()]).toEqual(['21.08.1445', '2024-03-02']);
  });

  it('is a dialog under the labels of the field on a phone, and goes with the field', async () => {
    // The device is set before the picker is created, so that it opens a dialog. The label is
    // shown first because its text becomes the title.
    useDevice('phone');
    await show(new Label({ text: 'Due', labelFor: 'p' }));
    const picker = await show(new DatePicker('p'));
    tap('p-icon');
    await settle();
    expect(document.querySelector('.kawMDialog .kawMTitle')?.textContent).toBe('Due');
    expect(document.getElementById('p-Cancel')).toBeNull();
    // Without a footer a tap on a day commits it and closes the dialog.
    tap(day('20231224'));
    await settle();
    expect([picker.getValue(), picker.isOpen()]).toEqual(['2023-12-24', false]);
    picker.destroy();
    // Calendar, popup and button are elements with ids of their own. If they outlived the field, a
    // new picker with the same id would clash with them. Missing ones are filtered out, so the
    // list has to be empty.
    expect(
      ['p-cal', 'p-RP', 'p-OK'].map((id) => Element.getElementById(id)).filter(Boolean),
    ).toEqual([]);
  });
});

describe('a date-time picker', () => {
  // Types into the hour part of the clocks, which must already be open, and then waits for them to
  // settle.
  const setHour = async (digits: string) => {
    document.getElementById('p-Clocks-buttonH')?.focus();
    type(digits);
    await settle();
  };

  it.each([
    ['medium/short', 'May 10, 2024, 2:05 PM', 'HM'],
    ["dd.MM.yyyy HH:mm 'hrs'", '10.05.2024 14:05 hrs', 'HM'],
    ['medium', 'May 10, 2024, 2:05:09 PM', 'HMS'],
  ])(
    'in the format %s shows %s, and gives another time no seconds that it does not show',
    async (displayFormat, text, parts) => {
      const picker = await show(
        new DateTimePicker('p', { displayFormat, value: '2024-05-10T14:05:09' }),
      );
      expect(plain(picker.getDOMValue())).toBe(text);
      await click('p-icon');
      // The last letter of each spin button id tells its part, so the joined string lists the
      // parts in their order on the page.
      expect(
        [...document.querySelectorAll('[role=spinbutton]')].map(({ id }) => id.at(-1)).join(''),
      ).toBe(parts);
      await setHour(text.endsWith('PM') ? '03' : '15');
      await click('p-OK');
      // The value begins with 9 seconds. Where the format shows seconds they are kept, and where
      // it hides them a changed hour sets them to 0, so the user does not store seconds that were
      // never visible.
      expect(picker.getValue()).toBe(`2024-05-10T15:05:${parts === 'HMS' ? '09' : '00'}`);
    },
  );

  it('shows and reads the zone that is bound with its value', async () => {
    const model = new JSONModel({ moment: null, zone: 'Asia/Tokyo' });
    const value = {
      parts: ['/moment', '/zone'],
      type: new DateTimeWithTimezone({ format: 'yMdHm' }),
    };
    const picker = await show(new DateTimePicker('p', { models: model, value }));
    // Without a moment the field is empty and valid, but the zone is already shown.
    expect([picker.getDOMValue(), picker.isValidValue()]).toEqual(['', true]);
    expect(picker.getDomRef('timezoneID')?.textContent).toContain('Tokyo');

    model.setProperty('/moment', new Date('2024-05-10T20:00:00Z'));
    await flush();
    // In Tokyo, nine hours ahead, 20:00 universal time is 05:00 on the next day.
    expect(picker.getDOMValue()).toBe('5/11/2024, 05:00');
    await click('p-icon');
    await setHour('09');
    await click('p-OK');
    // The hour is set in the bound zone: 09:00 in Tokyo is midnight in universal time.
    expect(model.getProperty('/moment').toISOString()).toBe('2024-05-11T00:00:00.000Z');

    model.setProperty('/zone', 'Europe/Berlin');
    await flush();
    // A new zone leaves the moment alone and changes its text: midnight universal time is 02:00 in
    // Berlin in summer.
    expect(picker.getDOMValue()).toBe('5/11/2024, 02:00');
    expect(picker.getDomRef('timezoneID')?.textContent).toContain('Berlin');

    // as copied from a list
    enter(picker, '5/11/2024, 08:00 Asia, Tokyo');
    // The zone in the text is used to read it but is not taken over: 08:00 in Tokyo is 23:00
    // universal time on the day before, shown as 01:00 in Berlin. The model keeps Berlin.
    expect(plain(picker.getDOMValue())).toBe('5/11/2024, 01:00');
    expect(model.getData()).toEqual({
      moment: new Date('2024-05-10T23:00:00Z'),
      zone: 'Europe/Berlin',
    });
  });

  // Opening and confirming must not move the moment. The first is 02:30 in Berlin, a wall time
  // that the local zone skips that day. The second is the later of two 01:30s as the local clocks
  // go back. The third is already 4 November in Tokyo, although maxDate is the third, while
  // locally it is still 20:00 on the third.
  it.each([
    ['in an hour that the configured zone skips', 'Europe/Berlin', '2024-03-10T01:30:00.000Z'],
    ['in an hour that comes twice', '', '2024-11-03T09:30:00.000Z'],
    ['that its zone has on the day after the last', 'Asia/Tokyo', '2024-11-04T04:00:00.000Z'],
  ])('confirms a moment %s as it is', async (_, timezone, moment) => {
    const picker = await show(
      new DateTimePicker('p', { timezone, maxDate: at('2024-11-03'), dateValue: new Date(moment) }),
    );
    await click('p-icon');
    await click('p-OK');
    expect(picker.getDateValue()?.toISOString()).toBe(moment);
  });

  it('shows the same hour for records that have it in zones of their own', async () => {
    const start = '2024-05-10T10:00:00';
    const records = ['Asia/Seoul', 'Europe/Athens'].map((zone) => ({ start, zone }));
    const model = new JSONModel(records);
    const picker = await show(
      new DateTimePicker({ models: model, value: '{start}', timezone: '{zone}' }),
    );
    // Ten o'clock is 01:00 universal time in Seoul and 07:00 in Athens, so the text stays equal
    // while the moment differs. The new zone has to be applied together with the new record,
    // otherwise the second would be read in the zone of the first.
    for (const [index, moment] of ['01:00', '07:00'].entries()) {
      picker.setBindingContext(model.getContext(`/${index}`));
      await flush();
      expect(plain(picker.getDOMValue())).toBe('May 10, 2024, 10:00:00 AM');
      expect(picker.getDateValue()!.toISOString()).toContain(moment);
    }
  });

  it('keeps the moment, to the second, in another zone', async () => {
    const picker = await show(
      new DateTimePicker({ displayFormat: 'dd. HH:mm', dateValue: at('2024-05-10T14:05:09') }),
    );
    picker.setTimezone('Europe/Berlin');
    await flush();
    // 14:05 local time in May is 21:05 universal time and 23:05 in Berlin. The format shows no
    // seconds, so the 9 would be lost if the date were rebuilt from the text.
    expect([picker.getDOMValue(), picker.getDateValue()?.getSeconds()]).toEqual(['10. 23:05', 9]);
  });
});
