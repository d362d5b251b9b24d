/** Fingers on a phone, and the keyboard on its screen. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Menu } from '../../src/kaw/m/Menu.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, show, useGallery } from './gallery.ts';
import { dataOf, openById, showView } from './view.ts';

useGallery();

/**
 * What showOnPhone passes unless a test names another one. Such a string changes what the page is
 * told about its browser, not the engine that draws it.
 */
const PHONE =
  'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/126.0.0.0 Mobile Safari/537.36';
const IPHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 Version/17.0 Mobile/15E148 Safari/604.1';
/**
 * In CSS pixels. Several points are reckoned from it, such as WIDTH / 2 for the middle, but others
 * are plain numbers, such as the 300 where a flick begins; those have to stay inside the page if
 * this gets smaller.
 */
const WIDTH = 360;

/**
 * Puts a view, written as XML, on a page without cards. The data is what bindings like {/count}
 * read and write, and what the tests look at through dataOf at the end. With the default {} a key
 * is there only once a control has written it, so an exact comparison also shows which fields were
 * left alone.
 */
async function showOnPhone(content: string, data: object = {}, userAgent = PHONE): Promise<Page> {
  const page = await show({ cards: [], width: WIDTH, userAgent, hasTouch: true });
  await showView(page, content, data);
  return page;
}

/** Fingers that have stopped a flick, and clicks. */
interface Seen {
  /**
   * Counts the touches whose start can't be cancelled, which is how the browser reports a finger
   * that lands while the page is still scrolling.
   */
  fingers: number;
  clicks: number;
}

/** A finger goes up by so many pixels, or to the right, and leaves, at once or after a rest. */
async function flick(
  page: Page,
  x: number,
  y: number,
  up: number,
  right = 0,
  rest = 0,
): Promise<void> {
  // Playwright's touchscreen can only tap, so a finger that moves has to be sent through the
  // DevTools protocol, which needs a Chromium browser.
  const devtools = await page.context().newCDPSession(page);
  // Part 0 puts the finger down and the six others move it by a sixth each. With up = 120 and y =
  // 500 it is at 500, 480, 460 and so on to 380. The short pauses make it a quick movement rather
  // than one jump.
  for (const part of [0, 1, 2, 3, 4, 5, 6]) {
    await devtools.send('Input.dispatchTouchEvent', {
      type: part ? 'touchMove' : 'touchStart',
      touchPoints: [{ x: x + (right * part) / 6, y: y - (up * part) / 6 }],
    });
    await page.waitForTimeout(10);
  }
  // Without a rest the finger leaves at speed and the page may glide on. With one it stays down at
  // its last point, so that whatever counts how long it is held has time to do so.
  await page.waitForTimeout(rest);
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

it('keeps the field of a dialog in sight when the keyboard comes', async () => {
  // Fourteen fields are more than fit on the screen once the keyboard is there, and the twelfth,
  // which is tapped below, is one that it would cover.
  const fields = '<Input width="100%" />'.repeat(14);
  const page = await showOnPhone(`<Text text="Page" /><Dialog id="form">${fields}</Dialog>`);
  await openById(page, 'form');
  const field = page.locator('#view--form input').nth(11);
  await field.tap();
  // No real keyboard comes up in this browser. A lower viewport stands for one, here and in the
  // other tests where it comes.
  await page.setViewportSize({ width: WIDTH, height: 330 });
  // The difference is positive when the field ends below the visible part of the dialog. Less than
  // 1 allows for fractions of a pixel, and polling allows for the scrolling that follows the
  // resize.
  await expect
    .poll(
      async () =>
        (await boxOf(field)).bottom - (await boxOf(page.locator('#view--form-cont'))).bottom,
    )
    .toBeLessThan(1);
});

it.each([PHONE, IPHONE])('keeps a field in sight when its table turns: %s', async (userAgent) => {
  // Four columns don't fit into 360 pixels but do into 740, so each turn moves cells below their
  // row or back and changes the height of all rows above the field.
  const columns = '<Column><Text text="Dish" /></Column>'.repeat(4);
  const page = await showOnPhone(
    `<ScrollContainer height="300px" vertical="true">
      <Table items="{/rows}" autoPopinMode="true"><columns>${columns}</columns>
        <ColumnListItem><Text text="Soup" /><Switch /><Switch /><Input /></ColumnListItem>
      </Table>
    </ScrollContainer>`,
    { rows: Array.from({ length: 30 }, () => ({})) },
    userAgent,
  );
  // Each row has one field, so this is in the sixteenth row, with fifteen rows above it that can
  // push it away.
  const field = page.getByRole('textbox').nth(15);
  await field.tap();
  await page.setViewportSize({ width: WIDTH, height: 340 });
  await page.waitForTimeout(100);
  for (const width of [740, WIDTH]) {
    await page.setViewportSize({ width, height: 340 });
    // The fourth header tells whether the table has been laid out for the new width. Without this
    // wait the position could be read from the old layout and pass too early.
    await page
      .getByRole('columnheader')
      .nth(3)
      .waitFor({ state: width > WIDTH ? 'visible' : 'hidden' });
    // The top of the field has to be between 20 and 280, which is inside the scrolled area of 300
    // pixels.
    await expect.poll(async () => Math.abs((await boxOf(field)).top - 150)).toBeLessThan(130);
  }
});

it('keeps a popover open whose opener the keyboard covers', async () => {
  // The box of 600 pixels puts the opener below the 400 that are left when the keyboard has come,
  // while the popover has to stay.
  const page = await showOnPhone(
    `<VBox height="600px" /><Button id="opener" text="Note" />
    <Popover id="note" title="Note">
      <Input value="{/note}" />
      <CheckBox id="urgent" selected="{/isUrgent}" />
      <CheckBox id="private" selected="{/isPrivate}" />
    </Popover>`,
    {},
  );
  // This function runs in the page, where the imports of this test don't exist, so the class is
  // fetched from there. It can't see variables of the test either, unless they are handed over as
  // an argument.
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const popover = getElementById('view--note') as unknown as { openBy(opener: object): void };
    popover.openBy(getElementById('view--opener')!);
  });
  await page.locator('#view--note input').tap();
  await page.setViewportSize({ width: WIDTH, height: 400 });
  // it is asked several times a second whether the opener is in sight
  await page.waitForTimeout(500);
  // The keys go to whatever has the focus, so the text arrives in the data only if the popover is
  // still open and its field hasn't lost the focus.
  await page.keyboard.type('quiet');
  await page.locator('#view--urgent').tap();
  // the keyboard leaves later than the focus
  await page.waitForTimeout(500);
  await page.locator('#view--private').tap();
  expect(await dataOf(page)).toEqual({ note: 'quiet', isUrgent: true, isPrivate: true });
});

