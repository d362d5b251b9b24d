/** The form of a card under the fingers of its user, while its data comes anew. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { CardManifest } from '../../src/kaw/ui/integration/manifest.ts';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import { boxOf, show, useGallery } from './gallery.ts';

useGallery();

/**
 * A type for casts alone: Playwright hands `evaluate` callbacks a plain element, and the tests
 * reach the card's control through it.
 */
type CardElement = HTMLElement & { getControl(): Card };

/**
 * What a test gets from `showForm`. The methods start something in the page, and their promises
 * say nothing about what is drawn, so the tests wait for a text such as "Answer 2" afterwards.
 */
interface Form {
  page: Page;
  card: Locator;
  /** Reads the record again. */
  refresh(): Promise<void>;
  /** The server answers with nonsense. */
  refreshInVain(): Promise<void>;
  /**
   * Sets the card's filter. The order has to be a single character, as the route in `showForm`
   * reads it from the end of the address.
   */
  turnTo(order: string): Promise<void>;
}

/**
 * The address is bound to the filter, so that a change of the filter leads to another request: the
 * value "1" gives /order/1, and `turnTo('2')` gives /order/2.
 */
const DATA = { request: { url: '/order/{filters>/order/value}' } };

/** A card about one order. Of each answer, `record` makes the data from its number and the order's. */
async function showForm(
  type: string,
  content: object,
  record: (count: number, order: string) => object,
  parts = {},
): Promise<Form> {
  const page = await show({ cards: ['form'] });
  // Counts the answers given here, whatever order they are for and whichever part of the card
  // asked. A request that a test holds back is counted when it falls back to this route, not when
  // it is sent.
  let count = 0;
  // Playwright asks the route registered last first. A test can therefore put its own route before
  // this one, hold the request as long as it likes, and call `fallback()` to get the usual answer.
  await page.route('**/order/*', (route) => {
    count += 1;
    // The last character of the address is the order: /order/2 gives "2", and /order/own gives
    // "n".
    return route.fulfill({ json: record(count, route.request().url().at(-1)!) });
  });

  // The filter starts at "1", so the first answer is for order 1. Submitted forms go to /save,
  // which has no answer here: a test that sends something routes it itself.
  const filters = { order: { type: 'Search', value: '1' } };
  const configuration = { filters, actionHandlers: { submit: { url: '/save' } } };
  // `content` is spread after `data` and can thus replace it, even by `undefined`. `parts` comes
  // last and adds sections beside the content, such as a header or a footer.
  const manifest = {
    'kaw.app': { id: 'test.typed', type: 'card' },
    'kaw.card': { type, configuration, content: { data: DATA, ...content }, ...parts },
  };
  // The callback runs in the browser and can't see the variables of the test, so the manifest goes
  // in as an argument. The card is put before what the page already shows, under an id of its own.
  await page.evaluate((value) => {
    const element = document.createElement('ui-integration-card');
    document
      .querySelector('main')!
      .prepend(Object.assign(element, { id: 'typed', manifest: value }));
  }, manifest);

  // A locator looks its element up at each use, so it stays good however often the card is drawn
  // anew.
  const card = page.locator('#typed');
  const refresh = () =>
    card.evaluate((element) => (element as CardElement).getControl().refreshData());
  return {
    page,
    card,
    refresh,
    async refreshInVain() {
      // Registered last, this route takes the next request before the others do, and for that one
      // time only. The body breaks off after the brace and can't be parsed. As the request never
      // gets to the counting route, the next good answer still has the next number.
      await page.route(
        '**/order/*',
        (route) => route.fulfill({ contentType: 'application/json', body: '{' }),
        { times: 1 },
      );
      await refresh();
    },
    turnTo: (order) =>
      card.evaluate((element, value) => {
        // The configuration holds a single filter, so the first one is the order.
        (element as CardElement).getControl().getFilters()[0].setValueFromOutside(value);
      }, order),
  };
}

/** The content is drawn anew while its data is on the way. */
function whenDrawnLoading(card: Locator): Promise<void> {
  // Has to be called before the change that starts the loading, and awaited after it: called later
  // it could miss the one rendering it looks for, and awaited at once it would wait for something
  // that nobody has started.
  return card.evaluate((element) => {
    const content = (element as CardElement).getControl().getBaseContent()!;
    // Renderings without the loading state are passed over. The delegate stays on the content, but
    // once the promise is resolved further calls change nothing.
    return new Promise<void>((resolve) => {
      content.addEventDelegate({
        onAfterRendering: () =>
          content.getAggregation('_loadingProvider')?.getLoading() && resolve(),
      });
    });
  });
}

/** For failures that a test brings about. */
function silenceLog(page: Page): Promise<void> {
  // The level then holds for the page and is not set back, so the tests call this after the card
  // is set up and before the failure.
  return page.evaluate(() => {
    const Log = kaw.ui.requireSync('kaw/base/Log');
    Log.setLevel(Log.Level.NONE);
  });
}

it.each([0, 1, 2])(
  'lets the user type on in field %i, until another record comes',
  async (place) => {
    // All three fields are bound to the same note. One that the user hasn't touched therefore
    // shows which answer has been drawn.
    const items = ['Input', 'TextArea', 'ComboBox'].map((type) => ({
      id: type,
      type,
      value: '{note}',
    }));
    const { page, card, refresh, turnTo } = await showForm(
      'Object',
      { groups: [{ items }] },
      (count) => ({ note: `Note ${count}` }),
    );
    const fields = card.locator('.kawFCardObjectContent').locator('input, textarea');
    const textOf = (index: number) => fields.nth(index).inputValue();
    // The neighbour of the field in use, with the last one followed by the first: 0 gives 1, 1
    // gives 2, 2 gives 0.
    const next = (place + 1) % 3;

    await fields.nth(place).click();
    // With the caret at the start, "Note 1" becomes "My Note 1" and the caret stands after "My ".
    // A refresh that moved the caret or set the value again would show in where "own " ends up.
    await page.keyboard.press('Home');
    await page.keyboard.type('My ');
    await refresh();
    // The neighbour has the second answer by now, so what is typed next goes into a card that is
    // already refreshed.
    await expect.poll(() => textOf(next)).toBe('Note 2');
    await page.keyboard.type('own ');
    expect(await textOf(place)).toBe('My own Note 1');

    // What was typed belongs to order 1. With order 2 the field has to follow the data again, like
    // its neighbour.
    await turnTo('2');
    await expect.poll(() => textOf(next)).toBe('Note 3');
    expect(await textOf(place)).toBe('Note 3');
  },
);

/** The text of the first order, after the user has typed for the second one while that was on its way. */
async function typeTooEarly(
  { page, card, turnTo }: Pick<Form, 'page' | 'card' | 'turnTo'>,
  answer: () => void,
): Promise<string> {
  // The keys go to whatever has the focus, not to a certain field, as with a real user. The caller
  // has turned to order 2 and holds its request, so they come before `answer` lets the data
  // through.
  await page.keyboard.type('For the second');
  answer();
  await card.getByText('Order 2').waitFor();
  // Text that had slipped into the form while the second record was on its way would count as
  // typed for the first and come back with it. Going back to order 1 brings that to light.
  await turnTo('1');
  await card.getByText('Order 1').waitFor();
  return card.locator('.kawFCardBaseContent input').inputValue();
}

