/** What only a document with layout, focus and a real pointer can show. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Button } from '../../src/kaw/m/Button.ts';
import type { NavContainer } from '../../src/kaw/m/NavContainer.ts';
import type { Popover } from '../../src/kaw/m/Popover.ts';
import type { Control } from '../../src/kaw/ui/core/Control.ts';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import { boxOf, HEIGHT, holdsFocus, screenshot, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

// Must stand at the top level: it registers the hooks that start the server and browser for these
// tests and that fail a test whose page logged an error.
useGallery();

/**
 * `standsAt` also takes this as the window's right edge, so it only fits pages that are opened
 * with this width.
 */
const NARROW = 320;

/** Whether a popup lies in the window and touches its opener on that side, but for a small gap. */
async function standsAt(popup: Locator, side: 'top' | 'bottom', opener: Locator) {
  const [box, anchor] = [await boxOf(popup), await boxOf(opener)];
  // The distance between the facing edges. An opener that ends at 204 and a popup that starts at
  // 210 have a gap of 6; a negative gap means that they overlap.
  const gap = side === 'bottom' ? box.top - anchor.bottom : anchor.top - box.bottom;
  const isInWindow = box.left >= 0 && box.right <= NARROW && box.top >= 0 && box.bottom <= HEIGHT;
  // Up to 2 pixels of overlap and 12 of distance count as touching. The last two comparisons ask
  // that both share some stretch from left to right, so a popup below but beside its opener
  // doesn't pass.
  return isInWindow && gap > -2 && gap < 12 && box.left < anchor.right && box.right > anchor.left;
}

// Each row gives the card to show and the selectors of opener and popup; the name also becomes
// that of the screenshot. `nth=1` takes the second match, as counting starts at zero.
it.each([
  { name: 'select', card: 'filtered-list', opener: '.kawMSlt', popup: '.kawMPopover' },
  { name: 'combo-box', card: 'form', opener: '.kawMComboBox .kawUiIcon', popup: '.kawMPopover' },
  {
    name: 'date-picker',
    card: 'form',
    opener: '.kawMInputBaseIcon >> nth=1',
    popup: '.kawMPopover',
  },
  {
    name: 'time-picker',
    card: 'form',
    opener: '.kawMTimePicker .kawUiIcon',
    popup: '.kawMPopover',
  },
  {
    name: 'date-range',
    card: 'paged-list',
    opener: '.kawMDynamicDateRange .kawUiIcon',
    popup: '.kawMPopover',
  },
  { name: 'menu', card: 'contact', opener: '.kawFCardHeaderToolbar button', popup: '.kawUiMnu' },
])(
  'opens the popup of a $name below it, within a narrow window',
  async ({ name, card, ...selectors }) => {
    const page = await show({ cards: [card], width: NARROW });
    const [opener, popup] = [page.locator(selectors.opener), page.locator(selectors.popup)];

    await opener.click();
    // Polled, since the popup may be placed only some time after it has appeared.
    await expect.poll(() => standsAt(popup, 'bottom', opener)).toBe(true);
    // The popup may fade in. A picture taken before it is opaque would differ from run to run.
    await expect
      .poll(() => popup.evaluate((element) => getComputedStyle(element).opacity))
      .toBe('1');
    await screenshot(page, name);
  },
);

it('moves the actions that have no room into a popover, and back when there is room', async () => {
  const page = await show({ cards: ['contact'], width: NARROW });
  const footer = page.locator('.kawFCardFooter');
  const more = footer.locator('[id$="-overflowButton"]');
  const popover = page.locator('.kawMPopover');

  await more.click();
  await popover.getByText('Show history').waitFor();
  // Zero tells that no content of the toolbar is cut off or has to be scrolled once the actions
  // have moved.
  expect(await footer.locator('.kawMTB').evaluate((bar) => bar.scrollWidth - bar.clientWidth)).toBe(
    0,
  );
  // The footer leaves no room below it, so here the popover is expected above its opener.
  await expect.poll(() => standsAt(popover, 'top', more)).toBe(true);
  await screenshot(page, 'overflow');

  await page.setViewportSize({ width: 900, height: HEIGHT });
  await footer.getByText('Show history').waitFor();
  // With room for all actions the button that opens the rest has nothing left to show, and must
  // go.
  await more.waitFor({ state: 'hidden' });
});

