/*
 * Checks what happens to text typed into form fields when bindings, new data, rendering, focus or
 * value state interfere before it is saved. The usual path is to show a control, focus it, type,
 * disturb it halfway, and then leave it, which commits the text. The tests then compare up to
 * three things: the text in the DOM, the data in the JSONModel, and a log of fired events.
 * Rendering and binding updates are asynchronous, so a test awaits flush or settle before it reads
 * their effect. Where a test skips that wait, the immediacy is the point.
 */
import { describe, expect, it } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CheckBox } from '../../../../src/kaw/m/CheckBox.ts';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { DatePicker } from '../../../../src/kaw/m/DatePicker.ts';
import { FormattedText } from '../../../../src/kaw/m/FormattedText.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { InputBase } from '../../../../src/kaw/m/InputBase.ts';
import { Link } from '../../../../src/kaw/m/Link.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { TextArea } from '../../../../src/kaw/m/TextArea.ts';
import { TimePicker } from '../../../../src/kaw/m/TimePicker.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import { Message } from '../../../../src/kaw/ui/core/message/Message.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import Integer from '../../../../src/kaw/ui/model/type/Integer.ts';
import { key, press, tap, type } from '../../../support/gestures.ts';
import { flush, show, useDevice } from '../popups/page.ts';
import { fillIn, itemsOf, leave, listen, settle, shown, textsOf } from './fields.ts';

/**
 * Resolves with the caret behind the last character, so that typing appends: 'a' followed by 'bc'
 * gives 'abc'. selectText with one argument selects from there to the end, hence the length gives
 * an empty selection, while selectText(0) elsewhere selects everything and lets typing replace it.
 */
async function focused<Field extends InputBase>(field: Field): Promise<Field> {
  (await show(field)).focus();
  return field.selectText(field.getDOMValue().length);
}

/**
 * The three texts start with different letters, so 'Be' can stand for 'Beta' alone. The tests
 * reach the items through lower-case keys, such as 'beta' for 'Beta'.
 */
const TEXTS = ['Alpha', 'Beta', 'Gamma'];

/**
 * The caller's settings are spread last, so they add to the prepared items and could also replace
 * them.
 */
const choosing = (settings: Settings<ComboBox>) =>
  new ComboBox({ items: itemsOf(...TEXTS), ...settings });

const suggesting = (settings: Settings<Input>) =>
  new Input({ showSuggestion: true, suggestionItems: itemsOf(...TEXTS), ...settings });

describe.each([
  ['a field', (settings: object) => new InputBase(settings)],
  ['a text area', (settings: object) => new TextArea(settings)],
])('the value of %s', (_, create) => {
  // The second value ends in a line break that the DOM does not keep as written: a single-line
  // input drops it and a text area turns it into '\n'. Therefore the DOM value is trimmed before
  // it is compared, while the property must still hold the exact string that was set.
  it.each(['b', 'b\r\n'])('is no change of the user when code has set it to %j', async (value) => {
    const field = await focused(create({ value: 'a' }));
    // The log is a live array of entries such as 'change abc', so it has to be attached before the
    // action and can be compared at the end.
    const log = listen(field, 'change');
    field.setValue(value);
    await leave();
    expect([log, field.getDOMValue().trim(), field.getProperty('value')]).toEqual([[], 'b', value]);
  });

  it('stays what the user has typed through a change of the model and two renderings', async () => {
    const model = new JSONModel({ text: 'a' });
    const field = await focused(create({ models: model, value: '{/text}' }));
    const log = listen(field, 'change');
    type('bc');
    // The model changes while 'abc' is typed but not committed. The typed text must win: neither
    // this update nor the renderings below may replace it, and leaving writes 'abc' over the value
    // from the server.
    model.setProperty('/text', 'from the server');
    // Each new placeholder is followed by its own flush, so that there are two separate renderings
    // instead of one that covers both changes.
    for (const placeholder of ['once', 'twice']) {
      field.setPlaceholder(placeholder);
      await flush();
    }
    await leave();
    expect([log, model.getProperty('/text')]).toEqual([['change abc'], 'abc']);
  });

  it('comes from the model into a field in which nothing is typed, selected if nothing or all was', async () => {
    const model = new JSONModel({ text: '' });
    const field = await focused(create({ models: model, value: '{/text}' }));
    model.setProperty('/text', 'one');
    // Square brackets in the result of shown mark the selected part, so '[one]' means that the
    // whole text is selected. The field was empty, with nothing selected, when the value came in.
    expect(shown(field)).toBe('[one]');
    // what the user types next takes the place of all, as before
    model.setProperty('/text', 'two');
    expect(shown(field)).toBe('[two]');
    // 3 is the length of 'two', which leaves a bare caret at the end. With text present but not
    // selected, the next value must arrive without a selection, hence no brackets around 'three'.
    field.selectText(3);
    model.setProperty('/text', 'three');
    expect(shown(field)).toBe('three');
  });

  it('is saved where the browser has filled in the field without a visit', async () => {
    const model = new JSONModel({ text: '' });
    const field = await show(create({ models: model, value: '{/text}' }));
    // The field is shown but never focused, so no leaving can trigger the commit. The filled-in
    // value has to reach the model on its own.
    fillIn(field, 'Ada');
    expect(model.getProperty('/text')).toBe('Ada');
  });

  it('comes back with Escape, which is left to others when nothing was typed', async () => {
    const field = await focused(create({ value: 'a' }));
    type('b');
    // The first Escape turns 'ab' back into 'a' and is marked as handled. The second finds nothing
    // to take back and must stay unhandled, so that a surrounding control can still react to it.
    expect([key('ESCAPE').defaultPrevented, shown(field)]).toEqual([true, 'a']);
    expect(key('ESCAPE').defaultPrevented).toBe(false);
  });
});

