/*
 * Exercises date input at two levels: pickers driven directly through the helper, and whole cards
 * whose form or filter holds a date range. Values enter as an option with its values, as a plain
 * date or through a binding, and come out both as that option and as a computed range. The filter
 * tests put the range into the request address, so the requests made show which values took
 * effect. Network answers and the clock are set before the card is shown, because showing it
 * already reads both.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { DatePicker } from '../../../../../src/kaw/m/DatePicker.ts';
import { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import type { DateRangeFilter } from '../../../../../src/kaw/ui/integration/cards/filters/DateRangeFilter.ts';
import type { FilterSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import CardDateInputHelper from '../../../../../src/kaw/ui/integration/util/CardDateInputHelper.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';
import { enter } from '../../../m/pickers/pickers.ts';
import { own, show as showControl } from '../../../m/popups/page.ts';
import { errors, manifestOf, requestedUrls, show } from '../widgets/cards.ts';
import { controlsOf, showItems } from './objectCards.ts';

describe('the date input of a form', () => {
  // The bindings cover the whole value, one entry of the list and the whole list. The moment
  // 2024-05-11T03:00Z still belongs to 10 May, because the zone is seven hours behind UTC on that
  // date.
  it.each([
    ['{/date}', { date: { option: 'date', values: ['2024-05-10'] } }],
    [{ option: 'date', values: ['{/date}'] }, { date: '2024-05-11T03:00:00Z' }],
    [{ option: 'date', values: '{/dates}' }, { dates: ['2024-05-10'] }],
    [{ option: 'Date', values: ['2024-05-10'] }, {}],
  ])('takes the day of %j in the configured zone', async (value, data) => {
    const input = own(
      CardDateInputHelper.createInput(
        { options: ['date'], value },
        await show(manifestOf({})),
        true,
      ),
    );
    // The model arrives after the input exists, so bound values have to resolve late and not at
    // creation.
    input.setModel(new JSONModel(data));
    // The range covers the local day to its last millisecond: midnight on 10 May is 07:00Z, and
    // the end is one millisecond before 07:00Z on the 11th.
    expect(CardDateInputHelper.getValueForModel(input)).toEqual({
      value: { option: 'date', values: ['2024-05-10'] },
      range: {
        start: '2024-05-10T07:00:00.000Z',
        end: '2024-05-11T06:59:59.999Z',
        startLocalDate: '2024-05-10',
        endLocalDate: '2024-05-10',
      },
    });
  });

  it('takes no day that the month does not have', async () => {
    const picker = await showControl(new DatePicker());
    // 2023 is no leap year. The date must not roll over to 1 March; the picker stays empty and one
    // error is logged.
    CardDateInputHelper.setValue(picker, '2023-02-29');
    expect([picker.getDateValue(), errors]).toEqual([null, [expect.stringContaining('not valid')]]);
  });

  it('has no value while its text is refused, until one comes from outside', async () => {
    const value = { option: 'date', values: ['2024-05-10'] };
    const picker = await showControl(new DatePicker());
    CardDateInputHelper.setValue(picker, value);
    // The refused text leaves the value undefined, so the earlier 10 May is not reported in its
    // place. Setting the same value again must still clear the refusal, although the value itself
    // has not changed.
    enter(picker, 'soon');
    expect(CardDateInputHelper.getValueForModel(picker).value).toBeUndefined();
    CardDateInputHelper.setValue(picker, value);
    expect([picker.isValidValue(), picker.getDOMValue()]).toEqual([true, 'May 10, 2024']);
  });

  it('that begins with today keeps the day that was picked when a refresh finds a new day', async () => {
    // Only Date is faked, so timers that the card may wait for keep running.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-30T20:00Z') });
    onTestFinished(() => void vi.useRealTimers());
    const value = { option: 'date', values: ['{parameters>/TODAY_ISO}'] };
    // Both items start from the same bound default and one of them is edited, so the refresh has
    // to tell a picked day from an untouched default.
    const card = await showItems(
      ['picked', 'left'].map((id) => ({ id, type: 'DateRange', value })),
      { data: { json: { id: 7 } } },
    );
    enter(controlsOf(card, DatePicker)[0], 'Dec 24, 2026');

    // The clock moves before the refresh, which then finds 31 December for the untouched item,
    // while the edited one stays at 24 December.
    vi.setSystemTime(new Date('2026-12-31T20:00Z'));
    card.refreshData();
    await platform.flush();
    expect(card.getModel('form')!.getProperty('/')).toMatchObject({
      picked: { range: { startLocalDate: '2026-12-24' } },
      left: { range: { startLocalDate: '2026-12-31' } },
    });
  });
});

describe('a date-range filter', () => {
  // Shows a card whose request address contains the start and end day of the filter. A changed
  // range therefore leads to a new request, and its path tells which range was used.
  async function showFilter(section: FilterSection) {
    const url =
      'https://data.example/{filters>/when/range/startLocalDate}/{filters>/when/range/endLocalDate}';
    const card = await show(
      manifestOf({
        configuration: { filters: { when: { type: 'DateRange', ...section } } },
        data: { request: { url } },
      }),
    );
    // The class marks the field inside the filter, so the filter itself is the parent of the
    // control found there.
    const filter = Element.closestTo(
      document.querySelector('.kawFCardDateRangeField'),
    )?.getParent<DateRangeFilter>();
    return { card, filter: filter! };
  }

  it('asks again for each valid text, and keeps its value for another', async () => {
    // Three days counted inclusively run from 28 to 30 December. A range with an open end is
    // written with 9999-12-31 as its last day.
    for (const path of ['2023-12-28/2023-12-30', '2024-05-01/9999-12-31']) {
      platform.network.answer(`https://data.example/${path}`, { json: [] });
    }
    const { card, filter } = await showFilter({ value: { option: 'lastDays', values: ['3'] } });
    const field = filter.getField();
    // The second text cannot be read as a date. It sets the error state but leads to no third
    // request, so the two paths below are the complete list.
    for (const text of ['from May 1, 2024', 'whenever']) {
      enter(field._input, text);
      await platform.flush();
    }
    expect(requestedUrls().map((url) => new URL(url).pathname)).toEqual([
      '/2023-12-28/2023-12-30',
      '/2024-05-01/9999-12-31',
    ]);
    expect(field.getValueState()).toBe('Error');

    card.setFilterValue('when', { option: 'today' });
    // Taking the error out of the shared list also empties that list. The refused option leaves
    // the filter at the value from the last valid text, which is then written to the
    // configuration.
    expect(errors.splice(0)).toEqual([expect.stringContaining('currently unsupported')]);
    const section: FilterSection = {};
    filter.writeValueToConfiguration(section);
    expect(section.value).toEqual({ option: 'from', values: ['2024-05-01'] });
  });

  // The starting option is missing from the second list of offers, yet it is still shown and
  // returned. An option that needs no values comes back with an empty list.
  it.each([undefined, ['today']])(
    'shows the week that it begins with, offering %j',
    async (options) => {
      const { filter } = await showFilter({ options, value: { option: 'thisWeek' } });
      expect(filter.getField()._input.getDOMValue()).toContain('This Week');
      expect(filter.getValueForModel().value).toEqual({ option: 'thisWeek', values: [] });
    },
  );
});
