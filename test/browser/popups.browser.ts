/** Popups stand where people look, on pages that are scrolled, scaled or narrow. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { SearchField } from '../../src/kaw/m/SearchField.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, countSheets, HEIGHT, holdsFocus, show, useGallery } from './gallery.ts';
import { dataOf, openById, showPage, showView } from './view.ts';

useGallery();

/**
 * The test of the moved dialog sets no size at first and still expects the right edge here, so
 * this has to equal the width of the window that showPage opens.
 */
const WIDTH = 800;
/**
 * An Android user agent without the word "Mobile", which is how browsers on tablets differ from
 * those on phones. The phone test further down has that word in its own string.
 */
const TABLET = 'Mozilla/5.0 (Linux; Android 15; Tablet) AppleWebKit/537.36 Chrome/140.0';

/** Puts the view that is shown far down a long page, and scrolls there. */
async function scrollDown(page: Page): Promise<number> {
  // The position is read back and returned rather than taken to be 900, as the browser may clamp
  // or round it. Callers compare later positions with this value.
  return page.evaluate(() => {
    // The 1000 pixels above and 2000 below leave room to scroll both ways, so that an opener can
    // be brought close to either edge of the window and then be wheeled out of it.
    document.querySelector('main')!.style.cssText = 'columns: auto; padding: 1000px 0 2000px';
    scrollTo(0, 900);
    return scrollY;
  });
}

/** A first turn of the wheel may come while the dialog still takes its size. */
async function scrollToEnd(page: Page): Promise<void> {
  // The wheel acts on whatever lies under the pointer, so the pointer has to rest on a row first.
  // The exact match keeps a title such as "Rows" from being taken for a row.
  await page.getByRole('dialog').getByText('Row', { exact: true }).first().hover();
  // Each poll turns the wheel again before it looks. A turn that came too early, or whose
  // scrolling has not yet been drawn, only costs another round, and turning on at the end of the
  // list does no harm.
  const turn = async () => {
    await page.mouse.wheel(0, 9000);
    return liesOpen(page.getByText('The end'));
  };
  await expect.poll(turn).toBe(true);
}

/**
 * Presses at the centre of the element and lets go at that point plus the offset, in window
 * pixels. A box at 100, 50 that is 40 wide and 20 high, dragged by [200, 300], goes from 120, 60
 * to 320, 360.
 */
async function drag(page: Page, from: Locator, [right, down]: [number, number]): Promise<void> {
  const { x, y, width, height } = await boxOf(from);
  const [startX, startY] = [x + width / 2, y + height / 2];
  await page.mouse.move(startX, startY);
  await page.mouse.down();
  // The way is split into four moves, so that the page sees a drag under way and not a single
  // jump.
  await page.mouse.move(startX + right, startY + down, { steps: 4 });
  await page.mouse.up();
}

/** How far an element reaches out of the window. */
async function reachOut(page: Page, element: Locator): Promise<number> {
  const { left, top, right, bottom } = await boxOf(element);
  const { width, height } = page.viewportSize()!;
  // The largest overhang of the four sides counts, and the 0 stands for an element that lies
  // wholly inside. In a window 800 wide, a right edge at 820 gives 20, and a left edge at -5 gives
  // 5.
  return Math.max(0, -left, -top, right - width, bottom - height);
}

/**
 * Two tests run once for each of these. The width is also what the dialog test takes the expected
 * middle from, so it has to be the real width of the window.
 */
const PAGES = [
  { name: 'a scrolled page', width: WIDTH },
  { name: 'a page of 360 pixels', width: 360 },
  { name: 'a page that is zoomed in', width: WIDTH, style: 'html { zoom: 1.5 }' },
  { name: 'a page that is zoomed out', width: WIDTH, style: 'html { zoom: 0.8 }' },
  { name: 'a page whose body is scaled', width: WIDTH, style: 'body { transform: scale(0.8) }' },
];

async function showPageOf({
  width,
  style = 'html { zoom: 1 }',
}: (typeof PAGES)[number]): Promise<Page> {
  // Size and style are set before the caller shows its view, so that popups are measured on the
  // finished page. A kind without a style gets a zoom of 1, which changes nothing.
  const page = await showPage();
  await page.setViewportSize({ width, height: HEIGHT });
  await page.addStyleTag({ content: style });
  return page;
}

