/** What is saved in an adaptive form, as its user finds it in the card below and when opening the form again. */
import { beforeEach, expect, it } from 'vitest';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const HOST = 'https://workshop.example';
/**
 * The record covers the cases that saving has to tell apart: plain values, null, a part that is
 * missing, nested records, lists of records and of plain values, and moments with their time.
 */
const WATCH = {
  id: 1,
  note: 'old',
  price: 1234.5,
  isReady: false,
  isUrgent: null,
  boxed: 'no',
  due: '2027-03-05T14:30:00Z',
  bought: '2015-03-04T00:00:00Z',
  opens: '09:15:00',
  maker: { id: 3, name: 'Ann' },
  owner: { id: 4, name: 'Cleo', phone: '12' },
  buyer: null,
  parts: [{ id: 1 }, { id: 2 }],
  colours: ['red'],
  straps: [
    { id: 7, length: 20 },
    { id: 8, length: 21 },
  ],
  state: 'open',
  shelf: 'A',
};

let app: NativeApp;
let logged: string[];
let watches: Record<string, unknown>[];

beforeEach(async () => {
  ({ app, logged } = await startApp(dist, 'android'));
  watches = [WATCH, { ...WATCH, id: 2 }];
  app.platform.network.answerAll({
    // A function, so that a list read anew gets the current watches, which one test replaces at
    // its POST.
    [`${HOST}/watches`]: () => ({ json: watches }),
    [`${HOST}/stock`]: { json: {} },
    [`POST ${HOST}/save`]: { json: {} },
  });
});

const cardOf = (type: string, section: object) => ({
  'kaw.app': { id: `test.${type}`, type: 'card' },
  'kaw.card': { type, ...section },
});
const opening = (file: string, watch: string) => [
  { type: 'ShowCard', parameters: { manifest: `${HOST}/${file}`, data: { watch } } },
];

/** The list, whose rows open a card that leads to the form, or the form itself. */
async function showList(
  body: object[],
  { file = 'detail', text = '', url = '', data = {} } = {},
): Promise<void> {
  const actions = [{ type: 'Action.Submit', title: 'Save', data }];
  const payload = { type: 'AdaptiveCard', body, actions };
  // With a url, the form loads this payload from there. Without one, the payload stands in the
  // manifest of the form itself.
  app.platform.network.answer(url || `${HOST}/payload`, { json: payload });
  const manifests = {
    detail: cardOf('Object', {
      content: { groups: [{ items: [{ value: `Now: ${text}` }] }] },
      footer: { actionsStrip: [{ text: 'Edit', actions: opening('form', '{watch>/}') }] },
    }),
    shelf: cardOf('List', {
      content: {
        data: { path: 'watch>/' },
        item: { title: 'No. {watch>id}', actions: opening('form', '{watch>}') },
      },
    }),
    form: cardOf('AdaptiveCard', {
      data: { name: 'stock', request: { url: `${HOST}/stock` } },
      configuration: { actionHandlers: { submit: { url: `${HOST}/save` } } },
      content: { data: { path: 'watch>/' }, ...(url ? { url } : payload) },
    }),
  };
  for (const [name, json] of Object.entries(manifests)) {
    app.platform.network.answer(`${HOST}/${name}`, { json });
  }
  const manifest = cardOf('List', {
    data: { request: { url: `${HOST}/watches` } },
    content: { item: { title: 'No. {id}', actions: opening(file, '{}') } },
    footer: { actionsStrip: [{ text: 'Shelf', actions: opening('shelf', '{/}') }] },
  });
  const CardClass = app.platform.window.kaw.ui.requireSync('kaw/ui/integration/widgets/Card');
  new CardClass({ manifest }).placeAt('content');
  await app.platform.flush();
}

const all = (selector: string): any[] => [
  ...app.platform.window.document.querySelectorAll(selector),
];

