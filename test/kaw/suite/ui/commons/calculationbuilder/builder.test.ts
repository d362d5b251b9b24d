/*
 * Drives a calculation builder the way its users do, by typing into its line, pressing tiles and
 * choosing in popups, and compares the resulting expression with tiles, error marks and bound
 * models. Tiles and line are two views of one formula, so many tests change one and look at the
 * other. Rendering and popups come later than the call that causes them, which is why steps wait
 * for `platform.flush()` or a timer before they look. Elements are mostly looked up anew after a
 * step, since a rendering may have replaced them.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import { Button } from '../../../../../../src/kaw/m/Button.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import type { CalculationBuilder } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilder.ts';
import { CalculationBuilderFunction } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderFunction.ts';
import { CalculationBuilderGroup } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderGroup.ts';
import { CalculationBuilderItem } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderItem.ts';
import { CalculationBuilderVariable } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderVariable.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press, tap, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';
import { show, useDevice, wait } from '../../../../m/popups/page.ts';
import {
  findInPopup,
  labelsOf,
  lineOf,
  marksOf,
  showBuilder,
  tilesOf,
  typeText,
} from './builders.ts';

/**
 * Waits one timer turn after the press, because `findInPopup` doesn't wait itself and throws if
 * the text isn't there yet.
 */
const pressIn = async (element: Element | null, init?: MouseEventInit) => {
  press(element, init);
  await wait(0);
};

const newTileOf = (builder: { getId(): string }) =>
  document.getElementById(`${builder.getId()}-expression-new-content`);

const itemsOf = (...keys: string[]) =>
  keys.map((each) => new CalculationBuilderItem({ key: each }));

/**
 * Without further arguments the definition is empty. `variable('net', 'gross', '-', 'rate')` gives
 * a variable that can be expanded to three items.
 */
const variable = (name: string, ...definition: string[]) =>
  new CalculationBuilderVariable({ key: name, items: itemsOf(...definition) });

it('keeps the tiles that a typed text leaves as they are, and tells of each change once', async () => {
  const change = vi.fn();
  const model = new JSONModel({ text: '1+2' });
  const builder = await showBuilder({ models: model, expression: '{/text}', change });
  // Showing the formula must not write it back in another spacing, so the model still has no
  // blanks.
  expect(model.getProperty('/text')).toBe('1+2');
  const tiles = tilesOf(builder);

  await typeText(builder, '1+34 * 5');
  expect(labelsOf(builder)).toEqual(['1', '+', '34', '*', '5']);
  // The third tile showed `2` and now shows `34`, so this comparison holds only if the same
  // element took the new text instead of being replaced.
  expect(tilesOf(builder).slice(0, 3)).toEqual(tiles);
  // The model gets the text exactly as typed, uneven blanks included, and one typing step raises
  // one change event.
  expect([model.getProperty('/text'), change.mock.calls.length]).toEqual(['1+34 * 5', 1]);

  await typeText(builder, '1');
  expect(labelsOf(builder)).toEqual(['1']);
  // The delimiters of the four removed tiles have to go with them, which leaves two around the
  // single tile.
  expect(builder.getDomRef()!.querySelectorAll('.kawCalculationBuilderDelimiter')).toHaveLength(2);

  model.setProperty('/text', '7 - 8');
  await platform.flush();
  expect([labelsOf(builder), lineOf(builder).textContent]).toEqual([['7', '-', '8'], '7 - 8']);
});

it('takes back what was typed into the formula that is shown, and nothing of another one', async () => {
  const model = new JSONModel([{ text: '1' }, { text: '1 + 2' }]);
  const builder = await showBuilder({ models: model, expression: '{text}' });
  // The text typed for `/0` equals the one that `/1` already has. The switch of record therefore
  // shows no difference in the text, and the undo history has to follow the binding instead.
  for (const [path, text] of [
    ['/0', '1 + 2'],
    ['/1', '3'],
  ]) {
    builder.bindObject(path);
    await platform.flush();
    await typeText(builder, text);
  }
  // The first undo turns `3` back into `1 + 2`. The other two must find nothing left, otherwise
  // they would bring the `1` of the first record into the second.
  for (let step = 0; step < 3; step += 1) {
    key('Z', lineOf(builder), { ctrlKey: true, key: 'z' });
    await platform.flush();
  }
  expect(model.getData()).toEqual([{ text: '1 + 2' }, { text: '1 + 2' }]);
});