it.each(PAGES)('opens popups at their opener, and closes them with it, on $name', async (kind) => {
  const page = await showPageOf(kind);
  // One locator serves all three openers, whichever of the two classes their popup has. Filtering
  // by visibility lets a wait for "hidden" succeed even if a closed popup stays in the document.
  const popup = page.locator('.kawMPopover, .kawUiMnu').filter({ visible: true });
  await showView(
    page,
    `<Select id="select"><core:Item text="One" /></Select>
    <DatePicker id="date" width="9rem" />
    <MenuButton id="menu" text="More"><menu><Menu><MenuItem text="Print" /></Menu></menu></MenuButton>`,
    {},
  );
  await scrollDown(page);

  // Every opener is tried twice: 20 pixels below the top of the window, where the room is below
  // it, and 100 pixels above the bottom, where it is above. flatMap removes one level only, so the
  // pairs of id and place stay whole, for six rounds in all.
  for (const [id, place] of ['select', 'date', 'menu'].flatMap(
    (each) =>
      [
        [each, 20],
        [each, HEIGHT - 100],
      ] as const,
  )) {
    const opener = page.locator(`#view--${id}`);
    const top = (await boxOf(opener)).top;
    // Scrolling by the difference brings the opener to its place: with its top at 500 and a place
    // of 20, the page moves by 480. A negative difference scrolls back up, as the round before has
    // left the opener above the window.
    await page.evaluate((distance) => scrollBy(0, distance), top - place);
    await (id === 'date' ? opener.locator('.kawUiIcon') : opener).click();
    await popup.waitFor();
    // The popup may still be moving when it becomes visible, so the upper bound is polled. Once it
    // holds, the next line can check at once that the popup covers no more than a sliver of its
    // opener.
    await expect
      .poll(() => gapBetween(popup, opener), { message: `${id} at ${place}` })
      .toBeLessThan(12);
    expect(await gapBetween(popup, opener)).toBeGreaterThan(-3);
    expect(await reachOut(page, popup)).toBe(0);

    // The pointer goes to the left edge first, so that the wheel moves the page and not a list
    // inside the popup.
    await page.mouse.move(5, HEIGHT / 2);
    // Going 200 pixels beyond its place takes the opener out at the top: from 20 the page scrolls
    // by 220, which puts the top at -200.
    await page.mouse.wheel(0, place + 200);
    await popup.waitFor({ state: 'hidden' });
    await expect.poll(() => holdsFocus(opener), { message: `focus of ${id}` }).toBe(true);
    // Checked after the focus has come back, since focusing an element can scroll it into view.
    // The page must stay where the user has scrolled it.
    expect((await boxOf(opener)).bottom).toBeLessThan(0);
  }
});

/** Above or below; negative where one covers the other. */
async function gapBetween(one: Locator, other: Locator): Promise<number> {
  // Only one of the two differences can be positive. With the popup from 60 to 200 and the opener
  // from 20 to 50, they are 10 and -180, so the gap is 10. Where the boxes overlap, both are
  // negative.
  const [first, second] = [await boxOf(one), await boxOf(other)];
  return Math.max(first.top - second.bottom, second.top - first.bottom);
}

const DIALOG = `<Text text="A page" />
  <Dialog id="dialog" title="Notes" draggable="true" resizable="true">
    <Text text="Nothing yet" /><endButton><Button text="Close" /></endButton>
  </Dialog>`;

it.each(PAGES)(
  'opens a dialog in the middle of the window, and leaves the page behind it where it is, on $name',
  async (kind) => {
    const page = await showPageOf(kind);
    const dialog = page.getByRole('dialog');
    await showView(page, DIALOG, {});
    // Taken before the dialog opens, as the value that the page has to show again after it has
    // closed.
    const scrolled = await scrollDown(page);

    await openById(page, 'dialog');
    await expect.poll(() => holdsFocus(dialog)).toBe(true);
    const { x, y, width, height } = await boxOf(dialog);
    // Compared by centres, so the size of the dialog does not matter. Up to 2 pixels are allowed
    // for rounding on zoomed and scaled pages.
    expect(Math.abs(x + width / 2 - kind.width / 2)).toBeLessThan(2);
    expect(Math.abs(y + height / 2 - HEIGHT / 2)).toBeLessThan(2);

    // The wheel is turned near the corner of the window and then over the dialog itself, since
    // scrolling could reach the page by either way.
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

    // The page has to scroll again once the dialog is gone. Without this step, a page that stays
    // locked for good would pass as well.
    await page.mouse.wheel(0, 300);
    await expect.poll(() => page.evaluate(() => scrollY)).toBe(scrolled + 300);
  },
);

it('keeps a dialog that was moved and enlarged within a window that becomes smaller', async () => {
  const page = await showPage();
  const dialog = page.getByRole('dialog');
  await showView(page, DIALOG, {});
  await openById(page, 'dialog');
  await dialog.waitFor();
  const { width } = await boxOf(dialog);

  // The handle is dragged before the dialog is moved, while there is still room to its right. The
  // width must then grow by exactly the 200 pixels of the drag.
  await drag(page, page.locator('#view--dialog-resizeHandle'), [200, 300]);
  // The title is what the dialog is dragged by. 500 pixels would carry it past the edge, so its
  // right side has to stop at the width of the window.
  await drag(page, dialog.getByText('Notes'), [500, 500]);
  expect((await boxOf(dialog)).width).toBe(width + 200);
  expect((await boxOf(dialog)).right).toBe(WIDTH);

  await page.setViewportSize({ width: 360, height: 400 });
  await expect.poll(() => reachOut(page, dialog)).toBe(0);
  await page.setViewportSize({ width: WIDTH, height: HEIGHT });
  // After the window has grown again, the dialog has to be back at the right edge, where the user
  // had put it, and not where the small window had pushed it.
  await expect.poll(async () => (await boxOf(dialog)).right).toBe(WIDTH);
});

/** Long enough to fill the window. */
const NAMES = Array.from({ length: 60 }, (_, index) => `${index < 50 ? 'Apple' : 'Pear'} ${index}`);
/**
 * "Apple 0" to "Apple 49" and "Pear 50" to "Pear 59": fifty names begin with A and ten with P. The
 * suggestion test counts on this split.
 */
const ITEMS = NAMES.map((name) => `<core:Item text="${name}" />`).join('');

