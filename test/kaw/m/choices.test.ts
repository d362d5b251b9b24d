/*
 * Checks how check boxes, single radio buttons and groups of them change their selection by press,
 * key, setter and model. The tests compare what the DOM marks as checked, read by checked, with
 * the index and the events of the control. Changes need a rendering before the DOM shows them,
 * hence the waits between an action and its check.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { CheckBox } from '../../../src/kaw/m/CheckBox.ts';
import { RadioButton } from '../../../src/kaw/m/RadioButton.ts';
import { RadioButtonGroup } from '../../../src/kaw/m/RadioButtonGroup.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);

/**
 * Joins the ids of all checked elements in page order, so a second checked button would show up as
 * an extra letter.
 */
const checked = () =>
  Array.from(document.querySelectorAll('[aria-checked="true"]'), ({ id }) => id).join('');

it('a check box is turned over by presses and keys while it is editable', async () => {
  const heard: boolean[] = [];
  const box = new CheckBox({ select: (event) => void heard.push(event.getParameter('selected')) });
  await show(box);
  press(box);
  key('SPACE');
  // The setter returns the box, so this press falls on a box that is no longer editable and must
  // add no third event.
  press(box.setEditable(false));
  expect(heard).toEqual([true, false]);
});

it('radio buttons of one name exclude each other, and the arrows move among them', async () => {
  await show(
    new RadioButton('a', { selected: true }),
    new RadioButton('b'),
    new RadioButton('x', { groupName: 'other', selected: true }),
  );
  // Up from the first button wraps round to b, the last of its name, while x belongs to another
  // name and stays selected.
  key('ARROW_UP', 'a');
  await nextRendering();
  expect(checked()).toBe('bx');
});

describe('a group of radio buttons', () => {
  async function showGroup(settings: Settings<RadioButtonGroup> = {}, names = 'abc') {
    const select = vi.fn();
    // A capital letter marks a button that is created selected; its id is still the small letter,
    // so 'aBc' gives a, b and c with b selected.
    const buttons = [...names].map(
      (name) => new RadioButton(name.toLowerCase(), name < 'a' ? { selected: true } : {}),
    );
    const group = new RadioButtonGroup('group', { ...settings, buttons, select });
    await show(group);
    return { group, select };
  }

  type Change = (group: RadioButtonGroup) => unknown;

  // Without an index or a selected button the group selects its first one, whereas -1 asks for
  // none. The selection sticks to the button and not to the index: after n is inserted at 0, a
  // stays selected and its index rises from 0 to 1. Once the selected button is removed, the first
  // takes over.
  it.each<[string, Settings<RadioButtonGroup>, string, Change, string, number]>([
    ['the first', {}, 'abc', () => {}, 'a', 0],
    ['the index that was asked for', { selectedIndex: 2 }, 'abc', () => {}, 'c', 2],
    ['none', { selectedIndex: -1 }, 'abc', () => {}, '', -1],
    ['one that comes selected', {}, 'aBc', () => {}, 'b', 1],
    [
      'the same after an insertion',
      {},
      'ab',
      (group) => group.insertButton(new RadioButton('n'), 0),
      'a',
      1,
    ],
    [
      'the first after its removal',
      { selectedIndex: 1 },
      'abc',
      (group) => group.removeButton('b'),
      'a',
      0,
    ],
    ['by a later index', {}, 'aBc', (group) => group.setSelectedIndex(2), 'c', 2],
    [
      'by a later selection',
      {},
      'abc',
      (group) => group.getButtons()[1].setSelected(true).getParent()!.invalidate(),
      'b',
      1,
    ],
  ])('selects %s', async (_, settings, names, change, expected, index) => {
    const { group, select } = await showGroup(settings, names);
    change(group);
    await nextRendering();
    // The event is for choices of the user, so none of these changes by code may fire it.
    expect([checked(), group.getSelectedIndex(), select.mock.calls.length]).toEqual([
      expected,
      index,
      0,
    ]);
  });

  it('shows no choice where its record has none, so that the first one can be made', async () => {
    // A bound null must not fall back to the first button as a missing index does; otherwise
    // pressing a would change nothing and 0 would never reach the model.
    const model = new JSONModel({ diet: null });
    const { group } = await showGroup({ models: model, selectedIndex: '{/diet}' });
    expect(checked()).toBe('');
    press('a');
    await nextRendering();
    expect([model.getProperty('/diet'), group.getSelectedIndex()]).toEqual([0, 0]);
  });

  it('follows presses and arrow keys, over hidden buttons but not with Ctrl', async () => {
    const { group, select } = await showGroup({}, 'abcd');
    group.getButtons()[2].setVisible(false);
    press('b');
    await nextRendering();
    key('ARROW_RIGHT');
    // With Ctrl only the focus moves, here from d round to a, and the selection stays at d. That
    // leaves two events, one for the press on b and one for the plain arrow that skipped the
    // hidden c.
    key('ARROW_RIGHT', undefined, { ctrlKey: true });
    await nextRendering();
    expect([checked(), document.activeElement?.id, select.mock.calls.length]).toEqual([
      'd',
      'a',
      2,
    ]);
    press(group.setEditable(false).getButtons()[1]);
    // The index counts the hidden button too, so d is 3 and not 2.
    expect(group.getSelectedIndex()).toBe(3);
  });

  it('gives the focus to the button where the keyboard enters', async () => {
    const { group } = await showGroup({ selectedIndex: 1 });
    group.focus();
    expect(document.activeElement?.id).toBe('b');
  });

  it('deals its buttons out over its columns', async () => {
    await showGroup({ columns: 3 }, 'abcde');
    const columns = Array.from(byId('group').children, (column) =>
      Array.from(column.children, ({ id }) => id).join(''),
    );
    // Buttons are dealt out in turn, a, b and c to one column each and then d and e to the first
    // two, so the columns differ by one button at most.
    expect(columns).toEqual(['ad', 'be', 'c']);
  });
});