describe('while a phone composes a word, which it does until the next one begins', () => {
  // Leaves the composition open: the input event says `isComposing`, and the caller decides when
  // `compositionend` follows. Nothing is flushed here, so the test can act in between.
  function compose(builder: CalculationBuilder, text: string): HTMLElement {
    const line = lineOf(builder);
    line.focus();
    line.textContent = text;
    line.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing: true }));
    return line;
  }

  it('has that word in the formula where its user was, when a finger picks the next one', async () => {
    useDevice('phone');
    const model = new JSONModel([{ text: '1' }, { text: '2' }]);
    const builder = await showBuilder({ models: model, expression: '{text}' });
    builder.bindElement('/0');
    const next = await show(new Button({ press: () => void builder.bindElement('/1') }));
    const line = compose(builder, '1 + cost');

    // The order matters: the composition ends after the tap on the button that binds `/1`. The
    // word still belongs to `/0`, and the late event must not carry it into the record shown by
    // then.
    tap(next);
    line.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true }));
    await platform.flush();
    expect(model.getData()).toEqual([{ text: '1 + cost' }, { text: '2' }]);
    expect(lineOf(builder).textContent).toBe('2');
  });

  it.each<[string, (builder: CalculationBuilder) => void]>([
    ['the page around it is rendered', (builder) => builder.invalidate()],
    [
      'the page shows what its service says of the formula',
      (builder) => builder.updateErrorsDisplay(),
    ],
  ])('leaves the line as it is when %s', async (_event, act) => {
    const builder = await showBuilder({ expression: '1' });
    const line = compose(builder, '1 + cost');
    // Equal text would not be enough. A browser composes inside a particular text node, and
    // replacing that node breaks off the word, so the node is remembered and compared as well.
    const { firstChild } = line;
    act(builder);
    await platform.flush();
    expect([lineOf(builder).firstChild, line.textContent]).toEqual([firstChild, '1 + cost']);

    // The end of the composition is what hands the text to the expression, without a further input
    // event.
    line.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true }));
    expect(builder.getExpression()).toBe('1 + cost');
  });
});

it('has nothing of the former record for who types on before the next one has come over V4', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true });
  const orders = model.bindList('/Orders');
  const recordOf = (id: string) => orders.getKeepAliveContext(`/Orders('${id}')`);
  const builder = await showBuilder({ models: model, expression: '{Note}' });
  builder.setBindingContext(recordOf('1'));
  await platform.flush();
  lineOf(builder).focus();

  // The network is held before the context changes, so that the request for the second record can
  // be caught on its way.
  const network = new HeldNetwork(() => 0);
  builder.setBindingContext(recordOf('2'));
  await network.letThrough(0);
  // The line is read at this moment, while the second record is still awaited. Had it kept the
  // former text, the result would be `Note 17`; the expected `7` shows that it was already empty.
  // The typing is awaited only after the network has finished.
  const typing = typeText(builder, `${lineOf(builder).textContent}7`);
  await network.finish();
  await typing;
  expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 1', '7']);
});

it('shows items of a model, which the user does not change there', async () => {
  const tokens = [{ key: '1' }, { key: '+' }, { key: '2' }];
  const model = new JSONModel({ tokens });
  const builder = await showBuilder({
    models: model,
    items: { path: '/tokens', template: new CalculationBuilderItem({ key: '{key}' }) },
  });
  expect(builder.getExpression()).toBe('1 + 2');
  // Typing replaces the items in the builder, but the bound list keeps its three tokens, as there
  // is no single property to write to.
  await typeText(builder, '3');
  expect(model.getData()).toEqual({ tokens: [{ key: '1' }, { key: '+' }, { key: '2' }] });

  // New data in the model wins over the typed `3`, in the tiles as well as in the expression.
  model.setProperty('/tokens', [{ key: '4' }, { key: '/' }, { key: '5' }]);
  await platform.flush();
  expect([labelsOf(builder).join(' '), builder.getExpression()]).toEqual(['4 / 5', '4 / 5']);
});

