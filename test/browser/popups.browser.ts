/** Popups stand where people look, on pages that are scrolled, zoomed or narrow. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, HEIGHT, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

const WIDTH = 800;

/** Puts the view that is shown far down a long page, and scrolls there. */
async function scrollDown(page: Page): Promise<number> {
  return page.evaluate(() => {
    document.querySelector('main')!.style.cssText = 'columns: auto; padding: 1000px 0 2000px';
    scrollTo(0, 900);
    return scrollY;
  });
}

async function drag(page: Page, from: Locator, [right, down]: [number, number]): Promise<void> {
  const { x, y, width, height } = await boxOf(from);
  const [startX, startY] = [x + width / 2, y + height / 2];
  await page.mouse.move(startX, startY);
  await page.mouse.down();
  await page.mouse.move(startX + right, startY + down, { steps: 4 });
  await page.mouse.up();
}

/** How far an element reaches out of the window. */
async function reachOut(page: Page, element: Locator): Promise<number> {
  const { left, top, right, bottom } = await boxOf(element);
  const { width, height } = page.viewportSize()!;
  return Math.max(0, -left, -top, right - width, bottom - height);
}

const DIALOG = `<Text text="A page" />
  <Dialog id="dialog" title="Notes" draggable="true" resizable="true">
    <Text text="Nothing yet" /><endButton><Button text="Close" /></endButton>
  </Dialog>`;

it('opens a dialog in the middle of the window, and leaves the page behind it where it is', async () => {
  const page = await showPage();
  const dialog = page.getByRole('dialog');
  await showView(page, DIALOG, {});
  const scrolled = await scrollDown(page);

  await openById(page, 'dialog');
  await dialog.waitFor();
  const { x, y, width, height } = await boxOf(dialog);
  expect(Math.abs(x + width / 2 - WIDTH / 2)).toBeLessThan(2);
  expect(Math.abs(y + height / 2 - HEIGHT / 2)).toBeLessThan(2);

  for (const [left, top] of [
    [20, 20],
    [x + width / 2, y + height / 2],
  ]) {
    await page.mouse.move(left, top);
    await page.mouse.wheel(0, 300);
  }
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'hidden' });
  expect(await page.evaluate(() => scrollY)).toBe(scrolled);

  await page.mouse.wheel(0, 300);
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(scrolled + 300);
});

it('keeps a dialog that was moved and enlarged within a window that becomes smaller', async () => {
  const page = await showPage();
  const dialog = page.getByRole('dialog');
  await showView(page, DIALOG, {});
  await openById(page, 'dialog');
  await dialog.waitFor();
  const { width } = await boxOf(dialog);

  await drag(page, page.locator('#view--dialog-resizeHandle'), [200, 300]);
  await drag(page, dialog.getByText('Notes'), [500, 500]);
  expect((await boxOf(dialog)).width).toBe(width + 200);
  expect((await boxOf(dialog)).right).toBe(WIDTH);

  await page.setViewportSize({ width: 360, height: 400 });
  await expect.poll(() => reachOut(page, dialog)).toBe(0);
  await page.setViewportSize({ width: WIDTH, height: HEIGHT });
  await expect.poll(async () => (await boxOf(dialog)).right).toBe(WIDTH);
});

function openById(page: Page, id: string): Promise<void> {
  return page.evaluate((name) => {
    const element = kaw.ui.requireSync('kaw/ui/core/Element').getElementById(`view--${name}`);
    (element as unknown as { open(): void }).open();
  }, id);
}
