/*
 * Tests a time field together with the clocks and the number inputs that can open from it. Typing
 * and pasting pass through a mask, and many tables here fix which time results from short, odd or
 * foreign input once `leave` takes the focus away. For the panels, `useDevice` runs before the
 * picker is shown: the icon opens the clocks, and on a tablet or phone the field itself opens the
 * inputs. A pick in a panel reaches the picker's value with its OK button.
 */
import { describe, expect, it } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { TimePicker } from '../../../../src/kaw/m/TimePicker.ts';
import { TimePickerClock } from '../../../../src/kaw/m/TimePickerClock.ts';
import { TimePickerClocks } from '../../../../src/kaw/m/TimePickerClocks.ts';
import { TimePickerInputs } from '../../../../src/kaw/m/TimePickerInputs.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Time } from '../../../../src/kaw/ui/model/odata/type/Time.ts';
import { TimeOfDay } from '../../../../src/kaw/ui/model/odata/type/TimeOfDay.ts';
import { key, mouse, paste, tap, type } from '../../../support/gestures.ts';
import { leave, settle } from '../fields/fields.ts';
import { flush, focusedId, own, show, supplyBoxes, useDevice } from '../popups/page.ts';
import { at, changesOf, click, enter, plain, setNow, wall } from './pickers.ts';

/**
 * Value and text share one 24-hour format, so tests can compare both with the same string. A
 * property written after the spread overrides the one in here.
 */
const DURATION = { valueFormat: 'HH:mm', displayFormat: 'HH:mm', support2400: true };
/**
 * Joins what the clock buttons show, such as 17:45. The half of the day is not among them: a
 * quarter to six in the afternoon reads 5:45 in a 12-hour format.
 */
const buttons = () =>
  [...document.querySelectorAll('[role=spinbutton] bdi')].map((each) => each.textContent).join(':');
const inputs = () =>
  [...document.querySelectorAll<HTMLInputElement>('.kawMTPInputsContainer input')]
    .map(({ value }) => value)
    .join(':');

describe('a time picker', () => {
  // 24 o'clock has no minutes, so 24:30 falls back to 24:00. The date holds hour 0 for 24:00 and
  // for 00:00 alike; only the string tells the two apart.
  it.each([
    [true, '24:00', '24:00'],
    [true, '24:30', '24:00'],
    [true, '00:00', '00:00'],
    [false, '24:00', '00:00'],
  ])(
    'with support2400 %s takes %s as %s, also after 10:24',
    async (support2400, typed, expected) => {
      const picker = await show(new TimePicker({ value: '10:24', ...DURATION, support2400 }));
      const changes = changesOf(picker);
      enter(picker, typed);
      // Forces a new rendering between the change and the loss of focus. The text has to survive
      // it, and leaving must not report the change a second time.
      picker.invalidate();
      await leave();
      expect([changes, picker.getDOMValue(), picker.getDateValue()?.getHours()]).toEqual([
        [[expected, true]],
        expected,
        0,
      ]);
    },
  );

  it('shows a value as it is given, and reports no change for it', async () => {
    const picker = await show(new TimePicker(DURATION));
    const changes = changesOf(picker);
    // A value set by code is not padded to 08:05, and merely passing through the field does not
    // count as a change.
    expect(picker.setValue('8:05').getDOMValue()).toBe('8:05');
    picker.focus();
    await leave();
    expect([changes, picker.getValue()]).toEqual([[], '8:05']);
    picker.setDateValue();
    expect([picker.getValue(), picker.getDateValue(), picker.isValidValue()]).toEqual([
      '',
      null,
      true,
    ]);
  });

  it('keeps its date for a text that is no time, and takes typing back on Escape', async () => {
    const picker = await show(new TimePicker({ value: '09:05:00', displayFormat: 'H:mm' }));
    const changes = changesOf(picker);
    picker.selectText(0).focus();
    type('7');
    key('ESCAPE');
    expect(picker.getDOMValue()).toBe('9:05');
    // 75 is no minute, so the text is reported as invalid while the date stays at five past nine.
    enter(picker, '9:75');
    expect([changes, picker.getDateValue()?.getMinutes()]).toEqual([[['9:75', false]], 5]);
  });

  it('steps by the time that passes when the clocks change', async () => {
    // In Pacific time, 2:00 on this day is 10:00 UTC, after the clocks went back. One hour earlier
    // is 09:00 UTC, the second 1:00 of that night; counting back on the wall clock alone could
    // land on the first, 08:00 UTC.
    const picker = await show(new TimePicker({ dateValue: at('2023-11-05T02:00') }));
    key('PAGE_DOWN', picker._getInner());
    expect(picker.getDateValue()?.toISOString()).toBe('2023-11-05T09:00:00.000Z');
  });

  // Time counts milliseconds from midnight: 8:05 is 8 × 3,600,000 + 5 × 60,000 = 29,100,000.
  // TimeOfDay uses a string with seconds.
  it.each([
    [new TimeOfDay({ pattern: 'HH:mm' }), '08:05:00', '23:10:00'],
    [new Time({ pattern: 'HH:mm' }), { ms: 29_100_000 }, { __edmType: 'Edm.Time', ms: 83_400_000 }],
    [new TimeOfDay({ style: 'long' }), '08:05:00', '23:10:00'],
    [new Time({ style: 'full' }), { ms: 29_100_000 }, { __edmType: 'Edm.Time', ms: 83_400_000 }],
  ])('is bound through %s', async (boundType, time, expected) => {
    const model = new JSONModel({ time });
    const picker = await show(
      new TimePicker({ models: model, value: { path: '/time', type: boundType } }),
    );
    expect(plain(picker.getDOMValue())).toMatch(/^0?8:05(:00 AM)?$/);
    // The long and full styles display a 12-hour time, yet a 24-hour entry has to be understood
    // there too.
    enter(picker, '23:10');
    expect(model.getProperty('/time')).toEqual(expected);
  });
});