it('keeps telling what is wrong with a field when the keyboard comes up from below it', async () => {
  const text = 'Enter the place of your stall';
  // The box above puts the field below the 330 pixels that remain, and the one beneath it leaves
  // room to scroll it up.
  const page = await showOnPhone(
    `<VBox height="600px" /><Input valueState="Error" valueStateText="${text}" /><VBox height="600px" />`,
  );
  const field = page.getByRole('textbox');
  await field.tap();
  const message = page.locator('.kawMValueStateMessage', { hasText: text });
  await message.waitFor();
  await page.setViewportSize({ width: WIDTH, height: 330 });
  // The field has to be scrolled into the 330 pixels first, as the message can only be judged
  // beside a field that is in sight.
  await expect.poll(async () => (await boxOf(field)).bottom).toBeLessThan(331);
  // it is asked several times a second whether the field is in sight
  await page.waitForTimeout(500);
  expect((await boxOf(message)).bottom).toBeLessThan(331);
});

it('keeps popovers open whose fields are picked from dialogs that fill the screen', async () => {
  const page = await showOnPhone(
    `<Button id="opener" text="View" />
    <Popover id="settings"><Button id="more" text="Filter" /></Popover>
    <Popover id="filter">
      <Select id="town" selectedKey="{/town}"><core:Item key="kiel" text="Kiel" /><core:Item key="ulm" text="Ulm" /></Select>
      <DatePicker id="due" value="{/due}" valueFormat="yyyy-MM-dd" />
    </Popover>`,
    { town: 'kiel', due: '2027-03-14' },
  );
  // The order matters: the opener of the second popover is a button inside the first, so the first
  // has to be open by then.
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const openBy = (id: string, opener: string) =>
      getElementById<Menu>(`view--${id}`)!.openBy(getElementById(`view--${opener}`)!);
    openBy('settings', 'opener');
    openBy('filter', 'more');
  });
  // Each pair is the place to tap and the choice to take in the dialog that opens from it. The
  // date begins in March 2027, so the 17th is in the month that is shown.
  const picks = [
    ['#view--town', page.getByRole('option', { name: 'Ulm' })],
    ['#view--due .kawMInputBaseIcon', page.getByRole('gridcell', { name: 'March 17' })],
  ] as const;
  for (const [field, choice] of picks) {
    await page.waitForTimeout(600); // a second fast press wouldn't count
    await page.locator(field).tap();
    await choice.waitFor();
    await page.waitForTimeout(600);
    await choice.tap();
    // The dialog covers the screen, so the next field can't be reached before it has gone.
    await choice.waitFor({ state: 'hidden' });
  }
  expect(await dataOf(page)).toEqual({ town: 'ulm', due: '2027-03-17' });
  const popover = page.locator('#view--filter');
  expect(await popover.isVisible()).toBe(true);
  // A tap outside still has to close the popover. Otherwise one that never closes at all would
  // pass as well.
  await page.touchscreen.tap(WIDTH / 2, 700);
  await popover.waitFor({ state: 'hidden' });
});

it('gives a second fast press to nothing that has taken the place of the first', async () => {
  let page: Page;
  let duration: number;
  // The two boxes are never visible together, so the role finds whichever is there now. The tap
  // goes to bare coordinates, as a locator would wait until the box is ready and lose the time
  // that matters here.
  const tap = async () => {
    const { left, top } = await boxOf(page.getByRole('checkbox'));
    await page.touchscreen.tap(left + 10, top + 10);
  };
  // A press counts as fast only if it comes soon after the first. When more than 400 ms have gone
  // by, the attempt says nothing, and a new page with fresh data is shown, since the first box has
  // already been ticked.
  do {
    // The backslash leaves the inner expression to the view. Without it the template string would
    // try to evaluate it here.
    page = await showOnPhone(
      `<CheckBox text="Go on" selected="{/isOn}" visible="{= !\${/isOn}}" />
      <CheckBox text="Accept" selected="{/isAccepted}" visible="{/isOn}" />`,
      { isOn: false, isAccepted: false },
    );
    await tap();
    const start = Date.now();
    await page.getByText('Accept').waitFor();
    await tap();
    duration = Date.now() - start;
    // a busy machine may make them two slow presses
  } while (duration > 400);
  expect(await dataOf(page)).toEqual({ isOn: true, isAccepted: false });
  // The same press at the same place counts after a pause, which shows that the box was only
  // shielded from the fast one and not dead.
  await page.waitForTimeout(600);
  await tap();
  expect(await dataOf(page)).toEqual({ isOn: true, isAccepted: true });
});

