/** What people type arrives, however they leave the field. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Button } from '../../src/kaw/m/Button.ts';
import type { Input } from '../../src/kaw/m/Input.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, show, useGallery } from './gallery.ts';
import { dataOf, showPage, showView } from './view.ts';

useGallery();

/**
 * The keys are the first two letters: Fr, Ge and Gr.
 */
const COUNTRIES = ['France', 'Germany', 'Greece']
  .map((name) => `<core:Item key="${name.slice(0, 2)}" text="${name}" />`)
  .join('');

/**
 * Each entry names a control, what is typed and what the model has to hold afterwards, by default
 * in `value`. `opens` marks those that show a popup while somebody types. Text in small letters is
 * completed to the item, so "ger" saves "Germany" or its key "Ge". "Spain" is no item of the combo
 * box and is saved as typed. In the select, the second "g" goes on from Germany to Greece, hence
 * "Gr".
 */
const FIELDS = [
  { name: 'Input', typed: 'Ger', saved: 'Ger' },
  {
    name: 'Input',
    settings: 'showSuggestion="true"',
    items: `<suggestionItems>${COUNTRIES}</suggestionItems>`,
    opens: true,
    typed: 'ger',
    saved: 'Germany',
  },
  { name: 'TextArea', typed: 'Ger', saved: 'Ger' },
  { name: 'SearchField', typed: 'Ger', saved: 'Ger' },
  { name: 'commons:TextField', typed: 'Ger', saved: 'Ger' },
  {
    name: 'ComboBox',
    property: 'selectedKey',
    items: COUNTRIES,
    opens: true,
    typed: 'ger',
    saved: 'Ge',
  },
  { name: 'ComboBox', items: COUNTRIES, typed: 'Spain', saved: 'Spain' },
  { name: 'Select', property: 'selectedKey', items: COUNTRIES, typed: 'gg', saved: 'Gr' },
  { name: 'StepInput', typed: '17', saved: 17 },
  { name: 'DatePicker', typed: 'Jan 5, 2027', saved: '2027-01-05' },
  { name: 'DateTimePicker', typed: 'Jan 5, 2027, 3:04:05 PM', saved: '2027-01-05T15:04:05' },
  { name: 'TimePicker', settings: 'displayFormat="HH:mm"', typed: '1504', saved: '15:04:00' },
  {
    name: 'DynamicDateRange',
    opens: true,
    typed: 'today',
    saved: { operator: 'TODAY', values: [] },
  },
];

const LAST = 'Tab at the end of the page';

/**
 * The names are more than labels: the test looks for "next" in them to know whether a second field
 * was filled with 50, and compares with `LAST` to leave that field out.
 */
const WAYS: Record<string, (page: Page) => Promise<void>> = {
  'a press on blank space': (page) => page.mouse.click(400, 700),
  'a press on plain text': (page) => page.getByText('Plain text').click(),
  [LAST]: (page) => page.keyboard.press('Tab'),
  'Tab to the next field': async (page) => {
    // Typing begins right after the key, with no wait, so that a field which is slow to let go of
    // the focus would swallow the digits.
    await page.keyboard.press('Tab');
    await page.keyboard.type('50');
  },
  'a press on the next field': async (page) => {
    await page.locator('#view--next-inner').click();
    await page.keyboard.type('50');
  },
};

it.each(FIELDS)('$name saves what is typed as $typed', async (field) => {
  const { name, property = 'value', settings = '', items = '', opens, typed, saved } = field;
  const page = await showPage();
  const popup = page.locator('.kawMPopover');

  for (const [way, leave] of Object.entries(WAYS)) {
    // as fast as the keys go, and after looking at what opens for them
    for (const isSlow of opens ? [false, true] : [false]) {
      // Without a second field, Tab leaves the last field of the page, which is the point of that
      // way.
      const next = way === LAST ? '' : '<Input id="next" value="{/next}" />';
      await showView(
        page,
        `<Text text="Plain text" />
        <HBox><${name} id="field" ${property}="{/typed}" ${settings}>${items}</${name}>${next}</HBox>`,
        { next: '' },
      );
      // A click on the text and Tab lead into the field as a user of the keyboard gets there.
      // Selecting everything then has the typed text replace what the field shows already, such as
      // the number in a step input.
      await page.getByText('Plain text').click();
      await page.keyboard.press('Tab');
      await page.keyboard.press('Control+A');
      await page.keyboard.type(typed);
      if (isSlow) {
        await popup.waitFor();
      }
      await leave(page);
      // The second field saves its 50 only when it is left, too.
      if (way.includes('next')) {
        await page.mouse.click(400, 700);
      }

      const expected = { typed: saved, next: way.includes('next') ? '50' : '' };
      await expect.poll(() => dataOf(page), { message: way }).toEqual(expected);
      // A popup that stayed open, or opened late, would fail here and not disturb the next round.
      await popup.waitFor({ state: 'hidden' });
    }
  }
});

