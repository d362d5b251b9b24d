/*
 * Checks that one key press acts only where it began, although focus may move while the key is
 * still down. Real controls are rendered, focus is set by hand or by press handlers, and the
 * helpers send press, repeat and release separately or together. Flushing the platform between
 * steps lets rendering and focus catch up, as they would between real key events. The last test
 * applies the same care to a message that takes the focus from somebody typing.
 */
import { expect, it, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import MessageBox from '../../../../src/kaw/m/MessageBox.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { backspace, key, keyDown, keyUp, type } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { show } from '../../m/popups/page.ts';

it('a held Enter confirms nothing that it has brought up, until it is pressed anew', async () => {
  const presses: string[] = [];
  const confirm = new Button({ press: () => presses.push('confirm') });
  const remove = new Button({
    press: () => {
      presses.push('remove');
      // Focus moves during the press itself, so the repeats and the release of the same key arrive
      // at the confirm button.
      confirm.focus();
    },
  });
  await show(new VBox({ items: [remove, confirm] }));
  remove.focus();
  keyDown('ENTER');
  keyDown('ENTER', undefined, { repeat: true });
  keyUp('ENTER');
  expect(presses).toEqual(['remove']);

  // After a release the key acts again, and its repeats do too: the new press and one repeat give
  // 'confirm' twice.
  keyDown('ENTER');
  keyDown('ENTER', undefined, { repeat: true });
  expect(presses).toEqual(['remove', 'confirm', 'confirm']);
});

it('the release of a key opens no select to which its press has led', async () => {
  const select = new Select();
  const opener = new Button({ press: () => select.focus() });
  await show(new VBox({ items: [opener, select] }));
  opener.focus();
  // Press and release are sent together. The press moves focus to the select, so the release is
  // the first key event the select gets, and it must not open it.
  key('ENTER');
  expect([select._hasFocus(), select.isOpen()]).toEqual([true, false]);
  key('ENTER');
  expect(select.isOpen()).toBe(true);
});

it('a held Escape closes the list of a select, and not the dialog around it', async () => {
  const select = new Select({ items: [new Item({ text: 'Calf' })] });
  const dialog = new Dialog({ content: select }).open();
  await platform.flush();
  select.focus();
  select.open();
  keyDown('ESCAPE');
  await platform.flush();
  // The list is closed by now, so this repeat would go on to the dialog if it were taken for a new
  // press.
  keyDown('ESCAPE', undefined, { repeat: true });
  await platform.flush();
  expect([select.isOpen(), dialog.isOpen()]).toEqual([false, true]);

  // Once the key has been released, a new press belongs to the dialog and closes it.
  keyUp('ESCAPE');
  keyDown('ESCAPE');
  await platform.flush();
  expect(dialog.isOpen()).toBe(false);
});

it.each<[string, (template: Button) => Control]>([
  ['list', (button) => new List({ items: { path: '/', template: rowWith(button) } })],
  ['box', (button) => new VBox({ items: { path: '/', template: button } })],
])(
  'who removes rows of a %s by the button in them goes on with the next one',
  async (_, create) => {
    const model = new JSONModel(['a', 'b', 'c', 'd'].map((name) => ({ name })));
    const remove = new Button({
      text: '{name}',
      press: (event) => {
        const pressed = (event.getSource() as Button).getText();
        // Rows are found by the text of the pressed button, so the names in the model must be
        // unique.
        model.setData(model.getData().filter(({ name }: { name: string }) => name !== pressed));
      },
    });
    const rows = await show(create(remove).setModel(model));
    // Starts on 'b'. The first Enter removes it and focus goes to 'c', the second removes 'c' and
    // focus goes to 'd', which leaves 'a' and 'd'.
    rows.getDomRef()!.querySelectorAll('button')[1]!.focus();
    for (const next of ['c', 'd']) {
      key('ENTER');
      await platform.flush();
      expect(document.activeElement?.textContent).toBe(next);
    }

    // others remove this one: an Enter that was meant for it must not press another
    model.setData([{ name: 'a' }, { name: 'd' }, { name: 'e' }]);
    // Now 'd' goes without a key press while it has the focus. With 'e' behind it there is a next
    // button to move to, and the focus must still not land on it.
    model.setData([{ name: 'a' }, { name: 'e' }]);
    await platform.flush();
    expect(document.activeElement?.tagName).not.toBe('BUTTON');
  },
);

function rowWith(button: Button): CustomListItem {
  return new CustomListItem({ content: [button] });
}

it('a message that comes by itself takes no key from somebody who is typing', async () => {
  const answers: unknown[] = [];
  // Fixes the time stamp of all events, so the pauses between keys are exact whatever the speed of
  // the machine.
  const clock = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(1000);
  const input = await show(new Input());
  input.focus();
  type('ab');
  backspace();
  MessageBox.confirm('Delete all?', { onClose: (answer) => answers.push(answer) });
  await platform.flush();
  // The pause counts from the latest key, not from the message. The keys at 2100 come 1100 after
  // the first typing but only 900 after those at 1200, so they are still ignored. The Enter at
  // 3200 comes 1100 after the last key and is accepted.
  for (const time of [1200, 2100]) {
    clock.mockReturnValue(time);
    key('SPACE');
    type('b');
    key('ENTER');
  }
  await platform.flush();
  // The 'b' typed meanwhile must not reach the field either: 'ab' less one character stays 'a'.
  expect([input.getValue(), answers]).toEqual(['a', []]);

  clock.mockReturnValue(3200);
  key('ENTER');
  await platform.flush();
  expect(answers).toEqual(['OK']);
});
