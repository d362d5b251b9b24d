/*
 * Checks calendar arithmetic, a control that scrolls from one date range to the next, and a slider
 * with two grips, all under a fixed time zone and language. Dates go in as instants made by `day`
 * and come out through `dayOf` as wall-clock text of that zone, so a slip of an hour shows as a
 * wrong time or day. The scroller is judged by the text of its label and the slider by its getters
 * and the positions of its inner slider. Slider tests that need markup place it in the document
 * and flush before they touch it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { DateRangeScroller } from '../../../../../src/kaw/suite/ui/commons/DateRangeScroller.ts';
import { DateRangeSlider } from '../../../../../src/kaw/suite/ui/commons/DateRangeSlider.ts';
import utils from '../../../../../src/kaw/suite/ui/commons/util/DateRangeUtils.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';

/** Neither the zone of this machine nor one whose days are all equally long. */
const ZONE = 'America/New_York';

/**
 * Noon at a fixed offset of five hours is 12:00 in the zone in winter and 13:00 in summer. Either
 * way the instant lies well inside the named day, so it never falls on a neighbouring one.
 */
const day = (text: string) => new Date(`${text}T12:00:00-05:00`);
/**
 * The Swedish locale writes dates as `2024-03-11 00:00:00`, which lets the tests compare plain
 * strings and cut them to a day with `slice(0, 10)` or to a month with `slice(0, 7)`.
 */
const dayOf = (date: Date) =>
  new Intl.DateTimeFormat('sv', { timeZone: ZONE, dateStyle: 'short', timeStyle: 'medium' }).format(
    date,
  );

// Setting the language before each test also undoes the Persian that one of them switches to. The
// hook below gives back just the time zone.
beforeEach(() => {
  Localization.setTimezone(ZONE);
  Localization.setLanguage('en-US');
});
afterEach(() => Localization.setTimezone(null));

describe('calendar arithmetic', () => {
  it.each([
    ['2024-01-31', 1, '2024-02-29'],
    ['2024-01-31', -2, '2023-11-30'],
    ['2023-12-15', 1, '2024-01-15'],
  ])('moves %s by %i months', (from, months, to) => {
    // Text without an offset is read in the machine's own zone, and so is the expected date, so
    // the comparison holds wherever it runs. January 31 plus one month must stop at February 29
    // and not spill over into March.
    const date = new Date(`${from}T08:00`);
    expect(utils.incrementMonthByIndex(date, months)).toEqual(new Date(`${to}T08:00`));
    // The month is moved on a new date; the one passed in has to stay as it was.
    expect(date).toEqual(new Date(`${from}T08:00`));
  });

  it('counts days whatever the clocks do', () => {
    expect(utils.numberOfDaysApart(day('2024-03-08'), day('2024-03-15'))).toBe(7);
    // 2024 has 366 days, so its first and last day are 365 apart. The 23:59 on the second date
    // must not round that up to 366.
    expect(utils.numberOfDaysApart(new Date(2024, 0, 1), new Date(2024, 11, 31, 23, 59))).toBe(365);
  });
});

