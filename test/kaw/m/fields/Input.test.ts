/*
 * Drives an Input through simulated gestures and checks its text, events, suggestions and two-way
 * bindings. `focused` creates the field 'city' with a log of its events, and `suggesting` adds a
 * standard list with group headers to it. Typing is followed by `pause` where suggestions have to
 * be asked for, and by `leave` where the text is to be committed. Many tests deliver model data
 * late, twice or for another record, because the typed text, the selected key and the suggestions
 * can each arrive first. Others cover numbers with their types, suggestions in a table, and the
 * dialog used on phones.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Column } from '../../../../src/kaw/m/Column.ts';
import { ColumnListItem } from '../../../../src/kaw/m/ColumnListItem.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { FormattedText } from '../../../../src/kaw/m/FormattedText.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Link } from '../../../../src/kaw/m/Link.ts';
import { SuggestionItem } from '../../../../src/kaw/m/SuggestionItem.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import localization from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import { Decimal } from '../../../../src/kaw/ui/model/odata/type/Decimal.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { CurrencyType } from '../../../../src/kaw/ui/model/type/Currency.ts';
import { FloatType } from '../../../../src/kaw/ui/model/type/Float.ts';
import { IntegerType } from '../../../../src/kaw/ui/model/type/Integer.ts';
import { UnitType } from '../../../../src/kaw/ui/model/type/Unit.ts';
import { backspace, key, keyDown, paste, press, type } from '../../../support/gestures.ts';
import { HeldNetwork } from '../../../support/HeldNetwork.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { ProductStore } from '../../../support/ProductStore.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { flush, focusedId, own, show, useDevice, wait } from '../popups/page.ts';
import {
  boundItems,
  entries,
  itemsOf,
  leave,
  listen,
  options,
  settle,
  shown,
  textsOf,
} from './fields.ts';

/**
 * The id 'city' matters: tests reach the parts of the field by ids made from it, such as
 * 'city-vhi' and 'city-popup-ok'. The log takes events in the order in which they happen.
 */
async function focused(settings: Settings<Input>) {
  const input = await show(new Input('city', settings));
  input.focus();
  return { input, log: listen(input, 'suggestionItemSelected', 'change', 'submit') };
}

const suggesting = (settings: Settings<Input> = {}) =>
  focused({
    showSuggestion: true,
    startSuggestion: 1,
    suggestionItems: itemsOf('Berlin', 'Bern', '#East', 'New Berlin', '#West', 'Paris'),
    ...settings,
  });

/**
 * The wait must outlast the delay between the last letter and the request for suggestions. Without
 * it the list would still be that of an earlier text, or none.
 */
async function pause(): Promise<void> {
  await wait(305);
  await settle();
}

function openProducts(): ODataModel {
  const service = new ScriptedService(shopMetadata);
  // The store is created for what it does to the service, so the instance itself is not kept.
  new ProductStore(service, 11);
  return new ODataModel(service.url, { defaultCountMode: 'Inline' });
}

/**
 * Finds the first row that merely contains the text: 'Berlin' gives Berlin and not New Berlin
 * because of their order. Without a match it is undefined.
 */
const rowOf = (text: string) =>
  [...document.querySelectorAll('.kawMLIB')].find((row) => row.textContent?.includes(text));

describe('a plain input', () => {
  it('reports each key, and commits before it submits', async () => {
    const model = new JSONModel({ text: '' });
    const { input } = await focused({ models: model, value: '{/text}', valueLiveUpdate: true });
    const log = listen(input, 'liveChange', 'change', 'submit');
    type('ab');
    expect(model.getProperty('/text')).toBe('ab');
    key('ENTER');
    type('c');
    key('ESCAPE');
    expect(model.getProperty('/text')).toBe('ab');
    // Only the first four events are compared; what the 'c' and Escape add is left open here. That
    // the model is back at 'ab' is checked above.
    expect(log.slice(0, 4)).toEqual(['liveChange a', 'liveChange ab', 'change ab', 'submit ab']);
  });

  it('makes neither popup nor table, also as a copy', async () => {
    const { input } = await focused({ value: 'given', selectedKey: '' });
    const copy = await show(input.clone());
    type('a');
    await leave();
    // The count includes nested elements, so a popup or table created in advance would show up
    // even while closed. Creating them only on demand keeps plain inputs light.
    expect([input.findElements(true).length, copy.getValue()]).toEqual([0, 'given']);
  });

  it('offers its clear icon while there is a text', async () => {
    const { input } = await focused({ showClearIcon: true });
    const log = listen(input, 'change', 'liveChange');
    type('a');
    // The icon is rendered because of the letter, so it can be pressed only after this update.
    await flush();
    press(input._getClearIcon());
    await flush();
    // Clearing commits first and then reports the live change, both with an empty text. The focus
    // stays in the field, and the icon leaves the DOM.
    expect([log, shown(input), input._hasFocus()]).toEqual([
      ['liveChange a', 'change', 'liveChange'],
      '',
      true,
    ]);
    expect(input._getClearIcon().getDomRef()).toBeNull();
  });

  it.each([false, true])(
    'asks for value help once a gesture; valueHelpOnly: %s',
    async (valueHelpOnly) => {
      const requests: boolean[] = [];
      const { log } = await focused({
        showValueHelp: true,
        valueHelpOnly,
        valueHelpRequest: (event) => requests.push(event.getParameter('fromKeyboard')),
      });
      press('city-vhi');
      key('F4');
      key('ARROW_DOWN', undefined, { altKey: true });
      key('ENTER');
      // The press on the icon gives false, F4 and Alt with the arrow give true. Enter asks for
      // nothing: it submits, except where the field can be filled by value help alone.
      expect([requests, log]).toEqual([[false, true, true], valueHelpOnly ? [] : ['submit']]);
    },
  );
});