describe('the mask of a time picker', () => {
  // The fourth column is the text while typing, the fifth the value after leaving. A digit that
  // cannot begin a number gets a zero in front: in "97", 9 cannot start an hour and 7 cannot start
  // the minutes, which makes 09:07. A colon or an h closes the hour early, and the letter o counts
  // as zero. Impossible times such as 27 or 30:00 are kept as typed.
  it.each([
    ['HH:mm', 'On', '', '__:__', ''],
    ['HH:mm', 'On', '97', '09:07', '09:07:00'],
    ['HH:mm', 'On', '1:x30', '01:30', '01:30:00'],
    ['HH:mm', 'On', '27', '27:__', '27:__'],
    ['HH:mm:ss', 'On', '1504', '15:04:__', '15:04:00'],
    ['HH:mm:ss', 'On', '15042', '15:04:2_', '15:04:02'],
    ['HH:mm', 'On', '9:5', '09:5_', '09:05:00'],
    ['HH:mm', 'On', '1', '1_:__', '01:00:00'],
    ['HH:mm', 'On', '30:00', '30:00', '30:00'],
    ['HH:mm', 'On', '9:75', '09:75', '09:75'],
    ['HH:mm', 'On', '۱۴:۳۰', '14:30', '14:30:00'],
    ['HH:mm', 'On', '8:30 pm', '20:30', '20:30:00'],
    ['HH:mm', 'On', '2:30p', '14:30', '14:30:00'],
    ['HH:mm', 'On', '12:3o', '12:30', '12:30:00'],
    ['HH:mm', 'On', '123o', '12:30', '12:30:00'],
    ['HH:mm', 'On', '1o:30', '10:30', '10:30:00'],
    ['HH:mm', 'On', '12:30am', '00:30', '00:30:00'],
    ['HH:mm', 'On', '1h45', '01:45', '01:45:00'],
    ['HH:mm', 'On', '1u45', '01:45', '01:45:00'],
    ['hh:mm a', 'On', '1130p', '11:30 PM', '23:30:00'],
    ['hh:mm a', 'On', '2 pm', '02:__ PM', '14:00:00'],
    ['hh:mm:ss a', 'On', '2:30 pm', '02:30:__ PM', '14:30:00'],
    ['H:mm', 'Enforce', '905', ' 9:05', '09:05:00'],
    ['H:mm', 'On', '9:5', '9:5', '09:05:00'],
    ['H:mm', 'On', '930', '930', '09:30:00'],
    ['H:mm', 'On', '123', '123', '123'],
  ] as const)(
    '%s in the mode %s makes "%s" into "%s"',
    async (displayFormat, maskMode, keys, text, value) => {
      // H:mm gets no mask in the mode On, so "9:5" stays as typed until the user leaves; Enforce
      // brings the mask, with a blank before the 9. Without a mask "930" can only be 9:30, but
      // "123" could be split in two ways and is left alone.
      const picker = await show(new TimePicker({ displayFormat, maskMode }));
      picker.focus();
      type(keys);
      expect(plain(picker.getDOMValue())).toBe(text);
      await leave();
      // Leaving completes what is open: "1_:__" becomes one o'clock and "15:04:2_" gets the
      // seconds 02. The value has seconds even where the display has none.
      expect(picker.getValue()).toBe(value);
    },
  );

  // The half of the day may stand before or behind the time, in the words of the language or as an
  // English pm, and it counts even where the display has 24 hours.
  it.each([
    ['de', 'HH:mm', 'PM 2:30'],
    ['es', 'HH:mm', '2:30 p. m.'],
    ['es', 'hh:mm a', '2:30 p. m.'],
    ['cs', 'HH:mm', '2:30pm'],
    ['cs', 'hh:mm a', '2:30odp'],
    ['th', 'hh:mm a', '2:30 หลังเที่ยง'],
    ['ko', 'hh:mm a', '오후 2:30'],
  ])('knows the half of the day in %s, %s: %s', async (language, displayFormat, keys) => {
    Localization.setLanguage(language);
    const picker = await show(new TimePicker({ displayFormat, valueFormat: 'HH:mm' }));
    picker.focus();
    type(keys);
    await leave();
    expect(picker.getValue()).toBe('14:30');
  });

  // Letters inside a word must not switch halves. If the a in "horas" meant am, 12 would turn into
  // midnight; "odp" counts because it stands as a word of its own.
  it.each([
    ['cs', '6.15 hod.', '06:15'],
    ['cs', '8 hodin', '08:00'],
    ['cs', '6:15 ráno', '06:15'],
    ['cs', '2 hod odp', '14:00'],
    ['es', '12 horas', '12:00'],
  ])(
    'takes no letter within another word for a half of the day: %s, %s',
    async (language, keys, time) => {
      Localization.setLanguage(language);
      const picker = await show(new TimePicker(DURATION));
      picker.focus();
      type(keys);
      await leave();
      expect(picker.getValue()).toBe(time);
    },
  );

  // A complete time replaces the whole text wherever the selection is, while a bare "59" fills
  // only the selected minutes. Surrounding words and surplus seconds are dropped.
  it.each([
    ['21:45', 3, 5, '21:45'],
    ['10:00', 1, 5, '10:00'],
    ['9:05', 2, 2, '09:05'],
    ['59', 3, 5, '14:59'],
    ['13:59:01', 0, 5, '13:59'],
    ['9:30 Uhr', 0, 5, '09:30'],
    ['kl. 14.30', 0, 5, '14:30'],
    ['14.30 hod.', 0, 5, '14:30'],
    ['เวลา 14.30 น.', 0, 5, '14:30'],
    ['9 h 05', 0, 5, '09:05'],
    ['alle ore 9.05', 0, 5, '09:05'],
    // refused, in place of the former time without a word
    ['14–15 Uhr', 0, 5, '14–15 Uhr'],
    ['ab 9h', 0, 5, 'ab 9h'],
    ['08:15:00', 0, 5, '08:15'],
  ])('takes "%s" pasted over 14:23 from %i to %i as %s', async (pasted, start, end, expected) => {
    const picker = await show(new TimePicker({ value: '14:23', ...DURATION }));
    picker.focus();
    picker.selectText(start, end);
    paste(pasted);
    await leave();
    expect(picker.getValue()).toBe(expected);
  });

  it('forgets a half of the day that was typed alone when the user leaves', async () => {
    const picker = await show(new TimePicker(DURATION));
    picker.focus();
    type('pm');
    await leave();
    picker.focus();
    // Were the earlier pm still remembered, this would become 14:30.
    type('0230');
    await leave();
    expect(picker.getValue()).toBe('02:30');
  });

  it('takes a time after a click into the empty field and a Backspace', async () => {
    const picker = await show(new TimePicker(DURATION));
    picker.focus();
    // Puts the cursor behind the last place of the empty mask, as a click beside the text does.
    // The digits typed afterwards still have to begin with the hour.
    picker.selectText(5, 5);
    key('BACKSPACE');
    type('0715');
    await leave();
    expect(picker.getValue()).toBe('07:15');
  });

  it.each([
    ['selected', 0],
    ['clicked beside', 5],
  ])('takes a time in place of the former one that was %s', async (_, start) => {
    const picker = await show(new TimePicker(DURATION));
    for (const typed of ['0245', '1430']) {
      // From 0 to 5 everything is selected; from 5 to 5 there is only a cursor at the end. The
      // second round meets the 02:45 of the first and must replace it in both cases.
      picker.selectText(start, 5).focus();
      type(typed);
      await leave();
    }
    expect(picker.getValue()).toBe('14:30');
  });

  // A zero added by the mask is not treated like a typed one. After "9" the field has 09, and once
  // the 9 is deleted "1030" means 10:30, not 01:03. In "1000" the zeros were typed, so after one
  // Backspace the remaining one counts and "5" gives 10:05.
  it.each([
    ['9', 1, '1030', '10:30'],
    ['9', 2, '1030', '10:30'],
    ['9', 1, '0830', '08:30'],
    ['930', 3, '1030', '10:30'],
    ['158', 1, '45', '15:45'],
    ['1000', 1, '5', '10:05'],
    ['1000', 2, '30', '10:30'],
    ['0130', 3, '215', '02:15'],
  ])(
    'takes a new number after "%s" and %i times Backspace: then "%s" is %s',
    async (typed, times, next, time) => {
      const picker = await show(new TimePicker(DURATION));
      picker.focus();
      type(typed);
      for (let count = 0; count < times; count += 1) {
        key('BACKSPACE');
      }
      type(next);
      await leave();
      expect(picker.getValue()).toBe(time);
    },
  );

  // The added zero of a deleted 9 does not turn into midnight; the field becomes empty. Nor does
  // 17:3_ turn into 17:03 after a deletion, although a typed "9:5" is completed to 09:05. It stays
  // as text and is invalid.
  it.each([
    ['9', 1, ''],
    ['12', 1, '01:00'],
    ['17300', 1, '17:3_'],
    ['1730', 2, '17:00'],
  ])(
    'makes no other time of what Backspace leaves: "%s", %i times',
    async (typed, times, value) => {
      const picker = await show(new TimePicker(DURATION));
      picker.focus();
      type(typed);
      for (let count = 0; count < times; count += 1) {
        key('BACKSPACE');
      }
      await leave();
      expect([picker.getValue(), picker.isValidValue()]).toEqual([value, !value.includes('_')]);
    },
  );

  it('goes on behind the zero of a time that was there', async () => {
    const picker = await show(new TimePicker({ ...DURATION, value: '02:15' }));
    picker.selectText(5, 5).focus();
    // Three deletions leave only the zero of 02:15. It belonged to the value, so it stays and
    // "130" continues it to 01:30.
    for (let count = 0; count < 3; count += 1) {
      key('BACKSPACE');
    }
    type('130');
    await leave();
    expect(picker.getValue()).toBe('01:30');
  });

  it('reverts positions and passes over separators', async () => {
    const picker = await show(new TimePicker({ ...DURATION, value: '12:34' }));
    picker.selectText(3, 3).focus();
    // The cursor is right behind the colon, so Backspace skips the colon and clears the 2.
    key('BACKSPACE');
    expect([picker.getDOMValue(), picker.getFocusInfo().cursorPos]).toEqual(['1_:34', 1]);
    // Delete passes the blank place and the colon, clears the 3 and leaves the cursor where it
    // was.
    key('DELETE');
    expect([picker.getDOMValue(), picker.getFocusInfo().cursorPos]).toEqual(['1_:_4', 1]);
  });
});

