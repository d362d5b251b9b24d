import { expect, it } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { key, keyDown, keyUp } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { show } from '../../m/popups/page.ts';

it('a held Enter confirms nothing that it has brought up, until it is pressed anew', async () => {
  const presses: string[] = [];
  const confirm = new Button({ press: () => presses.push('confirm') });
  const remove = new Button({
    press: () => {
      presses.push('remove');
      confirm.focus();
    },
  });
  await show(new VBox({ items: [remove, confirm] }));
  remove.focus();
  keyDown('ENTER');
  keyDown('ENTER', undefined, { repeat: true });
  keyUp('ENTER');
  expect(presses).toEqual(['remove']);

  keyDown('ENTER');
  keyDown('ENTER', undefined, { repeat: true });
  expect(presses).toEqual(['remove', 'confirm', 'confirm']);
});

it('the release of a key opens no select to which its press has led', async () => {
  const select = new Select();
  const opener = new Button({ press: () => select.focus() });
  await show(new VBox({ items: [opener, select] }));
  opener.focus();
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
  keyDown('ESCAPE', undefined, { repeat: true });
  await platform.flush();
  expect([select.isOpen(), dialog.isOpen()]).toEqual([false, true]);

  keyUp('ESCAPE');
  keyDown('ESCAPE');
  await platform.flush();
  expect(dialog.isOpen()).toBe(false);
});
