/*
 * Drives the card for composing charts by mouse, finger and keyboard, and checks what ends up on
 * its shelves and in its chart. Each test opens the card anew with `show`, so none depends on what
 * another has left. `fieldsOf` reads the shelves as lists of texts, by which most moves of a field
 * are judged. `fingerOn` has the same methods as the mouse of a page, so one test can serve both.
 * As shelves and chart are drawn asynchronously, results are mostly polled for, and elements are
 * sought anew instead of being kept.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, holdsFocus, show, useGallery } from './gallery.ts';

/**
 * Other class names are built by adding to this one, such as `-card`, `-view` and `-item-list`.
 */
const SHELF = '.viz-controls-common-feeding';

useGallery();

/**
 * Finds the card of a field by its title, on whichever shelf it stands, so it still works after
 * the field has moved.
 */
const cardOf = (page: Page, field: string) => page.locator(`${SHELF}-card[title="${field}"]`);

/** What stands on each shelf below its title. */
function fieldsOf(page: Page): Promise<string[][]> {
  // The order of the shelves is that of the document. Tests compare whole lists, so a field that
  // is left behind or doubled is noticed too.
  return page.locator(`${SHELF}-view`).evaluateAll((shelves) =>
    shelves.map((shelf) => {
      // The space at the end of the pattern wants `feeding-card` to be a whole class name with
      // another one after it. Parts of a card, with longer names, are thus not counted.
      const cards = [...shelf.querySelectorAll<HTMLElement>('[class*="feeding-card "]')];
      // The title of the shelf comes first and its fields follow, as in `['Y-Axis', 'Revenue']`.
      // An empty shelf gives its title alone.
      return [shelf.querySelector('[class$=title]')!.textContent, ...cards.map((one) => one.title)];
    }),
  );
}

/** A finger that is used as the page's mouse is; it is on the screen from `down` to `up`. */
async function fingerOn(page: Page): Promise<Pick<Page['mouse'], 'move' | 'down' | 'up'>> {
  // Touches are sent by the protocol of Chromium, since Playwright's own touchscreen can only tap.
  const touch = await page.context().newCDPSession(page);
  // Remembers where the finger is, because `down` is given no place and starts at that of the last
  // `move`.
  let place = { x: 0, y: 0 };
  let isDown = false;
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: (typeof place)[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints });

  return {
    async move(x, y, { steps = 1 } = {}) {
      const from = place;
      place = { x, y };
      // Without a touch the loop does not run: a finger above the screen changes its place, but
      // the page hears nothing.
      for (let step = 1; isDown && step <= steps; step += 1) {
        // Divides the way evenly: from 0 to 40 in two steps, the finger is reported at 20 and at
        // 40.
        const part = step / steps;
        await send('touchMove', {
          x: from.x + (x - from.x) * part,
          y: from.y + (y - from.y) * part,
        });
      }
    },
    async down() {
      // Set before the touch is sent, so that every later `move` is told to the page.
      isDown = true;
      await send('touchStart', place);
    },
    async up() {
      isDown = false;
      // The end of a touch is sent without points, as the protocol demands.
      await send('touchEnd');
    },
  };
}

it.each([1, 0.8])(
  'moves a field from its shelf to the part of the chart on which it is dropped, zoomed %d times',
  async (zoom) => {
    // At a zoom of 0.8 the window is 1040 pixels wide, which again leaves room for 1300 pixels of
    // content. The card has the same layout in both cases, and only the conversion of coordinates
    // differs.
    const page = await show({ cards: ['authoring'], width: 1300 * zoom });
    await page.evaluate((factor) => {
      document.body.style.zoom = String(factor);
    }, zoom);
    // Presses a little inside the card, moves in small steps until the drag has begun, and only
    // then looks for the part to drop on.
    const drag = async (field: string, zone: RegExp) => {
      const card = await boxOf(cardOf(page, field));
      await page.mouse.move(card.x + 9, card.y + 9);
      await page.mouse.down();
      await page.mouse.move(card.x + 40, card.y + 40, { steps: 3 });
      // The parts show only during a drag, so their places can not be measured before it.
      const names = page.locator('.viz-controls-chart-drop-zone');
      const { x, y, width, height } = await boxOf(names.filter({ hasText: zone }));
      await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 });
      await page.mouse.up();
    };

    await drag('Country', /^Color$/);
    await expect
      .poll(() => fieldsOf(page))
      .toEqual([['Y-Axis', 'Revenue'], ['X-Axis'], ['Color', 'Country'], ['Animation']]);
    const movedBack = [['Y-Axis', 'Revenue'], ['X-Axis', 'Country'], ['Color'], ['Animation']];
    await drag('Country', /^X-Axis$/);
    await expect.poll(() => fieldsOf(page)).toEqual(movedBack);
    // Dropping a field on the part where it already is must change nothing.
    await drag('Country', /^X-Axis$/);
    expect(await fieldsOf(page)).toEqual(movedBack);
    // what the chart refuses flies back, and can be dragged meanwhile
    await drag('Revenue', /^X-Axis$/);
    // Starts at once, while the refused card may still be on its way back from the drag before.
    await drag('Revenue', /^X-Axis$/);
    expect(await fieldsOf(page)).toEqual(movedBack);
  },
);