it('reads the text again when the functions in it arrive later', async () => {
  // At this point `FEE` is unknown and `<` is not allowed, so the first reading can't be the final
  // one.
  const builder = await showBuilder({ expression: 'FEE(1) < 2', allowComparisonOperators: false });
  builder
    .addFunction(new CalculationBuilderFunction({ key: 'Fee' }))
    .setAllowComparisonOperators(true);
  await platform.flush();
  // The function is found regardless of case and shown as its key is written, `Fee`. The errors of
  // the first reading must not remain.
  expect([labelsOf(builder), builder.getErrors()]).toEqual([['Fee (', '1', ')', '<', '2'], []]);
});

it('finds names with blanks again in a stored text', async () => {
  const builder = await showBuilder({
    variables: [variable('Net'), variable('Net Price'), variable('Net Price Total')],
    expression: 'Net Price*Net - net price total + Net Prices',
  });
  // The longest matching name wins, regardless of case: `net price total` is one tile, not `Net
  // Price` and a rest. A name also has to end where the word ends, so `Net Prices` yields `Net`
  // and `Prices`.
  expect(labelsOf(builder).join('|')).toBe('Net Price|*|Net|-|Net Price Total|+|Net|Prices');
});

it('adds what is chosen in the popover, once however often it was rendered', async () => {
  const change = vi.fn();
  const builder = await showBuilder({ expression: '1', change });
  // Renders the builder three times with a changed key. Handlers that pile up with each rendering
  // would add the later choice more than once. The last round leaves `2` as the first item.
  for (let round = 0; round < 3; round += 1) {
    builder.getItems()[0].setKey(String(round));
    builder.invalidate();
    await platform.flush();
  }
  await pressIn(newTileOf(builder));
  await pressIn(findInPopup('+'));
  await pressIn(newTileOf(builder));
  await pressIn(findInPopup('Functions'));
  await pressIn(findInPopup('ROUND'));
  // A function brings its brackets and separators along. Its parameters stay empty until they are
  // filled, which makes tile 3 the first place to fill.
  expect(builder.getExpression()).toBe('2 + ROUND(, )');
  // One event for `+` and one for `ROUND`; the keys set by code in the loop raise none.
  expect(change).toHaveBeenCalledTimes(2);

  // the first parameter becomes a function with a parameter of its own
  await pressIn(tilesOf(builder)[3].firstElementChild);
  await pressIn(findInPopup('Functions'));
  await pressIn(findInPopup('ABS'));
  expect(builder.getExpression()).toBe('2 + ROUND(ABS(), )');

  // another function takes its place, and leaves the parameters alone
  await pressIn(tilesOf(builder)[3].firstElementChild);
  // Tile 3 is a function now, so its popover offers the functions at once and the step through
  // `Functions` is not needed.
  await pressIn(findInPopup('SQRT'));
  expect(builder.getExpression()).toBe('2 + ROUND(SQRT(), )');
});