// The finger goes down on "Oak", the first row. In the first case "Ash" is in its place when it
// leaves, so nothing may be ticked. In the second "Oak" is first again, though its row has been
// made anew, and gets the tick.
it.each([
  ['nothing where another one has come', ['Ash', 'Oak', 'Pine'], []],
  ['the one that is still there', ['Oak', 'Pine', 'Yew'], ['Oak']],
])('ticks in a list whose rows are made anew below the finger %s', async (_, trees, felled) => {
  // The name serves as id, and all rows share one park, so they come as a single group.
  const toRows = (names: string[]) =>
    names.map((tree) => ({ id: tree, park: 'North', tree, isFelled: false }));
  const page = await showOnPhone(
    `<List growing="true" items="{path: '/rows', sorter: {path: 'park', group: true}}">
      <CustomListItem><CheckBox text="{tree}" selected="{isFelled}" /></CustomListItem>
    </List>`,
    { rows: toRows(['Oak', 'Pine']) },
  );
  const { left, top } = await boxOf(page.getByRole('checkbox').first());
  // The touch is sent in two halves, as the rows have to change between them, while the finger is
  // down. A tap would do both at once.
  const devtools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: left + 10, y: top + 10 });
  // The whole array is replaced, not single rows. The new rows are handed over as an argument
  // because this runs in the page.
  await page.evaluate((rows) => {
    const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
    (view.getModel() as JSONModel).setProperty('/rows', rows);
  }, toRows(trees));
  await page.getByText(trees.at(-1)!).waitFor();
  await page.waitForTimeout(100);
  await touch('touchEnd');
  await page.waitForTimeout(100);
  const { rows } = (await dataOf(page)) as { rows: ReturnType<typeof toRows> };
  expect(rows.filter((row) => row.isFelled).map((row) => row.tree)).toEqual(felled);
});

it('takes a press right after a swipe, on what that has brought to where it began', async () => {
  const page = await showOnPhone(
    `<List items="{/rows}" swipeDirection="EndToBegin">
      <swipeContent><CheckBox selected="{/isDone}" /></swipeContent>
      <StandardListItem title="{tree}" />
    </List>`,
    { rows: [{ tree: 'Linden' }], isDone: false },
  );
  const { top, height } = await boxOf(page.getByRole('listitem'));
  // Near the right edge, at x = 320, and halfway down the row. The swipe goes 150 pixels to the
  // left from there, to 170, and brings the box to the place where it began.
  const [x, y] = [WIDTH - 40, top + height / 2];
  await flick(page, x, y, 0, -150);
  await page.getByRole('checkbox').waitFor();
  // There is no pause before this on purpose: a press that follows the swipe at once has to count,
  // even at the very point where the swipe started.
  await page.touchscreen.tap(x, y);
  await expect.poll(() => dataOf(page)).toMatchObject({ isDone: true });
});

it('shows all of a message at a field that is narrower than it, near the edge of the page', async () => {
  const text = 'Enter a value in this form: 31.12.2026, or leave it empty';
  // The button pushes the narrow field away from the edge, but a message as wide as its text would
  // still reach past it if it simply began where the field does.
  const page = await showOnPhone(
    `<HBox justifyContent="End"><Input width="120px" valueState="Error" valueStateText="${text}" /><Button text="Delete" /></HBox>`,
  );
  await page.getByRole('textbox').tap();
  const message = page.locator('.kawMValueStateMessage');
  await message.waitFor();
  const { left, right } = await boxOf(message);
  expect(left).toBeGreaterThanOrEqual(0);
  expect(right).toBeLessThanOrEqual(WIDTH);
});

it('leaves the focus in the field into which a pressed button has put it', async () => {
  const page = await showOnPhone('<Button id="add" text="Add" /><Input id="name" />');
  await page.evaluate(() => {
    const Element = kaw.ui.requireSync('kaw/ui/core/Element');
    const find = (id: string) => Element.getElementById(`view--${id}`)!;
    find('add').attachEvent('press', () => find('name').focus());
  });
  await page.getByRole('button', { name: 'Add' }).tap();
  // The focus could be moved again shortly after the press, so the test waits and then looks once.
  // A poll would already pass if the field had the focus for just a moment.
  await page.waitForTimeout(100);
  expect(await holdsFocus(page.locator('input'))).toBe(true);
});