it.each(['Input', 'TextArea', 'SearchField'] as const)(
  'a word that an input method composes stays whole in $0 whose listener writes it in capitals',
  async (name) => {
    const page = await showPage();
    await showView(page, `<${name} id="field" />`, {});
    await page.evaluate(() => {
      const field = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<Input>('view--field')!;
      // The worst case for a composition: each letter has the listener write another text into the
      // field and render it, while the input method still holds the word open.
      field.attachLiveChange(() => field.setValue(field.getValue().toUpperCase()).invalidate());
    });
    const inner = page.locator('#view--field-inner');
    await inner.click();
    const session = await page.context().newCDPSession(page);
    for (const text of ['m', 'ma', 'mañ']) {
      const [selectionStart, selectionEnd] = [text.length, text.length];
      // Each step replaces the composed text so far and puts the caret at its end, as an input
      // method does: "m", "ma", "mañ".
      await session.send('Input.imeSetComposition', { text, selectionStart, selectionEnd });
      // the next key comes after the rendering
      await page.evaluate(() => new Promise(requestAnimationFrame));
    }
    // Ends the composition with the whole word. If the field had touched the open text, parts of
    // it would remain, and the word would appear more than once or in pieces.
    await session.send('Input.insertText', { text: 'mañana' });
    await page.keyboard.type(' 日本');
    await expect.poll(() => inner.inputValue()).toBe('MAÑANA 日本');
  },
);

it('an element for numbers saves 1500 for "1,500", but no 15 for "1,5", which stays in view', async () => {
  const page = await showPage();
  const value = "{path: '/count', type: 'kaw.ui.model.type.Integer'}";
  await showView(page, `<Input id="field" type="Number" value="${value}" />`, { count: 7 });
  const field = page.locator('#view--field-inner');
  // Each row continues with what the one before has left: the typed text, the number saved, the
  // text shown, and the keys pressed first. "12," saves 12, and a 5 at its end makes 125. "1,5" is
  // refused, so 125 stays in the model while the field still shows "1,5". "1,500" saves 1500, and
  // a 0 at its end makes 15000.
  for (const [typed, count, shown, ...keys] of [
    ['12,', 12, '12', 'Control+A'],
    ['5', 125, '125', 'End'],
    ['1,5', 125, '1,5', 'Control+A'],
    ['15', 15, '15', 'Control+A'],
    ['1,500', 1500, '1500', 'Control+A'],
    ['0', 15000, '15000', 'End'],
  ] as const) {
    await field.click();
    await press(page, ...keys);
    await page.keyboard.type(typed);
    await press(page, 'Tab');
    await expect.poll(() => dataOf(page)).toEqual({ count });
    expect(await field.inputValue()).toBe(shown);
  }
});

it('a count to which the page leads with its text selected is replaced by what is typed', async () => {
  const page = await showPage();
  const value = "{path: '/count', type: 'kaw.ui.model.type.Integer'}";
  await showView(page, `<Input id="field" type="Number" value="${value}" />`, { count: 0 });
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const field = getElementById('view--field') as Input;
    field.focus();
    // The selection is made by code, not by a key. If it were lost before the first digit, the
    // field would save 120 or keep a zero in front instead of 12.
    field.selectText(0, field.getValue()!.length);
  });
  await page.keyboard.type('12');
  await press(page, 'Enter');
  await expect.poll(() => dataOf(page)).toEqual({ count: 12 });
});

it.each(['leads to', 'reads'])(
  '"Undo" in a record that the page %s brings only what was typed there',
  async (way) => {
    const page = await showPage();
    // Id, control and property have the same name, so one word is enough to find the field and its
    // value.
    const fields = ['Input', 'TextArea', 'StepInput', 'SearchField'].map(
      (name) => `<${name} id="${name}" value="{${name}}" />`,
    );
    const isLed = way === 'leads to';
    const binding = isLed ? '/records/0' : '/shown';
    await showView(page, `<VBox id="form" binding="{${binding}}">${fields.join('')}</VBox>`, {
      records: [
        { id: 1, Input: 'Ada', TextArea: 'Nuts', StepInput: 12, SearchField: 'Oslo' },
        { id: 2, Input: 'Bo', TextArea: '', StepInput: 7, SearchField: '' },
      ],
    });
    // The two ways to show a record: the form is bound to another path, or its fixed path `/shown`
    // gets another record. In the second case the edits can appear in `/records` only if `/shown`
    // holds the record itself.
    const turnTo = (index: number) =>
      page.evaluate(
        ([path, leads]) => {
          const form = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--form')!;
          const model = form.getModel() as JSONModel;
          if (leads) {
            form.bindElement(path);
          } else {
            model.setProperty('/shown', model.getProperty(path));
          }
        },
        [`/records/${index}`, isLed] as const,
      );
    const records = async () => ((await dataOf(page)) as { records: object[] }).records;
    // Each field is emptied in the first record, then the second one is shown and "Undo" pressed
    // twice. The browser would gladly bring back "Ada", which now belongs to another record. The
    // second record has to come out unchanged.
    for (const name of ['Input', 'TextArea', 'StepInput', 'SearchField']) {
      await turnTo(0);
      await page.locator(`#view--${name}`).locator('input, textarea').click();
      await press(page, 'Control+A', 'Delete', 'Tab');
      await turnTo(1);
      await press(page, 'Control+Z', 'Control+Z', 'Tab');
    }
    // An emptied step input saves 0, the other fields an empty text.
    const emptied = { id: 1, Input: '', TextArea: '', StepInput: 0, SearchField: '' };
    const next = { id: 2, Input: 'Bo', TextArea: '', StepInput: 7, SearchField: '' };
    expect(await records()).toEqual([emptied, next]);

    await page.locator('#view--TextArea-inner').click();
    await page.keyboard.type('No milk');
    // What was typed in the record on display can still be brought back: deleting is undone, so
    // "No milk" is there again.
    await press(page, 'Control+A', 'Delete', 'Control+Z', 'Tab');
    await expect.poll(records).toEqual([emptied, { ...next, TextArea: 'No milk' }]);
  },
);