/** On the card that was opened last. */
async function press(text: string): Promise<void> {
  const card = all('.kawMDialog').at(-1) ?? app.platform.window.document;
  const buttons: any[] = [...card.querySelectorAll('li, button, zt5-button')];
  // The text only has to be contained, so "No. 1" would match "No. 10" as well; the two records
  // have the ids 1 and 2. Of several matches, the last in document order is pressed.
  const button = buttons.findLast(({ textContent }) => textContent.includes(text));
  for (const type of ['mousedown', 'mouseup', 'click']) {
    const { MouseEvent } = app.platform.window;
    button.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
  }
  await app.platform.flush();
}

/**
 * An array sets the boxes of a choice, a boolean a toggle, and a string any other field. The index
 * counts the fields of the whole document in their order, so 1 is the second input of the open
 * form as long as no other form is open.
 */
function enter(value: string | boolean | string[], index = 0): void {
  const { Event } = app.platform.window;
  const fields =
    'zt5-input, zt5-step-input, zt5-date-picker, zt5-time-picker, zt5-checkbox, zt5-choice-set';
  const field = all(fields)[index];
  if (Array.isArray(value)) {
    for (const box of field.querySelectorAll('input')) {
      box.checked = value.includes(box.value);
    }
  } else if (typeof value === 'boolean') {
    field.checked = value;
  } else {
    (field.querySelector('select') ?? field).value = value;
  }
  // Setting a property from a script fires no event, so both are dispatched by hand for the form
  // to notice the entry.
  field.dispatchEvent(new Event('input'));
  field.dispatchEvent(new Event('change'));
}

/**
 * The bodies of all POST requests in the order in which they were sent, each as an object of names
 * and texts. Reading sent()[1] thus gives the second save.
 */
const sent = () =>
  app.platform.network.requests
    .filter(({ method }) => method === 'POST')
    .map(({ body }) => Object.fromEntries(new URLSearchParams(Buffer.from(body!).toString())));
/**
 * Takes what stands between "Now: " and the button "Edit" in the first dialog, which is the detail
 * card: "Now: new sold B1Edit" gives "new sold B1".
 */
const textOfDetail = () =>
  all('.kawMDialog').map(({ textContent }) => /Now: (.*?)(Edit|$)/.exec(textContent)?.[1])[0];

const input = (type: string, id: string, value?: string, more: object = {}) => ({
  type: `Input.${type}`,
  id,
  ...(value !== undefined && { value }),
  ...more,
});
const choices = (...values: string[]) => ({
  choices: values.map((value) => ({ title: value, value })),
});
const several = { isMultiSelect: true };

const PARTS = input('ChoiceSet', 'parts', "${join(foreach(parts, part, part.id), ',')}", {
  ...several,
  ...choices('1', '2', '3'),
});
const BODY = [input('Text', 'note', '${note}'), PARTS];