it('brings no keyboard when a finger presses the steps of a number', async () => {
  const page = await showOnPhone('<StepInput value="{/count}" />', { count: 1 });
  await page.getByTitle('Increase').tap();
  await expect.poll(() => dataOf(page)).toEqual({ count: 2 });
  // The focus in the input is what would bring the keyboard. It might arrive later than the new
  // count, hence the wait before the look.
  await page.waitForTimeout(100);
  expect(await holdsFocus(page.locator('input'))).toBe(false);
});

// The two controls write different types: the steps give the number 12, the plain input the text
// "12".
it.each([
  ['StepInput', 12],
  ['Input type="Number" textAlign="End"', '12'],
])(
  'takes the number that is typed in place of the zero beside which a finger has touched: %s',
  async (field, count) => {
    const page = await showOnPhone(`<${field} value="{/count}" />`, { count: 0 });
    // The tap has to get the zero out of the way. If it stayed, the typed digits would give "120"
    // or "012", depending on the caret. Tab then leaves the field, so that its value is written.
    await page.locator('input').tap();
    await page.keyboard.type('12');
    await page.keyboard.press('Tab');
    expect(await dataOf(page)).toEqual({ count });
  },
);

it('brings no keyboard when the next field gets the focus of a box that a press disables', async () => {
  // The data is empty, so the box begins enabled. The press sets /isSent, which disables it at
  // once, and a disabled box can't keep the focus.
  const page = await showOnPhone(
    `<CheckBox text="Sent" selected="{/isSent}" enabled="{= !\${/isSent} }" /><Input />`,
  );
  await page.getByRole('checkbox').tap();
  const field = page.getByRole('textbox');
  await expect.poll(() => holdsFocus(field)).toBe(true);
  // With "none" the browser shows no keyboard although the field has the focus. A finger on the
  // field itself has to take the attribute away again, or nobody could type there.
  expect(await field.getAttribute('inputmode')).toBe('none');
  await field.tap();
  expect(await field.getAttribute('inputmode')).toBe(null);
});

// None of these may be read as a number, not even in part: "3-8" must become neither 3 nor 38.
it.each(['3-8', '1,5', '38,4 °C'])(
  'keeps the number where "%s" is typed into its steps',
  async (text) => {
    const steps = '<StepInput value="{/count}" displayValuePrecision="1" />';
    const page = await showOnPhone(`${steps}<Input id="next" />`, { count: 7 });
    const field = page.getByRole('spinbutton');
    await field.fill('');
    // The keys are sent one by one, so that what the control does at each of them also happens.
    // Filling the field would put in the whole text at once.
    await field.pressSequentially(text);
    // The second visit matters as much as the first: coming back and leaving again mustn't turn
    // the wrong text into a number or drop the error.
    for (const _visit of [1, 2]) {
      await page.locator('#view--next input').focus();
      await expect.poll(() => field.getAttribute('aria-invalid')).toBe('true');
      await field.focus();
    }
    expect(await dataOf(page)).toEqual({ count: 7 });
  },
);

it('brings back to a field who has emptied it with a finger, when it says that it is required', async () => {
  // The field turns to an error as soon as its text is empty, so emptying it also changes its
  // state at the same moment, and the focus has to survive that.
  const state = `{= \${/text} ? 'None' : 'Error'}`;
  const field = `<Input value="{/text}" valueState="${state}" showClearIcon="true" />`;
  const page = await showOnPhone(field, { text: 'Kiel' });
  await page.locator('input').focus();
  await page.getByLabel('Clear').tap();
  await expect.poll(() => dataOf(page)).toEqual({ text: '' });
  await page.waitForTimeout(100);
  expect(await holdsFocus(page.locator('input'))).toBe(true);
});

it.each(['<SearchField value="{/text}" />', '<Input value="{/text}" showClearIcon="true" />'])(
  'leaves the focus in a field that a finger has emptied: %s',
  async (control) => {
    const page = await showOnPhone(control, { text: 'Hafen' });
    const field = page.locator('input');
    await field.tap();
    await page.getByRole('button', { name: 'Clear' }).tap();
    await expect.poll(() => dataOf(page)).toEqual({ text: '' });
    await page.waitForTimeout(100);
    expect(await holdsFocus(field)).toBe(true);
  },
);

const COMBO_BOX =
  '<ComboBox id="town" value="{/town}"><core:Item key="kiel" text="Kiel" /></ComboBox>';

// The first entry is where the finger touches: the input or the icon beside it. The third case has
// an input with suggestions instead of a combo box.
it.each([
  ['input', COMBO_BOX],
  ['.kawMInputBaseIcon', COMBO_BOX],
  [
    'input',
    `<Input id="town" value="{/town}" showSuggestion="true" startSuggestion="0">
      <suggestionItems><core:Item key="kiel" text="Kiel" /></suggestionItems></Input>`,
  ],
])(
  'keeps the focus in the field for which a dialog has closed, without a keyboard: %s of %s',
  async (place, field) => {
    const page = await showOnPhone(`<Input id="name" />${field}`);
    const town = page.locator('#view--town-inner');
    // Another field has the focus first, so that the focus at the end can't be mistaken for one
    // that was merely left where it was before.
    await page.locator('#view--name input').tap();
    await page.locator(`#view--town ${place}`).tap();
    await expect.poll(() => holdsFocus(page.locator('#view--town-popup'))).toBe(true);
    await page.waitForTimeout(600); // a second fast press wouldn't count
    await page.getByRole('option', { name: 'Kiel' }).tap();
    // The data gets the text "Kiel", not the key "kiel". The other field isn't bound and so
    // doesn't show up here.
    await expect.poll(() => dataOf(page)).toEqual({ town: 'Kiel' });
    await expect.poll(() => holdsFocus(town)).toBe(true);
    expect(await town.getAttribute('inputmode')).toBe('none');
    await town.tap();
    expect(await town.getAttribute('inputmode')).toBe(null);
  },
);