it('"Undo" leads back to a choice that was reached by an arrow key', async () => {
  const page = await showPage();
  await showView(page, `<ComboBox id="field" selectedKey="{/key}">${COUNTRIES}</ComboBox>`, {
    key: 'Fr',
  });
  const inner = page.locator('#view--field-inner');
  await inner.click();
  // The arrow goes from France to Germany, and "x" replaces that. "Undo" has to return to Germany,
  // although it was never typed; the history of the browser alone knows only typed text.
  await press(page, 'ArrowDown', 'Control+A', 'x', 'Control+Z');
  expect(await inner.inputValue()).toBe('Germany');
});

it('"Undo" takes back all that was typed in one go from a text area that grows', async () => {
  const page = await showPage();
  await showView(page, '<TextArea id="field" growing="true" />', {});
  const inner = page.locator('#view--field-inner');
  await inner.click();
  await page.keyboard.type('No milk');
  // A single "Undo" has to empty the field. Were the text written anew while the area grows, the
  // history would be broken into parts.
  await press(page, 'Control+Z');
  expect(await inner.inputValue()).toBe('');
});

it('a slider whose value is typed takes 12,5 of a German as that, not as 125', async () => {
  const page = await showPage();
  // The language is set before the slider exists, so its field is created with the German comma.
  await page.evaluate(() => kaw.ui.requireSync('kaw/base/i18n/Localization').setLanguage('de'));
  const settings = 'step="0.5" showAdvancedTooltip="true" inputsAsTooltips="true"';
  const markup = `<Slider id="field" value="{/share}" ${settings} /><Input id="next" />`;
  await showView(page, markup, { share: 7 });
  // The typed text, the key that leaves the field, and the number saved. The point of "2.5" is
  // accepted as well, while "1,2,3" is no number and leaves the 2.5 from before.
  for (const [typed, leave, share] of [
    ['12,5', 'Enter', 12.5],
    ['1,5', 'Tab', 1.5],
    ['2.5', 'Enter', 2.5],
    ['1,2,3', 'Enter', 2.5],
  ] as const) {
    await page.locator('#view--field-handle').focus();
    // the field opens with the focus, and may still be closing for the Tab key
    const enterField = async () => {
      await press(page, 'F2');
      return page.evaluate(() => document.activeElement?.tagName);
    };
    // F2 is pressed again only as long as the focus is not in an input, so a field that is already
    // open is not closed by it.
    await expect.poll(enterField).toBe('INPUT');
    await press(page, 'Control+A');
    await page.keyboard.type(typed);
    await press(page, leave);
    await expect.poll(() => dataOf(page), { message: typed }).toEqual({ share });
    // Tab goes on to the next input, whereas Enter gives the focus back to the slider.
    const follower = page.locator(leave === 'Tab' ? '#view--next' : '#view--field');
    await expect.poll(() => holdsFocus(follower)).toBe(true);
    // the slider is drawn anew before anybody types again
    await page.evaluate(() => new Promise((done) => setTimeout(done, 100)));
  }
});

/** Types into a field and presses what leaving that moves away, since a message comes above it. */
async function pressWhatMovesAway(page: Page, markup: string, settings = ''): Promise<void> {
  // The `${/text}` belongs to the expression that the view evaluates, so this string needs its
  // single quotes; in backticks JavaScript would try to evaluate it. The strip shows as soon as
  // the text is not empty.
  const strip = '<MessageStrip text="Too long" visible="{= !!${/text} }" />';
  await showView(
    page,
    `<VBox ${settings}><Input id="field" value="{/text}" />${strip}<List mode="MultiSelect">
      <CustomListItem>${markup}</CustomListItem></List></VBox>`,
    { text: '', isPressed: false },
  );
  await page.locator('#view--field-inner').click();
  await page.keyboard.type('abc');
  // The place is measured before the message appears, and the mouse stays there until the end.
  const { left, top } = await boxOf(page.locator('#view--target'));
  await page.mouse.move(left + 10, top + 10);
  // Pressing takes the focus from the field, which saves "abc" and so brings the message. Waiting
  // for it makes sure that the target has moved before the button of the mouse is let go, at a
  // point where it no longer lies.
  await page.mouse.down();
  await page.getByText('Too long').waitFor();
  await page.mouse.up();
}

