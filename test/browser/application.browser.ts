/** What docs/libraries.md gives for a page, as the page's user meets it. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, countSheets, holdsFocus, swipe, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

// as phones do by themselves
useGallery('--pull-to-refresh=1');

/**
 * The samples are read from the documentation and run as they stand there, so a change to one of
 * them changes what is tested here.
 */
const docs = readFileSync(join(import.meta.dirname, '../../docs/libraries.md'), 'utf8');
/**
 * Gives the code of the first fenced block in a language that contains `word`; with no word, that
 * is the first block of the language. The lazy `.*?` ends at the nearest closing fence, and the
 * flag `s` lets it cross lines. If no block fits, reading `[2]` of undefined throws while the
 * tests are being loaded.
 */
const sampleOf = (language: string, word = '') =>
  Array.from(docs.matchAll(/```(\w+)\n(.*?)```/gs)).find(
    ([, kind, text]) => kind === language && text.includes(word),
  )![2];

/**
 * Ids run from 0 to 59 and equal the place in the array, which is why the path `/orders/40` leads
 * to the order with id 40.
 */
const orders = Array.from({ length: 60 }, (_, id) => ({ id }));
const view = (content: string, attributes = '') =>
  `<mvc:View xmlns="kaw.m" xmlns:mvc="kaw.ui.core.mvc" ${attributes}>${content}</mvc:View>`;
/**
 * The name given here has to be the one that a view states as its `controllerName`.
 */
const controller = (name: string, members: string) =>
  `kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Controller) => Controller.extend('my.shop.${name}', {${members}}))`;

/**
 * Everything else is sent as plain text. The type of html names no charset, so the page has to
 * declare its own.
 */
const TYPES: Record<string, string> = { html: 'text/html', js: 'text/javascript' };
/**
 * A whole application by file name, made of samples and of the parts that they need around them.
 * Folders are left out, so two files can not share a name. In the manifest, `models` stands after
 * the spread and thus replaces any that the sample has.
 */
const FILES: Record<string, string> = {
  'shop.html': sampleOf('html'),
  'Component.js': sampleOf('js'),
  'manifest.json': JSON.stringify({
    'kaw.app': { id: 'my.shop', type: 'application' },
    'kaw.zt5': {
      ...JSON.parse(sampleOf('json')),
      models: { '': { type: 'kaw.ui.model.json.JSONModel', uri: 'orders.json' } },
    },
  }),
  'orders.json': JSON.stringify({ orders }),
  'Root.view.xml': view(
    `<l:FixFlex xmlns:l="kaw.ui.layout">
      <l:fixContent><Button text="Settings" press=".openSettings" /></l:fixContent>
      <l:flexContent><NavContainer id="pages" /></l:flexContent>
    </l:FixFlex>`,
    'height="100%" controllerName="my.shop.Root"',
  ),
  'Root.controller.js': sampleOf('js', 'my.shop.Root'),
  'Settings.fragment.xml': `<Dialog title="Settings" xmlns="kaw.m" xmlns:core="kaw.ui.core">
    <Select change=".changeLanguage">
      <core:Item key="en" text="English" /><core:Item key="de" text="Deutsch" />
    </Select>
    <Input value="{path: '/orders/0/id', type: 'kaw.ui.model.type.Integer'}" />
    <List items="{messages>/}"><StandardListItem title="{messages>message}" /></List>
  </Dialog>`,
  'List.view.xml': view(
    `<Page title="Orders"><List headerText="Open" items="{/orders}">
      <StandardListItem title="Order {id}" type="Navigation" press=".open" />
    </List></Page>`,
    'controllerName="my.shop.List"',
  ),
  'List.controller.js': controller(
    'List',
    `open(event) {
      const id = event.getSource().getBindingContext().getProperty('id');
      this.getOwnerComponent().getRouter().navTo('order', { id });
    }`,
  ),
  'Order.view.xml': view(
    `<Page title="Details of {id}" showNavButton="true" navButtonPress=".back">
      <DatePicker id="day" /><VBox height="2000px" /><Button text="Pay" />
      <shop:Stock xmlns:shop="my.shop" left="3" order=".back" />
    </Page>`,
    'controllerName="my.shop.Order"',
  ),
  'Stock.js': sampleOf('js', 'my.shop.Stock'),
  'Order.controller.js': controller(
    'Order',
    `onInit() {
      this.router = this.getOwnerComponent().getRouter();
      this.router.attachEvent('routeMatched', (event) => {
        const { id } = event.getParameter('arguments');
        if (id) this.getView().bindObject('/orders/' + id);
      });
    },
    back() { this.router.navTo('list'); }`,
  ),
};