it.each([
  {
    name: 'Input',
    settings: 'showSuggestion="true"',
    items: `<suggestionItems>${ITEMS}</suggestionItems>`,
  },
  { name: 'ComboBox', settings: '', items: ITEMS },
])(
  'shows as much of a popup with suggestions as there are: $name',
  async ({ name, settings, items }) => {
    const page = await showPage();
    const popup = page.locator('.kawMPopover');
    const heightOf = async () => (await boxOf(popup)).height;
    await showView(page, `<${name} id="field" ${settings}>${items}</${name}>`, {});

    await page.locator('#view--field-inner').click();
    // Begins with the letter of the ten pears, so that the popup first opens with a short list.
    // The "a" that then replaces the selected text must make the open popup grow for the fifty
    // apples.
    await page.keyboard.type('p');
    await popup.waitFor();
    await page.keyboard.press('Control+A');
    await page.keyboard.type('a');
    await expect.poll(heightOf).toBeGreaterThan(HEIGHT / 2);
    // Completes the text to "apple 7". The apples end at 49, so there is no "Apple 70", and a
    // single name is left. The popup has to shrink to about one row.
    await page.keyboard.type('pple 7');
    await expect.poll(heightOf).toBeLessThan(60);
  },
);

it('shows the search field of a selection dialog, and the first row below it', async () => {
  const page = await showPage();
  const rows = NAMES.map((name) => `<StandardListItem title="${name}" />`).join('');
  await showView(
    page,
    `<Text text="A page" /><SelectDialog id="dialog">${rows}</SelectDialog>`,
    {},
  );
  await openById(page, 'dialog');

  const search = page.getByRole('searchbox');
  const first = page.getByText('Apple 0', { exact: true });
  await expect.poll(() => liesOpen(search)).toBe(true);
  await expect.poll(() => liesOpen(first)).toBe(true);
  await page.mouse.wheel(0, 300);
  expect(await liesOpen(search)).toBe(true);
});

it('begins a dialog at its top, however long the list is that gets the focus', async () => {
  const page = await showPage();
  const rows = NAMES.map((name) => `<StandardListItem title="${name}" />`).join('');
  const content = `<Text text="Read me" /><List headerText="Fruit">${rows}</List>`;
  await showView(page, `<Text text="A page" /><Dialog id="dialog">${content}</Dialog>`, {});
  await openById(page, 'dialog');

  // The focus is awaited first, because it is the moment at which a browser may scroll the list
  // into view and push the text above it out of sight.
  await expect.poll(() => holdsFocus(page.getByRole('list'))).toBe(true);
  expect(await liesOpen(page.getByText('Read me'))).toBe(true);
});

it('keeps all of a dialog in sight when its bars show only after it has opened', async () => {
  const page = await showPage();
  const rows = NAMES.map((name) => `<StandardListItem title="${name}" />`).join('');
  const content = `<CheckBox id="edits" selected="{/edits}" text="Edit" /><List>${rows}</List>
    <subHeader><Toolbar visible="{/edits}"><SearchField /></Toolbar></subHeader>
    <footer><Toolbar visible="{/edits}"><Button text="Save" /></Toolbar></footer>`;
  // Both bars are hidden while the dialog takes its first size. The tick sets /edits through the
  // binding, and header and footer then claim their room at the same time.
  const data = { edits: false };
  await showView(page, `<Text text="A page" /><Dialog id="dialog">${content}</Dialog>`, data);
  await openById(page, 'dialog');

  await page.locator('#view--edits').click();
  await page.getByRole('searchbox').waitFor();
  // The check box is the first thing in the content, so it would be the first to slip under the
  // new bar above. The button in the footer would be the first to fall out of the window below.
  await expect.poll(() => liesOpen(page.locator('#view--edits'))).toBe(true);
  await expect.poll(() => liesOpen(page.getByRole('button', { name: 'Save' }))).toBe(true);
});

it.each(['Bottom', 'PreferredBottomOrFlip'])(
  'keeps a long popover in sight when the first tick shows its buttons, with the placement %s',
  async (placement) => {
    const page = await showPage();
    const rows = NAMES.map((name) => `<StandardListItem title="${name}" />`).join('');
    const content = `<CheckBox id="first" selected="{/picked}" text="First" /><List>${rows}</List>
      <footer><Toolbar visible="{/picked}"><Button text="Invite" /></Toolbar></footer>`;
    const popover = `<Popover id="popover" placement="${placement}">${content}</Popover>`;
    // The list is too long for the window, so the popover already fills its room when the tick
    // brings the footer. The button then fits only if the list gives way.
    await showView(page, `<Button id="opener" text="People" />${popover}`, { picked: false });
    await openById(page, 'popover', 'opener');

    await page.locator('#view--first').click();
    const invite = page.getByRole('button', { name: 'Invite' });
    await expect.poll(() => liesOpen(invite)).toBe(true);
  },
);

it('leaves the rows of a dialog where they are when the first tick shows its buttons', async () => {
  const page = await showPage();
  const items = '<StandardListItem title="{name}" selected="{picked}" />';
  // The footer hangs on the first person alone, so the first check box has to be the one that is
  // ticked. Only three rows follow, which leaves the dialog room to grow and, if it were centred
  // anew, to move.
  const content = `<List mode="MultiSelect" items="{/people}">${items}</List>
    <footer><Toolbar visible="{/people/0/picked}"><Button text="Invite" /></Toolbar></footer>`;
  const people = ['Ann', 'Ben', 'Cleo'].map((name) => ({ name, picked: false }));
  await showView(page, `<Text text="A page" /><Dialog id="dialog">${content}</Dialog>`, { people });
  await openById(page, 'dialog');

  const last = page.getByText('Cleo', { exact: true });
  await last.waitFor();
  const { top } = await boxOf(last);
  await page.locator('#view--dialog').getByRole('checkbox').first().click();
  const invite = page.getByRole('button', { name: 'Invite' });
  await expect.poll(() => liesOpen(invite)).toBe(true);
  // Compared to the pixel with the place before the tick. The button is awaited first, so that the
  // footer has already taken its room.
  expect((await boxOf(last)).top).toBe(top);
});