it('keeps the focus in a dialog, and gives it back to the opener', async () => {
  const page = await show({ cards: ['contact'] });
  const opener = page.getByRole('button', { name: 'Add note' });
  const dialog = page.getByRole('dialog');

  // `press` focuses the button first, which makes it the place to which the focus must return at
  // the end.
  await opener.press('Enter');
  await dialog.getByLabel('Subject').waitFor();
  await expect.poll(() => holdsFocus(dialog)).toBe(true);
  // Eight steps forward, then eight back, to go past both ends of the dialog. Each is polled,
  // because a dialog may need a moment to catch a focus that is leaving it.
  for (const key of ['Tab', 'Shift+Tab'].flatMap((each) => Array(8).fill(each))) {
    await page.keyboard.press(key);
    await expect.poll(() => holdsFocus(dialog)).toBe(true);
  }
  await screenshot(page, 'dialog');

  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'hidden' });
  await expect.poll(() => holdsFocus(opener)).toBe(true);
});

it('leaves a button below the fold of a new page alone until Tab brings it into view', async () => {
  const page = await showPage();
  // Sixty lines of text push the button out of the container's 400 pixels.
  const content = `${'<Text text="Read me" />'.repeat(60)}<Button text="Erase" />`;
  await showView(
    page,
    `<NavContainer id="pages" height="400px">
      <Page id="first"><Button text="Go" /></Page>
      <Page id="second"><VBox>${content}</VBox></Page>
    </NavContainer>`,
    {},
  );
  // The focus must lie on the first page when that is left; otherwise the container has no focus
  // to carry along.
  await page.getByRole('button', { name: 'Go' }).focus();
  await turnPage(page);
  const erase = page.getByRole('button', { name: 'Erase' });
  expect(await holdsFocus(erase)).toBe(false);

  // A single Tab must reach the button, so the focus has to have moved to the new page, just ahead
  // of its content.
  await page.keyboard.press('Tab');
  expect(await holdsFocus(erase)).toBe(true);
});

it('keeps the focus in a popover whose page turns, also where the next one has no button in sight', async () => {
  const page = await showPage();
  // With one line of text the button of the second page is in sight, with sixty it isn't. The
  // focus must stay within the popover either way.
  for (const texts of [1, 60]) {
    await showView(
      page,
      `<VBox>
        <Button id="opener" text="Open" />
        <Popover id="popover" title="Pages">
          <NavContainer id="pages" width="300px" height="300px">
            <Page id="first"><Button text="Go" /></Page>
            <Page id="second"><VBox>${'<Text text="Read me" />'.repeat(texts)}<Button text="Erase" /></VBox></Page>
          </NavContainer>
        </Popover>
      </VBox>`,
      {},
    );
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      getElementById<Popover>('view--popover')!.openBy(getElementById<Button>('view--opener')!);
    });
    const popover = page.getByRole('dialog');
    // Waiting for the focus on the first page makes sure that the turn takes place with the focus
    // inside, and not while the popover is still opening.
    await expect.poll(() => holdsFocus(popover.getByRole('button', { name: 'Go' }))).toBe(true);
    await turnPage(page);
    // Asks only that the focus is somewhere in the popover, since its exact place may differ
    // between the two rounds.
    expect(await holdsFocus(popover)).toBe(true);

    await page.keyboard.press('Escape');
    await popover.waitFor({ state: 'hidden' });
  }
});

it('goes on to the next page of a list where the first is too short to scroll', async () => {
  const page = await show({ cards: ['paged-list'], width: NARROW });
  const dialog = page.getByRole('dialog');

  await page.getByRole('button', { name: 'Show More' }).click();
  await dialog.getByText('Monitor arm').waitFor();
  // The button to close the dialog must lie above the window's lower edge, or the user couldn't
  // reach it.
  await expect
    .poll(async () => (await boxOf(dialog.getByRole('button', { name: 'Close' }))).bottom)
    .toBeLessThan(HEIGHT);
  await screenshot(page, 'show-more');
});