describe('the scroller', () => {
  const scroller = () => new DateRangeScroller();
  const textOf = (one: DateRangeScroller) => one._oDateRangeLabel.getText();

  // The methods are taken off throwaway scrollers while the table is built, so they have lost
  // their object. The test gives them a fresh one with `set.call(one, ...)`.
  it.each([
    ['a week', scroller().setDateRangeWeek, [], 'January 8 - 14, 2024', 'January 15 - 21, 2024'],
    [
      'some days',
      scroller().setDateRangeCustom,
      [25],
      'January 10 - February 3, 2024',
      'February 4 - 28, 2024',
    ],
    ['a month', scroller().setDateRangeMonth, [], 'January 2024', 'February 2024'],
    ['a year', scroller().setDateRangeYear, [], '2024', '2025'],
  ])('shows %s and the next one', (_, set: any, more, text, next) => {
    const one = scroller();
    const changed = vi.fn();
    one.attachChange(changed);
    // January 10, 2024 is a Wednesday, so its week runs from Monday 8 to Sunday 14. The custom
    // range counts its first day: 22 days of January and 3 of February make 25, and the next 25
    // begin on February 4.
    set.call(one, day('2024-01-10'), ...more);
    expect(textOf(one)).toBe(text);
    // Setting a range from code is silent; stepping to the next one fires the change event, once.
    expect(changed).not.toHaveBeenCalled();
    one.incrementDateRange();
    expect(textOf(one)).toBe(next);
    expect(changed).toHaveBeenCalledTimes(1);
  });

  it('names months as the calendar of the user does, but those that it scrolls by', () => {
    Localization.setLanguage('fa');
    // Five days from 29 Azar are 29 and 30 Azar and 1 to 3 Dey, so the label spans two Persian
    // months. A month range keeps to the Gregorian December, because that is the unit by which it
    // steps.
    const one = scroller().setDateRangeCustom(day('2026-12-20'), 5);
    expect(textOf(one)).toBe('آذر 29 - دی 3, 1405');
    expect(textOf(one.setDateRangeMonth(day('2026-12-20')))).toBe('دسامبر 2026');
  });

  it('keeps whole days over a change of the clocks', () => {
    // The clocks go forward on March 10, 2024, inside the week that is left. Adding seven times 24
    // hours to its midnight start would give 01:00 on March 11, so the step has to count calendar
    // days.
    const one = scroller().setDateRangeWeek(day('2024-03-05')).incrementDateRange();
    const { startDate, endDate } = one.getDateRange();
    expect(dayOf(startDate)).toBe('2024-03-11 00:00:00');
    expect(dayOf(endDate)).toBe('2024-03-17 23:59:59');
  });

  it.each([
    [{ firstDayOfWeek: '' }, "oSettings.firstDayOfWeek value ='' is invalid."],
    [{ firstDayOfWeek: 7 }, "oSettings.firstDayOfWeek value ='7' is invalid."],
    [{ duration: 8 }, "duration value ='8' is invalid."],
  ])('refuses a week of %j', (settings, message) => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A valid day is set first, so that the label can show that a refused week leaves the earlier
    // range standing.
    const one = scroller().setDateRangeDay(day('2024-01-10'));
    one.setDateRangeWeek(day('2024-05-10'), settings);
    expect(error).toHaveBeenCalledWith(`DateRangeScroller ${message}`);
    expect(textOf(one)).toBe('January 10, 2024');
  });
});

