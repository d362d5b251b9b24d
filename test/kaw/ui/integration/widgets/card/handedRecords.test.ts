/** What a form saves, in the cards that have handed on its record or have been handed that as well. */
import { beforeEach, expect, it, vi } from 'vitest';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import type { FormFieldValue } from '../../../../../../src/kaw/ui/integration/cards/parts.ts';
import openCardShowMore from '../../../../../../src/kaw/ui/integration/util/openCardShowMore.ts';
import type { Card } from '../../../../../../src/kaw/ui/integration/widgets/Card.ts';
import type { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../../support/platform.ts';
import { BASE, linesOf, manifestOf, place, show } from '../cards.ts';

/**
 * Shadows the global URL in this module. The forms below post to it.
 */
const URL = `${BASE}/line`;

/**
 * Neither has a phone, so picking one can bring a name into a record but no phone number.
 */
const PEOPLE = [
  { id: 7, name: 'Ann' },
  { id: 8, name: 'Bob' },
];

// The plain answer for a save that succeeds. Tests that need a slow, failing or counting service
// answer the same route again.
beforeEach(() => platform.network.answer(`POST ${URL}`, { json: {} }));

/**
 * Places a child card without content that just holds data. Each key becomes a named model, which
 * dataOf reads, so a chain of such cards stands for the path on which a record was handed on.
 */
function open(opener: Card, data: Record<string, object>) {
  return place(opener._createChildCard({ manifest: manifestOf({}), data }));
}

/**
 * Opens a form on the given record. Its fields bind to paths that many of the records don't have,
 * such as the stay or the customer, so a save also shows that untouched fields add nothing to the
 * record.
 */
function edit(opener: Card, line: object) {
  const person = { path: 'people>/', template: { key: '{people>id}', title: '{people>name}' } };
  const content: object = {
    groups: [
      {
        items: [
          { id: 'note', type: 'Input', value: '{line>/note}' },
          { id: 'waist', type: 'Input', value: '{line>/size/waist}' },
          { id: 'day', type: 'DateRange', value: { option: 'date', values: ['{line>/day}'] } },
          { id: 'stay', type: 'Duration', value: '{line>/stay}' },
          { id: 'customer', type: 'ComboBox', selectedKey: '{line>/customer/id}', item: person },
          {
            id: 'contact',
            type: 'ComboBox',
            selectedKey: '{line>/customer/contact}',
            item: person,
          },
        ],
      },
    ],
  };
  const configuration = { actionHandlers: { submit: { url: URL } } };
  const manifest = manifestOf({ type: 'Object', configuration, content });
  return place(opener._createChildCard({ manifest, data: { line, people: PEOPLE } }));
}

/**
 * Types, submits and destroys the form at once, before the answer can arrive, so what it saved has
 * to reach the other cards without it. The first flush lets the form get ready for its values.
 * Without a note and other values it submits the form as it was opened.
 */
async function save(form: Card, note?: string, ...others: FormFieldValue[]) {
  await platform.flush();
  form.setFormValues([...(note ? [{ id: 'note', value: note }] : []), ...others]);
  form.triggerAction({ type: 'Submit' });
  form.destroy();
  await platform.flush();
}

/**
 * Gives undefined where the card has no model of that name. Some tests hand the result straight on
 * or change it, and rely on its being the card's own data.
 */
function dataOf(card: Card, name: string) {
  return card.getModel<JSONModel>(name)?.getData();
}

it.each([
  ['the order of its line, and not into others whose first line is the same', 'lines', ''],
  ['all orders of the customer', 'customer', 'new'],
])('goes into %s', async (_, part, other) => {
  // The part is a list or a single record: order('a', '') gives { id: 'a', lines: [{ id: 1, note:
  // '' }] } or { id: 'a', customer: { id: 1, note: '' } }. Both orders hold a record with id 1. As
  // a line it belongs to its order alone, so order b keeps ''; as a customer it is the same one in
  // both, so b gets 'new' too.
  const order = (id: string, note: string) => {
    const record = { id: 1, note };
    return { id, [part]: part === 'lines' ? [record] : record };
  };
  const list = open(await show(manifestOf({})), { all: [order('a', ''), order('b', '')] });
  const detail = open(list, { order: order('a', '') });

  // The form knows its line alone. The order's id, which tells a from b, is in the card between.
  await save(edit(detail, { id: 1, note: '' }), 'new');

  expect(dataOf(detail, 'order')).toEqual(order('a', 'new'));
  expect(dataOf(list, 'all')).toEqual([order('a', 'new'), order('b', other)]);
});

it.each([
  ['the lines of its order', <Value>(lines: Value) => lines, 'new'],
  ['a copy of these, as which others look, too', structuredClone, ''],
])('goes into no other order where the card between was handed %s', async (_, hand, own) => {
  // The lines of both orders look the same, and the card between is handed no order id that could
  // tell them apart.
  const order = (id: string) => ({ id, lines: [{ id: 1, note: '' }] });
  const list = open(await show(manifestOf({})), { all: [order('a'), order('b')] });
  // Taken from the model, so that the first case hands on the very objects the list holds.
  const [first, second] = dataOf(list, 'all');
  const given = { lines: hand(first.lines) };
  const lines = open(list, given);
  const opened: Card[] = [];
  // Opens a card for the second order while the save for the first is under way, when a mix-up
  // between lines that look alike would show.
  platform.network.answer(`POST ${URL}`, () => {
    opened.push(open(list, { lines: hand(second.lines) }));
    return { json: {} };
  });

  await save(edit(lines, { id: 1, note: '' }), 'new');

  // Handing over the same object again has to show the saved note, in both cases.
  const [line] = dataOf(open(list, given), 'lines');
  const [other] = dataOf(opened[0], 'lines');
  // Read from the list's own orders: the first has the note where its lines themselves were handed
  // on, and stays '' where a copy was, as nothing ties that copy to order a rather than b.
  const [[ownBelow], [otherBelow]] = [first.lines, second.lines];
  expect([line, other, ownBelow, otherBelow].map(({ note }) => note)).toEqual(['new', '', own, '']);
});

it('is there also where the data below has a newer version of the order and its other lines', async () => {
  const order = (version: number, note: string) => ({
    id: 'a',
    version,
    lines: [
      { id: 1, version, note },
      { id: 2, note: `${version}` },
    ],
  });
  const list = open(await show(manifestOf({})), { all: [order(1, 'old')] });
  const detail = open(list, { order: order(1, 'old') });
  // Replaces the list's data after the detail card was opened, which still holds version 1 of the
  // order and of its line.
  list.getModel<JSONModel>('all')?.setData([order(2, 'old')]);

  await save(edit(detail, { id: 1, note: 'old' }), 'new');

  // Just the note moves over. Version 2 stays, and so does the second line's note '2', which the
  // detail card knows as '1'.
  expect(dataOf(list, 'all')).toEqual([order(2, 'new')]);
});

it('is there also where the service has made something else of the record since', async () => {
  // Each of these values comes back in another shape below: the note trimmed, null as 'PT0S', the
  // place and the tags with more in them. The id is what still ties both together.
  const line = { id: 1, note: ' old ', stay: null, place: { row: 1 }, tags: [{ id: 1 }] };
  const url = `${BASE}/lines`;
  platform.network.answer(url, { json: [line] });
  const list = await show(manifestOf({ data: { name: 'all', request: { url } } }));
  const form = edit(list, line);
  const anew = {
    id: 1,
    note: 'old',
    stay: 'PT0S',
    place: { row: 1, hall: '' },
    tags: [{ id: 1, name: 'New' }, { id: 2 }],
  };
  platform.network.answer(url, { json: [anew, { ...anew, id: 2 }] });
  list.refreshData();
  await platform.flush();
  // From here on a reload fails, so the note can't come from the service and has to come from the
  // form.
  platform.network.answer(url, { status: 500 });

  await save(form, 'new');

  // Record 2 differs from the first in its id alone, and must not get the note.
  expect(dataOf(list, 'all')).toEqual([
    { ...anew, note: 'new' },
    { ...anew, id: 2 },
  ]);
});

it('is there also where an app hands over the record as it was before the latest data', async () => {
  const line = { id: 1, version: 1, note: 'old' };
  const list = open(await show(manifestOf({})), { all: [{ ...line, version: 2 }] });
  await save(edit(list, line), 'new');
  // a new one for the same record, such as a complaint
  await save(edit(list, { id: 1, note: '' }), 'other');
  // The first save lands although its form was given version 1, and version 2 stays. The second
  // keeps out although its id is 1 as well: it began with an empty note where the list has 'new'.
  expect(dataOf(list, 'all')).toEqual([{ id: 1, version: 2, note: 'new' }]);
});

it('is there also where the id of the order was handed over beside the members of its line', async () => {
  // The order and its line share both the id 1 and the empty note, so these can't tell which of
  // them is meant. The size can, as the order has none.
  const order = (note: string) => ({ id: 1, note: '', lines: [{ id: 1, note, size: 4 }] });
  const list = open(await show(manifestOf({})), { order: order('') });
  // The orderId is not a member of the line, and must neither prevent the match nor end up in the
  // line.
  await save(edit(list, { id: 1, note: '', size: 4, orderId: 1 }), 'new');
  expect(dataOf(list, 'order')).toEqual(order('new'));
});

it('leaves what is being typed for the record in another form', async () => {
  const line = { id: 1, note: 'old', size: { waist: 80 } };
  const list = open(await show(manifestOf({})), { all: [line] });
  const other = edit(list, line);
  await platform.flush();
  // Typed but not submitted, so it exists in this form alone.
  other.setFormValues([{ id: 'note', value: 'typed' }]);

  await save(edit(list, line), 'new', { id: 'waist', value: '82' });

  // The waist comes in from the other form, as the text '82' that was typed, while the note keeps
  // what this user is typing.
  expect(dataOf(other, 'line')).toEqual({ id: 1, note: 'typed', size: { waist: '82' } });
});

it('takes nothing back that another form has saved between the press and the answer', async () => {
  const line = { id: 1, note: 'old', size: { waist: 80 } };
  const list = open(await show(manifestOf({})), { all: [line] });
  const forms = [edit(list, line), edit(list, line)];
  await platform.flush();
  forms[0].setFormValues([{ id: 'note', value: 'new' }]);
  forms[1].setFormValues([{ id: 'waist', value: '82' }]);
  // Both are submitted before either is answered. The second form still has the note 'old' then,
  // and its answer must bring in the waist without putting that note back.
  for (const form of forms) {
    form.triggerAction({ type: 'Submit' });
  }
  await platform.flush();
  expect(dataOf(list, 'all')).toEqual([{ id: 1, note: 'new', size: { waist: '82' } }]);
});

it('goes into a part without an id, and stays with its record', async () => {
  const record = (id: number, street: string) => ({ id, address: { note: street } });
  const list = open(await show(manifestOf({})), { all: [record(1, 'old'), record(2, 'other')] });
  // The address in the form has no id, so it is the person in the card between who says whose
  // address it is.
  await save(edit(open(list, { person: record(1, 'old') }), { note: 'old' }), 'new');
  expect(dataOf(list, 'all')).toEqual([record(1, 'new'), record(2, 'other')]);
});

it('is there also where it takes back what was just being saved, and in a form that is opened meanwhile', async () => {
  const line = { id: 1, note: 'old' };
  const opener = open(await show(manifestOf({})), { lines: [line] });
  const form = edit(opener, line);
  await platform.flush();
  const opened: Card[] = [];
  // Runs for both posts, and opens a form from the opener's record while that save is under way.
  platform.network.answer(`POST ${URL}`, () => {
    opened.push(edit(opener, dataOf(opener, 'lines')[0]));
    return { json: {} };
  });
  // Both presses come without a pause between them. The second returns to the text the record
  // began with, and still counts as a change, since 'new' would otherwise remain.
  for (const value of ['new', 'old']) {
    form.setFormValues([{ id: 'note', value }]);
    form.triggerAction({ type: 'Submit' });
  }
  await platform.flush();

  expect(opened.map((card) => dataOf(card, 'line').note)).toEqual(['old', 'old']);
  expect(dataOf(opener, 'lines')).toEqual([{ id: 1, note: 'old' }]);
});

it('is there also while it is being saved after another one', async () => {
  const list = open(await show(manifestOf({})), { all: [{ id: 1, note: 'old' }] });
  const seen: string[] = [];
  // The first post opens a form that has to show 'new' before the service has accepted it, and
  // saves 'newer' from there. The second post only looks, or the saves would go on without end.
  platform.network.answer(`POST ${URL}`, async () => {
    const form = edit(list, dataOf(list, 'all')[0]);
    seen.push(dataOf(form, 'line').note);
    if (seen.length === 1) {
      // sent once the first one is answered
      await vi.waitFor(() => expect(form.isReady()).toBe(true));
      form.setFormValues([{ id: 'note', value: 'newer' }]);
      form.triggerAction({ type: 'Submit' });
      form.destroy();
    }
    return { json: {} };
  });

  await save(edit(list, dataOf(list, 'all')[0]), 'new');

  expect(seen).toEqual(['new', 'newer']);
});

it.each([
  ['one form', false],
  ['two forms', true],
])(
  'stays as it was saved last in a form that is opened while two saves of %s are under way',
  async (_, isReopened) => {
    const list = open(await show(manifestOf({})), { all: [{ id: 1, note: 'old' }] });
    // Holds back the answer to each post until the test gives it, so that the order of answers and
    // reads is fixed.
    const answers: (() => void)[] = [];
    platform.network.answer(
      `POST ${URL}`,
      () => new Promise((resolve) => answers.push(() => resolve({ json: {} }))),
    );
    const openForm = async () => {
      const form = edit(list, dataOf(list, 'all')[0]);
      await vi.waitFor(() => expect(form.isReady()).toBe(true));
      return form;
    };
    let form = await openForm();
    for (const value of ['new', 'newer']) {
      form.setFormValues([{ id: 'note', value }]);
      form.triggerAction({ type: 'Submit' });
      // With one form, both values are submitted from it and it is opened anew after 'newer'. With
      // two, it is also opened anew after 'new', so each save comes from a form of its own.
      if (isReopened || value === 'newer') {
        form.destroy();
        form = await openForm();
      }
    }
    // The first look comes before any answer, the other two after one each. The answer for 'new'
    // must not bring that note back over 'newer'.
    const seen = [dataOf(form, 'line').note];

    for (const count of [1, 2]) {
      // The length has to match exactly, so the second post is expected to go out after the first
      // one is answered.
      await vi.waitFor(() => expect(answers).toHaveLength(count));
      answers[count - 1]();
      // Gives the answer time to reach the open form before it is read.
      await new Promise((resolve) => setTimeout(resolve, 20));
      seen.push(dataOf(form, 'line').note);
    }

    expect(seen).toEqual(['newer', 'newer', 'newer']);
  },
);

it('is in the next form also where an app hands over the record as it was shown before', async () => {
  // Nothing is saved here: the list's data is newer than the record handed over, and the shared id
  // 1 is enough for the form to start with 'new'.
  const list = open(await show(manifestOf({})), { all: [{ id: 1, note: 'new' }] });
  const form = edit(list, { id: 1, note: 'old' });
  expect(dataOf(form, 'line').note).toBe('new');
});

it.each<[string, object | null, string, { id: number; name: string } | null]>([
  ['another customer', { id: 7, name: 'Ann', phone: '12' }, '8', { id: 8, name: 'Bob' }],
  ['the first customer', null, '8', { id: 8, name: 'Bob' }],
  ['no customer', { id: 7, name: 'Ann', phone: '12' }, '', null],
])(
  'has the name of %s that was picked, but not the phone of the former one, and is there also where the data below came anew since',
  async (_, former, key, read) => {
    const line = { id: 1, note: 'old' };
    const list = open(await show(manifestOf({})), {
      all: [{ ...line, customer: former, size: { waist: 80 } }],
    });
    // Keys are typed as text: '8' has to find the person whose id is the number 8, and '' clears
    // the choice.
    const typed = [
      { id: 'customer', key },
      { id: 'waist', value: '82' },
    ];
    await save(edit(list, dataOf(list, 'all')[0]), undefined, ...typed);
    // This needs an object also where no customer is left; its name and phone just have to be
    // missing or null.
    const { name, phone = null } = dataOf(list, 'all')[0].customer;
    expect([name ?? null, phone]).toEqual([read?.name ?? null, null]);
    const form = edit(list, dataOf(list, 'all')[0]);
    // What the service might send after the save: the waist is the number 82 where '82' was typed,
    // and the customer is null where none was picked. The form opened before must still find its
    // record.
    const anew = { ...line, customer: read, size: { waist: 82 } };
    list.getModel<JSONModel>('all')?.setData([anew]);

    await save(form, 'new');

    expect(dataOf(list, 'all')).toEqual([{ ...anew, note: 'new' }]);
  },
);

it('leaves the customer as it was whose user has tried another one and gone back', async () => {
  const line = { id: 1, note: 'old', customer: { id: 7, name: 'Ann', phone: '12' } };
  const list = open(await show(manifestOf({})), { all: [line] });
  const form = edit(list, line);
  await platform.flush();
  // Customer 8 is picked but not submitted. Going back to 7 must leave the phone '12', which
  // PEOPLE could not supply again.
  form.setFormValues([{ id: 'customer', key: '8' }]);
  await save(form, 'new', { id: 'customer', key: '7' });
  expect(dataOf(list, 'all')[0]).toMatchObject({ note: 'new', customer: { phone: '12' } });
});

it('is there also where the form had been opened with a text that was refused then', async () => {
  const line = { id: 1, note: 'old' };
  const list = open(await show(manifestOf({})), { all: [line] });
  const again: Card[] = [];
  // The first post is refused with 500, the second accepted. The form opened during the first one
  // starts with 'new', which the list does not get.
  platform.network.answer(`POST ${URL}`, () => {
    again.push(edit(list, { ...line }));
    return { status: again.length > 1 ? 200 : 500, json: {} };
  });

  await save(edit(list, { ...line }), 'new');
  expect([dataOf(again[0], 'line').note, dataOf(list, 'all')[0].note]).toEqual(['new', 'old']);

  // Nothing is typed here. The form submits the 'new' it was opened with, and that has to reach
  // the list although it is no change within this form.
  await save(again[0]);
  expect(dataOf(list, 'all')[0].note).toBe('new');
});

// An empty id, 0 and a missing one don't identify a record, so two new records that look the same
// must not be taken for one.
it.each([{ id: '', note: '' }, { id: 0, note: '' }, { note: '' }])(
  'is not in the form for the next new record, which an app hands over as %o, too',
  async (line) => {
    const list = open(await show(manifestOf({})), { all: [{ id: 1, note: 'old' }] });
    // One form is opened while the first record is being saved and one afterwards, both from the
    // very object the first form was given.
    const next: Card[] = [];
    platform.network.answer(`POST ${URL}`, () => {
      next.push(edit(list, line));
      return { json: {} };
    });
    await save(edit(list, line), 'new');
    next.push(edit(list, line));
    expect(next.map((form) => dataOf(form, 'line').note)).toEqual(['', '']);
  },
);

it('is there also where the app had handed over the same data before, and its user had given up', async () => {
  const line = { id: 1, note: 'old' };
  const list = open(await show(manifestOf({})), { all: [line] });
  const form = edit(list, line);
  await platform.flush();
  // Given up without a submit, so the text has to go with the form, although the next one is
  // handed the same object.
  form.setFormValues([{ id: 'note', value: 'typed' }]);
  form.destroy();
  const again = edit(list, line);
  expect(dataOf(again, 'line').note).toBe('old');
  await save(again, 'new');
  expect(dataOf(list, 'all')[0].note).toBe('new');
});

it('is there also without an id, beside what the opener has changed in its record meanwhile', async () => {
  const content = { data: { path: 'all>/' }, line: '{all>note} {all>count}' };
  const data = { all: [{ note: 'old', count: 1 }] };
  const opener = await show(manifestOf({}));
  const list = place(opener._createChildCard({ manifest: manifestOf({ content }), data }));
  await platform.flush();

  // The list's own object, which ties the form to its record in place of an id.
  const [line] = dataOf(list, 'all');
  const form = edit(list, line);
  // Changed after the form was opened with count 1. Putting back the whole record from the form
  // would undo this; just the note may go in.
  line.count = 2;
  await save(form, 'new');

  expect(linesOf(list)).toEqual(['new 2']);
  expect(dataOf(edit(list, line), 'line')).toEqual({ note: 'new', count: 2 });
});

it('is there also where the form is opened in full, and sent from there', async () => {
  const line = { id: 1, note: 'old' };
  const list = open(await show(manifestOf({})), { all: [line] });
  const form = edit(list, { ...line });
  await platform.flush();
  // The card shown in full is a separate one. The save comes from it while the first form stays
  // open, and has to find its way to the list all the same.
  const [copy] = openCardShowMore(form).getContent() as [Card];
  await save(copy, 'new');
  expect(dataOf(list, 'all')[0].note).toBe('new');
});

it('is not taken back by what the opener had asked for before', async () => {
  const line = { id: 1, note: 'old' };
  const url = `${BASE}/lines`;
  platform.network.answer(url, { json: [line] });
  const list = await show(manifestOf({ data: { name: 'all', request: { url } } }));
  const form = edit(list, { ...line });
  await platform.flush();

  // The reload is asked for first, and while it is pending the form saves 'new'. Once that is in
  // the list, the reload answers with the old note, which must not win.
  platform.network.answer(url, async () => {
    // Further requests fail, so no later load could cover up a note that was taken back.
    platform.network.answer(url, { status: 500 });
    form.setFormValues([{ id: 'note', value: 'new' }]);
    form.triggerAction({ type: 'Submit' });
    await vi.waitFor(() => expect(dataOf(list, 'all')[0].note).toBe('new'));
    return { json: [line] };
  });
  list.refreshData();
  await platform.flush();
  expect(dataOf(list, 'all')[0].note).toBe('new');
});

it.each([
  ['a copy of its record', structuredClone],
  ['its record itself', <Value>(record: Value) => record],
])('is there also for days and durations where the opener has handed over %s', async (_, hand) => {
  // in New York that is still the day before
  Localization.setTimezone('America/New_York');
  const line = { id: 1, note: 'old', day: '2027-01-03T01:30:00Z', stay: 'PT1H0M' };
  const list = open(await show(manifestOf({})), { all: [line] });
  const record = dataOf(list, 'all')[0];
  await save(edit(list, hand(record)), 'new');
  // The day and the stay keep their exact text, although the form has fields for both: 'PT1H0M'
  // must not turn into a shorter form of the same hour.
  expect(dataOf(list, 'all')).toEqual([{ ...line, note: 'new' }]);

  // A day alone, while the record has a time as well. 01:30 UTC is 20:30 in New York on the day
  // before, and that time is kept: January 13 at 20:30 there is 2027-01-14T01:30:00Z.
  const day = { option: 'date', values: ['2027-01-13'] };
  const typed = [
    { id: 'day', value: day },
    { id: 'stay', value: 'PT2H' },
  ];
  await save(edit(list, hand(record)), 'newer', ...typed);
  const moved = { id: 1, note: 'newer', day: '2027-01-14T01:30:00Z', stay: 'PT2H' };
  expect(dataOf(list, 'all')).toEqual([moved]);
});