it.each([
  ['the clocks', 'desktop', 'p-icon', 'p-OK'],
  ['the inputs', 'tablet', 'p-inner', 'p-NumericOK'],
] as const)('%s take a time that is typed with its colons', async (_name, device, opener, ok) => {
  useDevice(device);
  const picker = await show(new TimePicker('p', DURATION));
  // A 1 could still become 10 to 19, so in "1:45" only the colon tells the panel that the hour is
  // finished. Later rounds also start from the time before, which typing has to replace.
  for (const time of ['14:30', '9:15', '1:45']) {
    await click(opener);
    type(time);
    await settle();
    await click(ok);
    expect(picker.getValue()).toBe(time.padStart(5, '0'));
  }
});

// The whole text lands in one input and has to be spread over hours and minutes: "945 Uhr" becomes
// 9 and 45. Rows without a language use English.
it.each([
  ['16:45', '16:45'],
  ['945 Uhr', '09:45'],
  ['2:45 pm', '14:45'],
  ['오후 2:45', '14:45', 'ko'],
])('the inputs take "%s" that comes at once', async (pasted, time, language = 'en') => {
  useDevice('tablet');
  Localization.setLanguage(language);
  const picker = await show(new TimePicker('p', { ...DURATION, value: '10:10' }));
  await click('p-inner');
  paste(pasted);
  await settle();
  await click('p-NumericOK');
  expect(picker.getValue()).toBe(time);
});