it.each([
  ['gives the press that leaves a field to its button, though a message moves that away', '', true],
  [
    'presses nothing below what has become busy by that',
    'busy="{= !!${/text} }" busyIndicatorDelay="0"',
    false,
  ],
])('%s', async (_, settings, isPressed) => {
  const page = await showPage();
  const button = '<ToggleButton id="target" text="Save" pressed="{/isPressed}" />';
  await pressWhatMovesAway(page, button, settings);
  // Both values are compared in one go: the text has to be saved in either case, while the press
  // counts only where the form has not become busy.
  await expect.poll(() => dataOf(page)).toEqual({ text: 'abc', isPressed });
});

it('follows a link that a message moves away', async () => {
  const page = await showPage();
  await pressWhatMovesAway(page, '<Link id="target" text="More" href="#more" />');
  await expect.poll(() => new URL(page.url()).hash).toBe('#more');
});

it('is as wide as its box, but in a toolbar', async () => {
  const page = await showPage();
  const names = 'Input TextArea SearchField ComboBox DatePicker TimePicker DynamicDateRange'.split(
    ' ',
  );
  const fields = names.map((name) => `<${name} class="field" />`).join('');
  const widths = () =>
    page
      .locator('.field')
      .evaluateAll((shown) => shown.map((field) => field.getBoundingClientRect().width));

  await showView(page, `<VBox width="500px">${fields}</VBox>`, {});
  // Seven controls in a box of 500 pixels, each of which has to take the whole width.
  expect(await widths()).toEqual(names.map(() => 500));
  const shown = '<DatePicker class="field" /><SearchField class="field" /><Text text="Due" />';
  await showView(page, `<Toolbar>${shown}</Toolbar>`, {});
  const before = await widths();
  expect(Math.max(...before)).toBeLessThan(300);
  // the icon that empties it moves no neighbour
  await page.getByRole('searchbox').fill('Ger');
  // The third icon is the one that appears in the search field once it has text. Measuring before
  // it is there would compare the toolbar with itself.
  await page.locator('.field .kawMInputBaseIcon').nth(2).waitFor();
  expect(await widths()).toEqual(before);
});

const TIME = 'displayFormat="HH:mm" valueFormat="HH:mm"';

/** Lets an input method build up a text, letter by letter. */
async function compose(page: Page, text: string): Promise<void> {
  // Sends every beginning of the text as a composition, for "9:45" that is "9", "9:", "9:4" and
  // "9:45". It does not end the composition: the caller inserts the text or leaves the field with
  // the word still open.
  const keyboard = await page.context().newCDPSession(page);
  for (let end = 1; end <= text.length; end += 1) {
    const composed = { text: text.slice(0, end), selectionStart: end, selectionEnd: end };
    await keyboard.send('Input.imeSetComposition', composed);
  }
}

async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) {
    await page.keyboard.press(key);
  }
}

/**
 * Selects the last two characters from the end, in "12:30" the minutes.
 */
const LAST_TWO = ['End', 'Shift+ArrowLeft', 'Shift+ArrowLeft'];