it.each(['input', '.kawMInputBaseIcon'])(
  'leaves who has picked a time by finger in its field, and so the next key to the next one: %s',
  async (place) => {
    const page = await showOnPhone(
      `<Input id="name" />
      <TimePicker id="time" value="{/time}" valueFormat="HH:mm" displayFormat="HH:mm" />
      <Input value="{/count}" />`,
    );
    await page.locator('#view--name input').tap();
    await page.locator(`#view--time ${place}`).tap();
    // the popover itself has the focus for a moment
    await page.locator(':is(.kawMPopover, .kawMDialog) :focus').waitFor();
    await page.keyboard.type('0145');
    await page.getByRole('button', { name: 'OK' }).tap();
    await expect.poll(() => holdsFocus(page.locator('#view--time input'))).toBe(true);
    // This is the actual check of the focus: Tab has to go from the time to the field after it.
    // From any other place the "12" wouldn't end up in /count.
    await page.keyboard.press('Tab');
    await page.keyboard.type('12');
    await page.keyboard.press('Tab');
    expect(await dataOf(page)).toEqual({ time: '01:45', count: '12' });
  },
);

it('opens a time again only for a finger, and not when the date after it has been picked', async () => {
  const page = await showOnPhone(
    `<TimePicker id="time" value="{/time}" valueFormat="HH:mm" displayFormat="HH:mm" />
    <DatePicker id="day" value="{/day}" valueFormat="yyyy-MM-dd" />`,
    { time: '10:30', day: '2026-06-13' },
  );
  // The second locator matches any popover or dialog, whichever field it belongs to, so that a
  // time picker that opens again is found too.
  const [time, popup] = [
    page.locator('#view--time input'),
    page.locator('.kawMPopover, .kawMDialog'),
  ];
  await page.locator('#view--time .kawMInputBaseIcon').tap();
  await page.getByRole('button', { name: 'OK' }).tap();
  // The time has to have the focus once before the date is picked. Only then could its picker come
  // back when the one of the date closes.
  await expect.poll(() => holdsFocus(time)).toBe(true);
  await page.locator('#view--day .kawMInputBaseIcon').tap();
  await page.locator('[id$="-20260617"]').tap();
  await expect.poll(() => dataOf(page)).toEqual({ time: '10:30', day: '2026-06-17' });
  await page.locator('#view--day-RP-popover').waitFor({ state: 'hidden' });
  expect(await popup.filter({ visible: true }).count()).toBe(0);
  await time.tap();
  await page.locator('#view--time-NP').waitFor();
});

it('brings no keyboard for a picked date that the field then shows, until its label is touched', async () => {
  const page = await showOnPhone(
    `<Label text="Due" labelFor="due" />
    <DatePicker id="due" value="{/due}" displayFormat="d.M.yyyy" valueFormat="yyyy-MM-dd" />`,
    { due: '2027-03-14' },
  );
  const due = page.locator('#view--due input');
  await page.locator('#view--due .kawMInputBaseIcon').tap();
  await page.waitForTimeout(600); // a second fast press wouldn't count
  await page.getByRole('gridcell', { name: 'March 17' }).tap();
  // The field shows the date as 17.3.2027 while the data holds 2027-03-17. The focus is looked at
  // only after this new text has been set.
  await expect.poll(() => due.inputValue()).toBe('17.3.2027');
  await expect.poll(() => holdsFocus(due)).toBe(true);
  await page.waitForTimeout(100);
  expect(await due.getAttribute('inputmode')).toBe('none');
  // Touching the label counts as touching the field, so the attribute that holds the keyboard back
  // has to go here as well.
  await page.getByText('Due').tap();
  expect(await due.getAttribute('inputmode')).toBe(null);
});

it('shows the whole clock when the phone lies on its side', async () => {
  const page = await showOnPhone('<DateTimePicker id="field" />');
  await page.locator('#view--field .kawUiIcon').tap();
  await page.waitForTimeout(600); // a second fast press wouldn't count
  await page.getByText('Time', { exact: true }).tap();
  // Only 360 pixels of height are left now. The bottom of the clock may touch the top of the
  // footer but not lie below it.
  await page.setViewportSize({ width: 740, height: WIDTH });
  const clock = page.locator('.kawMTPCActive');
  const footer = page.locator('.kawMDialogFooter');
  await expect
    .poll(async () => (await boxOf(clock)).bottom - (await boxOf(footer)).top)
    .toBeLessThanOrEqual(0);
});