it('begins a dialog at its top where a text fills it, too, unless a field below has to come first', async () => {
  const page = await showPage();
  const content = `${'<Text text="Read me" />'.repeat(60)}<Input id="field" />`;
  // The field lies below sixty texts. Without a setting the dialog must show its first text
  // although its only field is far below; with initialFocus it must show the field instead.
  for (const [names, seen] of [
    ['', page.getByText('Read me').first()],
    ['initialFocus="field"', page.getByRole('textbox')],
  ] as const) {
    await showView(
      page,
      `<Text text="A page" /><Dialog id="dialog" ${names}>${content}</Dialog>`,
      {},
    );
    await openById(page, 'dialog');
    await expect.poll(() => holdsFocus(page.getByRole('dialog'))).toBe(true);
    expect(await liesOpen(seen)).toBe(true);

    // The dialog has no other field or button in its content, so a Tab has to end on this field in
    // both rounds, wherever the focus was.
    await page.keyboard.press('Tab');
    expect(await holdsFocus(page.getByRole('textbox'))).toBe(true);
  }
});

it('scrolls to the end of pages that a dialog got after it had opened empty', async () => {
  const page = await showPage();
  const rows = '<StandardListItem title="Row" />'.repeat(60);
  const pages = `<Page><List>${rows}</List><Text text="The end" /></Page>`;
  await showView(
    page,
    `<NavContainer id="pages">${pages}</NavContainer><Dialog id="dialog" title="Rows" />`,
    {},
  );
  await openById(page, 'dialog');
  // Moves the pages out of the view and into the dialog that is already open, so it has to cope
  // with content that was not there when it took its size. The rows are looked for inside the
  // dialog afterwards.
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    getElementById('view--dialog')!.addAggregation('content', getElementById('view--pages')!);
  });

  await scrollToEnd(page);
});

it('scrolls to the end of a list that has taken the place of a page in a dialog', async () => {
  const page = await showPage();
  const rows = '<StandardListItem title="Row" />'.repeat(60);
  await showView(
    page,
    `<List id="list">${rows}<StandardListItem title="The end" /></List><Dialog id="dialog"><Page /></Dialog>`,
    {},
  );
  await openById(page, 'dialog');
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const dialog = getElementById('view--dialog')!;
    // The page is destroyed before the list is added, so the list becomes the only content of a
    // dialog that was opened around a page.
    dialog.destroyAggregation('content').addAggregation('content', getElementById('view--list')!);
  });

  await scrollToEnd(page);
});

it('scrolls to the end of a list that stands in for a page where a dialog has a height', async () => {
  const page = await showPage();
  const rows = '<StandardListItem title="Row" />'.repeat(60);
  const list = `<List>${rows}<StandardListItem title="The end" /></List>`;
  // A NavContainer usually holds pages that scroll by themselves. Here it holds a bare list of 61
  // rows in 300 pixels, so something around the list has to scroll.
  const dialog = `<Dialog id="dialog" contentHeight="300px"><NavContainer>${list}</NavContainer></Dialog>`;
  await showView(page, `<Text text="A page" />${dialog}`, {});
  await openById(page, 'dialog');
  await scrollToEnd(page);
});

// A popover needs an opener to stand beside, a dialog does not, hence the empty id.
it.each([
  ['Dialog', ''],
  ['Popover', 'Opener'],
])(
  'a long %s whose title counts what is ticked stays where its user has scrolled to',
  async (name, opener) => {
    const page = await showPage();
    await showView(
      page,
      `<Button id="Opener" text="Open" /><${name} id="popup" title="{/chosen} chosen">
      <List items="{path: '/rows', sorter: {path: 'group', group: true}}">
        <CustomListItem><CheckBox text="{text}" selected="{isChosen}" /></CustomListItem>
      </List>
    </${name}>`,
      {
        chosen: 0,
        rows: Array.from({ length: 60 }, (_, index) => ({ group: 'All', text: `Row ${index}` })),
      },
    );
    await openById(page, 'popup', opener);
    const row = page.getByRole('checkbox', { name: 'Row 40', exact: true });
    await row.scrollIntoViewIfNeeded();
    // Measured after scrolling and before the click, so that any later shift is due to the click,
    // the new title or the rows that are made anew.
    const { top } = await boxOf(row);
    await row.click();
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const model = getElementById('view')!.getModel() as JSONModel;
      // Changes the title from "0 chosen" to "1 chosen", as an app would do that counts the ticks.
      model.setProperty('/chosen', 1);
      // the rows of groups are made anew
      model.refresh(true);
    });
    await page.getByText('1 chosen').waitFor();
    // The locator looks the row up again, so it finds the new element after the refresh. That one
    // has to stand exactly where the old one stood.
    expect((await boxOf(row)).top).toBe(top);
  },
);