it.each([
  [new FloatType(), 1234.5],
  [new Decimal({}, { precision: 9, scale: 1 }), '1234.5'],
])('a number of the type %s is shown and read with its separators', async (type, value) => {
  const model = new JSONModel({ value });
  const { input } = await focused({ type: 'Number', value: { path: '/value', type } });
  // The model is set after the binding was created, so the field has to take up the value and its
  // format later.
  input.setModel(model);
  await flush();
  expect(input.getDOMValue()).toBe('1,234.5');

  input.setDOMValue('2,000.5');
  await leave();
  // Number() levels the two types: the Decimal type keeps its value as a string, the Float type as
  // a number.
  expect(Number(model.getProperty('/value'))).toBe(2000.5);
});

// What is saved is the rounded number that the field shows: 99.9 JPY becomes 100, since yen have
// no decimals, and 0.239 becomes 0.24. The short style is the exception: 1250 is shown as 1.3K but
// saved in full, as the abbreviation would lose digits. In the last row just the amount is bound,
// so the currency stays EUR.
it.each([
  [new CurrencyType(), '99.9 JPY', '100 JPY', [100, 'JPY']],
  [new CurrencyType({ showMeasure: false, parseAsString: true }), '0.239', '0.24', ['0.24', 'EUR']],
  [new CurrencyType({ preserveDecimals: true }), '1.239', '1.239 EUR', [1.239, 'EUR']],
  [new CurrencyType({ style: 'short' }), '1250', '1.3K EUR', [1250, 'EUR']],
  [new FloatType({ maxFractionDigits: 1 }), '1.26', '1.3', [1.3, 'EUR']],
])('a number is saved as its field shows it: %s (%#)', async (type, typed, seen, saved) => {
  const model = new JSONModel({ amount: 0, currency: 'EUR' });
  const parts = type instanceof FloatType ? ['/amount'] : ['/amount', '/currency'];
  const { input } = await focused({ models: model, value: { parts, type } });
  input.setDOMValue(typed);
  await leave();
  // The type puts a no-break space between number and currency, which would not equal the plain
  // one in the table.
  expect(input.getDOMValue().replace('\u00a0', ' ')).toBe(seen);
  expect(Object.values(model.getProperty('/'))).toEqual(saved);
});

// A saved 7 means that the input was refused, as that is the starting value. '40 €' must not be
// stored as 40 PLN, and '30 min' is neither taken as 30 hours nor converted. A symbol that fits
// the measure is accepted, as '$40' for CAD.
it.each([
  [new CurrencyType(), 'PLN', '40 €', 7],
  [new CurrencyType(), 'PLN', '40 PLN', 40],
  [new CurrencyType(), 'CAD', '$40', 40],
  [new CurrencyType(), '€', '40 €', 40],
  [new UnitType(), 'duration-hour', '30 min', 7],
  [new UnitType(), 'duration-hour', '30 hr', 30],
])(
  'a number with a fixed measure takes no other: %s in %s, %s',
  async (type, measure, typed, saved) => {
    const models = new JSONModel({ number: 7 });
    // The measure is a constant part of the binding and not a path, so there is no place where
    // another one could be saved.
    const value = { parts: [{ path: '/number' }, { value: measure }], type };
    const { input } = await focused({ models, value });
    input.setDOMValue(typed);
    await leave();
    expect(models.getProperty('/number')).toBe(saved);
  },
);

it('an amount keeps its decimals until its currency is picked', async () => {
  const model = new JSONModel({ amount: null, currency: null });
  const type = new CurrencyType({ showMeasure: false });
  const value = { parts: ['/amount', '/currency'], type };
  const { input } = await focused({ models: model, value });
  input.setDOMValue('1.234');
  await leave();
  // Kuwaiti dinars have three decimals, so 1.234 is right for them. Rounding to two while the
  // currency was unknown would have lost the last digit for good.
  model.setProperty('/currency', 'KWD');
  expect([input.getValue(), model.getProperty('/amount')]).toEqual(['1.234', 1.234]);
});