it('moves and deletes the selected tiles by keys', async () => {
  const change = vi.fn();
  const builder = await showBuilder({ expression: '1 + 2 * 3', change });
  const tile = (index: number) => tilesOf(builder)[index].firstElementChild;
  // Selects `+` and then extends the selection to `2`, so that both move together from here on.
  await pressIn(tile(1), { ctrlKey: true });
  await pressIn(tile(2), { shiftKey: true });

  key('ARROW_LEFT', undefined, { ctrlKey: true });
  expect(builder.getExpression()).toBe('+ 2 1 * 3');
  // The pair already stands at the left end. Nothing moves, and no second change event may be
  // raised.
  key('ARROW_LEFT', undefined, { ctrlKey: true });
  expect(change).toHaveBeenCalledOnce();
  // Two steps to the right pass one tile each: `+ 2 1 * 3` becomes `1 + 2 * 3` and then `1 * + 2
  // 3`.
  key('ARROW_RIGHT', undefined, { ctrlKey: true });
  key('ARROW_RIGHT', undefined, { ctrlKey: true });
  expect(labelsOf(builder)).toEqual(['1', '*', '+', '2', '3']);

  // Deletion asks first, so the tiles go only after `Yes`. The selection has survived the moves,
  // and `+` and `2` are what is removed.
  key('DELETE');
  await wait(0);
  await pressIn(findInPopup('Yes'));
  // Four changes in all: one move to the left, two to the right and the deletion.
  expect([builder.getExpression(), change.mock.calls.length]).toEqual(['1 * 3', 4]);
});

it('selects a run of tiles that stand side by side', async () => {
  const builder = await showBuilder({ expression: '1 + 2 * 3' });
  const selected = () =>
    tilesOf(builder).flatMap((tile, index) => (tile.matches('.ui-selected') ? index : []));
  // The selection stays one unbroken run. Shift without a selection takes just the pressed tile,
  // and later fills the gap up to it. Ctrl adds a neighbour or takes an end off: pressing 1 leaves
  // 2 to 4. Pressing 3, the middle of those, would split the run and clears it instead. Pressing 2
  // while only 0 is selected starts a new run, since they don't touch.
  const steps: [index: number, init: MouseEventInit, expected: number[]][] = [
    [2, { shiftKey: true }, [2]],
    [1, { ctrlKey: true }, [1, 2]],
    [4, { shiftKey: true }, [1, 2, 3, 4]],
    [1, { ctrlKey: true }, [2, 3, 4]],
    [3, { ctrlKey: true }, []],
    [0, { ctrlKey: true }, [0]],
    [2, { ctrlKey: true }, [2]],
  ];
  for (const [index, init, expected] of steps) {
    await pressIn(tilesOf(builder)[index].firstElementChild, init);
    expect(selected()).toEqual(expected);
  }
});

it('replaces variables by their definitions when the user agrees', async () => {
  const builder = await showBuilder({
    expression: 'net * net + rate',
    variables: [variable('net', 'gross', '-', 'rate'), variable('gross'), variable('rate')],
  });
  // Looked up again before each press and limited to the first tile, so the second `net` must stay
  // untouched by this button.
  const expand = () => tilesOf(builder)[0].querySelector('[role="button"]');
  await pressIn(expand());
  await pressIn(findInPopup('Cancel'));
  expect(builder.getExpression()).toBe('net * net + rate');
  await pressIn(expand());
  await pressIn(findInPopup('OK'));
  // The brackets keep the value: without them `gross - rate * net` would multiply `rate` alone.
  expect(builder.getExpression()).toBe('(gross - rate) * net + rate');

  // Expands the `net` that is left. `gross` and `rate` have no definition and stay as they are.
  await pressIn(document.querySelector('[title="Expand All Variables"]'));
  await pressIn(findInPopup('OK'));
  expect(builder.getExpression()).toBe('(gross - rate) * (gross - rate) + rate');
  expect(builder.getErrors()).toEqual([]);
});

it('shows the errors that a listener adds, and checks a text when it is left if asked to', async () => {
  const builder = await showBuilder({
    expression: '1',
    validationMode: 'FocusOut',
    // The listener adds to the array that `getErrors()` returns, and the builder has to show these
    // entries next to its own. `index` is the place of the item in the formula.
    afterValidation: (event) => {
      const source = event.getSource();
      source.getItems().forEach((item, index) => {
        if (item.getKey() === '13') {
          source.getErrors().push({ index, title: 'Unlucky' });
        }
      });
    },
  });
  await typeText(builder, '2 + 13 +');
  // With `FocusOut` nothing is marked while the focus is still in the line, although the formula
  // already ends in an operator.
  expect(marksOf(builder).tiles).toEqual([]);
  document.getElementById('opener')!.focus();
  await platform.flush();
  // Tile 2 is the `13` reported by the listener, tile 3 the trailing `+` that the builder finds
  // itself. Both views mark the same two tokens.
  expect(marksOf(builder)).toEqual({ tiles: [2, 3], spans: ['13', '+'] });
});

