/** Typing and dragging need a document with a caret and a layout. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, screenshot, show, swipe, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

/**
 * A locator looks its element up again at each use, so it stays valid when the builder is rendered
 * anew.
 */
const lineOf = (page: Page) => page.locator('.kawCalculationBuilderInput');
const tilesOf = (page: Page) =>
  page.locator('.kawCalculationBuilderExpression .kawCalculationBuilderItem');

/**
 * Takes hold 8 pixels inside the left edge of the tile and stays at that height, so the pointer
 * moves sideways only. The steps on the way send several moves, as a real drag does.
 */
async function drag(page: Page, from: Locator, to: Locator): Promise<void> {
  const [start, end] = [await boxOf(from), await boxOf(to)];
  const y = start.top + start.height / 2;
  await page.mouse.move(start.left + 8, y);
  await page.mouse.down();
  // it only moves when the pointer has rested for a moment
  await page.waitForTimeout(150);
  await page.mouse.move(end.left + end.width / 2, y, { steps: 5 });
  await page.mouse.up();
}

it('goes on at the caret when a formula is corrected in the middle, whatever is rendered meanwhile', async () => {
  const page = await show({ cards: ['calculation-builder'], width: 800 });
  const line = lineOf(page);
  await line.click();
  await page.keyboard.press('Control+A');
  await page.keyboard.type('cost * + 2');
  // Three steps to the left from the end of "cost * + 2" pass the 2, the space and the plus, so
  // the caret stands right before the plus.
  for (let step = 0; step < 3; step += 1) {
    await page.keyboard.press('ArrowLeft');
  }
  await page.keyboard.type('(1 ');
  // Changes the title and the errors from the program while the formula is half typed, which
  // causes the rendering that the caret has to survive.
  await page.evaluate(() => {
    const { id } = document.querySelector('.kawCalculationBuilder')!;
    const Element = (globalThis as any).kaw.ui.requireSync('kaw/ui/core/Element');
    Element.getElementById(id).setTitle('Corrected').updateErrorsDisplay();
  });
  // Typing goes on only after the new title is visible, so the rendering lies between the two
  // halves of the input.
  await page.getByText('Corrected').waitFor();
  await page.keyboard.type('<= 3) ');
  expect(await line.textContent()).toBe('cost * (1 <= 3) + 2');
  expect(await tilesOf(page).allTextContents()).toEqual([
    ...['Cost', '*', '(', '1', '<=', '3', ')', '+', '2'],
  ]);
  expect(await page.locator('.kawCalculationBuilderInputErrorArea').textContent()).toBe('');

  // The loop uses the text just for its length: one press for each of its six characters. Six
  // times undo leads back to the state before the second half was typed, and six times redo
  // restores it.
  const press = async (key: string) => {
    for (const _character of '<= 3) ') {
      await page.keyboard.press(key);
    }
    return line.textContent();
  };
  expect(await press('Control+Z')).toBe('cost * (1 + 2');
  expect(await press('Control+Y')).toBe('cost * (1 <= 3) + 2');
});

it('goes on at the caret in full screen, also when what lies around its place in the page is rendered', async () => {
  const page = await showPage();
  const builder = '<s:CalculationBuilder xmlns:s="kaw.suite.ui.commons" expression="2 * 3" />';
  await showView(page, `<VBox id="around">${builder}</VBox>`, {});
  await page.getByRole('button', { name: 'full screen' }).click();
  await lineOf(page).click();
  await page.keyboard.press('End');
  // Types one character at a time and has the surrounding box rendered after each, with 20
  // milliseconds for it to happen. A caret that was lost in between would put the next character
  // elsewhere.
  for (const key of ' + 45') {
    await page.keyboard.type(key);
    await page.evaluate(async () => {
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--around')!.invalidate();
      await new Promise((resolve) => setTimeout(resolve, 20));
    });
  }
  expect(await lineOf(page).textContent()).toBe('2 * 3 + 45');
});

it('leaves what is selected in a formula to its user, who has been elsewhere for a moment', async () => {
  const page = await showPage();
  const builder = '<s:CalculationBuilder xmlns:s="kaw.suite.ui.commons" expression="2 * 45" />';
  await showView(page, builder, {});
  await lineOf(page).click();
  // Selects "45" from the end, leaves the field and comes back with the tab keys. The 7 replaces
  // the selection only if it is still there; otherwise "45" would remain in the formula.
  for (const key of ['End', 'Shift+ArrowLeft', 'Shift+ArrowLeft', 'Tab', 'Shift+Tab', '7']) {
    await page.keyboard.press(key);
  }
  expect(await lineOf(page).textContent()).toBe('2 * 7');
});

it('takes back what was typed into a formula, and nothing of the one that was cleared before it', async () => {
  const page = await show({ cards: ['calculation-builder'], width: 800 });
  const line = lineOf(page);
  await line.click();
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Delete');
  // The new formula is set from the program, not typed, so undo has to treat it as the beginning.
  await page.evaluate(() => {
    const { id } = document.querySelector('.kawCalculationBuilder')!;
    const Element = (globalThis as any).kaw.ui.requireSync('kaw/ui/core/Element');
    Element.getElementById(id).setExpression('1 + 2');
  });
  await expect.poll(() => line.textContent()).toBe('1 + 2');
  await line.click();
  // Two characters are typed and five steps are taken back. The first two undo "78", and the three
  // that are left over must not bring back the formula that was cleared.
  for (const key of ['End', '7', '8', ...Array.from({ length: 5 }, () => 'Control+Z')]) {
    await page.keyboard.press(key);
  }
  expect(await line.textContent()).toBe('1 + 2');
});