it.each<[string, () => InputBase]>([
  ['no date', () => new DatePicker({ dateValue: '{date}' })],
  ['no suggestion', () => new Input({ selectedKey: '{key}', showSuggestion: true })],
  ['no item', () => new ComboBox({ selectedKey: '{key}' })],
])(
  'a text that is %s goes with its record, also where the next one is empty too',
  async (_, make) => {
    // Both rows are the same empty record, so moving from '/0' to '/1' changes no bound value. The
    // field cannot rely on a changed property to clear 'none'; the change of record itself has to
    // do it.
    const record = { date: null, key: '' };
    const field = await show(make());
    field.setModel(new JSONModel([record, record])).bindObject('/0');
    await flush();
    field.focus();
    type('none');
    await leave();
    expect(shown(field)).toBe('none');
    field.bindObject('/1');
    await flush();
    expect(shown(field)).toBe('');
  },
);

it.each<[string, () => InputBase, unknown, string]>([
  ['text', () => new Input({ value: '{value}' }), 'Ada', 'Ada'],
  ['day', () => new DatePicker({ value: '{value}' }), '2027-04-03', 'Apr 3, 2027'],
  ['date', () => new DatePicker({ dateValue: '{value}' }), new Date(2027, 3, 3), 'Apr 3, 2027'],
  ['time', () => new TimePicker({ value: '{value}', displayFormat: 'HH:mm' }), '14:30:00', '14:30'],
  ['item', () => choosing({ selectedKey: '{value}' }), 'beta', 'Beta'],
])(
  'the %s of a record is not left over in the next one, which has none',
  async (_, make, value, text) => {
    const field = await show(make());
    field.setModel(new JSONModel([{ value }, { value: null }]));
    // The way back to '/0' shows that the text returns after the empty record, so clearing the
    // field must not have damaged its binding or the first record.
    for (const [path, expected] of [
      ['/0', text],
      ['/1', ''],
      ['/0', text],
    ] as const) {
      field.bindObject(path);
      await flush();
      expect(shown(field)).toBe(expected);
    }
  },
);