// With '.' as group separator, 1.000 means one thousand, but an element of the type number would
// read it as 1. Such a field therefore has to be a text element. The options are spread last, so
// the second row overrides groupingEnabled.
it.each([
  ['without any separators keeps the element for numbers, whose arrows step it', 'number', {}],
  ['whose groups a browser takes for decimals does not', 'text', { groupingEnabled: true }],
])('a number %s', async (_, element, options) => {
  const type = new IntegerType({ groupingEnabled: false, groupingSeparator: '.', ...options });
  const value = { path: '/value', type };
  const { input } = await focused({ models: new JSONModel({ value: 7 }), type: 'Number', value });
  expect((input.getFocusDomRef() as HTMLInputElement).type).toBe(element);
});

it.each([
  ['3.400,5', 3400.5, 'None'],
  ['much', 7, 'Error'],
])(
  '%s, which was no number, is read anew in the language that its user chooses',
  async (text, grams, state) => {
    const language = Localization.getLanguage();
    // Registered before anything changes the language, so that it is restored even when an
    // expectation fails and later tests are not affected.
    onTestFinished(() => Localization.setLanguage(language));
    const models = new JSONModel({ grams: 7 });
    const value = { path: '/grams', type: new FloatType() };
    const input = await show(new Input({ models, value }));
    // The input is made known to the language update here, and to Messaging on the next line, so
    // that it hears of the new language and its parse errors become a value state.
    localization.registerForUpdate('Elements', () => ({ input: input as object }));
    Messaging.registerObject(input, true);
    input.focus();
    input.selectText(0);
    type(text);
    await leave();
    // At first '3.400,5' cannot be read, so the model keeps 7. After the switch to German the same
    // text is 3400.5 and the error goes away, without any further typing. 'much' is no number in
    // either language and stays an error.
    expect([models.getProperty('/grams'), input.getValueState()]).toEqual([7, 'Error']);

    Localization.setLanguage('de');
    await flush();
    expect([models.getProperty('/grams'), shown(input), input.getValueState()]).toEqual([
      grams,
      text,
      state,
    ]);
  },
);

it('a number whose keys are saved one by one is left as it is typed, until its field is left', async () => {
  const model = new JSONModel({ value: 1 });
  const value = { path: '/value', type: new FloatType({ minFractionDigits: 2 }) };
  const { input } = await focused({ models: model, value, valueLiveUpdate: true });
  const saved: unknown[] = [];
  // The end index 4 covers '1.00', which is how the type shows 1 with two decimals.
  input.selectText(0, 4);
  for (const letter of '-2.05') {
    type(letter);
    saved.push(model.getProperty('/value'));
  }
  // '-' alone is no number, so the model still has 1 after the first letter. '-2', '-2.' and
  // '-2.0' all give -2. If the field were formatted after each key, '-2' would turn into '-2.00'
  // and the next letters would land behind it.
  expect([input.getDOMValue(), saved]).toEqual(['-2.05', [1, -2, -2, -2, -2.05]]);

  input.selectText(0, 5);
  type('1200');
  await leave();
  expect([input.getDOMValue(), model.getProperty('/value')]).toEqual(['1,200.00', 1200]);
});