/** Opens the list of all pages, whose rows are named after their port. Answers what was asked for. */
async function openShips(page: Page, delays: Record<string, number>): Promise<string[]> {
  const asked: string[] = [];
  // The route has to stand before the manifest is set below, as the card asks for its first page
  // on its own.
  await page.route('**/ships?*', async (route) => {
    const { searchParams } = new URL(route.request().url());
    const [port, skip] = [searchParams.get('port'), Number(searchParams.get('skip'))];
    // Port and skip make up the key, such as "North 5" for the second page. The same key picks the
    // delay of that answer.
    asked.push(`${port} ${skip}`);
    await page.waitForTimeout(delays[`${port} ${skip}`] ?? 0);
    // Always five rows, named by their place in the whole list: the page with skip 5 holds "North
    // 5" to "North 9". With a total of 40 there are eight pages.
    const rows = Array.from({ length: 5 }, (_, index) => ({ name: `${port} ${skip + index}` }));
    return route.fulfill({ json: { total: 40, rows } });
  });
  await page.locator('ui-integration-card').evaluate((card) => {
    const parameters = { port: '{filters>/port/value}', skip: '{paginator>/skip}' };
    const items = ['North', 'South'].map((key) => ({ key, title: key }));
    const manifest = {
      'kaw.app': { id: 'test.ships', type: 'card' },
      'kaw.card': {
        type: 'List',
        configuration: { filters: { port: { type: 'Select', value: 'North', items } } },
        data: { request: { url: '/ships', parameters }, path: '/rows' },
        content: { item: { title: '{name}' } },
        footer: { paginator: { pageSize: 5, totalCount: '{/total}' } },
      },
    };
    Object.assign(card, { manifest });
  });
  // The last row of the first page. Once it is there, the card is ready to be opened in full.
  await page.getByText('North 4').waitFor();
  await page.getByRole('button', { name: 'Show More' }).click();
  // The route goes on adding to this array after it is returned, so tests can poll it for later
  // requests.
  return asked;
}