it.each<[string, () => InputBase, string]>([
  ['an input', () => new Input({ value: '{text}' }), 'late'],
  ['a text area', () => new TextArea({ value: '{text}' }), 'late'],
  ['a date picker', () => new DatePicker({ value: '{text}' }), 'Jan 5, 2027'],
])(
  'what was typed into %s is not left over in the new row that comes there, nor saved in it',
  async (_, make, typed) => {
    const model = new JSONModel({ records: [{ rows: [{ text: '' }] }, { rows: [{ text: '' }] }] });
    const template = new CustomListItem({ content: make() });
    const list = await show(new List({ models: model }));
    const texts: string[] = [];
    for (const index of [0, 1]) {
      const path = `/records/${index}/rows`;
      // The same template serves both bindings, so it has to outlive the first one;
      // templateShareable declares that.
      list.bindAggregation('items', { path, template, templateShareable: true });
      await settle();
      const [field] = (list.getItems()[0] as CustomListItem).getContent() as [InputBase];
      // The DOM value is read before anything is typed, so it shows what the new row starts with.
      // The second round types an empty string: the field is merely visited and left, which must
      // not save the first row's text in the second record.
      texts.push(field.getDOMValue());
      field.focus();
      type(index === 0 ? typed : '');
      await leave();
    }
    expect([texts, model.getProperty('/records/1/rows/0/text')]).toEqual([['', ''], '']);
  },
);

it.each([
  ['the same', 0, 'la'],
  ['the next', 1, ''],
])(
  'what is being typed into a row goes to its record when the page binds the rows of %s one',
  async (_, next, shown) => {
    // Nobody leaves the field before the second binding, so 'la' is still uncommitted when its row
    // is replaced. It must land in record 0 in either case; the new row then shows 'la' if it is
    // bound to record 0 again, and nothing if it is bound to record 1. The parameter named shown
    // is the expected text and hides the imported helper.
    const model = new JSONModel({ records: [{ rows: [{ text: '' }] }, { rows: [{ text: '' }] }] });
    const template = new CustomListItem({ content: new Input({ value: '{text}' }) });
    const list = await show(new List({ models: model }));
    const bind = async (index: number) => {
      const path = `/records/${index}/rows`;
      list.bindAggregation('items', { path, template, templateShareable: true });
      await settle();
      return (list.getItems()[0] as CustomListItem).getContent()[0] as Input;
    };
    (await bind(0)).focus();
    type('la');
    const field = await bind(next);
    expect([field.getDOMValue(), model.getProperty('/records/0/rows/0/text')]).toEqual([
      shown,
      'la',
    ]);
  },
);

// The bar marks the moment at which new data arrives. For 'Be|ta', 'Be' is typed, the model
// switches to Gamma, and 'ta' follows; the result must be 'Beta' with the key 'beta'. With 'Beta|'
// the text is already complete and still has to survive until the field is left.
it.each<[string, () => InputBase, string, string]>([
  ['suggestion', () => suggesting({ selectedKey: '{/key}' }), 'Be|ta', 'beta'],
  ['suggestion', () => suggesting({ selectedKey: '{/key}' }), 'Beta|', 'beta'],
  ['item', () => choosing({ selectedKey: '{/key}' }), 'Be|ta', 'beta'],
  ['item', () => choosing({ selectedKey: '{/key}' }), 'Beta|', 'beta'],
  ['item', () => choosing({ selectedKey: '{/key}', value: '{/text}' }), 'Beta|', 'beta'],
  ['date', () => new DatePicker({ dateValue: '{/date}', displayFormat: 'd/M/y' }), '3/|4/2027', ''],
])(
  'the %s that is being typed outlasts new data, and is saved: %o %s',
  async (_, make, typed, key) => {
    const dataWith = (text: string, date: Date) => ({ text, key: text.toLowerCase(), date });
    const model = new JSONModel(dataWith('Alpha', new Date(2026, 0, 1)));
    const field = await focused(make().setModel(model));
    // Selects the text of the first record, so that the typed text replaces 'Alpha' instead of
    // being appended to it.
    field.selectText(0);
    const [before = '', after = ''] = typed.split('|');
    type(before);
    await settle();
    model.setData(dataWith('Gamma', new Date(2026, 5, 1)));
    await settle();
    type(after);
    await leave();
    // An empty expected key marks the date case, where the saved date is compared instead:
    // '3/4/2027' read as d/M/y is the 3rd of April. The parameter key hides the imported key
    // helper in this function.
    const { key: savedKey, date } = model.getData();
    expect([shown(field), key ? savedKey : date]).toEqual([
      before + after,
      key || new Date(2027, 3, 3),
    ]);
  },
);