it.each([
  {
    name: 'cut and typed anew',
    edit: async (page: Page) => {
      // Cuts "30" from "12:30" and types other minutes into the gap.
      await press(page, ...LAST_TWO, 'Control+X');
      await page.keyboard.type('45');
    },
    saved: '12:45',
  },
  {
    name: 'pasted into the middle of another one',
    // The clipboard holds "21:45" from the other field. Behind the 1 of "12:30" it has to replace
    // the time, not mix its digits with those around it.
    edit: (page: Page) => press(page, 'Home', 'ArrowRight', 'Control+V'),
    saved: '21:45',
  },
  {
    name: 'pasted over one that begins with the same digit',
    time: '20:30',
    // "20:30" and "21:45" share their first digit, so code that compares the old text with the new
    // one to find what was added could drop the 2.
    edit: (page: Page) => press(page, 'Control+A', 'Control+V'),
    saved: '21:45',
  },
  {
    name: 'pasted after the hour of one that begins with the same digit',
    time: '20:30',
    // The same shared digit, now with the caret behind "20".
    edit: (page: Page) => press(page, 'Home', 'ArrowRight', 'ArrowRight', 'Control+V'),
    saved: '21:45',
  },
  {
    name: 'pasted over minutes that begin with the same digit',
    time: '14:23',
    // Only "23" is selected in "14:23", yet a whole time is pasted. It counts as a time, not as
    // minutes that begin with 21.
    edit: (page: Page) => press(page, ...LAST_TWO, 'Control+V'),
    saved: '21:45',
  },
  {
    name: 'composed',
    edit: async (page: Page) => {
      await press(page, 'Control+A');
      // The digits and the colon have the full width of East Asian input methods and have to be
      // read like the ordinary ones.
      await compose(page, '２１：４５');
    },
    saved: '21:45',
  },
  {
    name: 'dictated over one that begins with the same digits',
    time: '21:30',
    edit: async (page: Page) => {
      await press(page, 'Control+A');
      // `insertText` sends an input event and no keys, like dictation. A field that works only by
      // keys would miss it, and the word behind the time has to be ignored.
      await page.keyboard.insertText('21:45 Uhr');
    },
    saved: '21:45',
  },
  {
    name: 'dictated behind another one',
    edit: async (page: Page) => {
      await press(page, 'End');
      // The field holds "12:30" and gets a second time behind it; the new one counts.
      await page.keyboard.insertText('21:45');
    },
    saved: '21:45',
  },
  {
    name: 'dictated without its minutes',
    edit: async (page: Page) => {
      await press(page, 'Control+A');
      // An hour alone is a full hour, so the minutes become 00.
      await page.keyboard.insertText('21 Uhr');
    },
    saved: '21:00',
  },
  {
    name: 'composed, with the half of the day before it',
    edit: async (page: Page) => {
      await press(page, 'Control+A');
      await compose(page, 'pm');
      // Ends the first composition, after which the digits are composed as a second one. That is
      // still open when the field is left, and 9:45 in the afternoon is 21:45.
      await page.keyboard.insertText('pm');
      await compose(page, '9:45');
    },
    saved: '21:45',
  },
  {
    name: 'typed and moved by an hour',
    edit: async (page: Page) => {
      await press(page, 'Control+A');
      await page.keyboard.type('2045');
      // Works on what has just been typed and not yet saved: 20:45 and one hour make 21:45.
      await press(page, 'PageUp');
    },
    saved: '21:45',
  },
  {
    name: 'dropped on an empty field',
    time: '',
    edit: async (page: Page) => {
      await page.locator('#view--other-inner').click();
      await press(page, 'Control+A');
      await page.locator('#view--other-inner').hover({ position: { x: 20, y: 12 } });
      await page.mouse.down();
      // Two moves over the target are needed, as the browser may report dragging over an element
      // only from the second one on. The hover before the mouse goes down is on the selected text,
      // since only a selection can be dragged.
      await page.locator('#view--field-inner').hover({ position: { x: 40, y: 10 } });
      await page.locator('#view--field-inner').hover({ position: { x: 41, y: 12 } });
      await page.mouse.up();
    },
    saved: '21:45',
  },
])('a time is saved that was $name', async ({ time = '12:30', edit, saved }) => {
  const page = await showPage();
  await showView(
    page,
    `<HBox><TimePicker id="field" value="{/time}" ${TIME} /><Input id="other" value="21:45" /></HBox>`,
    { time },
  );
  await page.locator('#view--other-inner').click();
  // Fills the clipboard for the cases that paste, and runs for the others as well. The original
  // time is 12:30 unless a case gives its own.
  await press(page, 'Control+A', 'Control+C');
  await page.locator('#view--field-inner').click();
  await edit(page);
  await page.mouse.click(400, 700);
  await expect.poll(() => dataOf(page)).toEqual({ time: saved });
});

it('a step input has told of a wrong number when the press that leaves it saves', async () => {
  const page = await showPage();
  // 41 is above the maximum of 12, and "-" is no number at all.
  for (const typed of ['41', '-']) {
    await showView(
      page,
      '<StepInput id="field" max="12" value="{/count}" /><Button id="save" text="Save" />',
      { count: 1 },
    );
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const Messaging = kaw.ui.requireSync('kaw/ui/core/Messaging');
      // The second argument has the view report errors of validation to the message model, which
      // the button counts.
      Messaging.registerObject(getElementById('view')!, true);
      (getElementById('view--save') as Button).attachPress(() => {
        const problems = Messaging.getMessageModel().getData().length;
        document.title = `${problems} found`;
      });
    });
    await page.locator('#view--field-input-inner').fill(typed);
    // One click does both: it leaves the field and presses the button. The message has to exist by
    // the time the handler runs, so the title is read at once, without polling. In the second
    // round, a message left by the former view would make it 2.
    await page.getByText('Save').click();
    expect(await page.title(), typed).toBe('1 found');
  }
});

/**
 * This and the next one are the inside of a tag, without its brackets, so that a case can add
 * attributes such as the alignment.
 */
const AMOUNT = `Input value="{path: '/fee', type: 'kaw.ui.model.type.Float', formatOptions: {minFractionDigits: 2}}"`;
const MEASURED = `Input value="{parts: ['/fee', '/currency'], type: 'kaw.ui.model.type.Currency'}"`;
const COLUMN = '<Table><columns><Column hAlign="End" /></columns><ColumnListItem>';