/**
 * Starts the application in a window of a phone's size, at the list or at the address in `hash`.
 * `showPage` is needed first for the origin under which the files are then served.
 */
async function open(hash = ''): Promise<Page> {
  const page = await showPage();
  await page.setViewportSize({ width: 360, height: 640 });
  const { origin } = new URL(page.url());
  // Has to be in place before `goto`, as that already asks for `shop.html`. The pattern takes
  // `/shop.html` as well as what lies in a folder `/shop/`.
  await page.route(/\/shop[./]/, (route) => {
    // Only the last part of the path counts: `/shop/Component.js` becomes `Component.js`, whose
    // ending `js` picks the content type.
    const name = new URL(route.request().url()).pathname.split('/').at(-1)!;
    const contentType = TYPES[name.split('.').at(-1)!] ?? 'text/plain';
    // A name that is not in `FILES` is answered with 404 and never reaches the server of the
    // gallery.
    return route.fulfill(
      name in FILES ? { body: FILES[name], contentType } : { status: 404, body: '' },
    );
  });
  await page.goto(`${origin}/shop.html${hash}`);
  return page;
}

const scrolled = (page: Page) =>
  page.locator('.kawMNavItem section').evaluate((content) => content.scrollTop);

// Both ways are 300 pixels long in a window of 360 by 640: from y 150 to 450, and from x 20 to
// 320.
it.each([
  ['down at its top', { x: 180, y: 150 }, { y: 450 }],
  ['to the side', { x: 20, y: 400 }, { x: 320 }],
])('keeps what is typed when a finger pulls the page %s', async (_where, from, way) => {
  const page = await open('#orders/7');
  const day = page.locator('input');
  // The date picker of the order is bound to no model, so the text exists only in the field and
  // would be gone after loading anew.
  await day.fill('tomorrow');
  await swipe(page, from, way);
  // in which the browser would load the page anew, or go back to the one before
  await page.waitForTimeout(1000);
  expect(await day.inputValue()).toBe('tomorrow');
});

// The list has to come back with its old scroll position and with the focus on the row that was
// pressed, whichever way the user leaves the order.
it('leads back by the browser and by the page to where the user was', async () => {
  const page = await open();
  const row = page.getByText('Order 40', { exact: true });
  await row.scrollIntoViewIfNeeded();
  const before = await scrolled(page);
  // If the list had not scrolled, the comparison at the end would hold even for a page that
  // forgets its position.
  expect(before).toBeGreaterThan(0);

  // The first way takes a step back in the history, the second calls `navTo('list')`. Each ends
  // where the other can begin, so `before` holds for both rounds.
  for (const leave of [
    () => page.goBack(),
    () => page.getByRole('button', { name: 'Back' }).click(),
  ]) {
    await row.click();
    await page.getByText('Details of 40').waitFor();
    expect(new URL(page.url()).hash).toBe('#orders/40');
    // An order begins at its top although the list was scrolled. Asking repeatedly allows for the
    // time that the change of pages takes.
    await expect.poll(() => scrolled(page)).toBe(0);
    // The button stands below a box of 2000 pixels, so the order is scrolled too, and its position
    // must not end up in the list.
    await page.getByText('Pay').scrollIntoViewIfNeeded();

    await leave();
    await row.waitFor();
    await expect.poll(() => holdsFocus(page.locator('li', { has: row }))).toBe(true);
    expect(await scrolled(page)).toBe(before);
  }
});