it.each(['Note', 'Map'])(
  'takes no text into an adaptive form while a changed filter brings another record, from "%s" on',
  async (firstStop) => {
    // Nobody presses this button. It is a stop for the focus before the field, from which Tab
    // leads on into the form.
    const button = { type: 'Action.ToggleVisibility', title: 'Map', targetElements: ['map'] };
    // The backslash keeps `${id}` from being filled in by JavaScript, so that it reaches the card
    // as a template expression. In plain quotes, as in other tests, it needs none.
    const body = [
      { type: 'TextBlock', text: `Order \${id}` },
      ...(firstStop === 'Map' ? [{ type: 'ActionSet', actions: [button] }] : []),
      { type: 'Input.Text', id: 'note', label: 'Note' },
    ];
    const { page, card, turnTo } = await showForm(
      'AdaptiveCard',
      { type: 'AdaptiveCard', version: '1.5', body },
      (_count, id) => ({ id }),
    );
    // Resolves with the function that lets the request go on. Awaiting it thus does two things: it
    // proves that the request for order 2 is out, and it gives the means to answer it later.
    const held = new Promise<() => void>((resolve) => {
      page.route('**/order/2', (route) => resolve(() => route.fallback()));
    });
    const field = card.locator('zt5-input input');

    // as who leaves the filter by Tab, and types before the record is there
    await (firstStop === 'Map' ? card.getByRole('button', { name: 'Map' }).focus() : field.click());
    // The watch begins before the filter changes, or the rendering with the loading state might be
    // over already.
    const isDrawn = whenDrawnLoading(card);
    await turnTo('2');
    // Tab is pressed only when the request is out and the content is drawn as loading. Earlier it
    // would still reach the field of the former record, which is another case.
    const answer = await held;
    await isDrawn;
    if (firstStop === 'Map') {
      await page.keyboard.press('Tab');
    }
    // The form has to be out of sight before anything is typed, otherwise the result would depend
    // on who is faster.
    await field.waitFor({ state: 'hidden' });
    expect(await typeTooEarly({ page, card, turnTo }, answer)).toBe('');
  },
);

it('lets the user type on in an adaptive form while a changed filter brings the header alone', async () => {
  const body = [
    { type: 'TextBlock', text: `Reading \${count}` },
    { type: 'Input.Text', id: 'note' },
  ];
  // The content has data of its own at /order/own, and only the header's address contains the
  // filter. A change of the filter therefore asks for the header's data and leaves the content's
  // record as it is.
  const { page, card, refresh, turnTo } = await showForm(
    'AdaptiveCard',
    { data: { request: { url: '/order/own' } }, type: 'AdaptiveCard', version: '1.5', body },
    (count, id) => ({ id, count }),
    { header: { title: 'Order {/id}', data: DATA } },
  );
  const field = card.locator('zt5-input input');
  // The function given to a promise runs at once, so `release` is the real one by the time the
  // next statement runs.
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => {
    release = resolve;
  });

  await field.click();
  // Each request for order 2 waits for the same promise, so a refresh can ask for the header again
  // without getting through.
  await page.route('**/order/2', (route) => isReleased.then(() => route.fallback()));
  const headerRequest = page.waitForRequest('**/order/2');
  await turnTo('2');
  await headerRequest;
  // Registered only now, so that it catches the content's request from the refresh and not the one
  // from the start.
  const held = new Promise<() => void>((resolve) => {
    page.route('**/order/own', (route) => resolve(() => route.fallback()));
  });
  await refresh();
  const answer = await held;
  // The first half is typed while both requests are pending, the second after the content is drawn
  // anew and the header still waits. Field and caret have to outlast both.
  await page.keyboard.type('By ');
  answer();
  // Header and content took the answers 1 and 2 at the start. The requests for order 2 are held
  // and not counted, so the content's next answer is number 3.
  await card.getByText('Reading 3').waitFor();
  await page.keyboard.type('bicycle');
  expect(await field.inputValue()).toBe('By bicycle');
  // Let go only at the end, so that the header was loading through all of the typing. Its title
  // then shows that the change of the filter did arrive.
  release();
  await card.getByText('Order 2').waitFor();
});

/**
 * Data under a name, for the header. Content bound to `{queue>/id}` follows at second hand: the
 * filter "2" brings the header's record with the id "2", and only then does the content ask for
 * /order/2.
 */
const QUEUE = { name: 'queue', request: { url: '/order/{filters>/order/value}' } };
/**
 * The same form for both types of card: a text that names the order, to wait for, and one field.
 * The keys are the card types, so that a test can look its content up by type.
 */
const NOTE = {
  Object: { groups: [{ items: [{ value: 'Order {id}' }, { id: 'note', type: 'Input' }] }] },
  AdaptiveCard: {
    type: 'AdaptiveCard',
    version: '1.5',
    body: [
      { type: 'TextBlock', text: `Order \${id}` },
      { type: 'Input.Text', id: 'note' },
    ],
  },
};

it.each([
  ['Object', 'is refreshed'],
  ['Object', 'follows other data'],
  ['AdaptiveCard', 'is refreshed'],
  ['AdaptiveCard', 'follows other data'],
] as const)(
  'takes no text into the form of an %s while a changed filter brings another record, which %s',
  async (type, way) => {
    const follows = way === 'follows other data';
    // Spreading `false` adds nothing. Where the card doesn't follow other data, both the content's
    // own address and the header drop out and the defaults of `showForm` hold.
    const { page, card, refresh, turnTo } = await showForm(
      type,
      { ...NOTE[type], ...(follows && { data: { request: { url: '/order/{queue>/id}' } } }) },
      (_count, id) => ({ id }),
      follows && { header: { data: QUEUE, title: 'Queue {queue>/id}' } },
    );
    const field = card.locator('.kawFCardBaseContent input');
    // For a focused field inside a shadow tree, `document.activeElement` is the host element,
    // hence the second selector.
    const isInField = () =>
      page.evaluate(() => !!document.activeElement?.matches('input, zt5-input'));
    await card.getByText('Order 1').waitFor();
    let answer = () => {};
    const answering = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // Set only after "Order 1" is shown, so the first record comes freely and whatever is asked
    // for from here on waits for `answer`.
    await page.route('**/order/*', (route) => answering.then(() => route.fallback()));

    // as who leaves the filter by Tab, and types before the record is there
    await field.click();
    // In this case a request for order 1 is already on its way when the filter changes, so the
    // loading has begun for the same record and goes on for another one.
    if (way === 'is refreshed') {
      await refresh();
    }
    await turnTo('2');
    // The focus has to be out of the field before the typing starts. The test polls because this
    // happens some time after the change of the filter.
    await expect.poll(isInField).toBe(false);
    expect(await typeTooEarly({ page, card, turnTo }, answer)).toBe('');
  },
);

it('lets the user type on in a choice by key, until another record comes', async () => {
  // `{}` is the entry itself: from "B" comes the key "B" with the title "Of kind B".
  const item = { path: 'kinds', template: { key: '{}', title: 'Of kind {}' } };
  const items = [
    { id: 'kind', type: 'ComboBox', selectedKey: '{kind}', item },
    { value: 'Answer {count}, {form>/kind/key}: {form>/kind/value}' },
  ];
  // Order 2 has the kind B, the others have A. "B" and "BC" begin alike, so that a user can be
  // halfway to the one while the text already names the other.
  const { page, card, refresh, turnTo } = await showForm(
    'Object',
    { groups: [{ items }] },
    (count, order) => ({ count, kind: order === '2' ? 'B' : 'A', kinds: ['A', 'B', 'BC'] }),
  );
  const field = card.locator('.kawFCardObjectContent input');
  // The text prints what the form holds, key and value, so the tests see the chosen key and not
  // just the words in the field.
  await card.getByText('Answer 1, A: Of kind A').waitFor();

  await field.click();
  await page.keyboard.press('Control+A');
  await page.keyboard.type('Of kind B');
  // The refresh comes when the text reads "Of kind B" and the record still says A. The "C" typed
  // afterwards makes "Of kind BC" only if text and caret were left alone.
  await refresh();
  await card.getByText('Answer 2').waitFor();
  await page.keyboard.type('C');
  await page.keyboard.press('Enter');
  await card.getByText('Answer 2, BC: Of kind BC').waitFor();

  // Both rounds type "Of kind B". Order 2 has that very kind itself, order 3 has A and must not
  // take over the typed B. The part after the colon is what the field has to show.
  for (const [order, text] of [
    ['2', 'Answer 3, B: Of kind B'],
    ['3', 'Answer 4, A: Of kind A'],
  ]) {
    await page.keyboard.press('Control+A');
    await page.keyboard.type('Of kind B');
    await turnTo(order);
    await card.getByText(text).waitFor();
    expect(await field.inputValue()).toBe(text.split(': ')[1]);
  }
});