it('leaves a negative number one token, and an edited number a number', async () => {
  const builder = await showBuilder({ items: itemsOf('-5', '+', 'nil') });
  builder.updateErrorsDisplay();
  // `-5` passes as one token, so the mark is on tile 2 alone. In the line the blank before `nil`
  // is marked with it.
  expect(marksOf(builder)).toEqual({ tiles: [2], spans: [' ', 'nil'] });

  // Confirming without an edit writes the number back. It has to come out as `-5` again, neither
  // split nor changed into a text.
  await pressIn(tilesOf(builder)[0].firstElementChild);
  await pressIn(findInPopup('OK'));
  expect(builder.getExpression()).toBe('-5 + nil');
});

it('keeps all digits of a number that is confirmed, or typed', async () => {
  const builder = await showBuilder({
    expression: '0.00125 * 12345678901234567890.5',
    allowStringLiterals: false,
  });
  // Skips the operator at index 1. The second number has more digits than a JavaScript number can
  // hold, so a detour through `Number` on confirming would alter it.
  for (const index of [0, 2]) {
    await pressIn(tilesOf(builder)[index].firstElementChild);
    await pressIn(findInPopup('OK'));
  }
  expect(builder.getExpression()).toBe('0.00125 * 12345678901234567890.5');

  await pressIn(tilesOf(builder)[0].firstElementChild);
  const field = document.querySelector<HTMLInputElement>('.kawMPopover input')!;
  expect(field.value).toBe('0.00125');
  field.focus();
  // With the old digits selected, the typed ones replace them instead of being added.
  field.select();
  type('2.718281');
  key('ENTER');
  await platform.flush();
  expect(builder.getExpression()).toBe('2.718281 * 12345678901234567890.5');
});

it('shows the number that is pressed while the popover is open for another tile', async () => {
  const builder = await showBuilder({ expression: '8 * 0.25', allowStringLiterals: false });
  await pressIn(tilesOf(builder)[0].firstElementChild);
  // The popover for `8` is still open here, so its field has to take over the value of the newly
  // pressed tile.
  await pressIn(tilesOf(builder)[2].firstElementChild);
  // The field pads the number to three decimals, but confirming it must not bring the extra zero
  // into the formula.
  expect(document.querySelector<HTMLInputElement>('.kawMPopover input')!.value).toBe('0.250');
  await pressIn(findInPopup('OK'));
  expect(builder.getExpression()).toBe('8 * 0.25');
});

it('takes nothing for a number that is none, and its error ends with the popover', async () => {
  // In German the comma separates decimals and the dot groups thousands, so `2.5` is no valid
  // number. The language applies globally and is set back when the test ends, whether it passes or
  // not.
  Localization.setLanguage('de');
  onTestFinished(() => Localization.setLanguage('en'));
  const builder = await showBuilder({ expression: '8 *', allowStringLiterals: false });
  const errors: unknown[] = [];
  builder.attachValidationError((event) => errors.push(event.getParameter('message')));
  // An error adds an entry and a success takes one away, so an empty list at the end means that
  // the error was taken back.
  builder.attachValidationSuccess(() => errors.pop());
  await pressIn(newTileOf(builder));
  const field = document.querySelector<HTMLInputElement>('.kawMPopover input')!;
  field.focus();
  field.select();
  type('2.5');
  key('ENTER');
  await platform.flush();
  // Enter must not add anything: the formula keeps its open `8 *`, and the message comes in the
  // current language.
  expect([builder.getExpression(), errors]).toEqual(['8 *', ['Geben Sie eine Zahl ein']]);

  await pressIn(findInPopup('Schließen'));
  expect(errors).toEqual([]);
});

