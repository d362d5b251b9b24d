/** A process flow with real sizes, a pointer and keys: where it scrolls, and what a press meets. */
import { expect, it } from 'vitest';
import type { ProcessFlow } from '../../src/kaw/suite/ui/commons/ProcessFlow.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, screenshot, show, useGallery } from './gallery.ts';
import { openById, showPage, showView } from './view.ts';

useGallery();

/**
 * Eight records in a chain: step '0' leads to ['1'], step '6' to ['7'], and step '7' has an empty
 * list, which ends the flow. The ids are strings, while position stays a number.
 */
const STEPS = Array.from({ length: 8 }, (_, position) => ({
  id: String(position),
  position,
  next: position < 7 ? [String(position + 1)] : [],
}));
/**
 * Lanes and nodes are bound to the same list, so each step yields one lane and one node in it. Its
 * id shows up twice, as the text of the lane header and as the title of the node.
 */
const FLOW = `<s:ProcessFlow xmlns:s="kaw.suite.ui.commons" lanes="{/steps}" nodes="{/steps}">
  <s:lanes><s:ProcessFlowLaneHeader laneId="{id}" position="{position}" text="{id}" /></s:lanes>
  <s:nodes><s:ProcessFlowNode nodeId="{id}" laneId="{id}" title="{id}" children="{next}" /></s:nodes>
</s:ProcessFlow>`;

it('zooms by the wheel, and scrolls by its arrows and to what keys reach', async () => {
  const page = await show({ cards: ['process-flow'], width: 620 });
  const view = page.locator('.kawSuiteUiScrollContainerPF');
  const last = page.locator('.kawSuiteUiCommonsProcessFlowNode').filter({ hasText: 'Pay' });
  const showsFocus = () =>
    expect.poll(() => last.getAttribute('class')).toContain('NavigationFocus');

  // The wheel acts at the place of the mouse, so the pointer has to be over the flow first.
  await view.hover();
  await page.mouse.wheel(0, -100);
  await page.locator('.kawPFHArrowScrollRight').click();
  await expect.poll(() => view.evaluate((element) => element.scrollLeft)).toBeGreaterThan(0);
  await page.locator('.kawPFHArrowScrollLeft').click();

  // the press is on a text of the node
  await page.getByText('4711', { exact: true }).click();
  await page.keyboard.press('End');
  // Both boxes are read anew at each try, because the view may still be moving after the key.
  await expect.poll(async () => (await boxOf(last)).right <= (await boxOf(view)).right).toBe(true);
  await showsFocus();
  // One Tab from the last step must leave the whole card, and Shift+Tab must come back to that
  // same step, not to the first.
  await page.keyboard.press('Tab');
  expect(await holdsFocus(page.locator('ui-integration-card'))).toBe(false);
  await page.keyboard.press('Shift+Tab');
  await showsFocus();
  await screenshot(page, 'process-flow');
});

it('leaves the wheel to a page that scrolls, and zooms there with the Ctrl key', async () => {
  const page = await showPage();
  const content = `<Page>${FLOW}<VBox height="900px" /></Page>`;
  // A page 600px high with a box of 900px below the flow is sure to have something to scroll.
  await showView(page, `<VBox height="600px">${content}</VBox>`, { steps: STEPS });
  const flow = page.locator('.kawSuiteUiScrollContainerPF');
  const node = flow.locator('.kawSuiteUiCommonsProcessFlowNode').first();
  const widthOf = async () => (await boxOf(node)).width;
  await node.hover();
  // Measured only after the hover, which may itself scroll the node into view and would shift the
  // top.
  const [{ top }, width] = [await boxOf(flow), await widthOf()];

  await page.mouse.wheel(0, 50);
  await expect.poll(async () => (await boxOf(flow)).top).toBe(top - 50);
  // Read once the page has moved, so an unchanged width shows that the wheel did not zoom as well.
  expect(await widthOf()).toBe(width);
  await page.keyboard.down('Control');
  // The same turn of 50 as before, so only the held key can make the difference: the node now
  // shrinks.
  await page.mouse.wheel(0, 50);
  await expect.poll(widthOf).toBeLessThan(width);
});

it('shows the step that keys reach also where only the page can scroll to it', async () => {
  const page = await show({ cards: ['process-flow'], width: 620 });
  await page.setViewportSize({ width: 620, height: 260 });
  await page.locator('.kawSuiteUiCommonsProcessFlowNode').first().click();
  await page.keyboard.press('Control+End');
  const isInWindow = () =>
    page.evaluate(() => {
      const { top, bottom } = document.activeElement!.getBoundingClientRect();
      // Rounding down lets a bottom edge of 260.4 pass in a window of 260, where only a fraction
      // of a pixel is cut off.
      return top >= 0 && Math.floor(bottom) <= innerHeight;
    });
  await expect.poll(isInWindow).toBe(true);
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
  // The setters change the control, and the measuring below needs the DOM that is rendered from
  // it.
  await text.waitFor();

  const node = await boxOf(page.locator('.kawSuiteUiCommonsProcessFlowNode', { has: text }));
  const line = await boxOf(page.locator('.kawSuiteUiCommonsProcessFlowConnection').first());
  expect((await boxOf(text)).bottom).toBeLessThan(node.bottom);
  expect(line.left).toBeCloseTo(node.right);
});