it.each<[string, (takeBack: () => void) => InputBase]>([
  ['item', (selectionChange) => choosing({ selectedKey: '{/key}', selectionChange })],
  [
    'suggestion',
    (suggestionItemSelected) => suggesting({ selectedKey: '{/key}', suggestionItemSelected }),
  ],
])(
  'the %s that is chosen gives way to the key that a listener puts in its place',
  async (_, make) => {
    const model = new JSONModel({ key: '' });
    // The listener writes 'gamma' while the choice of Beta is still being processed. Neither the
    // rest of that processing nor the later leave may write 'beta' back.
    const field = await focused(make(() => model.setProperty('/key', 'gamma')).setModel(model));
    type('Be');
    key('ENTER');
    await leave();
    expect([shown(field), model.getProperty('/key')]).toEqual(['Gamma', 'gamma']);
  },
);

it('is saved by the time that a button answers the finger that leaves it', async () => {
  useDevice('phone');
  const model = new JSONModel({ text: '' });
  const found: string[] = [];
  const button = await show(
    new Button({ press: () => void found.push(model.getProperty('/text')) }),
  );
  const field = await focused(new InputBase({ models: model, value: '{/text}' }));
  const log = listen(field, 'change');
  type('a');
  // A tap inside the field itself is not a departure, so it must not commit 'a'. The log proves
  // this by holding a single 'change ab'. The button's press handler reads the model at once, so
  // the commit has to come before the press event.
  tap(field.getDomRef('inner'));
  type('b');
  tap(button);
  await leave();
  expect([found, log]).toEqual([['ab'], ['change ab']]);
});

it.each<[string, Settings<InputBase>, Settings<Toolbar>]>([
  ['disabled', { enabled: '{/isFree}' }, {}],
  ['read-only', { editable: '{/isFree}' }, {}],
  ['disabled with its toolbar', {}, { enabled: '{/isFree}' }],
])('is saved when it is %s for a moment while the user types', async (_, own, around) => {
  const model = new JSONModel({ text: 'a', isFree: true });
  const field = new InputBase({ value: '{/text}', ...own });
  // In the third case the field has no binding for its own state, and the toolbar around it is
  // what gets disabled.
  await show(new Toolbar({ models: model, content: [field], ...around }));
  field.focus();
  field.selectText(1);
  type('b');
  // The field becomes unusable while 'b' is uncommitted and is left in that state. The typed text
  // must neither be dropped nor replaced by the model's 'a' when the field is free again.
  model.setProperty('/isFree', false);
  await leave();
  model.setProperty('/isFree', true);
  await settle();
  expect([shown(field), model.getProperty('/text')]).toEqual(['ab', 'ab']);
});

const inCapitals = (text: string) => text.toUpperCase();
const withoutDash = (text: string) => text.replace('-', '');

// The rewriting may change the length before or after the caret, so a fixed distance from one end
// is not enough. 'HE-LxLO' loses a character before the caret, which must move from 5 to 4 to give
// 'HELxyLO'. 'groxße' becomes 'GROXSSE', growing behind the caret, which must stay at 4 to give
// 'GROXySSE'.
it.each([
  ['HELLO', inCapitals, 'HELXyLO'],
  ['hello', inCapitals, 'HELXyLO'],
  ['HE-LLO', withoutDash, 'HELxyLO'],
  ['große', inCapitals, 'GROXySSE'],
  ['gro-ße', withoutDash, 'groxyße'],
])(
  'takes the next key where the last one went when a listener writes %s anew',
  async (text, write, result) => {
    const field = await show(new InputBase({ value: text }));
    field.focus();
    field.selectText(text.length - 2, text.length - 2);
    type('x');
    field.setValue(write(field.getDOMValue()));
    type('y');
    expect(shown(field)).toBe(result);
  },
);

// Both fields receive '0715' and then a '3' at position 3. The plain field inserts it, so '0715'
// becomes '07135'. The time picker shows '07:15' after the commit and overwrites the digit there,
// which gives '07:35'. The caret is at 4 either way and must still be there after the rendering.
it.each([
  ['07135', new InputBase({ value: 'former' })],
  ['07:35', new TimePicker({ value: '08:15:00', displayFormat: 'HH:mm' })],
])('keeps the caret in %s when it is rendered anew after a change', async (text, field) => {
  await show(field);
  field.selectText(0).focus();
  type('0715');
  await leave();
  field.focus();
  field.selectText(3, 3);
  type('3');
  field.invalidate();
  await flush();
  expect([shown(field), field.getFocusInfo().cursorPos]).toEqual([text, 4]);
});