it('keeps with its record what was chosen with the keys, also where the next one has the same data', async () => {
  const item = { path: 'kinds', template: { key: '{}', title: 'Of kind {}' } };
  const items = [
    { id: 'kind', type: 'ComboBox', selectedKey: '{kind}', item },
    { id: 'due', type: 'DateRange', value: { option: 'date', values: ['{due}'] } },
    { value: 'Answer {count}' },
  ];
  // Kind and date are the same for each order. Only the id tells the records apart, so a choice
  // can't be assigned to its record by comparing values.
  const { page, card, refresh, turnTo } = await showForm(
    'Object',
    { groups: [{ items }] },
    (count, id) => ({ id, count, kind: 'A', kinds: ['A', 'B'], due: '2026-12-11' }),
  );
  const fields = card.locator('.kawFCardObjectContent input');
  // Waits for the answer with this number and reads both fields in their order, first the kind,
  // then the date.
  const valuesOf = async (answer: number) => {
    await card.getByText(`Answer ${answer}`).waitFor();
    return fields.evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value));
  };
  // Taken from the card as it was drawn, so the later comparison doesn't depend on how the date is
  // written out.
  const loaded = await valuesOf(1);
  const chosen = ['Of kind B', 'Dec 24, 2026'];

  await fields.first().click();
  // Chosen by arrow and left by Tab; then Shift+Tab goes back, so that the same entry can be
  // chosen a second time by typing.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Shift+Tab');
  // the same once more, on the way completed to the entry that the data has
  await page.keyboard.type(chosen[0]);
  await page.keyboard.press('Tab');
  await page.keyboard.press('Control+A');
  await page.keyboard.type(chosen[1]);
  await page.keyboard.press('Tab');
  await refresh();
  expect(await valuesOf(2)).toEqual(chosen);

  // Order 2 has the same data but nobody chose anything there, so it shows the loaded values. Back
  // at order 1 the choices are there again. The answers count on: 2 for the refresh, 3 and 4 for
  // the two turns.
  await turnTo('2');
  expect(await valuesOf(3)).toEqual(loaded);
  await turnTo('1');
  expect(await valuesOf(4)).toEqual(chosen);
});

it('brings into view why a long form is not saved, when its user presses the button at the end', async () => {
  // The record brings no street, so this field starts empty and the form can't be sent. The twenty
  // fields after it put the button far below.
  const validations = [{ required: true }];
  const items = [
    { id: 'street', type: 'Input', value: '{street}', validations },
    ...Array.from({ length: 20 }, (_, index) => ({ id: `note${index}`, type: 'Input' })),
    {
      type: 'ButtonGroup',
      path: 'buttons',
      template: { text: 'Send', actions: [{ type: 'Submit' }] },
    },
  ];
  // The group of buttons is made from a list, and its one empty entry gives one button.
  const { page, card } = await showForm('Object', { groups: [{ items }] }, () => ({
    buttons: [{}],
  }));
  // The answer arrives with a status of success, but it is a page with a password field instead of
  // JSON. The card has to treat that as a save that failed.
  const login = '<form><input type="password"></form>';
  await page.route('**/save', (route) => route.fulfill({ contentType: 'text/html', body: login }));
  await silenceLog(page);
  const send = card.getByRole('button', { name: 'Send' });
  const street = card.locator('.kawFCardObjectContent input').first();
  // A negative top would mean that the element is still scrolled out above.
  const topOf = async (locator: Locator) => (await boxOf(locator)).top;

  // First reason: the required street is empty. Pressing the button at the end has to bring that
  // first field back into view.
  await send.click();
  await expect.poll(() => topOf(street)).toBeGreaterThanOrEqual(0);

  // With the street filled in the form passes its check and goes out. Now the failed save is the
  // reason, and the message strip has to come into view instead.
  await street.fill('Ring 5');
  await send.click();
  await expect.poll(() => topOf(card.locator('.kawMMsgStrip'))).toBeGreaterThanOrEqual(0);
});

it('lets the user type on in an adaptive card, whose text stays with its record until it is saved', async () => {
  const reasons = [{ type: 'Input.Text', id: 'reason', label: 'Reason', isMultiline: true }];
  const payload = {
    type: 'AdaptiveCard',
    version: '1.5',
    body: [
      { type: 'TextBlock', text: 'Answer ${count}' },
      { type: 'Input.Text', id: 'note', label: 'Note', value: '${note}' },
    ],
    actions: [
      { type: 'Action.ShowCard', title: 'Refuse', card: { type: 'AdaptiveCard', body: reasons } },
      { type: 'Action.Submit', title: 'Send' },
    ],
  };
  // Each answer has the same note, so anything else in the field is from the user.
  const { page, card, refresh, turnTo } = await showForm('AdaptiveCard', payload, (count, id) => ({
    id,
    count,
    note: 'Theirs',
  }));
  const saved: (string | null)[] = [];
  await page.route('**/save', (route) => {
    saved.push(route.request().postData());
    return route.fulfill({ json: {} });
  });
  // The two fields are told apart by their elements: the note has one line and is an input, the
  // reason has several and is a textarea.
  const note = card.locator('zt5-input input');
  const reason = card.locator('textarea');
  const answer = (count: number) => card.getByText(`Answer ${count}`).waitFor();

  await note.click();
  // "Theirs" becomes "Not Theirs" with the caret after "Not ", and after the refresh "only " goes
  // in at that place.
  await page.keyboard.press('Home');
  await page.keyboard.type('Not ');
  await refresh();
  await answer(2);
  await page.keyboard.type('only ');
  expect(await note.inputValue()).toBe('Not only Theirs');

  // The same for a field inside the part that "Refuse" opens: the part has to stay open and the
  // field in use, or "late" would go elsewhere.
  await card.getByText('Refuse').click();
  await reason.click();
  await page.keyboard.type('Too ');
  await refresh();
  await answer(3);
  await page.keyboard.type('late');
  expect(await reason.inputValue()).toBe('Too late');

  // Order 2 shows its own note, and the return to order 1 brings the typed one back. So the text
  // is kept for its record and not merely left in the field.
  await turnTo('2');
  await answer(4);
  expect(await note.inputValue()).toBe('Theirs');
  await turnTo('1');
  await answer(5);
  expect(await note.inputValue()).toBe('Not only Theirs');

  // This button belongs to the outer card, so the reason from the inner one is not among the
  // values sent.
  await card.getByText('Send').click();
  await expect.poll(() => saved).toEqual(['note=Not+only+Theirs']);
  await refresh();
  // where the save is answered late, its data comes once more
  await expect.poll(() => note.inputValue()).toBe('Theirs');
  await card.getByText('Refuse').click();
  // Once saved, the note gives way to the data again. The reason was never sent and is therefore
  // still there.
  expect(await reason.inputValue()).toBe('Too late');
});

it('sends of an adaptive card also what its user has deleted', async () => {
  const choices = [{ title: 'Milk', value: 'milk' }];
  // The submit action takes the whole record along through `$root`. The record and the inputs thus
  // both have an allergy and an age, and the inputs have to win even when they are empty.
  const { page, card } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'Input.Text', id: 'allergy', value: '${allergy}' },
        { type: 'Input.Number', id: 'age', value: '${age}' },
        { type: 'Input.ChoiceSet', id: 'diet', isMultiSelect: true, value: 'milk', choices },
        { type: 'Input.Text', id: 'untouched' },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send', data: '${$root}' }],
    },
    () => ({ id: 1, allergy: 'Nuts', age: 9 }),
  );

  await card.locator('zt5-input input').first().fill('');
  await card.locator('zt5-step-input input').fill('');
  await card.getByText('Milk').click();
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  // Waiting for the response begins before the click, or a quick answer could be missed.
  const send = async () => {
    const saving = page.waitForResponse('**/save');
    await card.getByText('Send').click();
    return (await saving).request().postData();
  };
  // The id comes from the record alone. Allergy, age and diet go out empty instead of as "Nuts", 9
  // and "milk". The field `untouched` never had a text and is left out, until the second round
  // gives it one.
  expect(await send()).toBe('id=1&allergy=&age=&diet=');

  // until new data comes, the record in the payload still has the former values
  await card.locator('zt5-input input').last().fill('More');
  expect(await send()).toBe('id=1&allergy=&age=&untouched=More&diet=');
});