describe('suggestions', () => {
  it('come at once in an empty field, but not when a value help gives the focus back', async () => {
    const { input } = await suggesting({ startSuggestion: 0, showValueHelp: true });
    const help = own(new Dialog({ content: new Button() }));
    // The dialog takes the focus and gives it back when it closes. That return looks like entering
    // an empty field, which opened the list at the start, so it has to be told apart.
    input.attachValueHelpRequest(() => void help.open());
    await pause();
    expect(options()).toContain('Berlin');
    key('F4');
    await settle();
    key('ESCAPE');
    await pause();
    expect([focusedId(), options()]).toEqual(['city-inner', []]);
  });

  it('are asked for after a pause, for what was typed, and come in their groups', async () => {
    const { input } = await suggesting({ startSuggestion: 2 });
    const asked = listen(input, 'suggest');
    // Fake timers make it possible to stop between two letters at an exact time. They are given up
    // before `settle`, which needs to go on in real time.
    vi.useFakeTimers();
    type('Be');
    await vi.advanceTimersByTimeAsync(200);
    type('r');
    await vi.advanceTimersByTimeAsync(200);
    // More time has passed since 'Be' than `pause` waits, yet nothing was asked: the 'r' has
    // started the delay anew. The completion comes from the items at hand and does not wait for
    // it.
    expect([asked, shown(input)]).toEqual([[], 'Ber[lin]']);
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    await settle();
    expect([asked, shown(input)]).toEqual([['suggest Ber'], 'Ber[lin]']);
    // East is kept because New Berlin follows it, while West goes with Paris. The spoken message
    // counts three suggestions, so headers are not among them.
    expect(options()).toEqual(['Berlin', 'Bern', 'East', 'New Berlin']);
    expect(textsOf('.kawMInputHighlight')).toEqual(['Ber', 'Ber', 'Ber']);
    expect(textsOf('.kawUiInvisibleMessagePolite')).toEqual(['3 suggestions']);

    backspace();
    backspace();
    // The first deletion takes the completion 'lin', the next two take 'r' and 'e'. One letter is
    // less than startSuggestion, so the list has to become empty.
    backspace();
    await settle();
    expect([shown(input), options()]).toEqual(['B', []]);
  });

  // The proposal for 'b' is Berlin, the first match, which Enter and leaving take; the arrow moves
  // on to Bern. Enter is the one way that also submits.
  it.each([
    ['Enter', () => key('ENTER'), 'Berlin', ['submit (berlin) Berlin']],
    ['leaving', leave, 'Berlin', []],
    ['a press', () => press(rowOf('Bern')), 'Bern', []],
    ['an arrow and leaving', () => key('ARROW_DOWN') && leave(), 'Bern', []],
  ])('are chosen by %s, with one change', async (_, choose, city, rest) => {
    const { input, log } = await suggesting({ textFormatMode: 'KeyValue' });
    type('b');
    await pause();
    await choose();
    // Leaving once more after each way of choosing shows that it does not commit a second time.
    await leave();
    // The mode KeyValue writes the text as '(berlin) Berlin' into the field and its events.
    const change = `change (${city.toLowerCase()}) ${city}`;
    expect(log).toEqual([`suggestionItemSelected ${city}`, change, ...rest]);
    expect([input.getSelectedKey(), options()]).toEqual([city.toLowerCase(), []]);
  });

  it('are those for the whole text when an arrow comes right behind its last letter', async () => {
    const { input } = await suggesting();
    const asked = listen(input, 'suggest');
    type('b');
    await pause();
    type('ern');
    // No pause before the arrow: the list is still that for 'b', with Berlin proposed. The field
    // has to catch up with 'bern' first, or the arrow would count from the wrong row.
    key('ARROW_DOWN');
    key('ENTER');
    expect([input.getSelectedKey(), shown(input)]).toEqual(['bern', 'Bern']);

    input.selectText(0);
    type('p');
    await pause();
    type('orto');
    key('ARROW_DOWN');
    await pause();
    // 'porto' matches nothing, so the arrow selects nothing and the text stays. There is no
    // request for 'bern', as Enter chose the item before the delay was over.
    expect([asked, shown(input)]).toEqual([['suggest b', 'suggest p', 'suggest porto'], 'porto']);
  });

  it('show the typed text on a group header, and again after Escape', async () => {
    const { input, log } = await suggesting();
    type('be');
    await pause();
    const steps = ['ARROW_DOWN', 'ARROW_DOWN', 'ARROW_DOWN', 'ESCAPE'] as const;
    // Berlin is proposed first, so the arrows reach Bern, the header East and New Berlin. The
    // header shows 'Be', in the spelling of the completion; Escape gives back 'be', exactly as
    // typed.
    expect(steps.map((name) => key(name) && shown(input))).toEqual([
      'Be[rn]',
      'Be',
      '[New Berlin]',
      'be',
    ]);
    await leave();
    expect(log).toEqual(['change be']);
  });

  it('are chosen by their whole text also where Escape has closed the list', async () => {
    const { input, log } = await suggesting();
    type('Bern');
    await pause();
    key('ESCAPE');
    // Escape closed the list but did not reject the text: it is the full name of an item, so
    // leaving selects that item.
    await leave();
    expect([input.getSelectedKey(), log]).toEqual([
      'bern',
      ['suggestionItemSelected Bern', 'change Bern'],
    ]);
  });

  it.each(['ESCAPE', 'ARROW_DOWN'] as const)(
    'leave alone what was chosen when %s comes while they close',
    async (next) => {
      const { input } = await suggesting();
      type('Be');
      await pause();
      key('ENTER');
      // Sent right behind Enter, while the list is still closing. Escape must not undo the choice,
      // and the arrow must not move on from it to Bern.
      key(next);
      await pause();
      await leave();
      expect([input.getValue(), input.getSelectedKey()]).toEqual(['Berlin', 'berlin']);
    },
  );

  it('leave the text to a listener that sets it; another text ends the selection', async () => {
    const { input, log } = await suggesting();
    input.attachSuggestionItemSelected(() => input.setValue('Capital'));
    type('p');
    key('ENTER');
    // The listener runs before the commit, so change already reports its text. The key remains
    // that of the chosen item although the text differs from it.
    expect([log[1], input.getSelectedKey()]).toEqual(['change Capital', 'paris']);
    type('s');
    key('ENTER');
    expect([input.getSelectedKey(), input.getSelectedItem()]).toEqual(['', null]);
  });

  it('may be bound by the listener and arrive later', async () => {
    const model = new JSONModel({ items: [] });
    const { input } = await suggesting({ models: model, suggestionItems: [] });
    input.attachSuggest(() => input.bindAggregation('suggestionItems', boundItems()));
    type('U');
    await pause();
    // The binding has existed since the suggest event, but its items arrive only now. The letter
    // typed before them has to be completed afterwards.
    model.setProperty('/items', entries('Kiel', 'Ulm'));
    await settle();
    expect([shown(input), options()]).toEqual(['U[lm]', ['Ulm']]);
  });

  it('are chosen by a whole text that was pasted, also when they arrive later', async () => {
    const model = new JSONModel({ items: [] });
    const { input } = await suggesting({ models: model, suggestionItems: boundItems() });
    let query = '';
    input.attachSuggest((event) => {
      query = event.getParameter('suggestValue');
    });
    paste('Ulm ');
    await pause();
    // Filters as a server would, with the text from the event. 'Ulm'.includes('Ulm ') is false, so
    // the entries are found only because the event gives the text without the pasted space.
    const found = entries('Kiel', 'Neu Ulm', 'Ulm').filter(({ text }) => text.includes(query));
    model.setProperty('/items', found);
    await settle();
    expect(options()).toEqual(['Neu Ulm', 'Ulm']);
    await leave();
    // Neu Ulm is the first row, but the whole text decides, not the order.
    expect([input.getValue(), input.getSelectedKey()]).toEqual(['Ulm', 'ulm']);
  });

  it('follow a binding that gives the proposed and the selected item other entries', async () => {
    const model = new JSONModel({ items: entries('Kiel') });
    const { input } = await suggesting({ models: model, suggestionItems: boundItems() });
    // In the first round the proposed Kiel becomes Kassel before Enter, in the second the selected
    // Kassel becomes Kulmbach. Text and key must both come from the new entry; a mix of old and
    // new would save a wrong key.
    for (const text of ['Kassel', 'Kulmbach']) {
      input.selectText(0);
      type('K');
      await pause();
      model.setProperty('/items', entries(text));
      await settle();
      key('ENTER');
      expect([input.getValue(), input.getSelectedKey()]).toEqual([text, text.toLowerCase()]);
    }
  });

  it.each([
    ['once it has come', true],
    ['while the server is yet to answer', false],
  ])('leave a text alone before which a longer one was searched, %s', async (_, isAnswered) => {
    const model = new JSONModel({ items: [] });
    const { input } = await suggesting({ models: model, suggestionItems: boundItems() });
    const answers = { 1000: entries('1000'), 100: isAnswered ? entries('100', '1000') : undefined };
    listen(input, 'suggest');
    for (const code of ['1000', '100'] as const) {
      input.focus();
      input.selectText(0);
      type(code);
      await pause();
      // Without an answer for '100' the model keeps the list with '1000' alone. '100' is the
      // beginning of that code, but the list belongs to an earlier search, so completing it would
      // change what the user entered. It then stays without a key.
      model.setProperty('/items', answers[code] ?? model.getProperty('/items'));
      await settle();
      await leave();
      expect([input.getValue(), input.getSelectedKey()]).toEqual([code, answers[code] ? code : '']);
    }
  });

  it('complete a text again whose longer one they were for, once no others have come', async () => {
    const { input } = await suggesting({
      models: new JSONModel({ items: entries('Ulm') }),
      suggestionItems: boundItems(),
    });
    // With a listener for suggest, new items may be expected after each request, which is why an
    // old list is not used at once for a shorter text.
    listen(input, 'suggest');
    type('Ulm');
    await pause();
    input.updateSuggestionItems();
    input.selectText(0);
    type('U');
    await pause();
    expect(shown(input)).toBe('U');
    // Nothing new has come within this further second, so the list at hand counts as the answer
    // and may complete the text.
    await wait(1005);
    await settle();
    expect(shown(input)).toBe('U[lm]');
  });

  it.each<[string, string, () => Model]>([
    ['/Orders', 'ID', () => openOrders([{ ID: 'p1' }, { ID: 'p10' }]).model],
    ['/Products', 'Name', openProducts],
  ])('of %s leave a text alone while others are read', async (path, name, open) => {
    const template = new Item({ text: `{${name}}` });
    const { input } = await suggesting({ models: open(), suggestionItems: { path, template } });
    const binding = input.getBinding<ListBinding>('suggestionItems')!;
    input.attachSuggest((event) => {
      binding.filter(new Filter(name, 'EQ', event.getParameter('suggestValue')));
    });
    type('p10');
    await pause();
    // Answers are held back from here until `finish`, so the request for 'p1' stays open as long
    // as the test needs.
    const network = new HeldNetwork(() => 0);
    input.selectText(0);
    type('p1');
    // Longer than the wait after which a list at hand is used again when no request is open. As
    // one is open here, 'p1' must not become 'p10', and the old row merely stays in view.
    await new Promise((resolve) => setTimeout(resolve, 1400));
    const meanwhile = [shown(input), options()];
    await network.finish();
    await settle();
    expect([meanwhile, [shown(input), options()]]).toEqual([
      ['p1', ['p10']],
      ['p1', ['p1']],
    ]);
  });

  it('may be missing: a text that replaces one with a number as its key stays in view', async () => {
    const model = openProducts();
    await model.metadataLoaded();
    const product = model.createEntry('/Products', { properties: { CategoryID: 1 } })!;
    const { input } = await suggesting({
      models: model,
      bindingContexts: product,
      selectedKey: { path: 'CategoryID', mode: 'TwoWay' },
      suggestionItems: [new Item({ key: '1', text: 'Tools' })],
    });
    input.selectText(0);
    type('Toys');
    await leave();
    // 'Toys' belongs to no item, so the key is taken back. The property holds a number, which
    // cannot store an empty text; hence null.
    expect([input.getValue(), product.getProperty('CategoryID')]).toEqual(['Toys', null]);
  });

  it('stay away once the selection has been taken back', async () => {
    const { input } = await suggesting({ selectedKey: 'bern' });
    // Invalidating forces another rendering, which must not look up the former key again and bring
    // back Bern.
    input.setSelectedItem(null).invalidate();
    await flush();
    expect(input.getValue()).toBe('');
  });

  it.each([
    [{ value: '{/text}', selectedKey: '{/key}' }, 'paris'],
    [{ selectedKey: '{/key}', value: '{/text}' }, 'unknown'],
  ] as const)('leave the model its key and text when bound as %o', async (bindings, key) => {
    // `key` is the record's key here and hides the imported gesture of the same name. The order of
    // the bindings in the settings matters, as key and text then reach the field one after the
    // other. In between, the new key stands beside the old text, and neither may be written over
    // the other.
    const model = new JSONModel({ key: 'bern', text: 'Bern' });
    await suggesting({ models: model, ...bindings });
    model.setData({ key, text: 'Paris' });
    await flush();
    expect(model.getData()).toEqual({ key, text: 'Paris' });
  });

  it.each([
    { value: '{text}', selectedKey: '{key}' },
    { selectedKey: '{key}', value: '{text}' },
  ])(
    'leave all records as they are while the user looks through them, bound as %o',
    async (bindings) => {
      // The records disagree with the items on purpose: one has the key of Paris with a longer
      // text, one has no key, one has a key that no item has. Merely showing such a record must
      // not correct it.
      const records = [
        { key: 'bern', text: 'Bern' },
        { key: 'paris', text: 'Paris' },
        { key: 'paris', text: 'Paris, France' },
        { key: '', text: 'Oslo' },
        { key: 'unknown', text: 'Rome' },
      ];
      // The model works on a copy, so that anything it writes can be seen by comparing it with the
      // untouched records.
      const model = new JSONModel(structuredClone(records));
      const { input } = await suggesting({ models: model, ...bindings });
      // Goes back to the first record at the end, so that every kind of record is also left again,
      // the one with the unknown key included.
      const texts = [0, 1, 2, 3, 4, 0].map((index) => {
        input.setBindingContext(model.getContext(`/${index}`));
        return input.getValue();
      });
      expect(texts).toEqual(['Bern', 'Paris', 'Paris, France', 'Oslo', 'Rome', 'Bern']);
      expect(model.getData()).toEqual(records);
    },
  );

  it.each([{ value: '{text}' }, { value: '{text}', selectedKey: '{key}' }])(
    'leave a text empty that its data empties, bound as %o',
    async (bindings) => {
      // The second record has no key at all, so its binding gives undefined and not an empty text.
      const records = [{ text: '', key: '' }, { text: '' }];
      const model = new JSONModel(records);
      const { input } = await suggesting({ models: model, ...bindings });
      input.setBindingContext(model.getContext('/0')).focus();
      type('Paris');
      await leave();
      expect(model.getProperty('/0/text')).toBe('Paris');

      input.setBindingContext(model.getContext('/1'));
      expect(input.getValue()).toBe('');
      input.setBindingContext(model.getContext('/0'));
      // The text is emptied while the key still stands for Paris. That key must not bring the text
      // back in the moment before it is emptied as well.
      for (const name of ['text', 'key']) {
        model.setProperty(`/0/${name}`, '');
      }
      expect([input.getValue(), input.getSelectedKey()]).toEqual(['', '']);
    },
  );

  it('are shown on demand, with their descriptions and with braces as they are', async () => {
    // The text is set through the setter because in the settings of a constructor braces stand for
    // a binding.
    const item = new SuggestionItem({ description: 'set' }).setText('{a}');
    const { input } = await suggesting({ suggestionItems: [item, ...itemsOf('b')] });
    input.showItems((_text, one) => one === item);
    await settle();
    expect(options()).toEqual(['{a}set']);
  });

  it('lead the keys over the value state into its links', async () => {
    const text = new FormattedText({ htmlText: 'See %%0', controls: new Link({ text: 'help' }) });
    const { input } = await suggesting({
      autocomplete: false,
      valueState: 'Error',
      formattedValueStateText: text,
    });
    type('b');
    await pause();
    // The first arrow goes to the value state above the items, which is only marked, while the
    // real focus stays in the field. The separate message at the field is gone meanwhile.
    key('ARROW_DOWN');
    expect([textsOf('.kawMPseudoFocus'), textsOf('.kawMValueStateMessage')]).toEqual([
      ['See help'],
      [],
    ]);
    // Tab moves the real focus to the link. From there the arrow has to give it back to the field
    // and go on to the first item, and aria-activedescendant has to name that row for screen
    // readers.
    keyDown('TAB');
    expect(document.activeElement?.textContent).toBe('help');
    keyDown('ARROW_DOWN');
    expect([input._hasFocus(), shown(input)]).toEqual([true, '[Berlin]']);
    expect(input._getInner()?.getAttribute('aria-activedescendant')).toBe(rowOf('Berlin')?.id);
  });
});