it('the next step of a wizard in a dialog, whose title counts them, begins at its top', async () => {
  const page = await showPage();
  const steps = [1, 2].map((step) => {
    const fields = Array.from(
      { length: 20 },
      (_, index) => `<Input placeholder="${step}.${index}" />`,
    );
    // The escaped dollar sign leaves the first expression for the binding, while the second is
    // filled in here. For step 2 this gives {= ${/step} === 2 }, so exactly one of the boxes
    // shows.
    return `<VBox visible="{= \${/step} === ${step} }">${fields.join('')}</VBox>`;
  });
  await showView(
    page,
    `<Text text="Page" /><Dialog id="popup" title="Step {/step}">${steps.join('')}</Dialog>`,
    {
      step: 1,
    },
  );
  await openById(page, 'popup');
  // Scrolls to the last field of the first step, so that the content is well away from its top
  // when the step changes.
  await page.getByPlaceholder('1.19').scrollIntoViewIfNeeded();
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    (getElementById('view')!.getModel() as JSONModel).setProperty('/step', 2);
  });
  await page.getByText('Step 2').waitFor();
  // Had the old scroll position been kept, the first field of the second step would lie above the
  // window, with a negative top.
  expect((await boxOf(page.getByPlaceholder('2.0'))).top).toBeGreaterThan(0);
});

it('shows the day that has the focus where a calendar has little room', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 640, height: 400 });
  // The last day of a month stands near the bottom of the calendar, the part that is cut off first
  // in a low window.
  await showView(page, '<DatePicker id="date" value="12/31/26" displayFormat="short" />', {});
  await page.evaluate(() => {
    // Moves the field towards the middle of the 400 pixels, so that there is little room above it
    // as well as below.
    document.querySelector('main')!.style.paddingTop = '170px';
  });
  await page.locator('#view--date .kawUiIcon').click();
  await expect.poll(() => liesOpen(page.locator('.kawUiCalItem:focus'))).toBe(true);
});

it('shows the number of a period, however long the name of its option is, and takes what is typed for it', async () => {
  const page = await showPage();
  await showView(page, '<DynamicDateRange />', {});
  await page.locator('.kawMDynamicDateRange .kawUiIcon').click();
  const popover = page.locator('.kawMDDRPopover');
  await popover.getByText('Next X').click();
  const number = popover.getByRole('spinbutton');
  await expect.poll(() => holdsFocus(number)).toBe(true);
  expect((await boxOf(number)).right).toBeLessThan((await boxOf(popover)).right);
  await page.keyboard.type('2');
  // The field must hold the typed digit alone. If the typing were added to a number that is
  // already there, the value would be longer.
  expect(await number.inputValue()).toBe('2');
});

it.each([
  ['Select', 'items="{/huts}"><core:Item text="Hut" /></Select>', '', '.kawMSltPicker'],
  ['DynamicDateRange', '/>', '.kawUiIcon', '.kawMDDRPopover'],
])('scrolls to the last entry that a %s offers', async (name, rest, opener, popup) => {
  const page = await showPage();
  // Array.from calls Object with undefined for each place, which gives sixty separate empty
  // objects. They only have to be many, as every entry shows the same text.
  await showView(page, `<${name} id="field" ${rest}`, { huts: Array.from({ length: 60 }, Object) });
  await page.locator(`#view--field ${opener}`).click();
  const popover = page.locator(popup);
  const last = popover.locator('li').last();
  const isInSight = async () => (await boxOf(last)).bottom <= (await boxOf(popover)).bottom;
  await popover.hover();
  // Makes sure that the last entry is out of sight to begin with, or else the scrolling below
  // would prove nothing.
  expect(await isInSight()).toBe(false);
  const turnWheel = async () => {
    // a popover that has just opened goes back to its first entry
    await page.mouse.wheel(0, 5000);
    return isInSight();
  };
  await expect.poll(turnWheel).toBe(true);
});

it('prints all of a dialog', async () => {
  const page = await showPage();
  const rows = Array.from({ length: 60 }, () => ({}));
  const list = '<List items="{/rows}"><StandardListItem title="Row" /></List>';
  await showView(page, `<Text text="Page" /><Dialog id="rows">${list}</Dialog>`, { rows });
  await openById(page, 'rows');
  expect(await countSheets(page)).toBeGreaterThan(1);
});

it('prints no toast over the page', async () => {
  const page = await showPage();
  await page.evaluate(() => kaw.ui.requireSync('kaw/m/MessageToast').show('Saved'));
  const toast = page.getByText('Saved');
  // The toast has to be seen on the screen first, since isVisible answers at once and would also
  // say no to a toast that has not come up yet.
  await toast.waitFor();
  await page.emulateMedia({ media: 'print' });
  expect(await toast.isVisible()).toBe(false);
});

it('closes the calendar of a phone without a choice, and shows no bar that is empty', async () => {
  const userAgent =
    'Mozilla/5.0 (Linux; Android 13; Pixel 7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Mobile Safari/537.36';
  const page = await show({ cards: [], width: 360, userAgent, hasTouch: true });
  const dialog = page.getByRole('dialog');
  await showView(page, '<DatePicker id="date" value="{/day}" />', { day: '' });

  await page.locator('#view--date .kawUiIcon').click();
  await dialog.waitFor();
  // Only visible footers count, so an empty bar may stay in the document as long as it is hidden.
  expect(await dialog.locator('footer').filter({ visible: true }).count()).toBe(0);
  await dialog.getByRole('button', { name: 'Close' }).click();
  await dialog.waitFor({ state: 'hidden' });
  expect(await dataOf(page)).toEqual({ day: '' });
});