it('has cells in the colour of a dark theme, and the letters of its scripts', async () => {
  const page = await open();
  // without the first, cells are black; without the second, "Köln" is read as "KÃ¶ln"
  const modes = await page.evaluate(() => [document.compatMode, document.characterSet]);
  // `CSS1Compat` is the mode of a page with a proper doctype. Both values depend on the html
  // sample.
  expect(modes).toEqual(['CSS1Compat', 'UTF-8']);
});

it('prints the whole list', async () => {
  const page = await open();
  // This is the last of the 60 rows, so the whole list is there before its sheets are counted.
  await page.getByText('Order 59').waitFor();
  expect(await countSheets(page)).toBeGreaterThan(1);
});

// The Back button of the page goes on to the list instead of stepping back. The history then reads
// order 7, list, order 3: two steps back lead to 7, and one forward to the list.
it('opens at the address, and goes on from there', async () => {
  const page = await open('#orders/7');
  await page.getByText('Details of 7').waitFor();
  await page.getByRole('button', { name: 'Back' }).click();
  // No row has been pressed yet, so the list itself is to get the focus, at its top.
  await expect.poll(() => holdsFocus(page.getByRole('list'))).toBe(true);
  expect(await scrolled(page)).toBe(0);
  await page.getByText('Order 3', { exact: true }).click();
  await page.getByText('Details of 3').waitFor();

  await page.goBack();
  await page.getByText('Order 3', { exact: true }).waitFor();
  await page.goBack();
  await page.getByText('Details of 7').waitFor();
  await page.goForward();
  await page.getByText('Order 3', { exact: true }).waitFor();
});

it('shows a control of the page, which tells of a press', async () => {
  const page = await open('#orders/7');
  // `left="3"` shows as three blocks. Their press raises `order`, which the view ties to `back`,
  // and so the list appears.
  await page.getByText('▮▮▮').click();
  await page.getByText('Order 3', { exact: true }).waitFor();
});

// Both orders use the same view, which is only bound to another path. The calendar is therefore
// not removed along with a page, and has to be closed when the address changes.
it('closes the calendar of an order when the browser leads back to another one', async () => {
  const page = await open('#orders/7');
  await page.getByText('Details of 7').waitFor();
  // Setting the hash adds a step to the history without passing the list, so `goBack` leads
  // straight from order 3 to order 7.
  await page.evaluate(() => {
    location.hash = 'orders/3';
  });
  await page.getByText('Details of 3').waitFor();
  await page.locator('[id$=day] .kawUiIcon').click();
  const calendar = page.locator('.kawUiCal');
  await calendar.waitFor();

  await page.goBack();
  await page.getByText('Details of 7').waitFor();
  await calendar.waitFor({ state: 'hidden' });
});

// The input is bound with an integer type, which refuses `many`. Its message goes to the
// `messages` model, and the list in the same dialog shows it.
it('tells in a dialog what could not be read, and follows another language', async () => {
  const page = await open();
  await page.getByRole('button', { name: 'Settings' }).click();
  const dialog = page.getByRole('dialog', { name: 'Settings' });
  await dialog.getByRole('textbox').fill('many');
  // Leaving the field is what makes the control take over the text, and with it the check of the
  // type.
  await page.keyboard.press('Tab');
  await dialog.getByRole('listitem').getByText('whole number').waitFor();

  await dialog.locator('.kawMSlt').click();
  await page.getByRole('option', { name: 'Deutsch' }).click();
  // A second wrong entry raises the message anew, now with the German text.
  await dialog.getByRole('textbox').fill('viele');
  await page.keyboard.press('Tab');
  await dialog.getByRole('listitem').getByText('Zahl').waitFor();
});

