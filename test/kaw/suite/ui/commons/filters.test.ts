/*
 * Works a timeline's filters as a user would, through the filter icon, its dialog, the search
 * field and the message bar, and reads the outcome from the page. `drawn` gives the titles on show
 * and `info` the text that names the active filters. Some tests run for several ways of supplying
 * entries and expect the same result from each. Changes reach the page later, so each press or
 * keystroke is followed by a flush before anything is read.
 */
import { describe, expect, it } from 'vitest';
import { Popover } from '../../../../../src/kaw/m/Popover.ts';
import type { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import { Filter } from '../../../../../src/kaw/ui/model/Filter.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { flush } from '../../../m/popups/page.ts';
import { drawn, KINDS, RECORDS, showTimeline } from './timelines.ts';

/**
 * Undefined means that the message is not on the page, which is how the tests recognise that no
 * filter is reported.
 */
const info = () => document.getElementById('tl-filterMessageText')?.textContent;

/** Presses the rows and buttons of the filter dialog that have these texts; a row's check box, where it has one. */
async function choose(...texts: string[]) {
  // A press may bring up another page of the dialog, so the page is flushed before each search and
  // the elements are looked up anew. The first one whose text begins with the given words is
  // taken.
  for (const text of texts) {
    await flush();
    const candidates = document.querySelectorAll('[role=dialog] li, [role=dialog] button');
    const found = [...candidates].find((element) => element.textContent.startsWith(text))!;
    press(found.querySelector('[role=checkbox]') ?? found);
  }
  await flush();
}

/**
 * The field is emptied and focused first, because the typing and the Enter key go to whatever has
 * the focus. Without the Enter no search would be made.
 */
async function search(timeline: Timeline, term: string) {
  timeline._objects.getObject('SearchField').setValue('').focus();
  type(term);
  key('ENTER');
  await flush();
}

describe.each(KINDS)('with %s', (kind) => {
  it('filters by value and by term, and clears all but the search', async () => {
    const timeline = await showTimeline(kind, { filterTitle: 'Type' });
    press('tl-filterIcon');
    await choose('Type', 'mail', 'Call', 'OK');
    // Mail was ticked before Call, yet the message names Call first, so the order of ticking does
    // not show. Entry d is of neither type and disappears.
    expect([drawn(), info()]).toEqual(['c,b,a', 'Filtered by: Type (Call, mail)']);

    await search(timeline, 'abc');
    expect(drawn()).toBe('a');

    press('tlfilterMessageIcon');
    await flush();
    // The bar clears the type filter and leaves the search alone. Entry d matches the term too and
    // had been held back by its type, so it comes back beside a.
    expect([drawn(), info(), timeline.getBusy()]).toEqual(['d,a', undefined, false]);
  });

  it('narrows the time range and widens it again', async () => {
    const timeline = await showTimeline(kind);
    // Sets the range on the slider and fires its change by hand, as a drag would. The button then
    // decides whether the dialog's choice is kept.
    const slide = async (range: number[], button: string) => {
      press('tl-filterIcon');
      await choose('Time range');
      timeline._objects.getObject('TimeRangeSlider').setRange(range).fireChange();
      await choose(button);
      return [drawn(), info()];
    };
    const narrowed = ['c,b,a', 'Filtered by: Time range (January 2024 - February 2024)'];

    expect(await slide([0, 1], 'OK')).toEqual(narrowed);
    // The slider is moved to February alone and then cancelled, so the entries and the message of
    // the earlier choice must still stand.
    expect(await slide([1, 1], 'Cancel')).toEqual(narrowed);
    // Positions 0 to 3 are January to April, the whole span of the entries. A range that excludes
    // nothing counts as no filter, so the message goes as well.
    expect(await slide([0, 3], 'OK')).toEqual(['d,c,b,a', undefined]);
  });
});

it('shows what happens later in the last period of its range', async () => {
  const timeline = await showTimeline('model filtering', { showItemFilter: false });
  press('tl-filterIcon');
  await choose('Time range');
  timeline._objects.getObject('TimeRangeSlider').setRange([1, 3]).fireChange();
  await choose('OK');
  const model = timeline.getModel() as JSONModel;
  // The range ends with April. Its last evening still belongs to it, while midnight of May 1 is
  // the first moment outside, so one of the two new records appears.
  const later = ['2024-04-30T22:00:00', '2024-05-01T00:00:00'];
  model.setData([...RECORDS, ...later.map((dateTime) => ({ title: dateTime, dateTime }))]);
  await flush();
  expect([drawn(), info()]).toEqual([
    '2024-04-30T22:00:00,d,c',
    'Filtered by: Time range (February 2024 - April 2024)',
  ]);
});

it('takes a custom range with its whole last day or without an end, and no invalid date', async () => {
  const timeline = await showTimeline('model filtering', { showItemFilter: false });
  const objects = timeline._objects;
  press('tl-filterIcon');
  await choose('Time range');
  // This key swaps the slider for the fields in which single dates are typed.
  objects.getObject('TimeFilterSelect').setSelectedKey('None').fireChange();
  await flush();

  // Types a date into one of the two fields and reports whether the dialog's confirming button is
  // enabled, which is how an invalid date shows.
  const enter = async (text: string, field: '_start' | '_end' = '_end') => {
    objects.getObject('TimestampFilterPicker')[field].picker.setValue('').focus();
    await flush();
    type(text);
    key('ENTER');
    await flush();
    return objects.getObject('FilterContent')._getDialog().getBeginButton()?.getEnabled();
  };
  expect([await enter('nonsense'), await enter('Jan 31, 2024')]).toEqual([false, true]);
  await choose('OK');
  expect(drawn()).toBe('b,a');

  press('tl-filterIcon');
  await choose('Time range');
  expect(await enter('Jan 31, 2024')).toBe(true);
  // Switching to a starting date has to drop the end entered before. With January 31 still in
  // force, nothing after February 5 could be shown.
  press('tl-timestamp-panel-radio-starting-date');
  expect(await enter('Feb 5, 2024', '_start')).toBe(true);
  await choose('OK');
  expect(drawn()).toBe('d,c');
});

it('opens the range page for entries of one period', async () => {
  const timeline = await showTimeline('own entries');
  // `slice` hands out a copy, so destroying entries does not disturb the loop. With one entry
  // left, the range begins and ends in the same period, and a position reckoned from a length of
  // zero could come out as NaN.
  for (const entry of timeline.getContent().slice(1)) {
    entry.destroy();
  }
  press('tl-filterIcon');
  await choose('Time range');
  expect(Element.getElementById('tlrangePanel')?.getDomRef()?.outerHTML).not.toContain('NaN');
  await choose('OK');
  expect([drawn(), info()]).toEqual(['a', undefined]);
});

it('keeps a foreign filter through a search, and does not bring a removed one back', async () => {
  const timeline = await showTimeline('model filtering');
  timeline.setCustomModelFilter('mine', new Filter('title', 'NE', 'd'));
  await search(timeline, 'abc');
  expect(drawn()).toBe('a');

  await search(timeline, '');
  expect(timeline._binding.get()!.aFilters).toHaveLength(1);

  timeline.setModelFilter({ type: 'Search', filter: null });
  // Null under the same name takes the foreign filter away. The next search must not revive it, so
  // d is found again together with a.
  timeline.setCustomModelFilter('mine', null);
  await search(timeline, 'abc');
  expect(drawn()).toBe('d,a');
});

it('takes values, words and a filter control from the application', async () => {
  const customFilter = new Popover();
  const timeline = await showTimeline('own entries', { customFilter, filterTitle: 'Type' });
  // The unknown value is ignored and does not show in the message. The icon opens the
  // application's popover here in place of the built-in dialog.
  timeline.setCurrentFilter(['mail', 'unknown']);
  timeline.setFilterMessages({ customMessage: 'X' });
  press('tl-filterIcon');
  await flush();
  expect([drawn(), info(), customFilter.isOpen()]).toEqual([
    'b,a',
    'Filtered by: Type (mail), X',
    true,
  ]);

  // Messages set by the application are cleared with the rest.
  timeline.setFilterMessages({ dataMessage: 'Mine' });
  press('tlfilterMessageIcon');
  await flush();
  expect(info()).toBeUndefined();
});

it('lets a listener take a change over', async () => {
  const timeline = await showTimeline('model filtering');
  // Preventing the default keeps the timeline from applying its own search filter. The listener
  // puts another in its place, so c is drawn although the term would have found d and a.
  timeline.attachFilterSelectionChange((event) => {
    event.preventDefault();
    timeline.setModelFilter({ type: 'Search', filter: new Filter('title', 'EQ', 'c') });
  });
  await search(timeline, 'abc');
  expect(drawn()).toBe('c');
});

it('keeps its filters when it gets other records', async () => {
  const timeline = await showTimeline('records');
  await search(timeline, 'abc');
  // Two records go in and one is drawn, so the search made before applies to the new data as well.
  timeline.setData(RECORDS.slice(0, 2));
  await flush();
  expect(drawn()).toBe('a');
});

it.each(['own entries', 'client filtering'] as const)(
  'lets a listener reverse the decision on one of %s',
  async (kind) => {
    const timeline = await showTimeline(kind);
    const reasons = new Map<string, object>();
    // Preventing the default turns the decision round. Entry a passed the search, with no reasons
    // against it, and is hidden; c failed it and is shown; d and b keep the outcome they had.
    timeline.attachItemFiltering((event) => {
      const id = event.getParameter('item').getTitle();
      reasons.set(id, event.getParameter('reasons'));
      if (id === 'a' || id === 'c') {
        event.preventDefault();
      }
    });
    await search(timeline, 'abc');
    expect([drawn(), reasons.get('a'), reasons.get('c')]).toEqual(['d,c', {}, { Search: 1 }]);
  },
);