it('follows no link below a menu in which a finger has chosen', async () => {
  const page = await show({ cards: [], width: 800, hasTouch: true });
  // Nine links in a column make sure that one of them lies under the menu item that is tapped. A
  // click that the browser sends after the touch would hit it if the menu were already gone.
  const links = '<Link text="All that we have for today" href="#elsewhere" />'.repeat(9);
  const menu = '<menu><Menu><MenuItem text="Print" /></Menu></menu>';
  await showView(
    page,
    `<MenuButton id="more" text="More">${menu}</MenuButton><VBox>${links}</VBox>`,
    {},
  );
  await page.getByRole('button', { name: 'More' }).tap();
  await page.getByRole('menuitem', { name: 'Print' }).tap();
  // Nothing can be awaited when nothing is to happen, so a late click gets 100 ms to arrive before
  // the address is checked.
  await page.waitForTimeout(100);
  expect(new URL(page.url()).hash).toBe('');
  expect(await holdsFocus(page.locator('#view--more'))).toBe(true);
});

it.each([0, 400])(
  'types into the field that a finger touches %i ms after suggestions',
  async (wait) => {
    const page = await show({ cards: [], width: 800, userAgent: TABLET, hasTouch: true });
    const items = '<core:Item key="s" text="Santos" />';
    await showView(
      page,
      `<Input id="next" value="{/next}" />
    <Input id="place" value="{/place}" showSuggestion="true"><suggestionItems>${items}</suggestionItems></Input>
    <ComboBox id="port" selectedKey="{/port}">${items}</ComboBox>
    <SearchField id="search" value="{/search}">
      <suggestionItems><SuggestionItem text="Santos" /></suggestionItems>
    </SearchField>`,
      {},
    );
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const search = getElementById<SearchField>('view--search')!;
      // The search field is told to suggest on each change of its text, or no option would appear
      // for the wait below.
      search.attachLiveChange(() => search.suggest());
    });
    for (const id of ['place', 'port', 'search']) {
      await page.locator(`#view--${id} input`).tap();
      await page.keyboard.type('San');
      await page.getByRole('option', { name: 'Santos' }).waitFor();
      await page.waitForTimeout(wait);
      // The suggestions are still open at this tap. It has to reach the field below them at once,
      // or the digit typed next would end up elsewhere.
      await page.locator('#view--next input').tap();
      await page.keyboard.type('7');
      await page.getByRole('option').waitFor({ state: 'hidden' });
    }
    await page.keyboard.press('Tab');
    // The three rounds leave one 7 each. "San" has been completed to "Santos" in the input and to
    // the key "s" in the combo box, while the search field keeps what was typed. The Tab before
    // this leaves the last field, so that its text is taken over.
    expect(await dataOf(page)).toEqual({ place: 'Santos', port: 's', search: 'San', next: '777' });
  },
);

it('types into the field that a finger touches when suggestions have just ended, as none fits the text', async () => {
  const page = await show({ cards: [], width: 800, userAgent: TABLET, hasTouch: true });
  const items = '<core:Item key="s" text="Santos" />';
  await showView(
    page,
    `<Input id="next" value="{/next}" />
    <Input id="place" value="{/place}" showSuggestion="true"><suggestionItems>${items}</suggestionItems></Input>
    <ComboBox id="port" value="{/port}">${items}</ComboBox>`,
    {},
  );
  // Taken once, before any popup is open, because the touch below goes to a bare point in the
  // window and not to an element.
  const { left, top } = await boxOf(page.locator('#view--next'));
  for (const id of ['place', 'port']) {
    await page.locator(`#view--${id} input`).tap();
    await page.keyboard.type('San');
    const option = page.getByRole('option', { name: 'Santos' });
    await option.waitFor();
    // "Sand" no longer fits "Santos", so the list closes by itself, and the tap follows right
    // after. The data at the end show that "d" replaced the completed ending.
    await page.keyboard.type('d');
    await option.waitFor({ state: 'hidden' });
    // a locator would wait until nothing lies over the field
    await page.touchscreen.tap(left + 100, top + 10);
    await page.keyboard.type('7');
  }
  await page.keyboard.press('Tab');
  expect(await dataOf(page)).toEqual({ place: 'Sand', port: 'Sand', next: '77' });
});

it('keeps what was typed into a search when Escape closes its suggestions', async () => {
  const page = await showPage();
  const items = '<suggestionItems><SuggestionItem text="Santos" /></suggestionItems>';
  await showView(page, `<SearchField id="search" value="{/search}">${items}</SearchField>`, {});
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const search = getElementById<SearchField>('view--search')!;
    search.attachLiveChange(() => search.suggest());
  });
  await page.locator('#view--search input').click();
  await page.keyboard.type('San');
  await page.getByRole('option', { name: 'Santos' }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('option').waitFor({ state: 'hidden' });
  // The letter has to join the text that was there before Escape. Had Escape emptied the field,
  // only "d" would be left.
  await page.keyboard.type('d');
  await expect.poll(() => dataOf(page)).toEqual({ search: 'Sand' });
});