// Covers both ways to a number: `0.5` typed and raised to `1.5`, then confirmed by Enter, and an
// untouched `1` raised to `2` and confirmed by the button.
it('takes the number to which the arrow keys have led, typed before or not', async () => {
  const builder = await showBuilder({ expression: '8 * 1', allowStringLiterals: false });
  const open = async (index: number) => {
    await pressIn(tilesOf(builder)[index].firstElementChild);
    const field = document.querySelector<HTMLInputElement>('.kawMPopover input')!;
    field.focus();
    field.select();
  };
  await open(0);
  type('0.5');
  key('ARROW_UP');
  key('ENTER');
  await platform.flush();
  await open(2);
  key('ARROW_UP');
  await pressIn(findInPopup('OK'));
  expect(builder.getExpression()).toBe('1.5 * 2');
});

it('finds the page of a group whatever its key is, and leaves a view of the application in peace', async () => {
  const setSelection = vi.fn();
  const customView = new Text({ text: 'Tree of accounts' });
  // Relies on `setGroup` returning the variable, so that the result can stand in the list
  // directly.
  const inGroup = (name: string, group: string) => variable(name).setGroup(group);
  const builder = await showBuilder({
    expression: 'cash + debt',
    groups: [
      new CalculationBuilderGroup({ key: 'cash flow/%', title: 'Cash' }),
      new CalculationBuilderGroup({
        key: 'b',
        customView,
        setSelection: (event) => setSelection(event.getParameter('key')),
      }),
    ],
    variables: [
      inGroup('cash', 'cash flow/%'),
      inGroup('bank', 'cash flow/%'),
      inGroup('debt', 'b'),
    ],
  });
  await pressIn(tilesOf(builder)[0].firstElementChild);
  // The popover opens on the page of the group with the current variable marked. The key `cash
  // flow/%` has a blank, a slash and a percent sign, which must not keep that page from being
  // found.
  expect(findInPopup('cash').closest('.kawMLIBSelected')).not.toBeNull();
  await pressIn(findInPopup('bank'));
  expect(builder.getExpression()).toBe('bank + debt');

  await pressIn(tilesOf(builder)[2].firstElementChild);
  expect(findInPopup('Tree of accounts')).not.toBeNull();
  // A group with a view of its own gets the key of the pressed variable, once, and is left to show
  // it there.
  expect(setSelection).toHaveBeenCalledExactlyOnceWith('debt');
  // Forces the builder to render again after the view was used in the popover. The view belongs to
  // the application, so the builder may let go of it but not destroy it.
  builder.invalidate();
  builder.getItems()[0].setKey('1');
  await platform.flush();
  expect(customView.isDestroyed()).toBe(false);
});

it('changes nothing where it is only read, and shows items in whichever view there is', async () => {
  const builder = await showBuilder({
    layoutType: 'VisualTextualReadOnly',
    items: itemsOf('1', '+', '2'),
  });
  expect(builder.getExpression()).toBe('1 + 2');
  // Neither the press nor the key may open anything, not even the question before a deletion.
  await pressIn(tilesOf(builder)[0].firstElementChild);
  key('DELETE', tilesOf(builder)[0]);
  expect(document.querySelector('.kawMPopover, .kawMDialog')).toBeNull();
  // A DOM implementation without `isContentEditable` gives `undefined`, which counts as not
  // editable here.
  expect(lineOf(builder).isContentEditable ?? false).toBe(false);

  builder.setLayoutType('TextualOnly');
  await platform.flush();
  // An item added by code has to reach the line even though no tiles are there to show it. It is
  // joined by a blank, although `2 3` is no valid formula.
  builder.addItem(new CalculationBuilderItem({ key: '3' }));
  await platform.flush();
  expect([lineOf(builder).textContent, builder.getExpression()]).toEqual(['1 + 2 3', '1 + 2 3']);
  await typeText(builder, '4');
  // The typed `4` takes the place of all four items, and the layout still shows no tiles.
  expect([builder.getItems().length, tilesOf(builder)]).toEqual([1, []]);
});