it('opens a tile with one press also from a faulty formula', async () => {
  const page = await show({ cards: ['calculation-builder'], width: 375 });
  await lineOf(page).fill('cost 2 , ( 7 nil');
  const { left, top } = await boxOf(tilesOf(page).first());
  // The mouse is worked by hand at a point measured beforehand, so there is exactly one press, and
  // the tile may change under it between down and up.
  await page.mouse.move(left + 8, top + 8);
  await page.mouse.down();
  await page.waitForTimeout(100); // as long as a finger takes
  await page.mouse.up();
  await page.getByRole('dialog').waitFor();
});

it.each([0.2, 0.9])(
  'takes the number that is typed after a press at %d of the field',
  async (place) => {
    const page = await show({ cards: ['calculation-builder'], width: 800 });
    await lineOf(page).fill('cost *');
    await page.locator('.kawCalculationBuilderNewItem').click();
    const field = page.getByRole('dialog').getByRole('spinbutton');
    const { width, height } = await boxOf(field);
    // Presses near the left and near the right end of the field, since where the caret lands must
    // not affect the number that results.
    await field.click({ position: { x: width * place, y: height / 2 } });
    await page.keyboard.type('2.5');
    await page.keyboard.press('Enter');
    await expect.poll(() => lineOf(page).textContent()).toBe('cost * 2.5');
  },
);

it.each(['ltr', 'rtl'])(
  'lets tiles be dragged along the row, alone and together (%s)',
  async (direction) => {
    const query = { 'kaw-ui-rtl': String(direction === 'rtl') };
    const page = await show({ cards: ['calculation-builder'], width: 800, query });
    const line = lineOf(page);
    const tiles = tilesOf(page);
    // The index counts the gaps between tiles from 0, so gap 3 lies before the fourth tile.
    const delimiter = (index: number) =>
      page.locator(`.kawCalculationBuilderDelimiter[index="${index}"]`);
    await line.fill('cost + 1 * 2');

    // Moves "cost" behind the 1. Gaps are counted as they were before the move, with the dragged
    // tile still in its place.
    await drag(page, tiles.nth(0), delimiter(3));
    await expect.poll(() => line.textContent()).toBe('+ 1 cost * 2');
    // Shift adds the 1 to the selection. Dragging "cost" to the front then takes both along, and
    // they keep their order.
    await tiles.nth(1).click({ modifiers: ['Shift'] });
    await drag(page, tiles.nth(2), delimiter(0));
    await expect.poll(() => line.textContent()).toBe('1 cost + * 2');
    await screenshot(page, `calculation-builder-${direction}`);
  },
);

it('runs from left to right on a Hebrew page, in the text, the tiles and under the arrow keys', async () => {
  const page = await show({ cards: [], width: 800, query: { 'kaw-ui-language': 'he' } });
  const variables = '<s:variables><s:CalculationBuilderVariable key="רמה" /></s:variables>';
  const builder = `<s:CalculationBuilder xmlns:s="kaw.suite.ui.commons" expression="3 - רמה / 2">
    ${variables}</s:CalculationBuilder>`;
  await showView(page, builder, {});

  // Sorts the texts by where they are on the screen, and finds the box of a text by its index.
  // This needs texts that differ from one another, as two equal ones would share the first box.
  const fromLeft = async (parts: Locator) => {
    const boxes = await Promise.all((await parts.all()).map((part) => boxOf(part)));
    const texts = await parts.allTextContents();
    return texts.toSorted((a, b) => boxes[texts.indexOf(a)].left - boxes[texts.indexOf(b)].left);
  };
  // Spans that hold nothing but white space are left out, so that the texts can be compared with
  // the tiles.
  const texts = lineOf(page).locator('span').filter({ hasText: /\S/ });
  expect(await fromLeft(texts)).toEqual(['3', '-', 'רמה', '/', '2']);
  expect(await fromLeft(tilesOf(page))).toEqual(['3', '-', 'רמה', '/', '2']);

  // The arrow goes from the 3 to the minus, Control and Enter select it, and Control with the
  // arrow moves it one place to the right, behind the variable.
  await tilesOf(page).first().focus();
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Control+Enter');
  await page.keyboard.press('Control+ArrowRight');
  expect(await lineOf(page).textContent()).toBe('3 רמה - / 2');
});

it('lets a finger drag a tile sideways, and scroll the page over it', async () => {
  const page = await show({ cards: ['calculation-builder'], width: 800, hasTouch: true });
  // Makes the page higher than the window, without which there would be nothing to scroll.
  await page.addStyleTag({ content: 'body { padding-bottom: 1000px }' });
  // The formula begins with a parenthesis, so "cost" is the tile at 1 and "freight" the one at 3,
  // with the plus between them.
  const [cost, freight] = await Promise.all([1, 3].map((at) => boxOf(tilesOf(page).nth(at))));
  const middle = { x: cost.x + cost.width / 2, y: cost.y + cost.height / 2 };

  // The swipe is given as a distance from its start, which here ends 8 pixels beyond the right
  // side of "freight".
  await swipe(page, middle, { x: freight.right + 8 - middle.x });
  await expect.poll(() => lineOf(page).textContent()).toMatch(/^\(\+ freight cost\)/);
  // This one goes 10 pixels sideways and 100 up, so it has to count as scrolling and leave the
  // formula as the first swipe made it.
  await swipe(page, middle, { x: 10, y: -100 });
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0);
  expect(await lineOf(page).textContent()).toMatch(/^\(\+ freight cost\)/);
});