it('keeps a dialog in the middle when the phone is turned while a picker is open there', async () => {
  const page = await showOnPhone(
    '<Text text="Page" /><Dialog id="visit"><TimePicker id="start" /></Dialog>',
  );
  const devtools = await page.context().newCDPSession(page);
  // only then it zooms out from a picker that is still beside its screen
  const turn = (width: number, height: number) =>
    devtools.send('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      deviceScaleFactor: 1,
      mobile: true,
    });
  // It starts on its side, so that the last turn makes the page narrower while the picker is open.
  await turn(740, WIDTH);
  await openById(page, 'visit');
  await page.locator('#view--start').tap();
  await page.getByText('OK').waitFor();
  await turn(WIDTH, 740);
  // The middle of the dialog is compared with the middle of the page, 180, and may be off by less
  // than two pixels.
  await expect
    .poll(async () => {
      const { left, width } = await boxOf(page.locator('#view--visit'));
      return Math.abs(left + width / 2 - WIDTH / 2);
    })
    .toBeLessThan(2);
});

it('keeps a toast in sight when the keyboard comes', async () => {
  const page = await showOnPhone('<Text text="Page" />');
  // The toast stays for a minute, so it can't go away by itself while the test is looking at it.
  await page.evaluate(() =>
    kaw.ui.requireSync('kaw/m/MessageToast').show('Not saved', { duration: 60_000 }),
  );
  const toast = page.getByText('Not saved');
  await toast.waitFor();
  await page.setViewportSize({ width: WIDTH, height: 400 });
  await expect.poll(async () => (await boxOf(toast)).bottom).toBeLessThan(400);
});

it('stays where a finger has scrolled a list when a message closes that came over it', async () => {
  const page = await showOnPhone(
    `<ScrollContainer height="400px" vertical="true">
      <List id="list" headerText="Visits" sticky="HeaderToolbar" mode="MultiSelect" items="{/rows}">
        <StandardListItem title="Visit {number}" />
      </List>
    </ScrollContainer>
    <Dialog id="message"><Text text="Call back" /></Dialog>`,
    { rows: Array.from({ length: 60 }, (_, number) => ({ number })) },
  );
  // The tick puts the focus into one of the first rows. After scrolling to "Visit 40" that row is
  // out of sight, and giving the focus back to it would normally make the browser scroll there.
  await page.getByRole('checkbox').nth(3).tap();
  const row = page.getByText('Visit 40', { exact: true });
  await row.scrollIntoViewIfNeeded();
  const { top } = await boxOf(row);
  await openById(page, 'message');
  await expect.poll(() => holdsFocus(page.getByRole('dialog'))).toBe(true);
  await page.keyboard.press('Escape');
  await expect.poll(() => holdsFocus(page.locator('#view--list'))).toBe(true);
  await page.waitForTimeout(100);
  expect((await boxOf(row)).top).toBe(top);
});

const FIELD = '<Input value="{/note}" />';
/**
 * A plain checkbox of the browser, without a control around it. Its tag is escaped because it is
 * written inside an attribute.
 */
const TICK = `<core:HTML content="&lt;input type='checkbox'&gt;" />`;
const HERE = '<Text text="Here" />';
/**
 * Higher than the scrolled area of 400 pixels, so what lies on its two sides is never in sight
 * together.
 */
const GAP = '<VBox height="600px" />';

it.each([
  ['down', FIELD + GAP + HERE + TICK + GAP, ''],
  ['up to the very top', HERE + TICK + GAP + FIELD + GAP, ''],
  ['up, in what lies below the scrolled area,', HERE + GAP + FIELD + GAP, TICK],
])(
  'takes the press of who has scrolled %s from a word that is being composed, and stays there',
  async (_way, scrolled, below) => {
    const page = await showOnPhone(
      `<ScrollContainer height="400px" vertical="true">${scrolled}</ScrollContainer>${below}`,
    );
    await page.getByRole('textbox').tap();
    const keyboard = await page.context().newCDPSession(page);
    const composed = { text: 'ivy', selectionStart: 3, selectionEnd: 3 };
    // The word is left unfinished, as a phone keyboard does while it still offers other words. The
    // press takes the focus away and has to end it, so "ivy" must be in the data afterwards.
    await keyboard.send('Input.imeSetComposition', composed);
    const here = page.getByText('Here', { exact: true });
    await here.scrollIntoViewIfNeeded();
    const { top } = await boxOf(here);
    const tick = page.getByRole('checkbox');
    await tick.tap();
    expect(await tick.isChecked()).toBe(true);
    // The field is out of sight when it loses the focus. Finishing its word mustn't scroll back to
    // it, or the press would miss its target.
    expect((await boxOf(here)).top).toBe(top);
    expect(await dataOf(page)).toEqual({ note: 'ivy' });
  },
);

it('takes the press of who has scrolled on from a field, also after a dialog, and stays there', async () => {
  const page = await showOnPhone(
    `<ScrollContainer height="400px" vertical="true">
      <Input value="{/note}" /><VBox height="600px" />
      <CheckBox selected="{/isDone}" /><VBox height="600px" />
    </ScrollContainer>
    <Dialog id="message"><Text text="Call back" /></Dialog>`,
  );
  const field = page.getByRole('textbox');
  await field.tap();
  const tick = page.getByRole('checkbox');
  await tick.scrollIntoViewIfNeeded();
  // Measured before the dialog comes. The tap at the end goes to these coordinates, because a
  // locator would scroll the box into sight by itself and so hide a jump.
  const { left, top } = await boxOf(tick);
  await openById(page, 'message');
  await expect.poll(() => holdsFocus(page.getByRole('dialog'))).toBe(true);
  await page.keyboard.press('Escape');
  await expect.poll(() => holdsFocus(field)).toBe(true);
  // for half a second, fingers reach nothing below a dialog that has closed
  await page.waitForTimeout(1000);
  await page.touchscreen.tap(left + 5, top + 5);
  expect(await dataOf(page)).toEqual({ isDone: true });
  expect((await boxOf(tick)).top).toBe(top);
});