it('leaves what the user of an adaptive card clears or types again during a save', async () => {
  const choices = [{ title: 'Milk', value: 'milk' }];
  const diet = { type: 'Input.ChoiceSet', id: 'diet', isMultiSelect: true, value: 'milk', choices };
  const way = { type: 'Input.Text', id: 'way', label: 'Way' };
  const body = [{ type: 'TextBlock', text: 'Answer ${count}' }, diet, way];
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  const payload = { type: 'AdaptiveCard', version: '1.5', body, actions };
  const { page, card, refresh } = await showForm('AdaptiveCard', payload, (count) => ({ count }));
  const milk = card.getByLabel('Milk');
  // The answer to the save is held back, so that the user has time to go on working while it is
  // under way.
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/save', async (route) => {
    await isAnswered;
    await route.fulfill({ json: {} });
  });

  // Request and response are awaited apart: the user's changes come after the one and before the
  // other.
  const saving = page.waitForRequest('**/save');
  const saved = page.waitForResponse('**/save');
  await card.getByLabel('Way').fill('tram');
  await card.getByText('Send').click();
  await saving;
  // The form was sent with the box ticked. Unticking it now is newer than the save, so the end of
  // the save must not undo it.
  await milk.click();
  // Emptied and filled with the very word that was sent. A comparison with the sent values would
  // find no difference, yet it was entered anew and has to stay.
  await card.getByLabel('Way').fill('');
  await card.getByLabel('Way').fill('tram');
  answer();
  // Waits for the whole body of the answer, not just its start, so that the refresh comes after
  // the save.
  await (await saved).finished();
  await refresh();
  await card.getByText('Answer 2').waitFor();
  expect(await milk.isChecked()).toBe(false);
  expect(await card.getByLabel('Way').inputValue()).toBe('tram');
});

it('shows in an adaptive card what others write after a note that was sent by a button behind another', async () => {
  // The note is in the outer card, the submit button in the one that opens. Pressing it sends the
  // inputs of the outer card too, so the note has to count as sent.
  const { card, page, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.Text', id: 'note', value: '${note}', isMultiline: true }],
      actions: [
        {
          type: 'Action.ShowCard',
          title: 'Close the site',
          card: {
            type: 'AdaptiveCard',
            body: [{ type: 'Input.Text', id: 'reason' }],
            actions: [{ type: 'Action.Submit', title: 'Send' }],
          },
        },
      ],
    },
    (count) => ({ id: 1, note: `Note ${count}` }),
  );
  const note = card.locator('textarea');
  await page.route('**/save', (route) => route.fulfill({ json: {} }));

  // Differs from both "Note 1" and "Note 2", so the last line can tell the user's text from the
  // data.
  await note.fill('The gate sticks');
  await card.getByText('Close the site').click();
  const saved = page.waitForResponse('**/save');
  await card.getByText('Send').click();
  await (await saved).finished();
  await refresh();
  // Had the note not counted as sent, the field would keep "The gate sticks" through the refresh
  // and hide the new data.
  await expect.poll(() => note.inputValue()).toBe('Note 2');
});

it('tells at the next record of an adaptive card that what was typed for the former one is still to be sent', async () => {
  const { card, page, turnTo } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.Text', id: 'note', label: 'Note of ${id}' }],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    (_count, order) => ({ id: order }),
  );
  // Order 2 has to stay on its way until the mouse button is released, and this is what lets it
  // in.
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/order/2', async (route) => {
    await asked;
    await route.fallback();
  });

  await card.getByLabel('Note of 1').fill('The gate sticks');
  // the press ends the input into the filter
  await card.getByText('Send').hover();
  // The press starts on the form of order 1 and ends when order 2 is already asked for. That is
  // why down and up are separate steps here instead of one click.
  await page.mouse.down();
  const request = page.waitForRequest('**/order/2');
  await turnTo('2');
  await request;
  // At this moment the request is out but unanswered, so the button is let go between the two
  // records.
  await page.mouse.up();
  answer();
  // The label names the order, so this waits for the second record. The message about the entry
  // for the first has to be there then.
  await card.getByLabel('Note of 2').waitFor();
  await card.getByText('Earlier entries could not be sent').waitFor();
});

it('leaves open what the user of an adaptive card has opened, while its data comes anew', async () => {
  // The field is inside the container that starts out hidden, so it can only be typed into while
  // the details are open.
  const comment = { type: 'Input.Text', id: 'comment', isMultiline: true };
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: 'Answer ${count}' },
        { type: 'Container', id: 'details', isVisible: false, items: [comment] },
      ],
      actions: [{ type: 'Action.ToggleVisibility', title: 'Details', targetElements: ['details'] }],
    },
    (count) => ({ id: 1, count }),
  );
  const field = card.locator('textarea');

  // Each answer is drawn from a payload that calls the container invisible. Were it followed to
  // the letter, the refresh would close the details and "broken" would be lost.
  await card.getByText('Details').click();
  await field.click();
  await page.keyboard.type('Half are ');
  await refresh();
  await card.getByText('Answer 2').waitFor();
  await page.keyboard.type('broken');
  expect(await field.inputValue()).toBe('Half are broken');

  // The other way round: what the user has closed again stays closed after the next answer.
  await card.getByText('Details').click();
  await refresh();
  await card.getByText('Answer 3').waitFor();
  expect(await field.isVisible()).toBe(false);
});

it('leaves a long text of an adaptive card in view while a form is open and its data comes anew', async () => {
  // Long enough to go well beyond the three lines allowed below. The trailing blank is cut so that
  // the text can be looked up as it is shown.
  const complaint = 'The beds were too short and the soup was cold. '.repeat(20).trim();
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: `Answer \${count}: ${complaint}`, wrap: true, maxLines: 3 },
      ],
      actions: [
        {
          type: 'Action.ShowCard',
          title: 'Reply',
          card: { type: 'AdaptiveCard', body: [{ type: 'Input.Text', id: 'reply' }] },
        },
      ],
    },
    (count) => ({ id: 1, count }),
  );

  await card.getByText('Reply').click();
  // Without the focus in the field it is the open form alone that the card has to take into
  // account when the new data comes.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await refresh();
  // Here `count` is filled in by the card and the complaint by the test, so the wait ends only
  // when the text with the second number is visible.
  await card.getByText(`Answer 2: ${complaint}`).waitFor();
});

it('keeps what is typed into an adaptive card where the extension that would send it has failed to load', async () => {
  const { card, page, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: 'Answer ${count}' },
        { type: 'Input.Text', id: 'note' },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    (count) => ({ id: 1, count }),
  );
  await card.getByText('Answer 1').waitFor();
  await silenceLog(page);
  await card.evaluate((element) => {
    // Setting a changed manifest loads the card again, which is why the next answer is number 2.
    const control = (element as CardElement).getControl();
    const manifest = control.getManifest() as CardManifest;
    // this module holds no extension
    const section = { ...manifest['kaw.card'], extension: 'module:kaw/base/Log' };
    // Without this handler the entries have nowhere to go but to the extension, and that can't be
    // had.
    delete section.configuration!.actionHandlers;
    control.setManifest({ ...manifest, 'kaw.card': section });
  });
  await card.getByText('Answer 2').waitFor();

  const note = card.locator('zt5-input input');
  await note.fill('The gate sticks');
  // The press ends in a message instead of a request. The note is therefore still unsent, and the
  // refresh that follows has to leave it alone.
  await card.getByText('Send').click();
  await card.getByText('Your entries could not be sent').waitFor();
  await refresh();
  await card.getByText('Answer 3').waitFor();
  expect(await note.inputValue()).toBe('The gate sticks');
});

