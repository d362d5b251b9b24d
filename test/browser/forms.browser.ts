/** The form of a card under the fingers of its user, while its data comes anew. */
import { expect, it } from 'vitest';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import { show, useGallery } from './gallery.ts';

useGallery();

type CardElement = HTMLElement & { getControl(): Card };

const MANIFEST = {
  'kaw.app': { id: 'test.typed', type: 'card' },
  'kaw.card': {
    type: 'Object',
    configuration: { filters: { order: { type: 'Search', value: '1' } } },
    content: {
      data: { request: { url: '/order/{filters>/order/value}' } },
      groups: [
        {
          items: ['Input', 'TextArea', 'ComboBox'].map((type) => ({
            id: type,
            type,
            value: '{note}',
          })),
        },
      ],
    },
  },
};

it.each([0, 1, 2])(
  'lets the user type on in field %i, until another record comes',
  async (place) => {
    const page = await show({ cards: ['form'] });
    let count = 0;
    await page.route('**/order/*', (route) => {
      count += 1;
      return route.fulfill({ json: { note: `Note ${count}` } });
    });
    await page.evaluate((manifest) => {
      const card = document.createElement('ui-integration-card');
      document.querySelector('main')!.prepend(Object.assign(card, { id: 'typed', manifest }));
    }, MANIFEST);

    const card = page.locator('#typed');
    const fields = card.locator('.kawFCardObjectContent').locator('input, textarea');
    const textOf = (index: number) => fields.nth(index).inputValue();
    const next = (place + 1) % 3;

    await fields.nth(place).click();
    await page.keyboard.press('Home');
    await page.keyboard.type('My ');
    await card.evaluate((element) => (element as CardElement).getControl().refreshData());
    await expect.poll(() => textOf(next)).toBe('Note 2');
    await page.keyboard.type('own ');
    expect(await textOf(place)).toBe('My own Note 1');

    await card.evaluate((element) => {
      (element as CardElement).getControl().getFilters()[0].setValueFromOutside('2');
    });
    await expect.poll(() => textOf(next)).toBe('Note 3');
    expect(await textOf(place)).toBe('Note 3');
  },
);

const CHOICE = {
  'kaw.app': { id: 'test.typedChoice', type: 'card' },
  'kaw.card': {
    type: 'Object',
    configuration: { filters: { order: { type: 'Search', value: '1' } } },
    content: {
      data: { request: { url: '/order/{filters>/order/value}' } },
      groups: [
        {
          items: [
            {
              id: 'kind',
              type: 'ComboBox',
              selectedKey: '{kind}',
              item: { path: 'kinds', template: { key: '{}', title: 'Of kind {}' } },
            },
            { value: 'Answer {count}, {form>/kind/key}: {form>/kind/value}' },
          ],
        },
      ],
    },
  },
};

it('lets the user type on in a choice by key, until another record comes', async () => {
  const page = await show({ cards: ['form'] });
  let count = 0;
  await page.route('**/order/*', (route) => {
    count += 1;
    const kind = route.request().url().endsWith('2') ? 'B' : 'A';
    return route.fulfill({ json: { count, kind, kinds: ['A', 'B', 'BC'] } });
  });
  await page.evaluate((manifest) => {
    const card = document.createElement('ui-integration-card');
    document.querySelector('main')!.prepend(Object.assign(card, { id: 'typed', manifest }));
  }, CHOICE);

  const card = page.locator('#typed');
  const field = card.locator('.kawFCardObjectContent input');
  await card.getByText('Answer 1, A: Of kind A').waitFor();

  await field.click();
  await page.keyboard.press('Control+A');
  await page.keyboard.type('Of kind B');
  await card.evaluate((element) => (element as CardElement).getControl().refreshData());
  await card.getByText('Answer 2').waitFor();
  await page.keyboard.type('C');
  await page.keyboard.press('Enter');
  await card.getByText('Answer 2, BC: Of kind BC').waitFor();

  for (const [order, text] of [
    ['2', 'Answer 3, B: Of kind B'],
    ['3', 'Answer 4, A: Of kind A'],
  ]) {
    await page.keyboard.press('Control+A');
    await page.keyboard.type('Of kind B');
    await card.evaluate((element, value) => {
      (element as CardElement).getControl().getFilters()[0].setValueFromOutside(value);
    }, order);
    await card.getByText(text).waitFor();
    expect(await field.inputValue()).toBe(text.split(': ')[1]);
  }
});

const ADAPTIVE = {
  'kaw.app': { id: 'test.typedAdaptive', type: 'card' },
  'kaw.card': {
    type: 'AdaptiveCard',
    configuration: {
      filters: { order: { type: 'Search', value: '1' } },
      actionHandlers: { submit: { url: '/save' } },
    },
    data: { request: { url: '/order/{filters>/order/value}' } },
    content: {
      type: 'AdaptiveCard',
      version: '1.5',
      body: [
        { type: 'TextBlock', text: `Answer \${count}` },
        { type: 'Input.Text', id: 'note', label: 'Note', value: `\${note}` },
      ],
      actions: [
        {
          type: 'Action.ShowCard',
          title: 'Refuse',
          card: {
            type: 'AdaptiveCard',
            body: [{ type: 'Input.Text', id: 'reason', label: 'Reason', isMultiline: true }],
          },
        },
        { type: 'Action.Submit', title: 'Send' },
      ],
    },
  },
};

it('lets the user type on in an adaptive card, whose text stays with its record until it is saved', async () => {
  const page = await show({ cards: ['form'] });
  let count = 0;
  const saved: (string | null)[] = [];
  await page.route('**/order/*', (route) => {
    count += 1;
    return route.fulfill({ json: { id: route.request().url().at(-1), count, note: 'Theirs' } });
  });
  await page.route('**/save', (route) => {
    saved.push(route.request().postData());
    return route.fulfill({ json: {} });
  });
  await page.evaluate((manifest) => {
    const card = document.createElement('ui-integration-card');
    document.querySelector('main')!.prepend(Object.assign(card, { id: 'typed', manifest }));
  }, ADAPTIVE);

  const card = page.locator('#typed');
  const note = card.locator('zt5-input input');
  const reason = card.locator('textarea');
  const refresh = async () => {
    const next = `Answer ${count + 1}`;
    await card.evaluate((element) => (element as CardElement).getControl().refreshData());
    await card.getByText(next).waitFor();
  };
  const showOrder = async (id: string) => {
    const next = `Answer ${count + 1}`;
    await card.evaluate((element, value) => {
      (element as CardElement).getControl().getFilters()[0].setValueFromOutside(value);
    }, id);
    await card.getByText(next).waitFor();
  };

  await note.click();
  await page.keyboard.press('Home');
  await page.keyboard.type('Not ');
  await refresh();
  await page.keyboard.type('only ');
  expect(await note.inputValue()).toBe('Not only Theirs');

  await card.getByText('Refuse').click();
  await reason.click();
  await page.keyboard.type('Too ');
  await refresh();
  await page.keyboard.type('late');
  expect(await reason.inputValue()).toBe('Too late');

  await showOrder('2');
  expect(await note.inputValue()).toBe('Theirs');
  await showOrder('1');
  expect(await note.inputValue()).toBe('Not only Theirs');

  await card.getByText('Send').click();
  await expect.poll(() => saved).toEqual(['note=Not+only+Theirs']);
  await refresh();
  expect(await note.inputValue()).toBe('Theirs');
  await card.getByText('Refuse').click();
  expect(await reason.inputValue()).toBe('Too late');
});