// The field shows a zero at its right end. "beside" clicks into the blank space before it,
// "behind" after it. The first click selects the zero, so "12" replaces it. A second click
// elsewhere sets the caret: in "0.00", "behind", Backspace and 5 give "0.05". After "15" was
// typed, a click behind it lets 0 continue to 150. The plain input without a type saves the text
// "12", the others numbers.
it.each([
  { field: 'StepInput value="{/fee}"', steps: ['Tab', 'beside', '15', 'behind', '0'], fee: 150 },
  { field: 'StepInput value="{/fee}"', steps: ['beside', 'beside', '12'], fee: 12 },
  {
    field: 'Input type="Number" textAlign="End" value="{/fee}"',
    steps: ['beside', '12'],
    fee: '12',
  },
  { field: `${AMOUNT} textAlign="End"`, steps: ['behind', '12'], fee: 12 },
  { field: `${AMOUNT} textAlign="End"`, steps: ['beside', 'Tab', 'beside', '12'], fee: 12 },
  {
    field: `${AMOUNT} textAlign="End"`,
    steps: ['beside', '12', 'Control+Z', 'beside', '5'],
    fee: 5,
  },
  { field: `${AMOUNT} textAlign="End"`, steps: ['beside', 'behind', 'Backspace', '5'], fee: 0.05 },
  { field: AMOUNT, steps: ['behind', 'Backspace', '5'], fee: 0.05 },
  { field: AMOUNT, isInColumn: true, steps: ['beside', '12'], fee: 12 },
  { field: `${MEASURED} textAlign="End"`, steps: ['beside', 'beside', '12'], fee: 12 },
  { field: AMOUNT, language: 'he', steps: ['beside', '12'], fee: 12 },
  { field: `${MEASURED} textAlign="End"`, language: 'he', steps: ['behind', '12'], fee: 12 },
])(
  'who clicks a zero types in place of it, or goes on where another click was: $field, $steps',
  async ({ field, isInColumn, language = 'en', steps, fee }) => {
    const page = await show({ cards: [], width: 800, query: { 'kaw-ui-language': language } });
    const content = isInColumn ? `${COLUMN}<${field} /></ColumnListItem></Table>` : `<${field} />`;
    await showView(page, content, { fee: 0, currency: 'EUR' });
    const inner = page.locator('#view input');
    const { width, height } = await boxOf(inner);
    // Both are distances from the left edge of the input, also for Hebrew: 16 pixels in, and 4
    // before its right edge.
    const places: Record<string, number> = { beside: 16, behind: width - 4 };
    // A step is a place to click, digits to type, or otherwise the name of a key, checked in this
    // order.
    for (const step of steps) {
      if (step in places) {
        await inner.click({ position: { x: places[step]!, y: height / 2 } });
      } else if (/^\d/.test(step)) {
        await page.keyboard.type(step);
      } else {
        await page.keyboard.press(step);
      }
    }
    await page.keyboard.press('Tab');
    expect(await dataOf(page)).toEqual({ fee, currency: 'EUR' });
  },
);

it('a field saves what "Undo" has taken back from the button to which its user has gone on', async () => {
  const page = await showPage();
  await showView(page, '<Input id="name" value="{/name}" /><Button id="next" text="Next" />', {
    name: 'Ana',
  });
  await page.locator('#view--name input').click();
  // The field saves "AnaX" when Tab leads to the button. "Undo" then works on the field although
  // the focus is elsewhere, and no further leaving would save that. The model has to follow all
  // the same.
  for (const key of ['End', 'X', 'Tab', 'Control+Z']) {
    await page.keyboard.press(key);
  }
  expect(await page.locator('#view--name input').inputValue()).toBe('Ana');
  await expect.poll(() => dataOf(page)).toEqual({ name: 'Ana' });
});

it('a step input shows all digits in a narrow column', async () => {
  const page = await showPage();
  const table = (width: string) => `<Table items="{/orders}">
    <columns><Column width="${width}" /><Column /></columns>
    <ColumnListItem><StepInput value="{tickets}" /><Text text="Tickets" /></ColumnListItem>
  </Table>`;
  await showView(page, table('6rem') + table('7rem'), { orders: [{ tickets: 125 }] });
  const missing = await page
    .getByRole('spinbutton')
    .evaluateAll((fields) => fields.map((field) => field.scrollWidth - field.clientWidth));
  expect(missing).toEqual([0, 0]);
});

it('a combo box saves what was composed, and no item that only begins so', async () => {
  const page = await showPage();
  const items = '<core:Item key="1" text="東京" /><core:Item key="2" text="大阪" />';
  const box = `<ComboBox id="field" value="{/city}" selectedKey="{/key}">${items}</ComboBox>`;
  await showView(page, box, { city: '大阪', key: '2' });
  await page.locator('#view--field-inner').click();
  await press(page, 'Control+A');
  // "東" is the beginning of "東京", the item with the key 1. The model has to keep what was
  // composed, and the former key 2 has to go, as no item is meant.
  await compose(page, '東');
  await page.mouse.click(400, 700);
  await expect.poll(() => dataOf(page)).toEqual({ city: '東', key: '' });
});

it.each([
  ['ComboBox', 'items'],
  ['Input', 'suggestionItems'],
])('%s completes no letter of which only a part was typed', async (name, items) => {
  const page = await showPage();
  const suggestions = '<core:Item text="दिल्ली" /><core:Item text="นี้" />';
  const settings = name === 'Input' ? 'showSuggestion="true"' : '';
  // The first character of "दमन" also starts "दिल्ली", but there it forms one letter with the
  // vowel sign after it. The same goes for "นา" and "นี้". Comparing code by code would complete
  // the word after the first key.
  for (const typed of ['दमन', 'นา']) {
    await showView(
      page,
      `<${name} id="field" value="{/text}" ${settings}><${items}>${suggestions}</${items}></${name}>`,
      { text: '' },
    );
    await page.locator('#view--field-inner').click();
    await page.keyboard.type(typed);
    await page.mouse.click(400, 700);
    await expect.poll(() => dataOf(page)).toEqual({ text: typed });
  }
});