it('leaves the user of an adaptive card at a box and at the place of the page when its data comes anew', async () => {
  const choices = ['Label', 'Guide'].map((title) => ({ title, value: title }));
  // Index and number come from different sides: the test fills in the index, and the escaped
  // `${count}` is left to the card.
  const lines = Array.from({ length: 60 }, (_, index) => ({
    type: 'TextBlock',
    text: `Line ${index} of answer \${count}`,
  }));
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.ChoiceSet', id: 'extras', isMultiSelect: true, choices }, ...lines],
    },
    (count) => ({ id: 1, count }),
  );
  // Stops before the number of the answer, so the same locator finds the line before and after the
  // refresh.
  const last = card.getByText('Line 59 of');

  // The click ticks the second box and leaves the focus on it. The page is then scrolled far away
  // from it, so keeping the focus and keeping the place pull in different directions.
  await card.getByText('Guide').click();
  await last.scrollIntoViewIfNeeded();
  const { top } = await boxOf(last);
  await refresh();
  await card.getByText('Line 59 of answer 2').waitFor();
  expect((await boxOf(last)).top).toBe(top);

  // Space acts on the focused element. That "Guide" loses its tick shows that the focus came back
  // to this box, not to the first one or to none.
  await page.keyboard.press('Space');
  expect(await card.getByLabel('Guide').isChecked()).toBe(false);
});

/** The payload with a button for each of the data's orders. */
function listOfOrders(action: object): object {
  // `$data` repeats the set for each entry of the list, and the expressions in the action are
  // filled in from that entry. For three orders there are three sets with one button each.
  const buttons = { type: 'ActionSet', $data: '${orders}', actions: [action] };
  const body = [{ type: 'TextBlock', text: 'Answer ${count}' }, buttons];
  return { type: 'AdaptiveCard', version: '1.5', body };
}

it('leaves who works further down in an adaptive list at the same entries when others come and go above', async () => {
  const { card, refresh } = await showForm(
    'AdaptiveCard',
    listOfOrders({ type: 'Action.Submit', title: 'Approve ${id}', data: { id: '${id}' } }),
    (count) => {
      // The answers start at order 1, then 0, then 5, and each ends at 39. So the second has one
      // entry more at the top and the third has five fewer, while the last entry is the same
      // throughout.
      const first = [1, 0, 5][count - 1];
      const orders = Array.from({ length: 40 - first }, (_, index) => ({ id: first + index }));
      return { count, orders };
    },
  );
  const last = card.getByText('Approve 39');

  await last.scrollIntoViewIfNeeded();
  // The place on the screen before anything changes. Entries that come or go above must not move
  // the last one from here.
  const { top } = await boxOf(last);
  for (const count of [2, 3]) {
    await refresh();
    await card.getByText(`Answer ${count}`).waitFor();
    // Polled, as the place may be set right only after the drawing, and with less than a pixel of
    // tolerance for rounding.
    await expect.poll(async () => Math.abs((await boxOf(last)).top - top)).toBeLessThan(1);
  }
});

it('keeps the form of an entry open in an adaptive card when others have taken the entry before it away', async () => {
  const refusal = {
    type: 'AdaptiveCard',
    body: [{ type: 'Input.Text', id: 'reason' }],
    actions: [{ type: 'Action.Submit', title: 'Send', data: { order: '${order}' } }],
  };
  // One entry leaves at the front with each answer: A to D, then B to D, then C and D. The entry C
  // moves from the third place to the second and then to the first, so its open form can't be
  // found again by its position.
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    listOfOrders({ type: 'Action.ShowCard', title: 'Refuse ${order}', card: refusal }),
    (count) => ({
      count,
      orders: ['A', 'B', 'C', 'D'].slice(count - 1).map((order) => ({ order })),
    }),
  );
  const saved: (string | null)[] = [];
  await page.route('**/save', (route) => {
    saved.push(route.request().postData());
    return route.fulfill({ json: {} });
  });

  // Opens the form of C and types half a text, then the entry A disappears and the other half
  // follows into the same field.
  await card.getByText('Refuse C').click();
  await card.locator('zt5-input input').click();
  await page.keyboard.type('Too ');
  await refresh();
  await card.getByText('Answer 2').waitFor();
  await page.keyboard.type('loud');

  // Tab goes from the field to the button "Send". After the next refresh Enter has to press that
  // same button, now in the first entry.
  await page.keyboard.press('Tab');
  await refresh();
  await card.getByText('Answer 3').waitFor();
  await page.keyboard.press('Enter');
  // The body carries both proofs: the order is that of the entry opened at first, and the reason
  // holds the text from before and after the refresh.
  await expect.poll(() => saved).toEqual(['order=C&reason=Too+loud']);
});

it('leaves who types into an adaptive card in the field when a refresh fails, and when the next one works', async () => {
  const { page, card, refresh, refreshInVain } = await showForm(
    'AdaptiveCard',
    { type: 'AdaptiveCard', version: '1.5', body: [{ type: 'Input.Text', id: 'note' }] },
    () => ({ id: 1 }),
  );
  const note = card.locator('zt5-input input');
  // The card's message for data that can't be loaded. It marks the moments between which the user
  // types on.
  const failure = card.getByText('Unable to load the data');
  await silenceLog(page);

  await note.click();
  await page.keyboard.type('Only ');
  await refreshInVain();
  await failure.waitFor();
  await page.keyboard.type('with a ');
  await refresh();
  // The record has nothing that changes visibly, so the end of the message is the sign that the
  // good answer has been drawn.
  await failure.waitFor({ state: 'detached' });
  await page.keyboard.type('permit');
  // One text from three pieces: before the failure, while its message is shown, and after the
  // recovery.
  expect(await note.inputValue()).toBe('Only with a permit');
});

it('shows a saved adaptive form no more when the next data fails to come, and says that it was sent', async () => {
  const { page, card, refresh, refreshInVain } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.Text', id: 'amount' }],
      actions: [{ type: 'Action.Submit', title: 'Pay' }],
    },
    () => ({}),
  );
  const amount = card.locator('zt5-input input');
  const told = card.getByText('What you submitted last has been sent');
  await silenceLog(page);
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  // Fills in and saves, then lets the next refresh fail. With `next` the user already enters
  // another amount after the save is answered and before the refresh.
  const pay = async (text: string, next?: string) => {
    await amount.fill(text);
    const saved = page.waitForResponse('**/save');
    await card.getByText('Pay').click();
    await (await saved).finished();
    if (next) {
      await amount.fill(next);
    }
    await refreshInVain();
    await told.waitFor();
  };

  // Nothing is left to be sent, so the form goes away with the failed refresh. If it stayed, the
  // same amount could be paid twice.
  await pay('50');
  await amount.waitFor({ state: 'detached' });
  await refresh();
  // With good data the message goes and the form is back, empty.
  await told.waitFor({ state: 'detached' });
  await expect.poll(() => amount.inputValue()).toBe('');

  // who is typing the next one goes on
  await pay('60', '70');
  // The 70 is not sent yet, so this time the form stays beside the message.
  expect(await amount.inputValue()).toBe('70');
});

it('tells nobody whose next form was refused, or is yet to be sent, that it was sent with the last one', async () => {
  // `data: undefined` takes the default away from the content, so that only the header asks for
  // data. The content is a form that doesn't itself load anything.
  const { page, card, refresh, refreshInVain } = await showForm(
    'AdaptiveCard',
    {
      data: undefined,
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.Text', id: 'amount' }],
      actions: [{ type: 'Action.Submit', title: 'Pay' }],
    },
    (count) => ({ count }),
    { header: { title: 'Answer {count}', data: DATA } },
  );
  await silenceLog(page);
  const pay = async (text: string, answer: object) => {
    await card.locator('zt5-input input').fill(text);
    // Good for one save only, so each payment gets the answer given with it: an empty object for
    // success, one with `error` for a refusal.
    await page.route('**/save', (route) => route.fulfill({ json: answer }), { times: 1 });
    const answered = page.waitForResponse('**/save');
    await card.getByText('Pay').click();
    await (await answered).finished();
  };
  const failToRefresh = async () => {
    await refreshInVain();
    await card.getByText('Unable to load the data').waitFor();
  };

  await pay('50', {});
  // The 50 was sent, but the last attempt, the 60, was refused. To say "has been sent" after the
  // next failed refresh would mislead the user about the 60.
  await pay('60', { error: 'The account is closed' });
  const refusal = card.getByText('Your entries could not be sent');
  await refusal.waitFor();
  // The user has read and closed the message, and so nothing on the card recalls the refusal when
  // the refresh fails.
  await card.getByRole('button', { name: 'Close' }).click();
  await refusal.waitFor({ state: 'detached' });
  await failToRefresh();

  // Now the 60 goes through and good data follows it. A failure after that has no connection with
  // the save any more, and only the plain message is expected.
  await pay('60', {});
  await refresh();
  await card.getByText('Answer 2').waitFor();
  await failToRefresh();
});