it('fills the list for another filter that is picked before the next page has come', async () => {
  const page = await show({ cards: ['paged-list'] });
  // Holds back the second page for two seconds, time enough to pick another filter while it is
  // under way.
  const asked = await openShips(page, { 'North 5': 2000 });
  const dialog = page.locator('.kawMDialog');

  await expect.poll(() => asked).toContain('North 5');
  await dialog.locator('.kawMSlt').click();
  await page.getByRole('option', { name: 'South' }).click();
  // A row of the second page for South. It shows that the list not only changes its filter but
  // also goes on paging, although the answer for "North 5" was still awaited.
  await dialog.getByText('South 9').waitFor();
  // the list goes on asking for more, of which the server knows nothing
  await page.goto('about:blank');
  // Handlers may still be waiting to answer a page that has gone; their errors are of no interest.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

it('leaves the user at the place to which a list is scrolled when its next page comes', async () => {
  const page = await show({ cards: ['paged-list'] });
  await openShips(page, {});
  const list = page.locator('.kawMDialog .kawFCardContent');
  await list.getByText('North 19').waitFor();

  // a wheel moves nothing while rows are being drawn
  await list.evaluate((element) => element.scrollTo(0, 250));
  // the pages before it come without the user
  await list.getByText('North 29').waitFor();
  // Ten further rows have been added below since the scrolling. The position must not have moved
  // by a pixel.
  expect(await list.evaluate(({ scrollTop }) => scrollTop)).toBe(250);
});

it('leaves the user of a table that is opened in full at their row and column when its data comes anew', async () => {
  const page = await show({ cards: ['list'] });
  // Counts the answers and becomes part of each row's name, so a text tells which request it came
  // from: 0 is the card, 1 the opened table, 2 the refresh.
  let answers = 0;
  await page.route('**/streets', async (route) => {
    const rows = Array.from({ length: 40 }, (_, index) => ({ name: `${answers} ${index}` }));
    answers += 1;
    // The pause leaves the table waiting for its rows, which is when its scroll position could get
    // lost.
    await page.waitForTimeout(400);
    return route.fulfill({ json: rows });
  });
  await page.locator('ui-integration-card').evaluate((card) => {
    const data = { request: { url: '/streets' } };
    // Eighty letters make the second column so wide that the table can also be scrolled sideways.
    const columns = ['{name}', 'X'.repeat(80)].map((value) => ({ title: 'Street', value }));
    const section = { type: 'Table', data, content: { row: { columns } } };
    const manifest = { 'kaw.app': { id: 'test.streets', type: 'card' }, 'kaw.card': section };
    Object.assign(card, { manifest });
  });
  await page.getByText('0 39').waitFor();
  await page.evaluate(() => {
    const { id } = document.querySelector('.kawFCard')!;
    const card = kaw.ui.requireSync('kaw/ui/core/Element').getElementById(id);
    // The opened card loads its data itself, hence the wait for rows of the second answer below.
    kaw.ui.requireSync('kaw/ui/integration/util/openCardShowMore')(card as Card);
  });
  const table = page.locator('.kawMDialog .kawFCardContent');
  await table.getByText('1 39').waitFor();

  // Scrolling and refreshing happen in one call, so nothing can shift the position between them.
  // The card is looked up from the table's own element, since the page now holds two.
  await table.evaluate((element) => {
    element.scrollTo(100, 500);
    const { id } = element.closest('.kawFCard')!;
    const card = kaw.ui.requireSync('kaw/ui/core/Element').getElementById(id);
    (card as Card).refreshData();
  });
  await table.getByText('2 39').waitFor();
  // Read only after the last row of the new answer is there, so both directions are checked on the
  // new rows.
  expect(await table.evaluate(({ scrollLeft, scrollTop }) => [scrollLeft, scrollTop])).toEqual([
    100, 500,
  ]);
});

it('opens a card once for a double click where the page has a place of its own for that', async () => {
  const page = await show({ cards: ['list'] });
  const card = page.locator('ui-integration-card');
  await card.evaluate((element) => {
    const host = new (kaw.ui.requireSync('kaw/ui/integration/Host'))();
    const holder = element as HTMLElement & { getControl(): Card };
    // Writes events into the element's title in the order in which they come, where the test can
    // read them from outside the page.
    const note = (text: string) => {
      holder.title += `${text} `;
    };
    host.onShowCard = () => note('shown');
    const control = holder.getControl();
    control.setHost(host).attachAction(() => note('pressed'));
    const manifest = { 'kaw.app': { id: 'test.child' }, 'kaw.card': { type: 'List' } };
    const actions = [{ type: 'ShowCard', parameters: { manifest } }];
    const content = { item: { title: '{name}', actions } };
    const section = { type: 'List', data: { json: [{ name: 'Harbour' }] }, content };
    // The manifest comes last, when the host and the listener are already in place.
    Object.assign(element, { manifest: { 'kaw.app': { id: 'test.list' }, 'kaw.card': section } });
  });

  let duration: number;
  do {
    // Keeps these clicks apart from those of the attempt before, which the browser might otherwise
    // count together.
    await page.waitForTimeout(600);
    // Clears the notes of an attempt that was too slow, so that only the last one is judged.
    await card.evaluate((element) => element.removeAttribute('title'));
    const start = Date.now();
    await card.getByText('Harbour', { exact: true }).dblclick();
    duration = Date.now() - start;
    // a busy machine may make them two slow clicks
  } while (duration > 400);
  // Both clicks are reported, but the card is shown for the first alone. The space at the end
  // belongs to each note.
  await expect.poll(() => card.getAttribute('title')).toBe('pressed shown pressed ');
});

it('leaves the focus at the entry of a list while its data comes anew', async () => {
  const page = await show({ cards: ['list'] });
  let answers = 0;
  await page.route('**/drivers', async (route) => {
    answers += 1;
    await page.waitForTimeout(400);
    // The number of requests so far becomes the description of every entry, which makes the old
    // rows and the new ones distinguishable.
    return route.fulfill({ json: ['Ek', 'Bo', 'Ott'].map((name) => ({ name, answers })) });
  });
  const cards = page.locator('ui-integration-card');
  await cards.evaluate((card) => {
    const data = { request: { url: '/drivers' } };
    const item = { title: '{name}', description: '{answers}' };
    const section = { type: 'List', data, content: { item } };
    const manifest = { 'kaw.app': { id: 'test.drivers', type: 'card' }, 'kaw.card': section };
    Object.assign(card, { manifest });
  });
  const entry = page.getByRole('listitem').filter({ hasText: 'Bo' });
  await entry.focus();
  await cards.evaluate((card) =>
    (card as HTMLElement & { getControl(): Card }).getControl().refreshData(),
  );
  // The "2" tells that the second answer is on the screen. Without this wait the focus would be
  // checked on the old rows.
  await entry.getByText('2').waitFor();
  expect(await holdsFocus(entry)).toBe(true);
});

/** A form with the stock of the ward that a filter picks. */
async function openWards(page: Page) {
  await page.locator('ui-integration-card').evaluate((card) => {
    const items = ['1', '2'].map((key) => ({ key, title: key }));
    const field = { id: 'sheets', label: 'Sheets', type: 'Input', value: '{/sheets}' };
    const manifest = {
      'kaw.app': { id: 'test.wards', type: 'card' },
      'kaw.card': {
        type: 'Object',
        configuration: { filters: { ward: { type: 'Select', value: '1', items } } },
        data: { request: { url: '/wards/{filters>/ward/value}' } },
        content: { groups: [{ items: [field] }] },
      },
    };
    Object.assign(card, { manifest });
  });
  const field = page.getByLabel('Sheets');
  // Changes the ward by an arrow key in the focused select and then leaves it by Tab, as a user
  // does who goes straight on to the form.
  const pickBy = async (key: string) => {
    await page.locator('.kawMSltHiddenSelect').focus();
    await page.keyboard.press(key);
    await page.keyboard.press('Tab');
  };
  return { field, pickBy };
}

it('takes no keys into the form of a record that a changed filter is about to replace', async () => {
  const page = await show({ cards: ['form'] });
  await page.route('**/wards/*', async (route) => {
    // The last character of the address is the ward, which works because its keys have a single
    // digit. Ward 2 answers with "20".
    const id = route.request().url().at(-1);
    await page.waitForTimeout(1000);
    return route.fulfill({ json: { id, sheets: `${id}0` } });
  });
  const { field, pickBy } = await openWards(page);
  await expect.poll(() => field.inputValue()).toBe('10');

  await pickBy('ArrowDown');
  // The focus has to leave the field while the old record is on its way out, or the keys typed
  // next would go into it.
  await expect.poll(() => holdsFocus(field)).toBe(false);
  await page.keyboard.type('99');
  // Exactly "20": the two nines must have gone neither into the old record nor into the new one.
  await expect.poll(() => field.inputValue()).toBe('20');
  // Once the new record is there, the user gets the focus back at the field they were heading for.
  await expect.poll(() => holdsFocus(field)).toBe(true);

  await pickBy('ArrowUp');
  await expect.poll(() => field.inputValue()).toBe('10');
});

it('takes the keys into the form of a picked record that is in view, while its data comes anew', async () => {
  const page = await show({ cards: ['form'] });
  // Each request is kept as a function that answers it, so the test decides when and in which
  // order the answers come.
  const answers: (() => Promise<void>)[] = [];
  await page.route('**/wards/*', (route) => {
    const id = route.request().url().at(-1);
    answers.push(() => route.fulfill({ json: { id, sheets: `${id}0` } }));
  });
  const untilAsked = (times: number) => expect.poll(() => answers.length).toBe(times);
  const refresh = async () => {
    const card = page.locator('ui-integration-card');
    await card.evaluate((element) =>
      (element as HTMLElement & { getControl(): Card }).getControl().refreshData(),
    );
  };
  const { field, pickBy } = await openWards(page);
  await untilAsked(1);
  await answers[0]();
  await expect.poll(() => field.inputValue()).toBe('10');

  await pickBy('ArrowDown');
  // Waiting for the count fixes the order of the requests: index 1 belongs to the filter and index
  // 2 to the refresh.
  await untilAsked(2);
  await refresh();
  await untilAsked(3);
  // the refresh is faster than what the filter has asked for
  await answers[2]();
  // The refresh alone brings the picked record into view. The filter's own request is still open
  // at this point.
  await expect.poll(() => field.inputValue()).toBe('20');
  await field.click();
  // Puts the cursor behind "20", so that the next key is added at the end.
  await page.keyboard.press('End');
  await refresh();
  await untilAsked(4);
  await page.keyboard.type('5');
  // The record in view is already the picked one, so the form stays open for typing although the
  // fourth request has no answer. "20" and the typed 5 make "205".
  expect(await field.inputValue()).toBe('205');
});

it('fills the higher view of a phone that is turned', async () => {
  const page = await show({ cards: ['paged-list'] });
  await page.setViewportSize({ width: 844, height: 390 });
  await openShips(page, {});
  const list = page.locator('.kawMDialog .kawFCardListContent');
  // Rows up to 14 mean that three pages of five were loaded to fill the low window.
  await list.getByText('North 14').waitFor();

  await page.setViewportSize({ width: 390, height: 844 });
  // Nobody scrolls here. The greater height alone must make the list ask on, to its fifth page.
  await list.getByText('North 24').waitFor();
});

it('submits a form with what was typed, once it is valid', async () => {
  const page = await show({ cards: ['form'] });
  const bodies: unknown[] = [];
  // Keeps each body that is sent and answers in the server's place, so nothing leaves the machine.
  await page.route('https://time.example/entries', (route) => {
    bodies.push(route.request().postDataJSON());
    return route.fulfill({ json: {} });
  });
  const submit = page.getByRole('button', { name: 'Record', exact: true });
  const [duration, ticket] = [page.getByLabel('Duration'), page.getByLabel('Ticket')];

  await ticket.fill('1234');
  await submit.click();
  // The first attempt has to be turned down: "1234" lacks the form that "T-1234" has.
  await expect.poll(() => ticket.getAttribute('aria-invalid')).toBe('true');
  await screenshot(page, 'form-errors');

  await duration.click();
  // Typed key by key, unlike the ticket, so that the field handles each key as it does for a user.
  await duration.pressSequentially('01:30');
  await ticket.fill('T-1234');
  await submit.click();
  // The array must match in length too, so the invalid attempt may not have sent anything. An hour
  // and a half, typed as 01:30, goes out as the duration `PT1H30M`.
  await expect
    .poll(() => bodies)
    .toMatchObject([{ day: '2027-01-12', duration: 'PT1H30M', ticket: 'T-1234' }]);
});

it('lets the user select text', async () => {
  const page = await show({ cards: ['contact'] });

  // Three clicks select the whole paragraph. The selection may take in white space around it,
  // hence the trim.
  await page.getByText('Jon Berg').click({ clickCount: 3 });
  expect(await page.evaluate(() => String(getSelection()).trim())).toBe('Jon Berg');
});

it('shows the tooltip of the column under the pointer, until that leaves', async () => {
  const page = await show({ cards: ['chart-tooltip'] });
  const column = page.locator('.v-datapoint').nth(1);
  const tooltip = page.locator('.v-m-tooltip');

  await column.hover();
  await tooltip.getByText('57').waitFor();
  const [box, anchor] = [await boxOf(tooltip), await boxOf(column)];
  // The distance sideways, whichever side the tooltip stands on. For a tooltip from 210 beside a
  // column that ends at 200 it is 10; where the two overlap, both differences are negative and
  // pass as well.
  expect(Math.max(box.left - anchor.right, anchor.left - box.right)).toBeLessThan(24);
  expect(Math.max(box.top - anchor.bottom, anchor.top - box.bottom)).toBeLessThan(24);
  await screenshot(page, 'chart-tooltip');

  // Takes the pointer to the window's corner, away from the column, after which the tooltip must
  // go by itself.
  await page.mouse.move(0, 0);
  await tooltip.waitFor({ state: 'hidden' });
});

it('opens the popover of a column that is pressed, within a narrow window', async () => {
  const page = await show({ cards: ['chart-popover'], theme: 'kaw_pellam_dark', width: NARROW });
  const popover = page.locator('.kawMPopover');

  await page.locator('.v-datapoint').nth(1).click();
  await popover.getByText('57').waitFor();
  // A popover that reached beyond the window would make the document wider than 320 and let it
  // scroll sideways.
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBe(NARROW);
  await expect
    .poll(() => popover.evaluate((element) => getComputedStyle(element).opacity))
    .toBe('1');
  await screenshot(page, 'chart-popover');
});

it('turns the pages of a carousel by a timer, until its card is gone', async () => {
  const page = await show({ cards: ['carousel'] });
  const shown = page.locator('.swiper-slide-active');
  await expect.poll(() => shown.textContent()).toBe('Goat cheese with thyme');
  await screenshot(page, 'carousel');

  const frames = await page.evaluate(async () => {
    const request = window.requestAnimationFrame;
    let count = 0;
    // Counts the requests for a frame and passes them on, so the page keeps working as before. The
    // former function must be saved first, or the new one would call itself.
    window.requestAnimationFrame = (callback) => {
      count++;
      return request(callback);
    };
    await new Promise((resolve) => setTimeout(resolve, 500));
    return count;
  });
  // A carousel that watched its timer frame by frame would ask for about 30 frames in half a
  // second at the usual 60 per second.
  expect(frames).toBeLessThan(5);
  await expect.poll(() => shown.textContent()).toBe('Pears of the first harvest');
  await expect.poll(() => shown.textContent()).toBe('Rye bread, fresh from eight');

  const isOver = await page.evaluate(() => {
    const pages = document.querySelector<Element & { swiper?: { destroyed?: boolean } }>('.swiper');
    // Taken before the card is destroyed, as its element may no longer be found afterwards.
    const turning = pages!.swiper!;
    kaw.ui.requireSync('kaw/ui/core/Element').closestTo('.kawFCard')!.destroy();
    return turning.destroyed;
  });
  // Checks the carousel itself, since one that only vanished from the page could still have its
  // timer running.
  expect(isOver).toBe(true);
});

interface Pages {
  on(event: 'resize', listener: () => void): void;
}

it('keeps a carousel within a page that lays out its cards in a grid', async () => {
  const page = await show({ cards: ['carousel'] });
  const width = await page.evaluate(
    () =>
      new Promise((resolve) => {
        const pages = document.querySelector<Element & { swiper?: Pages }>('.swiper')!;
        // Listens before the style is changed, so the resize can't be missed. The width is read
        // when the carousel has measured itself, which is when a grid that grows with its content
        // would start to widen.
        pages.swiper!.on('resize', () => resolve(document.documentElement.scrollWidth));
        // Drops the page's own grid tracks, so that the column takes its size from the content,
        // and adds a padding that changes the carousel's room.
        document.querySelector('main')!.style.cssText = 'grid-template: none; padding: 2rem';
      }),
  );
  // The default width of `show`. Any more would mean that the carousel has pushed the page apart.
  expect(width).toBe(480);
});

/** From the first page of the view's container to the second. */
function turnPage(page: Page): Promise<unknown> {
  // Needs a view with a container `pages` and a page `second`. The listener is attached before the
  // navigation starts, and the promise settles only when the turn is over, so the focus can be
  // checked at once.
  return page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
        const pages = getElementById<NavContainer>('view--pages')!;
        pages.attachAfterNavigate(() => resolve()).to('view--second');
      }),
  );
}