describe('the clocks', () => {
  it('have every time, also on a day that skips an hour', async () => {
    // On this day the clocks jump from 2:00 to 3:00, so 02:30 does not exist as a local time. The
    // clocks must offer it all the same.
    setNow('2024-03-10T12:00');
    const picker = await show(new TimePicker('p', { ...DURATION, value: '01:30' }));
    await click('p-icon');
    key('ARROW_UP');
    await click('p-OK');
    expect(picker.getValue()).toBe('02:30');
  });

  it('follow the field while they are open, and close by the key that has opened them', async () => {
    const picker = await show(new TimePicker('p', { ...DURATION, value: '01:30' }));
    picker.focus();
    key('F4');
    await settle();
    // A new value from code reaches the open clocks, and so does a new display format, which turns
    // 17 into 5.
    picker.setValue('17:45');
    await flush();
    expect(buttons()).toBe('17:45');
    picker.setDisplayFormat('h:mm a');
    await settle();
    expect(buttons()).toBe('5:45');
    key('F4');
    await settle();
    expect([picker.isOpen(), focusedId()]).toEqual([false, 'p-inner']);
  });

  it('keep what is being picked when the model is refreshed', async () => {
    const models = new JSONModel({ time: '01:30' });
    const picker = await show(new TimePicker('p', { ...DURATION, models, value: '{/time}' }));
    await click('p-icon');
    key('ARROW_UP');
    // The forced refresh delivers 01:30 once more. As the model's time has not changed, it must
    // not undo the hour just picked.
    models.refresh(true);
    await click('p-OK');
    expect(picker.getValue()).toBe('02:30');
  });

  it("give 24 o'clock no minutes, and give them back", async () => {
    const picker = await show(new TimePicker('p', { ...DURATION, value: '23:45' }));
    await click('p-icon');
    // The second digit is an Arabic-Indic 4. At 24 the minutes go to 00 and the focus stays on the
    // hours, as there are no minutes to choose.
    type('2٤');
    await settle();
    expect([buttons(), focusedId()]).toEqual(['24:00', 'p-clocks-buttonH']);
    // Control switches between 24 and 0 in the hours. At 0 the 45 minutes from before return, so
    // they are only set aside at 24.
    key('CONTROL');
    await settle();
    expect(buttons()).toBe('00:45');
    key('CONTROL');
    await click('p-OK');
    expect([picker.getValue(), picker.isOpen()]).toEqual(['24:00', false]);
    await click('p-icon');
    expect(buttons()).toBe('24:00');
  });

  // Steps go to the next multiple of 5, not by 5: 57 goes down to 55. Upwards it reaches 60, the
  // end of the face, which is replaced by 0; going down from 0 starts at that end and gives 55.
  it.each([
    [57, true, 0],
    [57, false, 55],
    [0, false, 55],
    [0, true, 5],
  ])('step from %i (up: %s) to %i', (selectedValue, increase, expected) => {
    const clock = own(
      new TimePickerClock({ itemMax: 60, lastItemReplacement: 0, valueStep: 5, selectedValue }),
    );
    clock.modifyValue(increase);
    expect(clock.getSelectedValue()).toBe(expected);
  });

  it('take what the pointer is on in the ring, and go on to the next face', async () => {
    const clocks = await show(
      new TimePickerClocks('c', {
        displayFormat: 'h:mm a',
        valueFormat: 'HH:mm',
        minutesStep: 15,
        value: '13:05',
      }),
    );
    // With covers 200 high placed at the origin, the middle of a face is at 100, 100. The points
    // below are to be read as distances from there.
    supplyBoxes({
      'c-clockH-cover': { x: 0, y: 0, height: 200 },
      'c-clockM-cover': { x: 0, y: 0, height: 200 },
      '': { height: 20 },
    });
    const point = async (id: string, clientX: number, clientY: number) => {
      mouse('mousedown', id, { clientX, clientY });
      mouse('mouseup', id, { clientX, clientY });
      await settle();
    };
    // Only about 20 from the middle, inside the ring of numbers, so the hour stays although the
    // direction is that of the 3.
    await point('c-clockH-cover', 120, 99);
    expect(buttons()).toBe('1:05');
    // Almost straight up, 90 from the middle: this is 12, and the minutes take over the focus.
    await point('c-clockH-cover', 99, 10);
    expect(focusedId()).toBe('c-buttonM');
    // 85 to the left and 15 down is an angle of about 260 degrees, or 43 minutes, which the step
    // of 15 rounds to 45. The afternoon is kept, so 12 means noon.
    await point('c-clockM-cover', 15, 115);
    expect(wall(clocks.getTimeValues())).toBe('2023-12-31 12:45');
  });
});