it.each([
  ['form', [{ type: 'Input.Text', id: 'note-${name}' }]],
  ['approval', []],
])('goes on telling of a refused %s in a list once the next is saved', async (_, inputs) => {
  // One container for each entry of the list. In the first case it has a field, whose id becomes
  // "note-A" or "note-B"; in the second it is a button alone, so there is no typed text to
  // remember the refusal by.
  const entry = {
    type: 'Container',
    $data: '${list}',
    items: [
      ...inputs,
      {
        type: 'ActionSet',
        actions: [{ type: 'Action.Submit', title: 'Save ${name}', data: { name: '${name}' } }],
      },
    ],
  };
  const { page, card } = await showForm(
    'AdaptiveCard',
    { type: 'AdaptiveCard', version: '1.5', body: [entry] },
    () => ({ list: [{ name: 'A' }, { name: 'B' }] }),
  );
  await silenceLog(page);
  // Used up in order: the first save of A is refused, then B and the second try of A succeed.
  const answers = [{ error: 'Closed' }, {}, {}];
  await page.route('**/save', (route) => route.fulfill({ json: answers.shift() }));
  const save = (name: string) => card.getByText(`Save ${name}`).click();

  await save('A');
  await card.getByText('Your entries could not be sent').waitFor();
  // The success of B must not wipe out the news about A. The message changes from "Your entries"
  // to "Earlier entries", as it is no longer about the last press.
  await save('B');
  await card.getByText('Earlier entries could not be sent').waitFor();
  // One answer left means that the save of B has taken its own, so the next press of A gets the
  // last one.
  await expect.poll(() => answers.length).toBe(1);
  await save('A');
  // The locator leaves out the first word and so matches both wordings: neither may remain.
  await card.getByText('entries could not be sent').waitFor({ state: 'detached' });
});

it('leaves no button of an adaptive card out of reach', async () => {
  const long = 'Send the confirmation of the next visit to the reader by letter';
  const titles = ['Approve', 'Refuse', 'Offer a visit', 'Ask the reader', 'History', long];
  const choices = ['Confirm', 'Refuse the visit', 'Offer another day'];
  const set = {
    type: 'ActionSet',
    actions: choices.map((title) => ({ type: 'Action.Submit', title })),
  };
  const text = { type: 'TextBlock', text: `Visit: ${long}`, wrap: true };
  // The same text and buttons in both arrangements: once the text takes its natural width and the
  // buttons get the rest, once the other way round.
  const rows = [
    ['auto', 'stretch'],
    ['stretch', 'auto'],
  ].map(([ofText, ofButtons]) => ({
    type: 'ColumnSet',
    columns: [
      { type: 'Column', width: ofText, items: [text] },
      { type: 'Column', width: ofButtons, items: [set] },
    ],
  }));
  // Below the two rows comes a third, whose text doesn't wrap and stands above the buttons in one
  // column. Of the six actions at the end, the first four are primary and the last two secondary.
  const { card } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        ...rows,
        {
          type: 'ColumnSet',
          columns: [
            { type: 'Column', width: 'auto', items: [{ type: 'TextBlock', text: 'New' }] },
            { type: 'Column', width: 'stretch', items: [{ ...text, wrap: false }, set] },
          ],
        },
        { type: 'FactSet', facts: [{ title: 'Reader', value: long }] },
      ],
      actions: titles.map((title, index) => ({
        type: 'Action.Submit',
        title,
        mode: index < 4 ? 'primary' : 'secondary',
      })),
    },
    () => ({}),
  );
  await card.getByText('Approve').waitFor();
  // The right edge of the card is the limit for what follows.
  const { right } = await boxOf(card);

  const buttons = await card.locator('zt5-button').all();
  const boxes = await Promise.all(buttons.map(boxOf));
  // One entry for each button: whether it ends inside the card. A single `false` means a button
  // that sticks out.
  expect(boxes.map((box) => box.right < right)).not.toContain(false);
  // Content wider than its box means that the label is cut off.
  const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
  const texts = await card.locator('zt5-button > div').all();
  expect(await Promise.all(texts.map((text) => text.evaluate(isCut)))).not.toContain(true);
  // The exact match is needed as "reader" also occurs within longer texts. The height limit means
  // that the title of the fact stays on one line beside its long value.
  expect((await boxOf(card.getByText('Reader', { exact: true }))).height).toBeLessThan(25);
  const besideButtons = await Promise.all((await card.getByText('Visit: ').all()).map(boxOf));
  // The narrowest text still has to have a readable width next to the buttons, and the one that
  // reaches furthest has to end inside the card.
  expect(Math.min(...besideButtons.map(({ width }) => width))).toBeGreaterThan(150);
  expect(Math.max(...besideButtons.map((box) => box.right))).toBeLessThan(right);
});

it('sends what was typed into a card, whatever the payload of the one before it calls its parts', async () => {
  // Read anew for each answer, so changing the variable changes what the next refresh brings.
  let name = 'offers';
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'TextBlock', id: '${name}', text: 'Offers ${count}' }],
    },
    (count) => ({ id: 1, name, count }),
  );
  const other = page.locator('#form');
  const ticket = other.getByRole('textbox', { name: 'Ticket' });
  // From now on the text block in the first card gets the very id that the ticket field of the
  // other card has in the page.
  name = (await ticket.getAttribute('id'))!;
  await refresh();
  await card.getByText('Offers 2').waitFor();

  // The other card is filled in and sent while the id is in use twice. Its values still have to
  // come from its own fields.
  await ticket.fill('T-1234');
  await other.getByRole('textbox', { name: 'Duration' }).fill('02:00');
  await page.route('https://time.example/entries', (route) => route.fulfill({ json: {} }));
  const request = page.waitForRequest('https://time.example/entries');
  await other.getByRole('button', { name: 'Record' }).click();
  // The two hours go out as an ISO 8601 duration. Further fields in the body would not matter
  // here.
  expect((await request).postDataJSON()).toMatchObject({ ticket: 'T-1234', duration: 'PT2H' });
});

it('says in an adaptive card which box has to be ticked before it can be sent, also if that is hidden', async () => {
  const terms = {
    title: 'I accept the terms',
    isRequired: true,
    errorMessage: 'Please accept them',
  };
  // The required box is inside an invisible container, so the user has no way to see on their own
  // why nothing is sent.
  const { page, card } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        {
          type: 'Container',
          isVisible: false,
          items: [{ type: 'Input.Toggle', id: 'terms', ...terms }],
        },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    () => ({}),
  );
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  await card.getByText('Send').click();
  // The wait is for a visible message, so the press has to reveal the hidden box too. The click on
  // its title below depends on that.
  await card.getByText(terms.errorMessage).waitFor();

  await card.getByText(terms.title).click();
  const request = page.waitForRequest('**/save');
  await card.getByText('Send').click();
  expect((await request).postData()).toBe('terms=true');
});

it('sends the number that is typed into an adaptive card, and none for a text that may be another one', async () => {
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: 'Answer ${count}' },
        { type: 'Input.Number', id: 'weight', label: 'Weight', value: 2, max: 2000 },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    (count) => ({ id: 1, count }),
  );
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  const weight = card.getByRole('textbox', { name: 'Weight' });

  await weight.fill('');
  // The comma may separate thousands or decimals, so "1,5" could be meant as 15 or as 1.5. The
  // card reports it and leaves the text as it was typed.
  await weight.pressSequentially('1,5');
  await card.getByText('Send').click();
  await card.getByText('The value is not valid.').waitFor();
  expect(await weight.inputValue()).toBe('1,5');

  // Steps start from the number just typed and keep its decimals: 8.2 less 1 is 7.2.
  await weight.fill('8.2');
  await page.keyboard.press('ArrowDown');
  expect(await weight.inputValue()).toBe('7.2');

  // A number in the middle of being typed: the refresh must not tidy away the final point. With
  // the "5" it reads "1,250.5" and is sent as 1250.5, which is within the maximum of 2000.
  await weight.fill('1,250.');
  await refresh();
  await card.getByText('Answer 2').waitFor();
  await page.keyboard.type('5');
  const request = page.waitForRequest('**/save');
  await card.getByText('Send').click();
  expect((await request).postData()).toBe('weight=1250.5');
});