it('lets the text of a field be selected in a row that has a menu', async () => {
  const page = await showOnPhone(
    `<List items="{/rows}">
      <contextMenu><Menu><MenuItem text="Skip" /></Menu></contextMenu>
      <CustomListItem><Input value="{pulse}" /></CustomListItem>
    </List>`,
    { rows: [{ pulse: '70' }] },
  );
  const field = page.getByRole('textbox');
  await field.tap();
  // the browser asks for a menu then, as when a finger rests there
  await field.press('Control+a');
  await page.waitForTimeout(500);
  // The new digits replace "70" only while all of it is selected. If the menu of the row had taken
  // the focus or the selection, "88" alone wouldn't be the result.
  await page.keyboard.type('88');
  await field.blur();
  expect(await dataOf(page)).toEqual({ rows: [{ pulse: '88' }] });
});

it('stays on its page when a thing or a row is swiped, where the browser would go back', async () => {
  const page = await showOnPhone(
    `<t:ThingCollection xmlns:t="kaw.suite.ui.commons"><Text text="Quay" /></t:ThingCollection>
    <List items="{/rows}">
      <swipeContent><Button text="Delete" /></swipeContent><StandardListItem title="{place}" />
    </List>`,
    { rows: [{ place: 'Pier' }] },
  );
  // There has to be an entry to go back to. If the browser took the swipe for itself, "#pier"
  // would vanish from the address.
  await page.evaluate(() => history.pushState(null, '', '#pier'));
  for (const text of ['Quay', 'Pier']) {
    const { top } = await boxOf(page.getByText(text));
    await flick(page, 60, top, 0, 240);
  }
  // Shows that the swipe did reach the row, so that the unchanged address isn't just the result of
  // a swipe that nobody noticed.
  await page.getByRole('button', { name: 'Delete' }).waitFor();
  await page.waitForTimeout(500);
  expect(new URL(page.url()).hash).toBe('#pier');
});

// Typed digits are taken over without "OK", an empty field stays empty, and "x", which is no time,
// leaves the former one. The last number is the height at which the finger touches.
it.each([
  ['', '1745', '17:45', 700],
  ['', '', '', 700],
  ['11:30', 'x', '11:30', 700],
  // on the field itself
  ['11:30', '1745', '17:45', 64],
])(
  'turns "%s" by "%s" into "%s" when a finger goes on without "OK"',
  async (former, typed, time, y) => {
    const formats = 'valueFormat="HH:mm" displayFormat="HH:mm"';
    const page = await showOnPhone(`<TimePicker value="{/time}" ${formats} />`, { time: former });
    await page.locator('input').tap();
    // the popover itself has the focus for a moment
    await expect.poll(() => holdsFocus(page.locator('.kawMPopover input').first())).toBe(true);
    await page.keyboard.type(typed);
    await page.touchscreen.tap(WIDTH / 2, y);
    await page.getByText('Cancel').waitFor({ state: 'hidden' });
    expect(await dataOf(page)).toEqual({ time });
  },
);

it('has a duration begin with no hours, so that "45" minutes are no more than that', async () => {
  const page = await show({ cards: ['form'], width: WIDTH, userAgent: PHONE, hasTouch: true });
  const field = page.getByLabel('Duration');
  await field.tap();
  await expect.poll(() => holdsFocus(page.locator('.kawMPopover'))).toBe(true);
  // The last field is the one for the minutes. The hours aren't touched, so the "00" in the result
  // is what the popover began with.
  await page.locator('.kawMPopover input').last().tap();
  await page.keyboard.type('45');
  await page.getByText('OK').last().tap();
  await expect.poll(() => field.inputValue()).toBe('00:45');
});

it('shows the hidden actions of a toolbar without a keyboard over them', async () => {
  // This puts the search field into the popover whatever the width, so it would be a likely place
  // for the focus when the popover opens.
  const hidden = '<layoutData><OverflowToolbarLayoutData priority="AlwaysOverflow" /></layoutData>';
  const page = await showOnPhone(
    `<OverflowToolbar id="bar"><SearchField>${hidden}</SearchField></OverflowToolbar>`,
  );
  await page.locator('#view--bar-overflowButton').tap();
  const popover = page.locator('#view--bar-popover');
  await expect.poll(() => holdsFocus(popover)).toBe(true);
  expect(await holdsFocus(page.getByRole('searchbox'))).toBe(false);
});

it('scrolls from where a slider is, and leaves that alone', async () => {
  const page = await showOnPhone(
    '<VBox height="2000px"><VBox height="400px" /><Slider id="level" value="{/level}" /></VBox>',
    { level: 30 },
  );
  const { left, top, height } = await boxOf(page.locator('#view--level'));
  // The finger starts on the slider and goes up by 120. The page has to follow it, and the value
  // has to stay at 30.
  await flick(page, left + 200, top + height / 2, 120);
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(50);
  expect(await dataOf(page)).toEqual({ level: 30 });
});