// All events are sent from one task of the page, so no timer that a drag has set can run before
// the next drag begins.
it('shows the parts of the chart to a drag that begins before a busy page has ended the last one', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const parts = await page.evaluate(async (shelf) => {
    const send = (target: Element, type: string, place = 0) =>
      target.dispatchEvent(
        new MouseEvent(type, { bubbles: true, buttons: 1, clientX: place, clientY: place }),
      );
    for (const card of document.querySelectorAll(`${shelf}-card`)) {
      // Ends the drag of the card before. After the last card no such event follows, so that one
      // drag is still going on when the parts are counted.
      send(document.body, 'mouseup');
      send(card, 'mousedown');
      send(document.body, 'mousemove', 10);
      send(document.body, 'mousemove', 20);
    }
    // Gives the timers of the ended drags time to run. If one of them cleared away the parts of
    // the current drag, none would be left to count.
    await new Promise((resolve) => setTimeout(resolve, 100));
    return document.querySelectorAll('.viz-controls-chart-drop-zone').length;
  }, SHELF);
  expect(parts).toBeGreaterThan(0);
});

it.each(['mouse', 'finger'])(
  'gives the chart a field whose shelf is drawn anew while a %s drags it',
  async (pointer) => {
    const page = await show({ cards: ['authoring'], width: 1300 });
    const card = cardOf(page, 'Country');
    const { x, y } = await boxOf(card);
    // Both offer `move`, `down` and `up`, so the steps below are the same for either.
    const drag = await (pointer === 'mouse' ? page.mouse : fingerOn(page));
    await drag.move(x + 9, y + 9);
    await drag.down();
    await drag.move(x + 40, y + 40, { steps: 3 });

    // A handle stays with this very element, while the locator would find its successor. Only thus
    // can the test see that the card was taken out of the document.
    const dragged = await card.elementHandle();
    // The event is sent directly to the element because the pointer is busy: a real click would
    // move the mouse and let go of the field.
    await page.locator('.viz-controls-switchbar-switcher').first().dispatchEvent('click');
    await page.getByRole('menuitem', { name: 'Bar Chart', exact: true }).dispatchEvent('click');
    // Makes sure that the shelf has been drawn anew before the drop, as the case would otherwise
    // not be tested.
    await expect.poll(() => dragged!.evaluate(({ isConnected }) => isConnected)).toBe(false);

    const part = page.locator('.viz-controls-chart-drop-zone').filter({ hasText: /^Color$/ });
    const { left, top, width, height } = await boxOf(part);
    await drag.move(left + width / 2, top + height / 2, { steps: 5 });
    await drag.up();
    // A bar chart has its measure on the X-axis, so Revenue has changed shelves, and the Y-axis is
    // empty because Country went to Color.
    await expect
      .poll(() => fieldsOf(page))
      .toEqual([['X-Axis', 'Revenue'], ['Y-Axis'], ['Color', 'Country'], ['Animation']]);
  },
);

it('offers fields and chart types within the window of a phone', async () => {
  const page = await show({ cards: ['authoring'], width: 390 });
  for (const opener of ['[aria-label="Add: Color"]', '.viz-controls-switchbar-switcher']) {
    await page.locator(opener).first().click();
    // The first entry stands for its whole list: none of it may lie left of 0 or right of 390, the
    // width of the window.
    const { left, right } = await boxOf(page.getByRole('menuitem').first());
    expect([left >= 0, right <= 390]).toEqual([true, true]);
    await page.keyboard.press('Escape');
  }
});