it('sends an adaptive card only once its dates and times are whole', async () => {
  const { page, card } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'Input.Date', id: 'day' },
        { type: 'Input.Time', id: 'time' },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    () => ({}),
  );
  const requests: (string | null)[] = [];
  await page.route('**/save', (route) => {
    requests.push(route.request().postData());
    return route.fulfill({ json: {} });
  });
  // Empties the field, puts the caret near its left edge into the first part, and types key by
  // key. `fill` can't be used for the text, as it accepts only whole values.
  const send = async (selector: string, keys: string) => {
    const field = card.locator(selector);
    await field.fill('');
    await field.click({ position: { x: 14, y: 16 } });
    await page.keyboard.type(keys);
    await card.getByText('Send').click();
  };
  // Limited to visible messages, as there are two fields.
  const problem = card.getByText('The value is not valid.').filter({ visible: true });

  // a form that is the same as the last one would pass for the second half of a double tap
  for (const [selector, part, whole] of [
    ['[type=date]', '0315', '03142027'],
    ['[type=date]', '031527', '03152027'],
    ['[type=time]', '1030', '1030p'],
  ]) {
    // The incomplete entries are a date without a year, one with two digits for the year, and a
    // time without its half of the day. Each has to be reported, and the whole one that follows
    // has to clear the message.
    await send(selector, part);
    await problem.waitFor();
    await send(selector, whole);
    await problem.waitFor({ state: 'hidden' });
  }
  const day = 'day=2027-03-15';
  // Three bodies for six presses, so none of the incomplete entries went out. 1030p is sent as
  // 22:30, together with the day that is still in its field.
  await expect.poll(() => requests).toEqual(['day=2027-03-14', day, `${day}&time=22%3A30`]);
});

it('sends what a finger presses in an adaptive card that begins to refresh meanwhile', async () => {
  const { page, card, refresh } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'TextBlock', text: 'Answer ${count}' }],
      actions: [{ type: 'Action.Submit', title: 'Coming' }],
    },
    (count) => ({ count }),
  );
  await card.getByText('Answer 1').waitFor();
  // The refresh has to stay unanswered until the finger is lifted and the save is out.
  let answer = () => {};
  const answering = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/order/*', (route) => answering.then(() => route.fallback()));
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  const { x, y } = (await card.getByText('Coming').boundingBox())!;
  // Playwright's own tap puts the finger down and lifts it in one go. The refresh has to begin
  // between the two, so the events are sent through the DevTools protocol.
  const devtools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints });

  // The finger lands a little inside the text of the button.
  await touch('touchStart', [{ x: x + 9, y: y + 9 }]);
  const isDrawnLoading = whenDrawnLoading(card);
  await refresh();
  // The content has been drawn as loading under the finger by now. If the button had been replaced
  // in doing so, lifting the finger would no longer make a click.
  await isDrawnLoading;
  const sent = page.waitForRequest('**/save');
  await touch('touchEnd', []);
  await sent;
  answer();
  // what was asked for before the save is asked for again
  await card.getByText(/Answer [23]/).waitFor();
});

it('leaves who types a time into an adaptive card in its minutes, and draws the next data after the press that follows', async () => {
  const { page, card, refresh, turnTo } = await showForm(
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: 'Answer ${count}' },
        { type: 'Input.Time', id: 'time', value: '08:00' },
      ],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    (count, id) => ({ id, count }),
  );
  const saved: (string | null)[] = [];
  await page.route('**/save', (route) => {
    saved.push(route.request().postData());
    return route.fulfill({ json: {} });
  });
  const time = card.locator('[type=time]');
  const answer = (count: number) => card.getByText(`Answer ${count}`).waitFor();

  await time.click({ position: { x: 14, y: 16 } });
  // Only the hour is typed, and the caret has gone on to the minutes. Drawing the field anew now
  // would throw the user back to the hour.
  await page.keyboard.type('09');
  await refresh();
  // Time for the answer to arrive. The test is that nothing happens meanwhile, so there is no sign
  // to wait for.
  await page.waitForTimeout(300);
  await page.keyboard.type('45');
  await card.getByText('Send').hover();
  await page.mouse.down();
  // A long press: the new data must not be drawn between down and up either, or the click would be
  // lost. It comes after the release, as "Answer 2" shows.
  await page.waitForTimeout(500);
  await page.mouse.up();
  await answer(2);
  // Hour and minutes were typed on both sides of the refresh and arrive as one time.
  await expect.poll(() => saved).toEqual(['time=09%3A45']);
  expect(await time.inputValue()).toBe('09:45');

  // Another record doesn't wait for the minutes: the half-typed hour belongs to order 1, and the
  // field shows the 08:00 of the new payload.
  await time.click({ position: { x: 14, y: 16 } });
  await page.keyboard.type('10');
  await turnTo('2');
  await answer(3);
  expect(await time.inputValue()).toBe('08:00');
});

it('lets an input method finish its word in an adaptive card before the next data is drawn', async () => {
  const body = [
    { type: 'TextBlock', text: 'Answer ${count}' },
    { type: 'Input.Text', id: 'note' },
  ];
  const payload = { type: 'AdaptiveCard', version: '1.5', body };
  const { page, card, refresh } = await showForm('AdaptiveCard', payload, (count) => ({ count }));
  // The keyboard of Playwright has no steps of an input method, so the composition goes through
  // the DevTools protocol.
  const keyboard = await page.context().newCDPSession(page);
  // Replaces the text under composition and sets the caret at its end, as with each further letter
  // in an input method.
  const compose = (text: string) => {
    const selection = { selectionStart: text.length, selectionEnd: text.length };
    return keyboard.send('Input.imeSetComposition', { text, ...selection });
  };
  const note = card.locator('zt5-input input');

  await note.click();
  await compose('fa');
  await refresh();
  // The data can arrive in this time while the word is unfinished. Drawing the field or setting
  // its value would break the composition off.
  await page.waitForTimeout(300);
  await compose('fayuan');
  // Ends the composition with the chosen word. Only then may the second answer be drawn, and the
  // word has to stay.
  await keyboard.send('Input.insertText', { text: '法院' });
  await card.getByText('Answer 2').waitFor();
  expect(await note.inputValue()).toBe('法院');
});

it('shows and sends what an adaptive card has from its data, also as numbers, flags, lists or moments', async () => {
  // The choices come from the data as well: one for each branch, with the city as title and a
  // number as value.
  const branches = [{ $data: '${branches}', title: '${city}', value: '${number}' }];
  // Binds an input to the property of its own name: the id "price" gives the value `${price}`.
  const toInput = (type: string, id: string, choices?: object[]) => ({
    type: `Input.${type}`,
    id,
    value: `\${${id}}`,
    choices,
  });
  const payload = {
    type: 'AdaptiveCard',
    version: '1.5',
    body: [
      { type: 'TextBlock', text: '${phone}' },
      toInput('Text', 'phone'),
      toInput('Number', 'price'),
      { ...toInput('Date', 'since'), min: '${since}' },
      toInput('Time', 'opens'),
      toInput('Toggle', 'isOpen'),
      toInput('ChoiceSet', 'branch', branches),
      { ...toInput('ChoiceSet', 'served', branches), isMultiSelect: true },
    ],
    actions: [{ type: 'Action.Submit', title: 'Send' }],
  };
  // Types that don't fit the inputs directly: a number for a text, a text for a number, a moment
  // for a date, seconds in a time, a list for several choices. The moment is also the minimum of
  // its field, so the day has to count as allowed.
  const { page, card } = await showForm('AdaptiveCard', payload, () => ({
    phone: 4930,
    price: '12.50',
    since: '2027-03-28T16:30:00Z',
    opens: '08:30:00',
    isOpen: true,
    branch: 7,
    served: [7, 9],
    branches: [
      { number: 7, city: 'Berlin' },
      { number: 9, city: 'Bonn' },
    ],
  }));
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  await card.getByText('4930').waitFor();
  // The card starts with branch 7, so the 9 in the body proves that the user's choice replaces the
  // value from the data.
  await card.locator('select').selectOption('Bonn');

  const request = page.waitForRequest('**/save');
  await card.getByText('Send').click();
  const values = new URLSearchParams((await request).postData() ?? '');
  // Compared as an object, so the order of the fields doesn't matter. 12.50 is sent as 12.5, the
  // moment as its day, the time without seconds and the list joined by a comma.
  expect(Object.fromEntries(values)).toEqual({
    phone: '4930',
    price: '12.5',
    since: '2027-03-28',
    opens: '08:30',
    isOpen: 'true',
    branch: '9',
    served: '7,9',
  });
});