it('counts no steps while a finger scrolls the page from their button', async () => {
  const page = await showOnPhone(
    '<VBox height="2000px"><VBox height="400px" /><StepInput value="{/count}" /></VBox>',
    { count: 1 },
  );
  const { left, top } = await boxOf(page.getByTitle('Increase'));
  // The finger stays for a second after it has moved. A button that still counted as held would go
  // on adding steps in that time.
  await flick(page, left + 10, top + 10, 120, 0, 1000);
  expect(await page.evaluate(() => scrollY)).toBeGreaterThan(50);
  expect(await dataOf(page)).toEqual({ count: 1 });
});

it('scrolls from the postings of an account, whose header a finger drags', async () => {
  const account = '<t:TAccount title="Cash"><t:debit><t:TAccountItem value="5" /></t:debit>';
  const page = await showOnPhone(
    `<VBox xmlns:t="kaw.suite.ui.commons.taccount" height="2000px">
      <t:TAccountGroup>${`${account}</t:TAccount>`.repeat(3)}</t:TAccountGroup></VBox>`,
  );
  // Gives how far the page has moved for this one flick, as the position before it is taken off.
  // The wait lets it glide to its end first.
  const scrolled = async (part: string) => {
    const { left, top } = await boxOf(page.locator(part).last());
    const before = await page.evaluate(() => scrollY);
    await flick(page, left + 60, top + 9, 120);
    await page.waitForTimeout(300);
    return (await page.evaluate(() => scrollY)) - before;
  };
  expect(await scrolled('.kawSuiteUiCommonsAccountHeader')).toBe(0);
  expect(await scrolled('.kawSuiteUiCommonsAccountItem')).toBeGreaterThan(50);
});

it.each([
  '<CheckBox selected="{value}" />',
  '<Switch state="{value}" />',
  '<Slider value="{value}" />',
])('changes nothing with the finger that stops a flick: %s', async (control) => {
  const rows = Array.from({ length: 300 }, () => ({}));
  const page = await showOnPhone(`<VBox items="{/rows}">${control}</VBox>`, { rows });
  // the browser clicks only where the page has come to rest before
  await page.evaluate(() => {
    const seen = { fingers: 0, clicks: 0 };
    document.addEventListener(
      'touchstart',
      ({ cancelable }) => (seen.fingers += +!cancelable),
      true,
    );
    document.addEventListener('click', () => seen.clicks++, true);
    Object.assign(window, { seen });
  });
  const look = () => page.evaluate(() => (window as unknown as { seen: Seen }).seen);

  // Whether a finger meets a moving page depends on timing, so it takes up to twelve tries to get
  // two such touches. The tap comes 50 ms after the flick, while the page may still glide.
  for (let tries = 0; tries < 12 && (await look()).fingers < 2; tries++) {
    await flick(page, 300, 650, 500);
    await page.waitForTimeout(50);
    await page.touchscreen.tap(50, 300 + tries);
    await page.waitForTimeout(600);
  }
  const { fingers, clicks } = await look();
  const data = (await dataOf(page)) as { rows: object[] };
  const changed = data.rows.filter((row) => 'value' in row);
  // Without at least one finger that stopped the page, the next check would prove nothing.
  expect(fingers).toBeGreaterThan(0);
  // The rows begin empty, so one that has a value was changed. A change needs a click: with two
  // fingers and no clicks none may have changed, with one click at most one.
  expect(changed.length).toBeLessThanOrEqual(clicks);
});

it.each([
  ['Menu', '<Menu id="menu"><MenuItem text="Print" /></Menu>'],
  ['ActionSheet', '<ActionSheet id="menu"><Button text="Print" /></ActionSheet>'],
  ['OverflowToolbar', ''],
])('prints the page from a button in the %s, and not the buttons', async (_kind, menu) => {
  const page = await showOnPhone(
    `<OverflowToolbar id="bar">
      <Button id="opener" text="Open" width="250px">
        <dependents>${menu}</dependents>
      </Button>
      <Button text="Print" width="250px" />
    </OverflowToolbar>
    <Text text="Report" width="100%" textAlign="End" />`,
  );
  await page.locator('#view--bar-overflowButton').tap();
  // In the last case there is no menu, and the popover of the toolbar, opened just before, is what
  // would lie over the page.
  if (menu) {
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      getElementById<Menu>('view--menu')!.openBy(getElementById('view--opener')!);
    });
  }
  await page.getByText('Print').filter({ visible: true }).first().waitFor();
  // The click below is only a trial: it presses nothing, but fails if another element would
  // receive it at that point.
  await page.emulateMedia({ media: 'print' });
  // nothing lies over it
  await page.getByText('Report').click({ trial: true, timeout: 3000 });
});

it('keeps the button for a photo in sight when the phone is turned', async () => {
  // It starts on its side, 720 wide, which showOnPhone can't do as it sets the width itself. The
  // turn then halves the room for the button.
  const page = await show({ cards: [], width: 2 * WIDTH, userAgent: PHONE, hasTouch: true });
  await showView(page, '<u:FileUploader xmlns:u="kaw.ui.unified" width="100%" />', {});
  await page.setViewportSize({ width: WIDTH, height: 2 * WIDTH });
  const button = await boxOf(page.locator('#view button'));
  expect(button.right).toBeLessThanOrEqual(WIDTH);
});