it('lets nobody select the placeholders of a chart that lacks something', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const bar = page.locator('.viz-controls-chart-layer .v-datapoint').first();
  const filter = page.getByText('Exclude', { exact: true });
  // Shows first that a real bar can be selected and brings up the filter. Otherwise its absence at
  // the end would prove nothing.
  await bar.click();
  await filter.waitFor();

  await page.getByRole('button', { name: 'Remove: Revenue' }).click();
  await page.getByText('Add a measure to see the chart').waitFor();
  await filter.waitFor({ state: 'hidden' });
  // The locator is evaluated anew, and now finds a placeholder in place of the bar.
  const { x, y } = await boxOf(bar);
  // Clicks at a point of the window, whatever lies there. A click by locator would wait until the
  // element can take it.
  await page.mouse.click(x + 5, y + 5);
  expect(await filter.isVisible()).toBe(false);
});

it('lets a finger move a field to another shelf, and off the shelves', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const finger = await fingerOn(page);
  const drag = async (field: string, to: { x: number; y: number }) => {
    const { x, y } = await boxOf(cardOf(page, field));
    await finger.move(x + 9, y + 9);
    await finger.down();
    await finger.move(to.x, to.y, { steps: 2 });
    await finger.up();
  };

  // Counting from zero, this is the third shelf, Color.
  const color = await boxOf(page.locator(`${SHELF}-item-list`).nth(2));
  await drag('Country', { x: color.x + 9, y: color.y + 9 });
  await expect
    .poll(() => fieldsOf(page))
    .toEqual([['Y-Axis', 'Revenue'], ['X-Axis'], ['Color', 'Country'], ['Animation']]);
  // 300 pixels below the list there is no shelf. The field is then taken away altogether, and does
  // not return to where it was.
  await drag('Country', { x: color.x, y: color.y + 300 });
  await expect
    .poll(() => fieldsOf(page))
    .toEqual([['Y-Axis', 'Revenue'], ['X-Axis'], ['Color'], ['Animation']]);
});

// With 0 the axis is only pressed; with 4 it is also pulled a little, as by an unsteady hand.
// Neither may cost the next chart any of its labels.
it.each([0, 4])(
  'names all bars after the axis was pressed and moved by %d pixels',
  async (move) => {
    const page = await show({ cards: ['authoring'], width: 1300 });
    const { left, top } = await boxOf(page.locator('[class$=axissplitter-axis]').first());
    await page.mouse.move(left + 30, top + 3);
    await page.mouse.down();
    await page.mouse.move(left + 30, top + 3 + move);
    await page.mouse.up();

    await page.locator('.viz-controls-switchbar-switcher').first().click();
    await page.getByRole('menuitem', { name: 'Bar Chart', exact: true }).click();
    const labels = page.locator('.viz-controls-chart-layer .v-m-yAxis text');
    // All three names are compared, so a label that is left out for want of room fails the test.
    await expect.poll(() => labels.allTextContents()).toEqual(['France', 'Italy', 'Spain']);
  },
);

it('draws a chart for each row and column of a trellis', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const pick = async (opener: string, name: string) => {
    await page.locator(opener).first().click();
    await page.getByRole('menuitem', { name, exact: true }).click();
  };
  // This type of chart has two value axes, so each cell of the trellis has more to draw than a
  // plain column chart.
  await pick('.viz-controls-switchbar-switcher', 'Column Chart with Two Y-Axes');
  await page.getByRole('button', { name: 'Remove: Country' }).click();
  await page.getByText('Trellis', { exact: true }).click();
  await pick('[aria-label="Add: Trellis Rows"]', 'Country');
  await pick('[aria-label="Add: Trellis Columns"]', 'Year');

  // The child selectors count only the groups directly in a plot, and not those nested within each
  // chart.
  const charts = page.locator('.viz-controls-chart-layer .v-m-main > .v-m-plot > g');
  // Three countries make the rows and three years the columns: 3 × 3 = 9.
  await expect.poll(() => charts.count()).toBe(9);
});

