/** A network graph in its real surroundings: laid out by a worker, with sizes, a pointer and keys. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, screenshot, show, useGallery } from './gallery.ts';

useGallery();

const PICTURE = '[id$="-networkGraphSvg"]';

const nodeOf = (page: Page, key: string) =>
  page.locator(`${PICTURE} [nodeid="${key}"] [id$="-wrapper"]`);
const partOf = (page: Page, suffix: string) => page.locator(`[id$="--graph-${suffix}"]`);

async function showGraph(query: Record<string, string> = {}): Promise<Page> {
  const page = await show({ cards: ['network-graph'], width: 1100, query });
  await page.waitForSelector(PICTURE);
  expect(page.workers()).not.toEqual([]);
  return page;
}

it.each([{ language: 'en' }, { language: 'ar' }])(
  'leads lines from left to right, or back: $language',
  async ({ language }) => {
    const page = await showGraph({ 'kaw-ui-language': language });
    const [start, end] = [await boxOf(nodeOf(page, 'forest')), await boxOf(nodeOf(page, 'mill'))];
    expect(start.right < end.left).toBe(language === 'en');
    await screenshot(page, `network-${language}`);
  },
);

it('closes a group, finds a node in it, and shows the whole graph', async () => {
  const page = await showGraph();
  const [group] = [page.locator('.kawSuiteUiCommonsNetworkGroup', { hasText: 'Material' }).first()];

  await group.locator('[id$="-collapse"]').click();
  await expect.poll(() => nodeOf(page, 'forest').count()).toBe(0);
  await page.waitForSelector(PICTURE);
  await group.locator('[id$="-collapse"]').click();
  await nodeOf(page, 'forest').waitFor();

  await page.getByRole('searchbox').fill('desk pl');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => page.locator('.kawSuiteUiCommonsNetworkElementSelected').getAttribute('nodeid'))
    .toBe('plant');
  await page.locator('[id$="-actionCollapse-circle"]').click();
  await nodeOf(page, 'shop').waitFor({ state: 'hidden' });

  await partOf(page, 'zoomIn').click({ clickCount: 3 });
  await partOf(page, 'fit').click();
  const [picture, view] = [
    await boxOf(page.locator(PICTURE)),
    await boxOf(partOf(page, 'scroller')),
  ];
  expect(picture.width).toBeLessThanOrEqual(view.width);
  await screenshot(page, 'network-collapsed');
});