it('stays where a finger has scrolled it to when that taps between two steps', async () => {
  const page = await show({ cards: [], width: 375, hasTouch: true });
  await showView(page, FLOW, { steps: STEPS });
  const view = page.locator('.kawSuiteUiScrollContainerPF');
  const scroll = () => view.evaluate((element) => element.scrollLeft);
  await view.evaluate((element) => element.scrollTo({ left: 250 }));
  // Checks the starting point: without 250 pixels to scroll, the last expectation would prove
  // nothing.
  expect(await scroll()).toBe(250);

  const lines = page.locator('.kawSuiteUiCommonsProcessFlowConnection');
  const boxes = await lines.evaluateAll((all) => all.map((line) => line.getBoundingClientRect()));
  // The boxes are relative to the window, so lines scrolled out to the left have a negative left
  // edge and are passed over.
  const { x, y, width, height } = boxes.find(({ left }) => left > 20)!;
  // Eight pixels below the middle of the line, to meet the space between two steps.
  await page.touchscreen.tap(x + width / 2, y + height / 2 + 8);
  // Polling would not do here, as the value is already 250 before any scrolling back could begin.
  await page.waitForTimeout(500); // as long as it would take to scroll back
  expect(await scroll()).toBe(250);
});

it('begins at its first step on a phone, also where the steps arrive right after it', async () => {
  const page = await show({ cards: [], width: 375 });
  await page.evaluate((steps) => {
    // Set up before the view exists, to hand over the steps as soon as the container enters the
    // DOM. It disconnects first, so that the nodes rendered from the new steps don't set them
    // again.
    new MutationObserver((_, observer) => {
      if (document.querySelector('.kawSuiteUiPFContainer')) {
        observer.disconnect();
        const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
        (view.getModel() as JSONModel).setProperty('/steps', steps);
      }
    }).observe(document.body, { childList: true, subtree: true });
  }, STEPS);
  await showView(page, FLOW, {});
  // The last step being there means that the list has arrived. The text matches lane header and
  // node, hence the first of the two.
  await page.getByText('7', { exact: true }).first().waitFor();
  const view = page.locator('.kawSuiteUiScrollContainerPF');
  expect(await view.evaluate((element) => element.scrollLeft)).toBe(0);
});

it('has the focus back on the step whose dialog is closed by a key, which presses nothing else', async () => {
  const page = await show({ cards: ['process-flow'], width: 620 });
  await page.evaluate(() => {
    const { id } = document.querySelector('.kawSuiteUiPFContainer')!;
    const flow = kaw.ui.requireSync('kaw/ui/core/Element').getElementById(id) as ProcessFlow;
    // Each press of a node opens an alert, so a second, unwanted press would show as another
    // dialog.
    flow.attachNodePress(() => kaw.ui.requireSync('kaw/m/MessageBox').alert('Details'));
    flow.focus();
  });
  const cells = page.locator('.kawSuiteUiCommonsProcessFlowNodeCell');
  const dialog = page.getByRole('alertdialog');
  // Moves from the first step to the second, which is why the cell with index 1 is expected to
  // have the focus at the end.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await expect.poll(() => holdsFocus(dialog)).toBe(true);
  // This key closes the alert while the focus returns to the step. If it also pressed that step, a
  // new alert would take the focus away again.
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });
  expect(await holdsFocus(cells.nth(1))).toBe(true);
});

it('names its steps in a dialog, also where they come late or are few', async () => {
  const page = await showPage();
  const names = page.locator('.kawSuiteUiCommonsProcessFlowNode');
  const dialog = `<Text text="Order" /><Dialog id="order" contentWidth="50rem">${FLOW}</Dialog>`;
  for (const isLate of [false, true]) {
    // The early pass has the steps '6' and '7' from the start; the late one gets '5', '6' and '7'
    // only after the dialog has opened on an empty list. Either way the positions do not begin at
    // 0.
    const steps = STEPS.slice(isLate ? -3 : -2);
    await showView(page, dialog, { steps: isLate ? [] : steps });
    await openById(page, 'order');
    await page.getByRole('dialog').waitFor();
    await page.evaluate((all) => {
      const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
      (view.getModel() as JSONModel).setProperty('/steps', all);
    }, steps);
    // Compares the whole list in order, so a missing, doubled or empty name fails.
    await expect.poll(() => names.allInnerTexts()).toEqual(steps.map(({ id }) => id));
  }
});