it('plays the chart through the members of a field, with data that its host gives', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  // Animation is the last shelf, and its first button opens the list of fields.
  await page.locator(`${SHELF}-view`).last().getByRole('button').first().click();
  await page.getByText('Year', { exact: true }).last().click();

  const player = page.locator('[class$=playcontrol]');
  // The player begins at the first year, and reaches 2026 only if the button really sets it going.
  await player.getByRole('slider', { name: 'Year: 2024' }).waitFor();
  await player.locator('button').click();
  await player.getByRole('slider', { name: 'Year: 2026' }).waitFor();

  await page.locator('.viz-controls-switchbar-switcher').first().click();
  await page.getByRole('menuitem', { name: 'Stacked Column Chart', exact: true }).click();
  // After a change of type the player stands at its first year again, although it had reached the
  // last one.
  await player.getByRole('slider', { name: 'Year: 2024' }).waitFor();
  await page.getByText('Stacked Column Chart', { exact: true }).waitFor();
});

it('keeps the Tab key in what lies over the page, and gives the focus back', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const isIn = (selector: string) => holdsFocus(page.locator(selector));
  const press = async (key: string, times: number) => {
    for (let count = 0; count < times; count++) {
      await page.keyboard.press(key);
    }
  };

  const fullScreen = page.getByRole('button', { name: 'Full Screen' });
  // `press` on a locator focuses the element first, so the frame opens from the button as it does
  // for a user of the keyboard.
  await fullScreen.press('Enter');
  // The focus must still be in the frame after five steps, and not in the page beneath it.
  await press('Tab', 5);
  expect(await isIn('.viz-controls-frame-frame')).toBe(true);
  await page.getByRole('button', { name: 'Exit Full Screen' }).press('Enter');

  await page.getByRole('button', { name: 'X Axis' }).press('Enter');
  const color = page.getByRole('button', { name: /^Color: #/ });
  await color.press('Enter');
  await press('Tab', 3);
  const colors = page.getByRole('dialog', { name: /Color/ });
  expect(await holdsFocus(colors)).toBe(true);
  // Escape is to close only the colours. The button that opened them has to be there still, and to
  // have the focus again.
  await press('Escape', 1);
  expect([await colors.count(), await holdsFocus(color)]).toEqual([0, true]);
});

it('can be used by keyboard alone', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const press = async (...keys: string[]) => {
    for (const key of keys) {
      await page.keyboard.press(key);
    }
  };
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'));
  // Presses Tab until the element with this label has the focus, and not at all if it has it
  // already. After 30 steps it gives up, and the expectation tells where the focus is instead.
  const tabTo = async (name: string) => {
    for (let step = 0; step < 30 && (await focused()) !== name; step++) {
      await press('Tab');
    }
    expect(await focused()).toBe(name);
  };

  await tabTo('Add: Color');
  await press('Enter', 'ArrowDown', 'ArrowDown');
  // Reads what has the focus as a screen reader is told of it, so the entry must be named and have
  // the right role, and not merely look chosen.
  expect(await page.locator(':focus').ariaSnapshot()).toBe('- menuitem "Year"');
  await press('Enter');
  await expect.poll(() => fieldsOf(page)).toContainEqual(['Color', 'Year']);
  expect(await focused()).toBe('Add: Color');
  // One step back from the button to add lies the one that removes Year. That button vanishes with
  // its field, so the focus has to move on to a neighbour.
  await press('Shift+Tab', 'Enter');
  await expect.poll(() => fieldsOf(page)).toContainEqual(['Color']);
  expect(await focused()).toBe('Add: Color');

  // an open list ends, and has no more keys
  await press('Enter', 'Shift+Tab');
  await expect.poll(() => page.getByRole('menu').count()).toBe(0);

  await tabTo('Edit Title');
  // The first Enter opens the editor, the letters replace the title, and the last Enter takes it
  // over. The pattern below allows for no remains of the old title.
  await press('Enter', 'M', 'y', 'Enter');
  await page.locator('.v-m-title', { hasText: /^My$/ }).waitFor();
  expect(await focused()).toBe('Edit Title');

  await press('Shift+Tab');
  expect(await focused()).toBe('Settings');
  await press('Enter', 'ArrowDown');
  const entry = page.locator('.viz-controls-contextmenu-MnuItm:focus');
  // The tick is part of the name, and the state is told besides, as a screen reader relies on the
  // state.
  expect(await entry.ariaSnapshot()).toBe('- menuitemcheckbox "✓ Title" [checked]');
  await press('Escape');
  expect([await entry.count(), await focused()]).toEqual([0, 'Settings']);

  // Focused directly and not by Tab, since the test is here about the keys within the list.
  await page.locator('.viz-controls-switchbar-switcher').first().focus();
  await press('Enter', 'ArrowDown', 'Enter');
  // Any other type will do: what matters is that the arrow and Enter chose an entry.
  await expect
    .poll(() => page.locator('.viz-controls-builder-header').textContent())
    .not.toBe('Column Chart');
});