describe('a key without an item', () => {
  it.each([
    ['selects the item that is bound later', '', 'Ulm'],
    ['does not overwrite what the user has typed since', 'x', 'x'],
  ])('%s', async (_, typed, text) => {
    const model = new JSONModel({ items: [] });
    const { input, log } = await suggesting({
      models: model,
      selectedKey: 'ulm',
      suggestionItems: boundItems(),
    });
    // Typing the empty text leaves the field untouched, so the first row tests a user who only
    // passes through. In the second the typed 'x' must outlive the arrival of Ulm.
    type(typed);
    await leave();
    model.setProperty('/items', entries('Ulm'));
    await flush();
    expect([input.getValue(), log]).toEqual([text, typed ? ['change x'] : []]);
  });

  it('also waits for the text of its item, as that of another language', async () => {
    const texts = new JSONModel();
    const { input } = await suggesting({
      selectedKey: 'ulm',
      suggestionItems: [new Item({ key: 'ulm', text: '{texts>/ulm}' })],
    });
    input.setModel(texts, 'texts');
    // By now the item exists but its text does not, as the model is still empty. The lookup must
    // not end with that empty text; it has to follow when the data comes.
    await flush();
    texts.setData({ ulm: 'Ulm' });
    await flush();
    expect(input.getValue()).toBe('Ulm');
  });
});