// After the name, a row holds the input, what is entered, what the second save sends, a binding
// for the card below and its expected text. Some bindings reveal a wrong type: 1300 + 1 gives 1301
// only if the price is saved as a number, as a text would give 13001. For the day of a moment,
// "2027-03-08" over "2027-03-05T14:30:00Z" has to keep the time. An empty binding leaves the value
// out of the check below.
it.each<[string, object, string | boolean | string[], string, string, string]>([
  ['a text', input('Text', 'note', '${note}'), 'new', 'new', '{watch>/note}', 'new'],
  ['a text emptied', input('Text', 'note', '${note}'), '', '', '{watch>/note}', ''],
  [
    'a text under another name',
    input('Text', 'remark', '${note}'),
    'new',
    'new',
    '{watch>/note}',
    'new',
  ],
  [
    'a number',
    input('Number', 'price', '${price}'),
    '1300',
    '1300',
    '{= ${watch>/price} + 1 }',
    '1301',
  ],
  [
    'a formatted number',
    input('Text', 'price', '${formatNumber(price, 2)}'),
    '1,300.00',
    '1,300.00',
    '',
    '',
  ],
  [
    'a toggle',
    input('Toggle', 'isReady', '${isReady}'),
    true,
    'true',
    '{= ${watch>/isReady} === true }',
    'true',
  ],
  [
    'a toggle without a value',
    input('Toggle', 'isUrgent', '${isUrgent}'),
    true,
    'true',
    '{= ${watch>/isUrgent} === true }',
    'true',
  ],
  [
    'a toggle with its own values',
    input('Toggle', 'boxed', '${boxed}', { valueOn: 'yes', valueOff: 'no' }),
    true,
    'yes',
    '{watch>/boxed}',
    'yes',
  ],
  [
    'a computed toggle',
    input('Toggle', 'isReady', "${if(isReady, 'yes', 'no')}", { valueOn: 'yes', valueOff: 'no' }),
    true,
    'yes',
    '',
    '',
  ],
  [
    'a day of a moment',
    input('Date', 'due', '${due}'),
    '2027-03-08',
    '2027-03-08',
    '{watch>/due}',
    '2027-03-08T14:30:00Z',
  ],
  [
    'a day in universal time',
    input('Date', 'bought', "${formatDateTime(bought, 'yyyy-MM-dd')}"),
    '2015-03-08',
    '2015-03-08',
    '{watch>/bought}',
    '2015-03-08T00:00:00Z',
  ],
  [
    'a day that is taken away',
    input('Date', 'bought', "${formatDateTime(bought, 'yyyy-MM-dd')}"),
    '',
    '',
    '',
    '',
  ],
  ['a time', input('Time', 'opens', '${opens}'), '10:30', '10:30', '{watch>/opens}', '10:30:00'],
  [
    'another maker',
    input('ChoiceSet', 'maker', '${maker.id}', choices('3', '5')),
    '5',
    '5',
    '{= ${watch>/maker/id} === 5 }{watch>/maker/name}',
    'true',
  ],
  [
    'a name within a part',
    input('Text', 'name', '${owner.name}'),
    'Clea',
    'Clea',
    '{watch>/owner/name} {watch>/owner/phone}',
    'Clea 12',
  ],
  [
    'a part that is missing',
    input('Text', 'street', '${buyer.address.street}'),
    'Hof 1',
    'Hof 1',
    '{watch>/buyer/address/street}',
    'Hof 1',
  ],
  [
    'a container with its own data',
    { type: 'Container', $data: '${owner}', items: [input('Text', 'phone', '${phone}')] },
    '13',
    '13',
    '{watch>/owner/phone}',
    '13',
  ],
  [
    'an entry of a list',
    {
      type: 'Container',
      $data: '${straps}',
      items: [input('Number', 'length-${id}', '${length}')],
    },
    '22',
    '22',
    '{watch>/straps/0/length}',
    '22',
  ],
  [
    'a container whose data is missing',
    { type: 'Container', $data: '${buyer}', items: [input('Text', 'phone', '${phone}')] },
    '13',
    '13',
    '',
    '',
  ],
  [
    'several choices',
    input('ChoiceSet', 'colours', "${join(colours, ',')}", {
      ...several,
      ...choices('red', 'blue'),
    }),
    ['red', 'blue'],
    'red,blue',
    '{watch>/colours/1}',
    'blue',
  ],
  ['several records', PARTS, ['1', '3'], '1,3', '', ''],
  ['an input without a value', input('Text', 'note'), 'new', '', '{watch>/note}', 'new'],
])(
  '%s is in the card below and at the next opening, and is sent again as it is',
  async (_, field, typed, again, text, below) => {
    // An input that the user cannot see is saved as well: the card below has to show "sold" in
    // place of "open".
    const body = [field, input('Text', 'state', 'sold', { isVisible: false })];
    // The data of the action counts as saved too, so shelf A turns into B. Its id, which is 4
    // here, must not replace that of the record: the text of the card below still ends with 1.
    const data = { shelf: 'B', id: '${owner.id}' };
    await showList(body, { text: `${text} {watch>/state} {watch>/shelf}{watch>/id}`, data });
    await press('No. 1');
    await press('Edit');
    enter(typed);
    await press('Save');
    await press('Close');
    const seen = textOfDetail();

    await press('Edit');
    await press('Save');
    const [first, second] = sent();
    // The name is found by leaving out the three known ones, since an input in a list only gets
    // its name in the form: "length-${id}" becomes "length-7".
    const id = Object.keys(first).find((name) => !['state', 'shelf', 'id'].includes(name))!;
    // The first save must hold what was entered. The value for the second save stands for it,
    // except where that is empty: the input without a value sends "new" first and nothing the
    // second time.
    expect([first[id], second[id] ?? '', seen]).toEqual([
      again || typed,
      again,
      `${below} sold B1`,
    ]);
    expect(logged).toEqual([]);
  },
);