describe('the slider', () => {
  async function show() {
    const slider = new DateRangeSlider();
    slider.setMin(day('2024-03-15')).setValue(day('2024-03-15'));
    slider.setValue2(day('2024-06-10')).setMax(day('2024-08-20'));
    slider.placeAt(document.body.appendChild(document.createElement('div')));
    await platform.flush();
    return slider;
  }

  it('widens a range to whole months, and keeps them', async () => {
    const slider = (await show()).setMonthGranularity();
    const inner = slider._oDateRangeSliderInternal;
    const positions = () => [inner.getValue(), inner.getValue2(), inner.getMax()];
    // Positions count months from the minimum: March is 0, June 3 and August 5. The second grip
    // stands for the end of its month, hence June 30 at 23:59:59.
    expect(positions()).toEqual([0, 3, 5]);
    expect(dayOf(slider.getValue2())).toBe('2024-06-30 23:59:59');
    slider.setDayGranularity();
    // Going back to days does not undo the widening. Counted from March 1, June 30 is day 121 (31
    // + 30 + 31 + 30 - 1) and August 31 is day 183.
    expect(positions()).toEqual([0, 121, 183]);
    slider.destroy();
  });

  it.each(['2035', '2015'])('takes a range of %s at once', (year) => {
    const [min, value, value2, max] = ['01', '04', '06', '09'].map((month) =>
      day(`${year}-${month}-10`),
    );
    // Limits and values arrive in one settings object and depend on each other's order, yet none
    // may be refused or clamped against a date that the slider held before.
    const slider = new DateRangeSlider({ min, max, value, value2 });
    const shown = [slider.getMin(), slider.getValue(), slider.getValue2(), slider.getMax()];
    expect(shown.map((date) => dayOf(date).slice(0, 10))).toEqual(
      ['01', '04', '06', '09'].map((month) => `${year}-${month}-10`),
    );
    slider.destroy();
  });

  it('shows the ranges of one record after the other, and tells of no change', async () => {
    // The years jump down and then up, so while a record is being applied its dates can clash with
    // those of the one before. The last record has no `from` and `to`; its grips then rest on the
    // limits, January and September.
    const records = ['2035', '2015', '2040'].map((year) => ({
      min: day(`${year}-01-10`),
      max: day(`${year}-09-10`),
      ...(year !== '2040' && { from: day(`${year}-04-10`), to: day(`${year}-06-10`) }),
    }));
    const model = new JSONModel({ records });
    // Serialised before binding, to prove that the slider does not write its rounded dates back
    // into the model.
    const before = JSON.stringify(records);
    const slider = new DateRangeSlider({
      ...{ min: '{min}', max: '{max}', value: '{from}', value2: '{to}' },
      models: model,
    });
    const changed = vi.fn();
    slider.attachChange(changed);
    const shown = [];
    for (const index of records.keys()) {
      slider.bindElement(`/records/${index}`);
      const range = [slider.getMin(), slider.getValue(), slider.getValue2(), slider.getMax()];
      shown.push(range.map((date) => dayOf(date).slice(0, 7)).join());
    }
    expect(shown).toEqual([
      '2035-01,2035-04,2035-06,2035-09',
      '2015-01,2015-04,2015-06,2015-09',
      '2040-01,2040-01,2040-09,2040-09',
    ]);
    expect(JSON.stringify(model.getProperty('/records'))).toBe(before);
    expect(changed).not.toHaveBeenCalled();
    slider.destroy();
  });

  it('keeps its grips within bound limits that draw closer', async () => {
    const model = new JSONModel({ max: day('2035-09-10'), to: day('2035-09-10') });
    const slider = new DateRangeSlider({ max: '{/max}', value2: '{/to}', models: model });
    slider.placeAt(document.body.appendChild(document.createElement('div')));
    await platform.flush();
    // The new maximum lies before the second grip, which has to follow it from September 10 to the
    // end of May 10.
    model.setProperty('/max', day('2035-05-10'));
    await platform.flush();
    expect(dayOf(slider.getValue2())).toBe('2035-05-10 23:59:59');
    slider.destroy();
  });

  it('refuses dates that are out of order, and leaves the caller his own', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const slider = await show();
    const given = day('2024-07-01');
    // July 1 is later than the second value, June 10, so it is logged and dropped. The minimum
    // below fails likewise against the maximum of August 20, and the first value stays at March
    // 15.
    slider.setValue(given);
    expect(error.mock.calls[0][0]).toMatch(/^DateRangeSlider: Value Date = .* or equal to Value2/);
    slider.setMin(day('2025-01-01'));
    expect(error.mock.calls[1][0]).toMatch(/^DateRangeSlider: Min Date = .* before Max Date = /);
    expect(dayOf(slider.getValue())).toBe('2024-03-15 00:00:00');
    // The slider keeps its first value as midnight, so this checks that the caller's own date
    // still reads noon.
    expect(given).toEqual(day('2024-07-01'));
    slider.destroy();
  });

  it('tells the dates to which the keys bring a grip', async () => {
    const slider = await show();
    const changed = vi.fn();
    slider.attachChange((event: any) => changed(dayOf(event.getParameter('value2'))));
    const grip = slider._oDateRangeSliderInternal.oGrip2!;
    // Key code 37 is the left arrow, which moves the grip one day down from June 10. The cast is
    // there because the type of the event's settings has no `keyCode`.
    grip.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 37, bubbles: true } as object));
    expect(changed.mock.calls).toEqual([['2024-06-09 23:59:59']]);
    expect(dayOf(slider.getValue2())).toBe('2024-06-09 23:59:59');
    expect(grip.getAttribute('aria-valuetext')).toBe('Jun 9, 2024');
    slider.destroy();
  });
});