it('sends a form once for a double click, though the next record has come between', async () => {
  const { page, card, refresh } = await showForm(
    'Object',
    { groups: [{ items: [{ id: 'owner', type: 'Input', value: '{owner}' }] }] },
    (id) => ({ id, owner: `Owner ${id}` }),
    { footer: { actionsStrip: [{ text: 'Approve', actions: [{ type: 'Submit' }] }] } },
  );
  let sent: (string | null)[] = [];
  await page.route('**/save', (route) => {
    sent.push(new URLSearchParams(route.request().postData()!).get('owner'));
    return route.fulfill({ json: {} });
  });
  const owner = () => card.locator('.kawFCardObjectContent input').inputValue();
  // The browser doesn't count clicks made this way by itself. The number says whether this is the
  // first or the second of a double click.
  const click = async (clickCount: number) => {
    await page.mouse.down({ clickCount });
    await page.mouse.up({ clickCount });
  };
  await card.getByRole('button', { name: 'Approve' }).hover();

  let first: string;
  let duration: number;
  do {
    // Longer than a double click may take, so that the first click of this round isn't joined to
    // the last one of the round before.
    await page.waitForTimeout(600);
    sent = [];
    first = await owner();
    const start = Date.now();
    await click(1);
    await refresh();
    // The second click comes only when the field shows another owner. It meets a form with other
    // values, which a mere comparison with the last form would take for a new one.
    await expect.poll(owner).not.toBe(first);
    await click(2);
    duration = Date.now() - start;
    // a busy machine may make them two slow clicks
  } while (duration > 400);

  // Gives a wrong second save time to appear, and separates the next click from the double one.
  await page.waitForTimeout(600);
  expect(sent).toEqual([first]);
  const next = await owner();
  // A single click later on does count: the form of the next record goes out as usual.
  await click(1);
  await expect.poll(() => sent).toEqual([first, next]);
});

it.each([
  [
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: 'Request ${id}' },
        { type: 'Input.Text', id: 'note' },
      ],
      actions: [
        { type: 'Action.Submit', title: 'Approve', data: { id: '${id}' } },
        { type: 'Action.Submit', title: '+1', data: { add: 1 }, associatedInputs: 'none' },
      ],
    },
    {},
    ['Approve', '+1'],
  ],
  [
    'Object',
    { groups: [{ items: [{ value: 'Request {id}' }, { id: 'note', type: 'Input' }] }] },
    { footer: { actionsStrip: [{ text: 'Approve', actions: [{ type: 'Submit' }] }] } },
    ['Approve'],
  ],
])(
  'gives a listener the form of an %s card once for a double click, and each count',
  async (type, content, parts, buttons) => {
    // The Object card has no counting button, so its list holds one title only. The "+1" takes no
    // inputs along and stands for an action that is meant each time it is pressed.
    const { page, card } = await showForm(type, content, (id) => ({ id }), parts);
    await card.getByText('Request 1').waitFor();
    await card.evaluate((element) => {
      const control = (element as CardElement).getControl();
      // Works on a copy, so that the manifest the control still holds isn't changed underneath it.
      const manifest = structuredClone(control.getManifest() as CardManifest);
      // With no handler left the action goes to the listener alone.
      delete manifest['kaw.card']!.configuration!.actionHandlers;
      control.setManifest(manifest);
      // The listener runs in the page and can't reach variables of the test, so it notes each
      // action in the title of the element, to be read from there.
      control.attachAction(() => {
        (element as CardElement).title += 'sent ';
        // a fast service has the next record already
        control.refreshData();
      });
    });
    await card.getByText('Request 2').waitFor();
    const sentBy = async (title: string) => {
      let duration: number;
      // The pause separates the rounds, and clearing the title starts the count anew. A round that
      // took longer than 400 ms isn't a double click for sure and is repeated.
      do {
        await page.waitForTimeout(600);
        await card.evaluate((element) => element.removeAttribute('title'));
        const start = Date.now();
        await card.getByText(title).dblclick();
        duration = Date.now() - start;
        // a busy machine may make them two slow clicks
      } while (duration > 400);
      return card.getAttribute('title');
    };
    const [form, count] = buttons;
    // Two clicks give one entry for the form but two for the count, though the listener asks for
    // new data after the first.
    expect(await sentBy(form)).toBe('sent ');
    if (count) {
      expect(await sentBy(count)).toBe('sent sent ');
    }
  },
);

it.each([
  [
    'AdaptiveCard',
    {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [{ type: 'Input.Text', id: 'note' }],
      actions: [{ type: 'Action.Submit', title: 'Send' }],
    },
    {},
  ],
  [
    'Object',
    { groups: [{ items: [{ type: 'Input', id: 'note' }] }] },
    { footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] } },
  ],
])('sends the form of an %s card once while a key is held', async (type, content, parts) => {
  const { page, card } = await showForm(type, content, () => ({ id: 1 }), parts);
  await page.route('**/save', (route) => route.fulfill({ json: {} }));
  const button = card.getByRole('button', { name: 'Send' });
  await button.waitFor();
  // The listener is added beside the save here and counts the actions in the title, one "sent "
  // for each.
  await card.evaluate((element) => {
    (element as CardElement).getControl().attachAction(() => {
      (element as CardElement).title += 'sent ';
    });
  });
  await button.focus();
  for (const key of ['Enter', 'Space']) {
    // A second `down` without an `up` in between is sent as a repeat, as when a key is held.
    await page.keyboard.down(key);
    await page.keyboard.down(key);
    await page.keyboard.up(key);
  }
  // One for each key. Enter clicks a button when it goes down and Space when it comes up, so both
  // ways are covered, and a new press after the first is not swallowed.
  expect(await card.getAttribute('title')).toBe('sent sent ');
});

it('sends both entries of a list whose buttons a finger taps one after the other, where they meet', async () => {
  // Each button is in a set of its own and sends its title, so the bodies tell which one was
  // pressed.
  const buttons = ['First', 'Second'].map((title) => ({
    type: 'ActionSet',
    spacing: 'Small',
    actions: [{ type: 'Action.Submit', title, data: { title } }],
  }));
  const payload = { type: 'AdaptiveCard', version: '1.5', body: buttons };
  const { page, card } = await showForm('AdaptiveCard', payload, () => ({}));
  const sent: (string | null)[] = [];
  await page.route('**/save', (route) => {
    sent.push(new URLSearchParams(route.request().postData()!).get('title'));
    return route.fulfill({ json: {} });
  });
  await card.getByText('Second').waitFor();
  const boxes = await Promise.all((await card.locator('zt5-button').all()).map(boxOf));
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  // The first tap is 4 pixels above the lower edge of the first button, the second 4 pixels below
  // the upper edge of the next. So close together in place and time they resemble a double tap,
  // yet they are meant for two entries.
  for (const y of [boxes[0].bottom - 4, boxes[1].top + 4]) {
    const touchPoints = [{ x: boxes[0].left + 20, y }];
    await devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }
  await expect.poll(() => sent).toEqual(['First', 'Second']);
});
