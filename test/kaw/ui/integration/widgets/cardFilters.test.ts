/*
 * Checks how filters of a card take a value, pass it to rows and requests, and keep it when their
 * entries change or fail. Most cases build a card whose text repeats the filter value, set the
 * filter by typing or by `setFilterValue`, flush the pending work, and compare the lines. Those
 * about requests put the value into the address instead and look at which answers arrive.
 */
import { expect, it, vi } from 'vitest';
import type { SearchField } from '../../../../../src/kaw/m/SearchField.ts';
import type { Select } from '../../../../../src/kaw/m/Select.ts';
import type { FilterSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import { key, tap, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { errors, linesOf, manifestOf, resolved, show } from './cards.ts';

const items = [
  { key: 1, title: 'One' },
  { key: 2, title: 'Two' },
];

/**
 * The content has exactly one empty row, so the default `line` yields a single line that holds the
 * current value of filter `f`.
 */
function cardWith(
  filters: Record<string, FilterSection>,
  line = '{filters>/f/value}',
  manifestChanges: object[] = [],
) {
  const content = { line, data: { json: [{}] } };
  return show(manifestOf({ configuration: { filters }, content }), { manifestChanges });
}

// A quote gets a backslash, and backslashes are doubled where they stand before a quote or at the
// end. So `a\b` stays as typed, while `a\" or b` becomes `a\\\" or b`: two for the backslash, one
// more for the quote. Braces pass through as plain text.
it.each([
  ['say "hi"', 'say \\"hi\\"'],
  ['a\\b', 'a\\b'],
  ['a\\" or b', 'a\\\\\\" or b'],
  ['end\\', 'end\\\\'],
  ['{/x} \\"', '{/x} \\\\\\"'],
  ['{{parameters.NOW_ISO}}', '{{parameters.NOW_ISO}}'],
])('escapes the search text %s once, also for a later card', async (typed, escaped) => {
  const card = await cardWith({ f: { type: 'SEARCH' } });
  const [filter] = card.getFilters();
  const changes: object[] = [];
  card.attachConfigurationChange((event) => changes.push(event.getParameter('changes')));
  filter.getField().focus();
  type(typed);
  key('ENTER');
  await platform.flush();
  expect(linesOf(card)).toEqual([escaped]);

  // The recorded changes go into a second card, whose field must show the typed text again;
  // escaped text there would gain more backslashes with each round.
  const later = await cardWith({ f: { type: 'search' } }, undefined, changes);
  expect((later.getFilters()[0].getField() as SearchField).getValue()).toBe(typed);
});

it('skips a filter of an unknown type, and puts several others into a flow', async () => {
  const card = await cardWith({
    f: { items, value: 2 },
    odd: { type: 'constructor' },
    2: { type: 'search' },
  });
  // JavaScript lists integer-like keys first, hence '2' before 'f' despite the order in the
  // manifest. The type 'constructor' is a name that plain objects inherit, so a bare property
  // lookup would find something for it.
  expect(card.getFilters().map((filter) => filter.getKey())).toEqual(['2', 'f']);
  expect(errors).toEqual(["The filter 'odd' has the unknown type 'constructor'."]);
  expect(
    card.getDomRef()?.querySelectorAll('.kawFCardFilterBarAFLayout .kawFCardFilter'),
  ).toHaveLength(2);
  expect(linesOf(card)).toEqual(['2']);
});

it('hides a filter by a text that spells false', async () => {
  // The string 'false' is truthy in JavaScript, so it has to be turned into a boolean before it is
  // used.
  const card = await cardWith({ f: { type: 'Search', visible: 'false' } });
  expect(card.getFilters()[0].getVisible()).toBe(false);
  expect(resolved(card).configuration).toMatchObject({ filters: { f: { visible: false } } });
});

it('builds the parts with filter placeholders anew, and keeps the filter', async () => {
  const card = await cardWith({ f: { items, value: '1' } }, 'is {{filters.f}}');
  const [filter] = card.getFilters();
  let changes = 0;
  card.attachStateChanged(() => changes++);
  card.setFilterValue('f', 2);
  await platform.flush();
  // The content is made again with the new text in a single change of state, while the filter
  // stays the same object, so its field is not replaced under the user.
  expect([linesOf(card), changes, card.getFilters()[0] === filter]).toEqual([['is 2'], 1, true]);
});

it('gives a combo box a key before its entries, then a key, a text or a free text', async () => {
  const item = { template: { key: '{key}', title: '{title}' } };
  const card = await cardWith({
    f: { type: 'ComboBox', selectedKey: '2', data: { json: items }, item },
  });
  const state = () => {
    const { f } = resolved(card).configuration!.filters as Record<string, FilterSection>;
    return [f.selectedKey, f.value, ...(linesOf(card) as string[])];
  };
  expect(state()).toEqual(['2', 'Two', 'Two']);
  // A given value is tried as a key, then as a title, and otherwise kept as free text with an
  // empty key: '1' finds One, 'Two' finds key 2, and 'Ten' matches neither.
  for (const [given, key, text] of [
    ['1', '1', 'One'],
    ['Two', '2', 'Two'],
    ['Ten', '', 'Ten'],
  ]) {
    card.setFilterValue('f', given);
    await platform.flush();
    expect(state()).toEqual([key, text, text]);
  }
});

it('says so when the entries of a filter fail, beside the rows', async () => {
  const url = 'https://api.example/entries';
  platform.network.answer(url, { status: 500 });
  const card = await cardWith({ f: { data: { request: { url } }, item: {} } }, 'row');
  const strip = { text: 'Unable to load the data', type: 'Error' };
  // Rows that loaded well stay in view and the card counts as ready; the failed entries are
  // reported in the strip, which goes once they load.
  expect([card.isReady(), linesOf(card), resolved(card).messageStrip]).toEqual([
    true,
    ['row'],
    strip,
  ]);

  platform.network.answer(url, { json: items });
  card.refreshData();
  await platform.flush();
  expect([linesOf(card), resolved(card).messageStrip]).toEqual([['row'], undefined]);
});

// While entry 1 is missing, the Select shows nothing and the ComboBox keeps the text 'One'; both
// report an empty key. The third column is the key that must be selected again when the entry
// returns.
it.each([
  ['Select', '', '1'],
  ['ComboBox', 'One', '1'],
])('a %s lets go of an entry while it is not offered', async (type, left, key) => {
  const url = 'https://api.example/entries';
  const item = { template: { key: '{key}', title: '{title}' } };
  platform.network.answer(url, { json: items });
  const card = await cardWith({ f: { type, data: { request: { url } }, item } });
  card.setFilterValue('f', key);
  const selected = () => card.getModel('filters')?.getProperty('/f');
  expect(selected()).toMatchObject({ selectedItem: { key } });

  const refresh = async (entries: object) => {
    platform.network.answer(url, { json: entries });
    card.refreshData();
    await platform.flush();
  };
  await refresh(items.slice(1));
  expect([linesOf(card), selected().selectedItem.key]).toEqual([[left], '']);
  // a record in place of the list looks like two entries without keys
  await refresh(items[1]);
  await refresh(items);
  expect(selected()).toMatchObject({ selectedItem: { key } });

  // A choice made while entry 1 is away replaces the remembered one, so the return of 1 must leave
  // 2 selected.
  await refresh(items.slice(1));
  card.setFilterValue('f', '2');
  await refresh(items);
  expect(selected()).toMatchObject({ selectedItem: { key: '2' } });
});

it('a search after midnight asks for the days until then', async () => {
  // Addresses without a query give an empty list, which `flatMap` drops.
  const asked = () => platform.network.requests.flatMap(({ url }) => url.split('?')[1] ?? []);
  const now = vi.spyOn(Date, 'now').mockReturnValue(new Date(2027, 2, 10, 23, 55).getTime());
  platform.network.answer('https://api.example/rows', { json: [] });
  const request = {
    url: 'https://api.example/rows?{filters>/day/range/startLocalDate}&{filters>/q/value}',
  };
  const day = { type: 'DateRange', value: { option: 'lastDays', values: [5] } };
  const configuration = { filters: { day, q: { type: 'Search' } } };
  const card = await show(manifestOf({ configuration, content: { data: { request } } }));

  now.mockReturnValue(new Date(2027, 2, 11, 0, 5).getTime());
  card.setFilterValue('q', 'x');
  await platform.flush();
  // Five days back from March 10 is March 5. Ten minutes later it is March 11, so changing the
  // search text alone must also move the start to March 6, or the request would use the range of
  // the day before.
  expect(asked()).toEqual(['2027-03-05&', '2027-03-06&x']);
});

it('searches for the same text again where the link has failed', async () => {
  const url = 'https://api.example/rows?x';
  platform.network.answer(url, { status: 500 });
  const configuration = { filters: { q: { type: 'Search' } } };
  const data = { request: { url: 'https://api.example/rows?{filters>/q/value}' } };
  platform.network.answer('https://api.example/rows?', { json: [] });
  const card = await show(manifestOf({ configuration, content: { data } }));
  card.getFilters()[0].getField().focus();
  type('x');
  key('ENTER');
  await platform.flush();
  expect(card.getBlockingMessage()?.type).toBe('Error');

  platform.network.answer(url, { json: [{ name: 'Alder' }] });
  // The text is still 'x', so the value has not changed; the failed request is the reason to ask
  // again.
  key('ENTER');
  await platform.flush();
  expect(linesOf(card)).toEqual(['Alder']);
});

it('asks again where the link has failed and the user presses the selected entry once more', async () => {
  const url = 'https://api.example/rows?';
  platform.network.answerAll({ [`${url}1`]: { json: [] }, [`${url}2`]: { status: 500 } });
  const configuration = { filters: { f: { items, value: '1' } } };
  const data = { request: { url: `${url}{filters>/f/value}` } };
  const card = await show(manifestOf({ configuration, content: { data } }));
  const select = card.getFilters()[0].getField() as Select;
  // Entry 2 is chosen the first time and already selected the second time, so the second press
  // brings no new value and still has to send the request.
  const pressSecond = async () => {
    select.open();
    await platform.flush();
    tap(select.getItems()[1]);
    await platform.flush();
  };
  await pressSecond();
  expect(card.getBlockingMessage()?.type).toBe('Error');

  platform.network.answer(`${url}2`, { json: [{ name: 'Alder' }] });
  await pressSecond();
  expect(linesOf(card)).toEqual(['Alder']);
});