it('a key stands for the suggestion of its record, and not for that of the former one', async () => {
  // Every record uses the key '1' for a different text, so the key does not change from one record
  // to the next although its meaning does. The list is bound relative to the record and changes
  // with it.
  const halls = ['Oslo', 'Rome', 'Ulm'].map((text) => ({ hall: '1', items: [{ key: '1', text }] }));
  const model = new JSONModel(halls);
  const suggestionItems = { ...boundItems(), path: 'items' };
  // The same settings in both orders, because a new record may give the field its key before its
  // items or after them. The results come in pairs, one for each input.
  const inputs = [
    new Input({ models: model, selectedKey: '{hall}', suggestionItems }),
    new Input({ models: model, suggestionItems, selectedKey: '{hall}' }),
  ];
  const texts = [];
  for (const index of [0, 1, 2, 0]) {
    for (const input of inputs) {
      input.setBindingContext(model.getContext(`/${index}`));
      texts.push(input.getValue());
    }
  }
  expect(texts).toEqual(['Oslo', 'Oslo', 'Rome', 'Rome', 'Ulm', 'Ulm', 'Oslo', 'Oslo']);
  // Passing through the halls must not write a key back, not even while the list and the key
  // belong to different records.
  expect(model.getData()).toEqual(halls);
});