describe('the inputs', () => {
  it('open once for a tap on a phone, commit, and stay closed', async () => {
    useDevice('phone');
    const picker = await show(new TimePicker('p', { ...DURATION, value: '10:15' }));
    tap('p-inner');
    await settle();
    expect([picker.isNumericOpen(), inputs()]).toEqual([true, '10:15']);
    type('24');
    expect(inputs()).toBe('24:00');
    // Selects the 24, so that the next digits replace the hour. The Persian digits give 23, and
    // the 99 that flows on into the minutes is held at 59.
    document.querySelector<HTMLInputElement>('#p-inputs-inputH-inner')?.select();
    type('۲۳99');
    await flush();
    tap('p-NumericOK');
    await settle();
    expect([picker.getValue(), picker.isNumericOpen()]).toEqual(['23:59', false]);
    // A second tap must open the panel again, so whatever keeps it closed after OK may not last.
    tap('p-inner');
    await settle();
    expect(picker.isNumericOpen()).toBe(true);
  });

  it('stay within their ranges', async () => {
    const panel = await show(
      new TimePickerInputs({ displayFormat: 'hh:mm a', valueFormat: 'HH:mm', value: '00:59' }),
    );
    const [hours, minutes] = panel._getInputs();
    hours.focus();
    // Empties the hours without a keystroke. Moving on brings back the 12, which is how midnight
    // is written here, and the time keeps its hour 0.
    hours.setDOMValue('');
    minutes.focus();
    // The minutes are at 59 already; the step neither leaves the range nor moves the hour.
    key('ARROW_UP');
    expect([inputs(), wall(panel.getTimeValues())]).toEqual(['12:59', '2023-12-31 00:59']);
  });

  // An hour above 12 picks the half of the day as well: 14 is shown as 02 and the time moves to
  // the afternoon. The panel starts in the morning, so "2:15" stays there.
  it.each([
    ['1430', '02:30', '2023-12-31 14:30'],
    ['2015', '08:15', '2023-12-31 20:15'],
    ['20:15', '08:15', '2023-12-31 20:15'],
    ['2:15', '02::15', '2023-12-31 02:15'],
  ])('take "%s" where the day has two halves', async (typed, shown, time) => {
    const panel = await show(
      new TimePickerInputs({ displayFormat: 'hh:mm a', valueFormat: 'HH:mm', value: '09:15' }),
    );
    panel._getInputs()[0].focus();
    type(typed);
    expect([inputs(), wall(panel.getTimeValues())]).toEqual([shown, time]);
  });
});