it('a list that was to open again takes no key from the next field', async () => {
  const page = await showPage();
  await showView(
    page,
    `<HBox><ComboBox id="field" value="{/typed}">${COUNTRIES}</ComboBox>
    <Input id="next" value="{/next}" /></HBox>`,
    { typed: '', next: '' },
  );
  await page.locator('#view--field-inner').click();
  // No country begins with "Gr8", but after Backspace "Gr" fits Greece again, which is a reason to
  // open the list once more. The next field is clicked right then.
  await page.keyboard.type('Gr8');
  await press(page, 'Backspace');
  await page.locator('#view--next-inner').click();
  // With 80 milliseconds between the keys, typing lasts long enough for a late list to open in the
  // middle of it and take the focus.
  await page.keyboard.type('12345', { delay: 80 });
  await page.mouse.click(400, 700);
  await expect.poll(() => dataOf(page)).toEqual({ typed: 'Gr', next: '12345' });
});

/** While "Anna Lee" is being typed for Ann. What the user can't go on with ends as "Anna". */
const MOVES = [
  {
    name: 'code adds a row above',
    content:
      '<List items="{/people}"><CustomListItem><Input value="{name}" /></CustomListItem></List>',
    move: (page: Page) =>
      page.evaluate(() => {
        const Element = kaw.ui.requireSync('kaw/ui/core/Element');
        const model = Element.getElementById('view')!.getModel() as any;
        // The new row in front moves Ann from index 0 to 1 while her name is being typed. The
        // field has to go on with her, so " Lee" belongs to Anna and not to Bea.
        model.setProperty('/people', [{ name: 'Bea' }, ...model.getProperty('/people')]);
      }),
    rest: ' Lee',
    saved: ['Bea', 'Anna Lee', 'Bob'],
  },
  {
    name: 'the form goes on to another record',
    content: '<VBox id="form" binding="{/people/0}"><Input value="{name}" /></VBox>',
    move: (page: Page) =>
      page.evaluate(() => {
        const Element = kaw.ui.requireSync('kaw/ui/core/Element');
        // The form shows Bob from now on, so "Anna" must be saved to the first record and not to
        // his.
        Element.getElementById('view--form')!.bindObject('/people/1');
      }),
    saved: ['Anna', 'Bob'],
  },
  {
    name: 'a narrow window moves the column into the rows',
    content: `<Table items="{/people}">
      <columns><Column /><Column minScreenWidth="600px" demandPopin="true" /></columns>
      <ColumnListItem><Text text="Person" /><Input value="{name}" /></ColumnListItem></Table>`,
    // 400 pixels are below the 600 that the second column asks for, so the field is rendered in
    // another place.
    move: (page: Page) => page.setViewportSize({ width: 400, height: 800 }),
    saved: ['Anna', 'Bob'],
  },
  {
    name: 'a narrow window moves the field into the overflow of its toolbar',
    content: `<OverflowToolbar><Button text="A button with a long text" />
      <Button text="Another one with a long text" /><Input width="15rem" value="{/people/0/name}" />
      </OverflowToolbar>`,
    // The buttons leave no room for the field at this width, so it moves while it holds text that
    // is not yet saved.
    move: (page: Page) => page.setViewportSize({ width: 400, height: 800 }),
    saved: ['Anna', 'Bob'],
  },
];

it.each(MOVES)(
  'a text stays with its record when $name',
  async ({ content, move, rest = '', saved }) => {
    const page = await showPage();
    await showView(page, content, { people: [{ name: 'Ann' }, { name: 'Bob' }] });
    await page.locator('#view input').first().click();
    await press(page, 'Control+A');
    await page.keyboard.type('Anna');
    // Happens while the field still has the focus and "Anna" is not saved. Only the last click
    // leaves it.
    await move(page);
    await page.keyboard.type(rest, { delay: 50 });
    await page.mouse.click(200, 700);
    const people = saved.map((name) => ({ name }));
    await expect.poll(() => dataOf(page)).toEqual({ people });
  },
);

// The last entry lists what the model holds after "3-8", "5" and nothing. The integer type refuses
// the first and keeps its 7, and an empty field becomes null. The string type saves an empty text
// in both cases.
it.each([
  ['Integer', 7, [7, 5, null]],
  ['String', '7', ['', '5', '']],
])('what is no number, a number and nothing go through the type %s', async (type, count, saved) => {
  const page = await showPage();
  const value = `{path: '/count', type: 'kaw.ui.model.type.${type}'}`;
  await showView(page, `<Input type="Number" value="${value}" />`, { count });
  const field = page.getByRole('spinbutton');
  for (const [index, text] of ['3-8', '5', ''].entries()) {
    await field.fill('');
    // The keys are pressed one by one, because `fill` refuses a text that is no number in an input
    // of this type.
    await field.pressSequentially(text);
    await page.mouse.click(200, 700);
    await expect.poll(() => dataOf(page)).toEqual({ count: saved[index] });
  }
});

