/** A process flow with real sizes, a pointer and keys: where it scrolls, and what a press meets. */
import { expect, it } from 'vitest';
import type { ProcessFlow } from '../../src/kaw/suite/ui/commons/ProcessFlow.ts';
import { boxOf, holdsFocus, screenshot, show, useGallery } from './gallery.ts';

useGallery();

it('zooms by the wheel, and scrolls by its arrows and to what keys reach', async () => {
  const page = await show({ cards: ['process-flow'], width: 620 });
  const view = page.locator('.kawSuiteUiScrollContainerPF');
  const last = page.locator('.kawSuiteUiCommonsProcessFlowNode').filter({ hasText: 'Pay' });
  const showsFocus = () =>
    expect.poll(() => last.getAttribute('class')).toContain('NavigationFocus');

  await view.hover();
  await page.mouse.wheel(0, -100);
  await page.locator('.kawPFHArrowScrollRight').click();
  await expect.poll(() => view.evaluate((element) => element.scrollLeft)).toBeGreaterThan(0);
  await page.locator('.kawPFHArrowScrollLeft').click();

  // the press is on a text of the node
  await page.getByText('4711', { exact: true }).click();
  await page.keyboard.press('End');
  await expect.poll(async () => (await boxOf(last)).right <= (await boxOf(view)).right).toBe(true);
  await showsFocus();
  await page.keyboard.press('Tab');
  expect(await holdsFocus(page.locator('ui-integration-card'))).toBe(false);
  await page.keyboard.press('Shift+Tab');
  await showsFocus();
  await screenshot(page, 'process-flow');
});

it('gives the texts of a node the room that they need, and leads the lines to it', async () => {
  const page = await show({ cards: ['process-flow'], width: 1100 });
  await page.evaluate(() => {
    const flow = document.querySelector('.kawSuiteUiPFContainer')!.id;
    const Element = kaw.ui.requireSync('kaw/ui/core/Element');
    const [node] = (Element.getElementById(flow) as ProcessFlow).getNodes();
    node.setTitle('Order of a desk and four chairs').setStateText('Confirmed by the warehouse');
    node.setTexts(['Furniture house by the harbour', 'Last text']);
  });
  const text = page.getByText('Last text');
  await text.waitFor();

  const node = await boxOf(page.locator('.kawSuiteUiCommonsProcessFlowNode', { has: text }));
  const line = await boxOf(page.locator('.kawSuiteUiCommonsProcessFlowConnection').first());
  expect((await boxOf(text)).bottom).toBeLessThan(node.bottom);
  expect(line.left).toBeCloseTo(node.right);
});