it('suggests names that begin with what is typed, and writes the chosen one', async () => {
  const builder = await showBuilder({
    allowSuggestions: true,
    variables: ['Net Sales', 'Salary', 'Wholesale'].map((label) =>
      variable(label.replace(' ', '')).setLabel(label),
    ),
  });
  await typeText(builder, '2 * sal');
  await wait(0);
  const rows = () =>
    Array.from(
      document.querySelectorAll('.kawCalculationBuilderSuggestionItem [id$="-titleText"]'),
      (row) => row.textContent,
    );
  // Each word of a label counts, not just the first: `Net Sales` matches by its second word.
  // `Wholesale` has `sal` only inside a word and is left out.
  expect(rows()).toEqual(['Net Sales', 'Salary']);
  // After the blank no word has been begun, so there is nothing to suggest and the list has to
  // close.
  await typeText(builder, '2 * ');
  await wait(0);
  expect(builder._getInput()._suggestions!.isOpen()).toBe(false);

  await typeText(builder, '2 * sal');
  await wait(0);
  // The arrow leads to `Salary`, the last row, while the focus stays in the line. Enter then
  // writes it over the typed `sal` and not behind it.
  key('ARROW_UP', lineOf(builder));
  key('ENTER', lineOf(builder));
  await wait(0);
  // Runs of blanks are reduced to one, since the test is about the words; `\s` matches no-break
  // spaces as well.
  expect(builder.getExpression().replace(/\s+/g, ' ')).toBe('2 * Salary ');
});

it('writes what the toolbar offers behind a formula in which nobody has been yet', async () => {
  const model = new JSONModel([{ text: '1' }, { text: 'cost * 2' }]);
  const builder = await showBuilder({
    models: model,
    expression: '{text}',
    showInputToolbar: true,
  });
  builder.bindObject('/0');
  await platform.flush();
  // Leaves a caret position of 2 behind in the first formula. Used again in the second one, it
  // would give something like `co + st * 2`; the sign has to go to the end instead.
  await typeText(builder, '12');
  lineOf(builder).blur();
  builder.bindObject('/1');
  await platform.flush();
  await pressIn(document.querySelector('.kawCalculationBuilderInputToolbarWrapper [title="Add"]'));
  expect(model.getProperty('/1/text')).toBe('cost * 2 + ');
});

it('writes what the toolbar offers where the caret was, and pasted markup as text', async () => {
  const builder = await showBuilder({ showInputToolbar: true, allowStringLiterals: true });
  const line = lineOf(builder);
  await typeText(builder, '1');
  await pressIn(document.querySelector('.kawCalculationBuilderInputToolbarWrapper [title="Add"]'));
  // Adding the function leaves the caret between its brackets, so the `5` that follows becomes its
  // parameter.
  builder._getInput()._insertItemFromToolbar('ABS');
  builder._getInput()._insertItemFromToolbar('5');
  expect(builder.getExpression().replace(/\s+/g, ' ')).toBe('1 + ABS( 5 ) ');

  await typeText(builder, '6');
  const six = line.firstChild;
  // Offers both forms of the clipboard, so a handler that took the markup would show `<b>` in the
  // line. The line break turns into a blank, while the two blanks inside the quoted text have to
  // stay.
  const clipboardData = {
    getData: (type: string) => (type === 'text/plain' ? ' +\r\n"a  b"' : '<b>a b</b>'),
  };
  const paste = new Event('paste', { bubbles: true, cancelable: true });
  // A plain `Event` has no clipboard, so the data is attached to it before it is sent.
  line.dispatchEvent(Object.assign(paste, { clipboardData }));
  // The default has to be prevented, or the browser would insert the pasted content itself as
  // well.
  expect([builder.getExpression(), paste.defaultPrevented]).toEqual(['6 + "a  b"', true]);
  // The pasted text joins the existing text node; the identity check fails if the line is built
  // anew.
  expect(line.firstChild).toBe(six);
});