it('reads the answer to an uploaded file, and runs no script in it', async () => {
  const page = await showPage();
  // the browser tells there of the script that it blocks
  page.removeAllListeners('console');
  await page.route('**/photos', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<p>Saved</p><script>parent.document.title = "Taken over"</script>',
    }),
  );
  await showView(
    page,
    `<Input /><u:FileUploader xmlns:u="kaw.ui.unified" id="photo" name="photo" uploadUrl="photos" uploadOnChange="true" />`,
    {},
  );
  // Begins to listen before a file is chosen and is awaited only at the end; awaiting it here
  // would wait for an upload that has not started.
  const answer = page.evaluate(async () => {
    const uploader = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--photo')!;
    const event = await new Promise<Event>((resolve) => {
      uploader.attachEvent('uploadComplete', resolve as never);
    });
    return (event as unknown as { getParameter(name: string): string }).getParameter('response');
  });
  // Has to be waiting before the click, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await page.locator('#view button').click();
  const file = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('picture') };
  await (await chooser).setFiles(file);

  expect(await answer).toContain('Saved');
  // The script in the answer would change the title of the page around its frame. The text above
  // proves that the answer was read, so this check does not pass just because nothing arrived.
  expect(await page.title()).not.toBe('Taken over');
});

it('uploads a second photo while the first one is on its way', async () => {
  const page = await showPage();
  // Holds the answers back, one function for each request in the order of arrival, so that the
  // test decides when an upload ends. The number in "Photo 0" is the index here.
  const answers: (() => Promise<void>)[] = [];
  await page.route('**/photos', (route) => {
    const { length } = answers;
    answers.push(() => route.fulfill({ contentType: 'text/html', body: `Photo ${length}` }));
  });
  await showView(
    page,
    `<u:FileUploader xmlns:u="kaw.ui.unified" id="photo" name="photo" uploadUrl="photos" uploadOnChange="true" />`,
    {},
  );
  await page.evaluate(() => {
    const uploader = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--photo')!;
    uploader.attachEvent('uploadComplete', ((event: { getParameter(name: string): string }) => {
      document.title += `, ${event.getParameter('response')}`;
    }) as never);
  });
  const upload = async (name: string) => {
    const { length } = answers;
    const file = { name, mimeType: 'image/png', buffer: Buffer.from(name) };
    await page.locator('#view input[type=file]').setInputFiles(file);
    // Waits until the request has arrived. Without it, the second file could be chosen before the
    // first was on its way.
    await expect.poll(() => answers.length).toBe(length + 1);
  };
  const countPlaces = () => page.evaluate(() => history.length);
  // Loading an answer into a frame can add an entry to the history, so its length is compared
  // before and after the three uploads.
  const places = await countPlaces();
  await upload('a.png');
  await upload('b.png');
  await Promise.all(answers.map((answer) => answer()));
  // Both answers are given at the same time, so either may come first, but neither may be lost.
  await expect.poll(() => page.title()).toMatch(/Photo 0.*Photo 1|Photo 1.*Photo 0/);

  // A third upload shows that the control still works after two have overlapped.
  await upload('c.png');
  await answers[2]();
  await expect.poll(() => page.title()).toContain('Photo 2');
  expect(await countPlaces(), 'the button "back" leads to the former page').toBe(places);
});

it.each([true, false])(
  'goes on with an upload whose page is left, also when that comes back with another one (request: %s)',
  async (sendXHR) => {
    const page = await showPage();
    let answer = () => {};
    // The promise holds every answer until `answer()` is called. Its executor runs at once, so
    // `answer` is the real function before a request can arrive.
    const isLeft = new Promise<void>((resolve) => {
      answer = resolve;
    });
    await page.route('**/photos', async (route) => {
      await isLeft;
      await route.fulfill({ contentType: 'text/html', body: 'Saved' });
    });
    const upload = async (name: string) => {
      // the former view is destroyed, and this one has the same ids
      await showView(
        page,
        `<u:FileUploader xmlns:u="kaw.ui.unified" id="photo" name="photo" uploadUrl="photos"
          uploadOnChange="true" sendXHR="${sendXHR}" />`,
        {},
      );
      const file = { name, mimeType: 'image/png', buffer: Buffer.from(name) };
      // Starts waiting for the request before the file is set, as the upload begins by itself.
      const [request] = await Promise.all([
        page.waitForRequest('**/photos'),
        page.locator('#view input[type=file]').setInputFiles(file),
      ]);
      return request;
    };
    // The second call replaces the view of the first while that request is still open, and the
    // view after it replaces the second. Both uploads are then without the control that began
    // them.
    const requests = [await upload('a.png'), await upload('b.png')];
    await showView(page, '<Text text="Done" />', {});

    answer();
    for (const request of requests) {
      // A request that was broken off has no response, so the status would be undefined instead of
      // 200.
      expect((await request.response())?.status()).toBe(200);
    }
  },
);
