/** What the user is at goes away, in what is open above the page. */
import { expect, it } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { HBox } from '../../../../src/kaw/m/HBox.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Popover } from '../../../../src/kaw/m/Popover.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key } from '../../../support/gestures.ts';
import { flush, own, page, show, wait } from './page.ts';

/**
 * The binding '{}' stands for the entry itself, as the model holds plain strings: the first button
 * reads 'a'.
 */
const button = () => new Button({ text: '{}' });
const row = () => new CustomListItem({ content: [button()] });

/**
 * Functions rather than controls, so that each case gets instances of its own.
 */
const CONTENTS: Record<string, () => Control> = {
  box: () => new HBox({ items: { path: '/', template: button() } }),
  list: () => new List({ items: { path: '/', template: row() } }),
};

const POPUPS: Record<string, (content: Control) => Dialog | Popover> = {
  dialog: (content) => new Dialog({ content: [content] }).open(),
  popover: (content) => new Popover({ content: [content] }).openBy(page.opener),
};

// Pairs each content with each popup, which makes four cases, the first being box and dialog.
it.each(Object.keys(CONTENTS).flatMap((name) => Object.keys(POPUPS).map((kind) => [name, kind])))(
  'a %s in a %s: that stays open, and Escape closes it',
  async (name, kind) => {
    const model = new JSONModel(['a', 'b', 'c']);
    const popup = own(POPUPS[kind]!(CONTENTS[name]!().setModel(model)));
    await wait(250);
    // The second button belongs to 'b', the entry that the new data leave out, so the focused
    // element loses its place.
    popup.getDomRef()!.querySelectorAll('button')[1]!.focus();

    model.setData(['a', 'c']);
    await wait(250);
    expect(popup.isOpen()).toBe(true);
    expect(document.activeElement?.tagName).not.toBe('BUTTON');

    // where Tab leads from the popup itself
    popup.getDomRef('firstfe')!.focus();
    expect(document.activeElement?.textContent).toMatch(/^a/);
    key('ESCAPE');
    await wait(250);
    await flush();
    expect([popup.isOpen(), document.activeElement?.id]).toEqual([false, 'opener']);
  },
);

it.each(Object.keys(POPUPS))(
  'the only button of a %s is disabled: that stays open, and Escape closes it',
  async (kind) => {
    const only = new Button({ text: 'Save' });
    const popup = own(POPUPS[kind]!(only));
    await wait(250);
    only.focus();
    only.setEnabled(false);
    await wait(250);
    // With nothing left inside that can take the focus, it goes to the popup's own root, from
    // where Escape is still heard.
    expect([popup.isOpen(), document.activeElement?.id]).toEqual([true, popup.getId()]);
    key('ESCAPE');
    await wait(250);
    expect([popup.isOpen(), document.activeElement?.id]).toEqual([false, 'opener']);
  },
);

it.each<[string, (approve: Button, box: HBox) => unknown]>([
  ['is hidden', (approve) => approve.setVisible(false)],
  ['is disabled', (approve) => approve.setEnabled(false)],
  ['goes with the box around it', (_, box) => box.setVisible(false)],
  [
    'was hidden a moment before',
    (approve) => {
      // The wait lets the button leave the page well before the dialog closes; in the other rows
      // the closing follows the change directly.
      approve.setVisible(false);
      return wait(250);
    },
  ],
])(
  'the opener of a dialog %s as that is answered: the next button has the focus',
  async (_name, answer) => {
    const approve = new Button({ text: 'Approve' });
    const box = new HBox({ items: [approve] });
    // There is a button on each side of the opener, so the result shows that the focus goes
    // forward and not back.
    await show(new HBox({ items: [new Button(), box, new Button('next')] }));
    approve.focus();
    const dialog = own(new Dialog().open());
    await wait(250);

    await answer(approve, box);
    dialog.close();
    await wait(250);
    expect(document.activeElement?.id).toBe('next');
  },
);

it.each(Object.keys(POPUPS))(
  'the opener of the popover in which somebody types, in a %s: the focus goes where Escape is heard',
  async (kind) => {
    const button = new Button({ text: 'Details' });
    const outer = own(POPUPS[kind]!(button));
    await wait(250);
    const inner = own(new Popover({ content: [new Input()] }).openBy(button));
    await wait(250);
    expect(inner.getDomRef()!.contains(document.activeElement)).toBe(true);

    // This takes the inner popover's opener out of the page while the focus is in the inner
    // popover. The inner one has to close, and its way back leads to a button that is no longer
    // there.
    outer.setTitle('Late').removeAllAggregation('content');
    own(button);
    await wait(450);
    expect([inner.isOpen(), outer.isOpen()]).toEqual([false, true]);
    // The outer popup's root takes the focus instead, so the next Escape closes that popup and
    // leads back to the page's opener.
    expect(document.activeElement?.id).toBe(outer.getId());
    key('ESCAPE');
    await wait(250);
    expect([outer.isOpen(), document.activeElement?.id]).toEqual([false, 'opener']);
  },
);