it('commits once with Enter, and nothing while it is read-only', async () => {
  const field = await focused(new InputBase());
  const log = listen(field, 'change');
  type('a');
  key('ENTER');
  key('ENTER');
  // Calls the change handler directly with a new value, since a read-only field takes no typing.
  // The log still holds the one entry from the first Enter: the second Enter had nothing new to
  // commit.
  field.setEditable(false).onChange(null, null, 'b');
  expect(log).toEqual(['change a']);
});

it('is there for the Tab key right after the tick that shows it', async () => {
  const field = new Input({ visible: '{/isTwin}' });
  const box = new CheckBox({ selected: '{/isTwin}' });
  const models = new JSONModel({ isTwin: false });
  await show(new Toolbar({ models, content: [box, field] }));
  box.focus();
  key('SPACE');
  // No flush stands between the two keys. Space ticks the box and thereby makes the field visible
  // through the model, and its input element must already exist when Tab looks for the next stop.
  key('TAB');
  expect(field.getFocusDomRef()).toBeInstanceOf(HTMLInputElement);
});

describe('the value state', () => {
  const message = () => textsOf('.kawMValueStateMessage');

  it('is shown under the focused field, and follows its changes', async () => {
    const field = await focused(new InputBase({ valueState: 'Warning' }));
    await settle();
    // No text was set for the state, so a default one for 'Warning' appears.
    expect(message()).toEqual(['Check this entry']);

    // The angle brackets check that the text is shown literally and not parsed as markup, both in
    // the visible message and in the one for screen readers.
    field.setValueState('Error').setValueStateText('Too <short>');
    await settle();
    expect(message()).toEqual(['Too <short>']);
    expect(textsOf('.kawUiInvisibleMessagePolite')).toEqual(['Too <short>']);
    expect(field._getInner()?.getAttribute('aria-invalid')).toBe('true');

    await leave();
    expect(message()).toEqual([]);
  });

  it.each([
    ['left', leave],
    ['destroyed', (field: InputBase) => field.destroy()],
  ])('is not shown for a field that is %s at once', async (_, end) => {
    // There is no settle between focusing and ending, so the message may still be on its way.
    // Waiting afterwards shows that it does not turn up late.
    await end(await focused(new InputBase({ valueState: 'Error' })));
    await settle();
    expect(message()).toEqual([]);
  });

  it.each([{ visible: false }, { editable: false }, { showValueStateMessage: false }])(
    'goes away with %o',
    async (settings) => {
      const field = await focused(new InputBase({ valueState: 'Error' }));
      await settle();
      field.applySettings(settings);
      await settle();
      expect(message()).toEqual([]);
    },
  );

  const LIMIT = 'Above the limit';

  async function enter(field: Input, text: string): Promise<void> {
    field.focus();
    field.selectText(0);
    type(text);
    await leave();
  }

  // The application's state comes either from a change listener or from a binding with a
  // formatter, and both must give the same sequence. An 'x' cannot be read as a whole number, so
  // SLIP has to show even where LIMIT stood before, and a valid 50 or 60 must bring LIMIT back.
  it.each<[string, Settings<Input>]>([
    [
      'sets on "change"',
      {
        change: (event) => {
          const isAbove = event.getSource().getModel()!.getProperty('/size') > 9;
          (event.getSource() as Input)
            .setValueState(isAbove ? 'Error' : 'None')
            .setValueStateText(isAbove ? LIMIT : '');
        },
      },
    ],
    [
      'has bound',
      {
        valueState: { path: '/size', formatter: (size) => (size > 9 ? 'Error' : 'None') },
        valueStateText: LIMIT,
      },
    ],
  ])('that the application %s comes after the one of a slip', async (_, settings) => {
    const value = { path: '/size', type: new Integer() };
    const models = new JSONModel({ size: 5 });
    const field = await show(new Input({ models, value, ...settings }));
    Messaging.registerObject(field, true);

    const SLIP = 'Enter a whole number.';
    for (const [text, state] of [
      ['x', SLIP],
      ['50', LIMIT],
      ['x', SLIP],
      ['60', LIMIT],
      ['7', true],
    ] as const) {
      await enter(field, text);
      // Yields true when there is no state and the state's text otherwise, which is why the table
      // holds true for the valid size 7.
      expect(field.getValueState() === 'None' || field.getValueStateText()).toBe(state);
    }
  });

  it('that its data gives is there again after a slip, and what others say meanwhile stays', async () => {
    const known = { size: 5, state: 'Warning', text: 'Not yet agreed' };
    // The model gets a copy because two-way bindings can write into its data, and known has to
    // stay as it was for the comparison.
    const models = new JSONModel({ ...known });
    const value = { path: '/size', type: new Integer() };
    const state = { valueState: '{/state}', valueStateText: '{/text}' } as const;
    const field = await show(new Input({ models, value, ...state }));
    Messaging.registerObject(field, true);
    await enter(field, 'x');
    expect(field.getValueState()).toBe('Error');
    await enter(field, '5');
    expect(models.getData()).toEqual(known);

    await enter(field, 'x');
    const agreed = { state: 'Success', text: 'Agreed' };
    // The second argument merges, so size is kept. The data changes while the error of the slip is
    // showing, and correcting the slip must then leave 'Success' in place instead of restoring the
    // 'Warning' from before.
    models.setData(agreed, true);
    await enter(field, '5');
    expect(models.getData()).toEqual({ size: 5, ...agreed });
  });

  it.each([
    { valueState: '{state}' },
    { valueState: '{state}', valueStateText: '{text}' },
  ] as const)(
    'of a record outlasts a message that the user has left and come back to, bound as %o',
    async (state) => {
      const known = [
        { size: 5, state: 'Warning', text: 'Not yet agreed' },
        { size: 6, state: 'Success', text: 'Agreed' },
      ];
      // A deep clone is needed here: a spread of the array would share the record objects, and
      // anything written to the model would also change the expected values.
      const processor = new JSONModel(structuredClone(known));
      const field = await show(new Input({ models: processor, value: '{size}', ...state }));
      const messages = known.map(
        (_, index) =>
          new Message({ type: 'Error', message: `${index}`, target: `/${index}/size`, processor }),
      );
      Messaging.addMessages(messages);
      // Visits each record twice, since coming back to a message is the case in question. The
      // field must show the message of the current record each time, without the error state or
      // its text being written into the data. The round ends on record 1, the one compared after
      // the messages are removed.
      for (const index of [0, 1, 0, 1]) {
        field.setBindingContext(processor.getContext(`/${index}`));
        await settle();
        expect(field.getValueStateText()).toBe(`${index}`);
      }
      Messaging.removeMessages(messages);
      await settle();
      expect(processor.getProperty('/1')).toEqual(known[1]);
    },
  );

  it('stays until a link in its text has been pressed', async () => {
    const link = new Link({ text: 'help' });
    const log = listen(link, 'press');
    // The placeholder %%0 is replaced by the first control, so the message reads 'See help'.
    const text = new FormattedText({ htmlText: 'See %%0', controls: link });
    await focused(new InputBase({ valueState: 'Error', formattedValueStateText: text }));
    await settle();
    expect(message()).toEqual(['See help']);
    press(link);
    await settle();
    expect([log, message()]).toEqual([['press'], []]);
  });
});

it('a text area keeps its lines, reports each key and counts its characters', async () => {
  const area = await focused(
    new TextArea({ value: '\n<a>', maxLength: 5, showExceededText: true }),
  );
  const log = listen(area, 'liveChange', 'change');
  expect(textsOf('.kawMTextAreaCounter')).toEqual(['Characters left: 1']);
  type('bc');
  key('ENTER');
  await flush();
  // Each character is reported with the text so far, but Enter adds no 'change', unlike in a
  // single-line field. The text is now 6 characters long, one more than maxLength, which
  // showExceededText permits and the counter reports.
  expect(log).toEqual(['liveChange \n<a>b', 'liveChange \n<a>bc']);
  expect(textsOf('.kawMTextAreaCounter')).toEqual(['Characters too many: 1']);
});