// The keys that follow after the form is free again. The third case adds a colon and a Backspace,
// which must be held back like the digits.
it.each([
  ['Text', ['0', '0']],
  ['Number', ['0', '0']],
  ['Text', ['Shift+:', '0', 'Backspace', '5']],
])(
  'leaves no half word in a field (%s) whose busy form has swallowed the first keys',
  async (type, rest) => {
    const page = await showPage();
    await showView(
      page,
      `<Input id="search" />
    <VBox id="form" busyIndicatorDelay="0">
      <Input id="count" type="${type}" value="24" /><Input id="price" />
    </VBox>`,
      {},
    );
    const setBusy = (isBusy: boolean) =>
      page.evaluate((flag) => {
        const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
        getElementById<Control>('view--form')!.setBusy(flag);
      }, isBusy);
    const textOf = (id: string) => page.locator(`#view--${id}-inner`).inputValue();

    await page.locator('#view--search-inner').click();
    // a busy machine makes pauses of its own
    await page.clock.install();
    // The page's clock stands still from here on, so to the page all keys come without a pause
    // between them. The minute ahead is there because the clock can only be moved forward.
    await page.clock.pauseAt(Date.now() + 60_000);
    await setBusy(true);
    await page.keyboard.press('Tab');
    // The busy form swallows this key. It is the start of a "300" whose rest must not arrive
    // alone.
    await page.keyboard.type('3');
    await setBusy(false);
    for (const key of rest) {
      await page.keyboard.press(key);
    }
    // Leaving the field ends the interrupted word, so the 5 typed next has to be taken by the
    // following field.
    await page.keyboard.press('Tab');
    await page.keyboard.type('5');
    // "24" is untouched: neither "00" nor any other remainder has replaced it.
    expect([await textOf('count'), await textOf('price')]).toEqual(['24', '5']);

    await page.keyboard.press('Shift+Tab');
    await setBusy(true);
    await page.keyboard.type('3');
    // Lets 600 milliseconds pass on the page's clock while the form is still busy. After such a
    // pause the next keys count as a new word, and "300" is taken in full.
    await page.clock.runFor(600);
    await setBusy(false);
    await page.keyboard.type('300');
    expect(await textOf('count')).toBe('300');
  },
);