it('a key stands for what its item is called now, unless its user is typing', async () => {
  const entriesOf = (text: string) => [{ key: '1', text }];
  const model = new JSONModel({ hall: '1', items: entriesOf('Oslo') });
  const { input } = await suggesting({
    models: model,
    selectedKey: '{/hall}',
    suggestionItems: boundItems(),
  });
  for (const text of ['Rome', 'Roma']) {
    model.setData({ hall: '1', items: entriesOf(text) });
    // The key is the same in each round, so only the renamed item can bring the new text into the
    // field.
    await flush();
    expect(input.getValue()).toBe(text);
  }
  // a hall with two names
  model.setProperty('/items', [...entriesOf('Capitol'), ...entriesOf('Roma')]);
  // Both items have the key '1' now, and Capitol comes first. The text shown still fits one of
  // them, so it stays.
  await flush();
  expect(input.getValue()).toBe('Roma');
  input.selectText(0);
  type('x');
  model.setProperty('/items', entriesOf('Ulm'));
  await flush();
  // The renamed item does not replace the 'x' of a user who is still typing, and the saved key is
  // untouched as well.
  expect([input.getValue(), model.getProperty('/hall')]).toEqual(['x', '1']);
});

describe('a table of suggestions', () => {
  const TOWNS = ['Kiel', 'Ulm', 'Kulmbach'];
  // The standard items are replaced by none, since the table applies only where there are no
  // suggestion items. The rows are bound and made from the template.
  const tabular = (...texts: string[]) =>
    suggesting({
      models: new JSONModel({ items: entries(...texts) }),
      suggestionItems: [],
      suggestionColumns: [new Column()],
      suggestionRows: {
        path: '/items',
        template: new ColumnListItem({ cells: new Text({ text: '{text}' }) }),
      },
    });

  it('is filtered, and gives the key of a pressed row through the validator', async () => {
    const { input, log } = await tabular(...TOWNS);
    input.setSuggestionRowValidator(() => new Item({ key: 'KU', text: 'Kulmbach!' }));
    type('ulm');
    await pause();
    // Kulmbach contains 'ulm' in the middle and matches too. The highlights keep the letters of
    // the row, so the second is in lower case.
    expect(textsOf('tbody .kawMText')).toEqual(['Ulm', 'Kulmbach']);
    expect(textsOf('.kawMInputHighlight')).toEqual(['Ulm', 'ulm']);
    press(rowOf('Kulmbach'));
    // The validator turns the row into an item, which supplies key and text. The selected event
    // has no item text in the log, as a row was chosen.
    expect([log, input.getSelectedKey()]).toEqual([
      ['suggestionItemSelected', 'change Kulmbach!'],
      'KU',
    ]);
    // Without the validator the row is still selected, so the new result function must change the
    // text at once.
    input.setSuggestionRowValidator(null).setRowResultFunction(() => 'A town');
    expect(input.getValue()).toBe('A town');
  });

  it('leaves a code that it has as it is typed, also after a longer one', async () => {
    const { input } = await tabular('100', '1000');
    for (const code of ['1000', '100']) {
      // In the second round '100' begins the code of the other row, which was also the last one
      // chosen. It must stay as a whole match.
      input.focus();
      input.selectText(0);
      type(code);
      await pause();
      await leave();
      expect(input.getValue()).toBe(code);
    }
  });

  it('keeps the second of two people with one name when a wrong letter is taken back', async () => {
    const { input, log } = await tabular('Peter Müller', 'Peter Müller');
    type('Pe');
    await pause();
    // The index picks the second row, as `rowOf` would find the first one with the name.
    press([...document.querySelectorAll('tbody .kawMLIB')][1]);
    const row = input.getSelectedRow();
    // Twelve is the length of 'Peter Müller', so the cursor is at its end and the deletion takes
    // just the 'x'. Searching again by text would find the first of the two rows, so the former
    // row has to be remembered.
    input.selectText(12, 12);
    type('x');
    backspace();
    await leave();
    expect([input.getSelectedRow(), log]).toEqual([
      row,
      ['suggestionItemSelected', 'change Peter Müller'],
    ]);
  });

  it('asks for the value help with the typed text, and gives way to bound items', async () => {
    const { input } = await tabular(...TOWNS);
    const requests: unknown[] = [];
    input.attachValueHelpRequest((event) => requests.push(event.getParameter('_userInputValue')));
    type('K');
    await pause();
    press(document.querySelector('#city-popup button'));
    await settle();
    // The request carries the typed 'K' and not the completed Kiel, and the field goes back to it
    // too.
    expect([requests, shown(input)]).toEqual([['K'], 'K']);

    input.bindAggregation('suggestionItems', boundItems());
    type('u');
    await pause();
    // The 'u' makes the text 'Ku', which only Kulmbach fits. The empty result for tbody shows that
    // the table has given way to the list.
    expect([options(), textsOf('tbody')]).toEqual([['Kulmbach'], []]);
  });
});