it.each([['Dialog'], ['Popover', 'allergy']])(
  'takes back nothing below a %s once all that was typed in there is taken back',
  async (type: string, openerId?: string) => {
    const page = await showPage();
    await showView(
      page,
      `<Input id="allergy" value="{/allergy}" /><${type} id="visit"><Input id="note" value="{/note}" /></${type}>`,
      {},
    );
    await page.locator('#view--allergy input').click();
    await page.keyboard.type('Latex');
    await openById(page, 'visit', openerId);
    await expect.poll(() => holdsFocus(page.locator('#view--note'))).toBe(true);
    // The first Control+Z takes back the 7. The second finds nothing more to undo in the note and
    // must not go on to "Latex" in the field below. The 8 shows that typing still works, and Tab
    // makes the field hand over its value.
    for (const key of ['7', 'Control+Z', 'Control+Z', '8', 'Tab']) {
      await page.keyboard.press(key);
    }
    expect(await dataOf(page)).toEqual({ allergy: 'Latex', note: '8' });
  },
);

it('types into the field that a finger touches on a tablet while a select is open', async () => {
  const page = await show({ cards: [], width: 800, userAgent: TABLET, hasTouch: true });
  const items = '<core:Item key="m" text="Male" /><core:Item key="f" text="Female" />';
  await showView(
    page,
    `<Input id="next" value="{/next}" /><Select id="sex" selectedKey="{/sex}">${items}</Select>`,
    { sex: 'm' },
  );
  await page.locator('#view--sex').tap();
  await page.getByRole('option', { name: 'Female' }).waitFor();
  await page.waitForTimeout(600);
  await page.locator('#view--next input').tap();
  await expect.poll(() => holdsFocus(page.locator('#view--next input'))).toBe(true);
  await page.keyboard.type('Fernanda');
  await page.keyboard.press('Tab');
  // The tap beside the open list must choose nothing, so the select keeps its "m", and the whole
  // name goes to the field.
  expect(await dataOf(page)).toEqual({ sex: 'm', next: 'Fernanda' });
});

it('goes on by Tab after the select in which a finger has chosen', async () => {
  const page = await show({ cards: [], width: 800, hasTouch: true });
  const items = '<core:Item key="a" text="Stalls" /><core:Item key="b" text="Circle" />';
  // The input in front of the select is there to tell the cases apart: if the focus were lost when
  // the list closes, Tab would start from the top of the page and land on that one.
  await showView(page, `<Input /><Select id="price">${items}</Select><Input id="next" />`, {});
  await page.locator('#view--price').tap();
  await page.getByRole('option', { name: 'Circle' }).tap();
  await page.getByRole('option').first().waitFor({ state: 'hidden' });
  await page.keyboard.press('Tab');
  expect(await holdsFocus(page.locator('#view--next'))).toBe(true);
});

it('moves whatever has no room in a toolbar behind its button', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 360, height: HEIGHT });
  await showView(
    page,
    `<OverflowToolbar id="bar">
      <SegmentedButton><items>
        <SegmentedButtonItem text="Day" /><SegmentedButtonItem text="Week" />
      </items></SegmentedButton>
      <DatePicker width="12rem" />
      <SegmentedButton><items>
        <SegmentedButtonItem text="Table" /><SegmentedButtonItem text="Chart" />
      </items></SegmentedButton>
      <MenuButton id="more" text="More"><menu><Menu><MenuItem text="Print" /></Menu></menu></MenuButton>
    </OverflowToolbar>`,
    {},
  );

  await page.locator('#view--bar-overflowButton').click();
  await page.getByText('Chart').waitFor();
  // a menu button answers on its whole width
  const { right, top, height } = await boxOf(page.locator('#view--more'));
  // Clicks 8 pixels inside the right edge, at half the height, far from the text. With a right
  // edge at 300, a top of 100 and a height of 40, that is the point 292, 120.
  await page.mouse.click(right - 8, top + height / 2);
  await page.getByText('Print').click();
  // A choice in the menu has to close the popover of the toolbar too, from which the menu was
  // opened.
  await page.locator('.kawMPopover').waitFor({ state: 'hidden' });
});

it('opens beside the button "…" what a button behind that has asked for a little earlier', async () => {
  const page = await showPage();
  await showView(
    page,
    `<OverflowToolbar id="bar" width="200px">
      <Button text="A button that needs all the room" /><Button id="late" text="Details" />
    </OverflowToolbar>
    <Popover id="details" placement="Bottom"><Input width="200px" /></Popover>`,
    {},
  );
  const more = page.locator('#view--bar-overflowButton');
  await more.click();
  await page.getByRole('button', { name: 'Details' }).click();
  // The button has to be hidden again before the popover is opened by it, as that is the case in
  // question: an opener that has no place on the page any more.
  await page.locator('#view--late').waitFor({ state: 'hidden' });

  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const popover = getElementById('view--details') as unknown as { openBy(opener: object): void };
    popover.openBy(getElementById('view--late')!);
  });
  const details = page.locator('#view--details');
  await details.waitFor();
  const [popover, button] = [await boxOf(details), await boxOf(more)];
  // The popover has to reach past the button "…" on both sides and begin less than 12 pixels below
  // it, so it cannot merely stand somewhere near the toolbar.
  expect(popover.left).toBeLessThan(button.left);
  expect(popover.right).toBeGreaterThan(button.right);
  expect(popover.top - button.bottom).toBeLessThan(12);
});

it('leaves in a toolbar what can do with the room that the others leave', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 360, height: HEIGHT });
  const fields = ['Input', 'Slider', 'ProgressIndicator'];
  const bars = fields.map(
    (name) => `<OverflowToolbar><${name} /><Button text="Go" /></OverflowToolbar>`,
  );
  await showView(page, bars.join(''), {});
  for (const index of fields.keys()) {
    const bar = page.locator('.kawMTB').nth(index);
    // Exactly two visible children means the field and its button. A third would be the button
    // "…", and only one would mean that something had been moved away.
    await expect.poll(() => bar.locator('> *').filter({ visible: true }).count()).toBe(2);
    expect((await boxOf(bar.locator('> *').first())).width).toBeGreaterThan(128);
    expect(await liesOpen(bar.getByText('Go'))).toBe(true);
  }
});

