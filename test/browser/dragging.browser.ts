/** What the mouse drags stays at the mouse, and changes what lies under it, on pages of any scale. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, useGallery } from './gallery.ts';
import { showPage } from './view.ts';

useGallery();

const LETTERS = [...'ABCDEF'];

/**
 * Leaves the button of the mouse down, so that a test can look at the page in the middle of
 * dragging; it has to call `mouse.up()` itself. The 20 steps send moves in between, as a real hand
 * does.
 */
async function drag(page: Page, from: [number, number], to: [number, number]): Promise<void> {
  await page.mouse.move(...from);
  await page.mouse.down();
  await page.mouse.move(...to, { steps: 20 });
}

it.each(['zoom: 1', 'zoom: 1.5', 'zoom: 0.7', 'transform: scale(0.7)'])(
  'sorts rows and selects tiles with the style "%s"',
  async (style) => {
    const page = await showPage();
    const rows = LETTERS.map((letter) => `<article style="height: 40px">${letter}</article>`);
    await page.evaluate(
      ([look, markup]) => {
        document.body.style.cssText = look;
        document.querySelector('main')!.innerHTML =
          `<div id="list" style="position: relative">${markup}</div><div id="tiles">${markup}</div>`;
        const interactions = kaw.ui.requireSync('kaw/ui/dom/interactions');
        interactions('#list').sortable({ axis: 'y' });
        interactions('#tiles').selectable({ filter: 'article' });
      },
      [style, rows.join('')],
    );

    const row = page.locator('#list article', { hasText: 'A' });
    const start = await boxOf(row);
    const last = await boxOf(page.locator('#list article', { hasText: 'F' }));
    // Grabs A 10 pixels below its top and lets it go at 80% of F, past the middle of that row, so
    // A has to end behind F.
    await drag(page, [start.x + 10, start.y + 10], [start.x + 10, last.y + last.height * 0.8]);
    // The row has to keep those 10 pixels to the mouse. A precision of -0.5 allows a difference of
    // about 1.6 pixels.
    expect((await boxOf(row)).y).toBeCloseTo(last.y + last.height * 0.8 - 10, -0.5);
    await page.mouse.up();
    expect(await page.locator('#list article').allTextContents()).toEqual([...'BCDEFA']);

    const [second, third] = [1, 2].map((index) => page.locator('#tiles article').nth(index));
    const [from, to] = [await boxOf(second), await boxOf(third)];
    // The frame runs from just inside B to just inside C. A wrong scale would miss C or reach
    // another tile.
    await drag(page, [from.x + 10, from.y + 3], [from.x + 30, to.y + 3]);
    expect((await boxOf(page.locator('.ui-selectable-helper'))).y).toBeCloseTo(from.y + 3, -0.5);
    await page.mouse.up();
    expect(await page.locator('#tiles .ui-selected').allTextContents()).toEqual(['B', 'C']);
  },
);