describe('on a phone', () => {
  it('goes on from the text that is there', async () => {
    useDevice('phone');
    const { input } = await suggesting({ value: 'New' });
    press('city-inner');
    await settle();
    // The text begins with a space and is added to 'New', so the cursor must be at the end when
    // the dialog opens. 'New Bern' is no item and stays as typed.
    type(' Bern');
    key('ENTER');
    await settle();
    expect(input.getValue()).toBe('New Bern');
  });

  // OK accepts a text without an item just as Enter does, while the close button drops even the
  // proposed Paris and leaves no event. The log listens for submit as well, so its absence shows
  // that Enter in the dialog only ends it.
  it.each([
    ['pa', () => key('ENTER'), 'Paris', ['suggestionItemSelected Paris', 'change Paris']],
    // keyboards of phones add a space to a word
    ['paris ', () => key('ENTER'), 'Paris', ['suggestionItemSelected Paris', 'change Paris']],
    ['xy', () => key('ENTER'), 'xy', ['change xy']],
    ['xy', () => press('city-popup-ok'), 'xy', ['change xy']],
    ['be', () => press(rowOf('Bern')), 'Bern', ['suggestionItemSelected Bern', 'change Bern']],
    ['pa', () => press('city-popup-close'), '', []],
  ])('%s is typed into a dialog (%#)', async (typed, end, value, events) => {
    useDevice('phone');
    const { input, log } = await suggesting();
    press('city-inner');
    await settle();
    // The dialog has a field of its own, and the letters must go there and not into the one on the
    // page.
    expect(focusedId()).toBe('city-popup-input-inner');
    type(typed);
    await pause();
    end();
    await settle();
    expect([input.getValue(), log, input._isSuggestionsPopoverOpen()]).toEqual([
      value,
      events,
      false,
    ]);
  });
});