// Two separate kinds of menu are filled with the same entries, so that one sequence of keys can be
// expected of both.
it.each(['PopUpMenu', 'Menu'])('walks by arrows through a %s and those within it', async (kind) => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  await page.evaluate((name) => {
    const opener = document.body.appendChild(document.createElement('button'));
    // The title of the document keeps the choice, where the test can read it after the menu has
    // gone.
    const choose = (text: string) => {
      document.title = text;
    };
    // The menu has to know where the focus came from, as the end of the test expects it back on
    // this button.
    opener.focus();

    if (name === 'Menu') {
      const Menu = kaw.ui.requireSync('kaw/viz/controls/contextmenu/views/Menu');
      const item = (text: string) => ({ text, click: () => choose(text) });
      const submenu = [item('Name'), item('Value')];
      new Menu([item('Copy'), { text: 'Sort', submenu }]).show({ left: 9, top: 9 });
      return;
    }
    const [PopUpMenu, MenuGroup, MenuItem] = (['PopUpMenu', 'MenuGroup', 'MenuItem'] as const).map(
      (part) => kaw.ui.requireSync(`kaw/viz/controls/common/views/menu/${part}`),
    ) as any[];
    // The text is also given as the id, which is what the listener below passes on to `choose`.
    const item = (text: string, groups?: object[]) => new MenuItem(text, text, groups);
    const inner = new MenuGroup([item('Name'), item('Value')]);
    const menu = new PopUpMenu(document.createElement('div'), [
      new MenuGroup([item('Copy'), item('Sort', [inner])]),
    ]);
    menu.addEventListener('itemSelected', ({ data }: any) => choose(data.selectedItem.id()));
    menu.open(kaw.ui.requireSync('kaw/ui/dom/jQuery')(opener), 'up');
  }, kind);
  // Presses the keys in turn and gives the text of what then has the focus. With no entry focused,
  // the button without a text gives an empty string.
  const focused = async (...keys: string[]) => {
    for (const key of keys) {
      await page.keyboard.press(key);
    }
    return page.evaluate(() => document.activeElement!.textContent);
  };

  expect(await focused('ArrowDown', 'ArrowDown')).toBe('Sort');
  expect(await page.locator(':focus').ariaSnapshot()).toBe('- menuitem "Sort ▸"');
  expect(await focused('ArrowRight')).toBe('Name');
  expect(await focused('ArrowLeft')).toBe('Sort');
  // Enter opens the inner menu just as the right arrow does. It starts at Name, so one step down
  // leads to Value.
  expect(await focused('Enter', 'ArrowDown')).toBe('Value');
  // Escape closes only the inner menu, and the outer one goes on from Sort.
  expect(await focused('Escape')).toBe('Sort');
  expect(await focused('ArrowRight', 'ArrowDown', 'Enter')).toBe('');
  // An empty text could also come from another element. The tag shows that the focus is on a
  // button, and the title that Value was really chosen.
  expect(await page.evaluate(() => [document.title, document.activeElement!.tagName])).toEqual([
    'Value',
    'BUTTON',
  ]);
});

it('writes numbers as its user does', async () => {
  // The language is set by the address, so the test does not depend on that of the machine.
  const query = { 'kaw-ui-language': 'de' };
  const page = await show({ cards: ['authoring'], width: 1300, query });
  for (const [shelf, field] of [
    ['Y-Axis', 'Profit'],
    ['X-Axis', 'Year'],
  ]) {
    await page.getByRole('button', { name: `Add: ${shelf}` }).click();
    await page.locator('.viz-controls-common-feedlist-li', { hasText: field }).click();
  }
  await page.getByRole('checkbox', { name: 'Show data labels' }).click();
  // With German settings the decimal sign is a comma: 13.5 has to be written as 13,5.
  await page.locator('.viz-controls-chart-layer').getByText('13,5', { exact: true }).waitFor();
});