it.each([
  ['Input', 'submit'],
  ['SearchField', 'search'],
  ['DatePicker', 'change'],
])('a dialog that an Enter in its %s has closed stays closed', async (name, event) => {
  const page = await showPage();
  await showView(
    page,
    `<VBox><Button id="opener" text="Edit" /><Dialog id="dialog"><${name} id="field" /></Dialog></VBox>`,
    {},
  );
  // The name of the event is handed over as an argument, since the function runs in the page and
  // cannot see the variables of the test.
  await page.evaluate((ending) => {
    const find = (id: string) =>
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById(`view--${id}`)!;
    const dialog = find('dialog') as unknown as { open(): void; close(): void };
    find('opener').attachEvent('press', () => {
      // Each opening leaves a mark in the title. If the Enter that closes the dialog also pressed
      // the opener, which gets the focus back, the title would end in " opened opened".
      document.title += ' opened';
      dialog.open();
    });
    find('field').attachEvent(ending, () => dialog.close());
  }, event);
  const before = await page.title();

  await page.locator('#view--opener').press('Enter');
  await expect.poll(() => holdsFocus(page.locator('#view--field'))).toBe(true);
  // A text that a date picker can read as a date, so that its value changes on Enter. The other
  // two fields take it as plain text.
  await page.keyboard.type('1/5/2027');
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  expect(await page.title()).toBe(`${before} opened`);
  expect(await holdsFocus(page.locator('#view--opener'))).toBe(true);
});

it('keeps the text of a menu button, whatever is chosen', async () => {
  const page = await showPage();
  const menu = '<menu><Menu><MenuItem text="Print" icon="kaw-icon://delete" /></Menu></menu>';
  await showView(page, `<MenuButton id="more" icon="kaw-icon://add">${menu}</MenuButton>`, {});
  const button = page.locator('#view--more');
  const before = await button.innerHTML();

  await button.click();
  await page.getByText('Print').click();
  await page.getByText('Print').waitFor({ state: 'hidden' });
  // A click on an empty spot takes pointer and focus off the button before its content is compared
  // with what it was.
  await page.mouse.click(400, 700);
  await expect.poll(() => button.innerHTML()).toBe(before);
});

/**
 * The two options are bound to the data, so the tests can read from the model what is chosen,
 * without looking at the dialog.
 */
const FILTERS = `<VBox><Text text="A page" /><dependents><ViewSettingsDialog id="dialog"><filterItems>
    <ViewSettingsFilterItem text="Colour"><items>
      <ViewSettingsItem text="Red" selected="{/Red}" /><ViewSettingsItem text="Blue" selected="{/Blue}" />
    </items></ViewSettingsFilterItem>
  </filterItems></ViewSettingsDialog></dependents></VBox>`;

it.each([
  { end: 'Cancel', selected: ['Red'] },
  { end: 'Escape', selected: ['Red'] },
  { end: 'OK', selected: ['Blue'] },
])(
  'chooses filters by a press on their texts, and keeps them with OK: $end',
  async ({ end, selected }) => {
    const page = await showPage();
    await showView(page, FILTERS, { Red: true, Blue: false });
    await openById(page, 'dialog');
    // The first press leads to the options of the filter, the second takes the tick from Red, and
    // the third gives one to Blue. Cancel and Escape have to undo both changes.
    for (const text of ['Colour', 'Red', 'Blue']) {
      await page.getByRole('listitem').getByText(text).click();
    }
    await (end === 'Escape'
      ? page.keyboard.press(end)
      : page.getByText(end, { exact: true }).click());
    await page.getByRole('dialog').waitFor({ state: 'hidden' });

    const data = Object.entries((await dataOf(page)) as object);
    // Reduces the data to the names that are chosen: { Red: false, Blue: true } becomes ["Blue"].
    expect(data.filter(([, isSelected]) => isSelected).map(([name]) => name)).toEqual(selected);
  },
);

it('leads the keyboard from page to page of the filters', async () => {
  const page = await showPage();
  await showView(page, FILTERS, { Red: false, Blue: false });
  await openById(page, 'dialog');
  // The order is the path of the focus: Enter on the filter opens its options with the focus on
  // Red, the arrow goes down to Blue, and Space ticks it. Each key waits until its row has the
  // focus, or it would go to the row before.
  for (const [text, pressed] of [
    ['Colour', 'Enter'],
    ['Red', 'ArrowDown'],
    ['Blue', 'Space'],
  ]) {
    const row = page.getByRole('listitem').filter({ hasText: text });
    await expect.poll(() => holdsFocus(row), { message: text }).toBe(true);
    await page.keyboard.press(pressed);
  }
  // No OK is pressed here, so the tick has to reach the data through the binding as soon as it is
  // made.
  expect(await dataOf(page)).toEqual({ Red: false, Blue: true });
});

/** Whether an element is what lies at its own centre. */
function liesOpen(locator: Locator): Promise<boolean> {
  // elementFromPoint gives null for a point outside the window, and contains(null) is false, so an
  // element that is scrolled away counts as not open, just like one that is covered. A child at
  // the centre counts as the element itself.
  return locator.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
}