const DATA = {
  rows: [
    { month: 'May', orders: 5 },
    { month: 'June', orders: 7 },
  ],
};

it('shows the values of a column that the user selects', async () => {
  const page = await showPage();
  const chart = sampleOf('xml', 'id="chart"');
  const popover = '<viz:Popover xmlns:viz="kaw.viz.zt5.controls" id="details" />';
  await showView(page, `<VBox height="400px">${chart}</VBox>${popover}`, DATA);
  // The popover learns of selections only once it is connected to the chart by that chart's uid.
  // The ids carry the prefix `view--`, as both controls were made within the view.
  await page.evaluate(() => {
    const byId = (id: string): any =>
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById(`view--${id}`);
    byId('details').connect(byId('chart').getVizUid());
  });
  // The last bar belongs to the last row of `DATA`, which is June.
  await page.locator('.v-datapoint').last().click();
  await page.locator('.kawMPopover').getByText('June').waitFor();
});

it('lets the user compose a chart of the rows of a model, while new ones come', async () => {
  const page = await showPage();
  // Hands back a handle to the model that lives in the page, by which the test can add a row later
  // on.
  const model = await page.evaluateHandle(
    ([code, data]) => {
      // The element with the id `page` is where the sample puts its chart. Its height of 640
      // pixels is what the check at the end is measured against.
      document.querySelector('main')!.innerHTML = '<div id="page" style="height: 640px"></div>';
      const JSONModel = kaw.ui.requireSync('kaw/ui/model/json/JSONModel');
      const rows = new JSONModel(data);
      // Runs the sample as the body of a function, so `model` in it is the parameter and no global
      // is needed.
      new Function('model', code)(rows);
      return rows;
    },
    [sampleOf('js', 'VizContainer'), DATA] as const,
  );
  const chart = page.locator('.viz-controls-chart-layer');
  const countBars = () => chart.locator('.v-datapoint').count();
  await expect.poll(countBars).toBe(2);

  await page.getByRole('button', { name: 'Edit Title' }).dblclick();
  await page.keyboard.type('Spring ');
  // The third row arrives in the middle of typing. If drawing the chart anew closed the editor or
  // reset its text, `Spring 2026` would never appear.
  await model.evaluate((rows) => rows.setProperty('/rows/2', { month: 'July', orders: 6 }));
  await expect.poll(countBars).toBe(3);
  await page.keyboard.type('2026');
  await page.keyboard.press('Tab');
  await chart.getByText('Spring 2026').waitFor();

  await page.getByRole('button', { name: 'Add: Animation' }).click();
  await page.getByRole('menuitem', { name: 'Month' }).click();
  // the player leaves the chart its place
  await page.getByRole('button', { name: 'Play' }).click();
  const { height } = await boxOf(page.locator('.viz-controls-frame-chart'));
  expect(height).toBeGreaterThan(500);
});

// `Add` lies 900 pixels down in an area 400 pixels high. It is to get the focus when `Edit`
// vanishes, but without the area scrolling to it.
it('stays where it is when the button that has the focus goes away', async () => {
  const page = await showPage();
  const far = '<VBox height="900px" /><Button text="Add" />';
  await showView(
    page,
    `<ScrollContainer vertical="true" height="400px">${far}</ScrollContainer>
    <Button text="Edit" visible="{/shown}" />`,
    { shown: true },
  );
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.evaluate(() => {
    const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
    // Hides the button through its binding while it has the focus from the click before.
    (view.getModel() as JSONModel).setProperty('/shown', false);
  });
  await expect.poll(() => holdsFocus(page.getByRole('button', { name: 'Add' }))).toBe(true);
  expect(await page.locator('.kawMScrollCont').evaluate((area) => area.scrollTop)).toBe(0);
});
