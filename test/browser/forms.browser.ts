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
