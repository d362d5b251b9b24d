import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, show, useGallery } from './gallery.ts';

const SHELF = '.viz-controls-common-feeding';

useGallery();

const cardOf = (page: Page, field: string) => page.locator(`${SHELF}-card[title="${field}"]`);

/** What stands on each shelf below its title. */
function fieldsOf(page: Page): Promise<string[][]> {
  return page.locator(`${SHELF}-view`).evaluateAll((shelves) =>
    shelves.map((shelf) => {
      const cards = [...shelf.querySelectorAll<HTMLElement>('[class*="feeding-card "]')];
      return [shelf.querySelector('[class$=title]')!.textContent, ...cards.map((one) => one.title)];
    }),
  );
}

it('lets a finger move a field to another shelf, and off the shelves', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const touch = await page.context().newCDPSession(page);
  const drag = async (field: string, to: { x: number; y: number }) => {
    const { x, y } = await boxOf(cardOf(page, field));
    const [from, half] = [
      { x: x + 9, y: y + 9 },
      { x: (x + to.x) / 2, y: (y + to.y) / 2 },
    ];
    for (const [type, point] of [
      ['touchStart', from],
      ['touchMove', half],
      ['touchMove', to],
    ] as const) {
      await touch.send('Input.dispatchTouchEvent', { type, touchPoints: [point] });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };

  const color = await boxOf(page.locator(`${SHELF}-item-list`).nth(2));
  await drag('Country', { x: color.x + 9, y: color.y + 9 });
  await expect.poll(() => fieldsOf(page)).toContainEqual(['Color', 'Country']);
  await drag('Country', { x: color.x, y: color.y + 300 });
  await expect.poll(() => fieldsOf(page)).toContainEqual(['Color']);
});