it('is with its own record, also after a second save that takes it back', async () => {
  await showList(BODY, { file: 'shelf' });
  await press('Shelf');
  // Values go to the inputs by position. Without any, the form is just opened and saved, which
  // shows what it was filled with.
  const save = async (row: string, ...typed: [string, string[]] | []) => {
    await press(row);
    typed.forEach((value, index) => {
      enter(value, index);
    });
    await press('Save');
    await press('Close');
    return sent().at(-1);
  };
  const [old, changed] = [
    { note: 'old', parts: '1,2' },
    { note: 'new', parts: '1,3' },
  ];

  expect(await save('No. 1', 'new', ['1', '3'])).toEqual(changed);
  expect(await save('No. 2')).toEqual(old);
  expect(await save('No. 1')).toEqual(changed);
  // The values typed here are those the list was loaded with. The next opening has to find them
  // and not the change before.
  expect(await save('No. 1', 'old', ['1', '2'])).toEqual(old);
  expect(await save('No. 1')).toEqual(old);
});

it.each([
  ['what the service has made of it, once the list is read anew', 200, 'now', '3'],
  ['the former values after a refusal', 500, 'old', '1,2'],
])('leaves %s', async (_, status, note, parts) => {
  await showList(BODY, { file: 'form' });
  app.platform.network.answer(`POST ${HOST}/save`, () => {
    if (status === 200) {
      // The note "now" and the single part 3 differ from what was typed, so the next form shows
      // whether it was filled from the list that was read anew.
      watches = [{ ...WATCH, note, parts: [{ id: 3 }] }];
    }
    return { status, json: {} };
  });
  await press('No. 1');
  enter('new');
  enter(['1', '3'], 1);
  await press('Save');
  await press('Close');

  await press('No. 1');
  await press('Save');
  expect(sent()[1]).toEqual({ note, parts });
  logged.length = 0;
});

it.each([
  ['is', `${HOST}/payload`, 'new'],
  ['is not', 'https://insurer.example/payload', 'old'],
])('%s in the card below and in the next form with the payload %s', async (_, url, note) => {
  // The second host differs from that of the manifests and of the save. With a payload from there,
  // what is entered reaches neither the card below nor the next form.
  await showList(BODY, { text: '{watch>/note}', url });
  await press('No. 1');
  await press('Edit');
  enter('new');
  await press('Save');
  await press('Close');
  const seen = textOfDetail();
  await press('Edit');
  await press('Save');
  expect([seen, sent()[1].note]).toEqual([note, note]);
});

it('is one moment where its day and its time have an input each', async () => {
  const body = [
    input('Date', 'day', "${formatDateTime(due, 'yyyy-MM-dd')}"),
    input('Time', 'time', "${formatDateTime(due, 'HH:mm')}"),
  ];
  await showList(body, { text: '{watch>/due}' });
  await press('No. 1');
  await press('Edit');
  // Both inputs write to the same property: the day replaces 5 March and keeps the time, the time
  // replaces 14:30 and keeps the day. Together they give 16:45 on 8 March.
  enter('2027-03-08');
  enter('16:45', 1);
  await press('Save');
  await press('Close');
  expect(textOfDetail()).toBe('2027-03-08T16:45:00Z');
  await press('Edit');
  await press('Save');
  expect(sent()[1]).toEqual({ day: '2027-03-08', time: '16:45' });
});

it('stays in the open form when its data comes anew', async () => {
  await showList(BODY, { file: 'form' });
  await press('No. 1');
  enter('new');
  await press('Save');
  const { closestTo } = app.platform.window.kaw.ui.requireSync('kaw/ui/core/Element');
  // closestTo leads from the element in the page to its card. With its data loaded anew, the input
  // must not fall back to "old", which is what its expression gives for the record as it was
  // loaded.
  (closestTo(all('.kawMDialog .kawFCard')[0]) as Card).refreshData();
  await app.platform.flush();
  expect(all('zt5-input')[0].value).toBe('new');
});
