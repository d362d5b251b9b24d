/*
 * Takes dialogs, and popovers where both must behave alike, through opening, closing, keys, focus
 * and placement, and checks the events, the focused element and the inline styles that result.
 * Many tests start from a helper that opens a dialog, waits until that is done and empties the
 * event log, so that the log then holds only what the test itself causes. Opening and closing
 * finish only with a flush; tests that act before one are about the time in between. The page
 * helpers supply the opener, to which the focus returns after closing.
 */
import { describe, expect, it, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Dialog, type EscapeDecision } from '../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { Popover } from '../../../../src/kaw/m/Popover.ts';
import { RadioButton } from '../../../../src/kaw/m/RadioButton.ts';
import { RadioButtonGroup } from '../../../../src/kaw/m/RadioButtonGroup.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { StepInput } from '../../../../src/kaw/m/StepInput.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import { HTML } from '../../../../src/kaw/ui/core/HTML.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { SimpleForm } from '../../../../src/kaw/ui/layout/form/SimpleForm.ts';
import {
  type KeyName,
  key,
  keyDown,
  keyUp,
  mouse,
  press,
  tap,
  type,
} from '../../../support/gestures.ts';
import { flush, focusedId, LIFE, own, page, record, show, useDevice } from './page.ts';

/**
 * Builds a dialog without opening it. The settings come last, so a test can replace any default.
 * The press handlers may refer to the dialog although it is still being constructed, since they
 * run only later. The log notes each event with its origin, as in "beforeClose cancel".
 */
function create(settings: Settings<Dialog> = {}) {
  const dialog: Dialog = own(
    new Dialog('d', {
      title: 'Title',
      content: new Text({ text: 'Text' }),
      beginButton: new Button('ok', { type: 'Emphasized', press: () => dialog.close() }),
      endButton: new Button('cancel', { press: () => dialog.close() }),
      ...settings,
    }),
  );
  return { dialog, log: record(dialog, LIFE, 'origin') };
}

async function open(settings?: Settings<Dialog>) {
  const { dialog, log } = create(settings);
  dialog.open();
  await flush();
  // Emptied in place, because the recorder goes on writing to this same array.
  log.length = 0;
  return { dialog, log };
}

describe('opening and closing', () => {
  it.each(['full', 'none'] as const)(
    'tells which button closed it, with animations %s',
    async (mode) => {
      ControlBehavior.setAnimationMode(mode);
      const { dialog, log } = create();
      // The second call must add nothing: the log below has a single beforeOpen.
      dialog.open().open();
      await flush();
      expect(focusedId()).toBe('ok');
      press('cancel');
      // Closing is already under way here, so this call neither repeats the events nor replaces
      // the button as their origin.
      dialog.close();
      await flush();
      expect(log).toEqual(['beforeOpen', 'afterOpen', 'beforeClose cancel', 'afterClose cancel']);
      expect([dialog.getDomRef(), focusedId()]).toEqual([null, 'opener']);

      // The title is changed while the dialog has no DOM, and must show at the next opening.
      dialog.setTitle('Again').open();
      await flush();
      expect(dialog.getDomRef('title')?.textContent).toBe('Again');
      key('ESCAPE');
      await flush();
      // Escape is no button, so the events carry no origin.
      expect(log.slice(-2)).toEqual(['beforeClose', 'afterClose']);
    },
  );

  it('opens after a closing that is under way, unless it is closed once more', async () => {
    const { dialog, log } = await open();
    press('cancel');
    // Called before the closing has ended: the log shows that the closing is completed first and
    // the opening follows.
    dialog.open();
    await flush();
    // Splicing also empties the log for the second half.
    expect(log.splice(0)).toEqual([
      'beforeClose cancel',
      'afterClose cancel',
      'beforeOpen',
      'afterOpen',
    ]);
    // The last call wins: the opening asked for in between is dropped, and one closing remains.
    dialog.close().open().close();
    await flush();
    expect(log).toEqual(['beforeClose', 'afterClose']);
  });

  it('stays as it is when a listener prevents the change', async () => {
    const { dialog } = await open({ beforeClose: (event) => event.preventDefault() });
    // A refused opening leaves the dialog closed, just as a refused closing leaves the other one
    // open.
    const refused = own(new Dialog({ beforeOpen: (event) => event.preventDefault() })).open();
    dialog.close();
    await flush();
    expect([dialog.isOpen(), refused.isOpen()]).toEqual([true, false]);
  });

  it('leaves Escape to its handler, whose answer may come after the end', async () => {
    const decisions: EscapeDecision[] = [];
    const { dialog, log } = await open({
      escapeHandler: (decision: EscapeDecision) => decisions.push(decision),
    });
    // Each Escape hands over a decision of its own, and none closes the dialog by itself. They are
    // answered one by one below: a refusal, a consent, and a consent that comes after the dialog
    // has been destroyed and must no longer do anything.
    for (let count = 0; count < 3; count++) {
      key('ESCAPE');
    }
    decisions[0].reject();
    await flush();
    expect(log).toEqual([]);
    decisions[1].resolve();
    await flush();
    dialog.destroy();
    decisions[2].resolve();
    await flush();
    expect(log).toEqual(['beforeClose', 'afterClose']);
  });
});

it('shows a field that was hidden as the dialog opened once more', async () => {
  const field = new Input('field');
  const { dialog } = create({ content: new SimpleForm({ content: [new Label(), field] }) });
  await show(new Button({ dependents: dialog }));
  const isShown = [];
  // The second round opens the dialog with the field hidden and shows it only afterwards, so the
  // form has to render it into a dialog that is already open.
  for (const visible of [true, false]) {
    field.setVisible(visible);
    dialog.open();
    await flush();
    field.setVisible(true);
    await flush();
    isShown.push(!!field.getDomRef());
    dialog.close();
    await flush();
  }
  expect(isShown).toEqual([true, true]);
});

describe('keys and focus', () => {
  it.each<[string, (field: Input) => Dialog | Popover]>([
    ['dialog', () => new Dialog()],
    ['popover', () => new Popover()],
  ])('Escape closes a %s that is still opening, and not the dialog below', async (_kind, make) => {
    const field = new Input('field');
    const { dialog } = await open({ content: field });
    field.focus();
    const upper = own(make(field));
    if (upper instanceof Dialog) {
      upper.open();
    } else {
      upper.openBy(field);
    }
    // No flush has come since the upper one was asked to open. Escape must reach it all the same,
    // and the focus must go back to the field in the dialog below.
    key('ESCAPE');
    await flush();
    expect([upper.isOpen(), dialog.isOpen(), focusedId()]).toEqual([false, true, 'field-inner']);
  });

  it('a dialog that is still opening leaves the focus to the one that opens above it', async () => {
    const [below, above] = [new Input('below'), new Input('above')];
    own(new Dialog({ content: [new Button(), below], initialFocus: below })).open();
    own(new Dialog({ content: above })).open();
    // Watching the lower field shows that the focus never passes through it, which the final focus
    // alone would not tell.
    const visited = vi.fn();
    below.addEventDelegate({ onfocusin: visited });
    await flush();
    expect([focusedId(), visited.mock.calls]).toEqual(['above-inner', []]);
  });

  // These openers return without a flush, so each test decides how far the opening has come when
  // it acts.
  describe.each<[string, (content: Control[]) => void]>([
    ['dialog', (content) => void own(new Dialog({ content })).open()],
    ['popover', (content) => void own(new Popover({ content })).openBy(page.opener)],
  ])('a %s that is still opening', (_kind, openWith) => {
    it('has what is typed in its fields', async () => {
      const [first, last] = [new Input('first'), new Input('last')];
      openWith([first, last]);
      // Typed before the opening has ended. The rest of the second word follows after it, so
      // "Berg" is whole only if the end of the opening does not pull the focus back to the first
      // field.
      type('An');
      last.focus();
      type('B');
      await flush();
      type('erg');
      expect([first.getValue(), last.getValue()]).toEqual(['An', 'Berg']);
    });

    it('has the number that is typed in place of the one in its first field', async () => {
      const count = new StepInput({ value: 1 });
      openWith([count]);
      await flush();
      // The old 1 has to be selected, or the digits would be added to it instead of replacing it.
      // Enter commits the number before it is read.
      type('42');
      key('ENTER');
      expect(count.getValue()).toBe(42);
    });

    it('begins at the choice that was made before', () => {
      const buttons = [new RadioButton(), new RadioButton(), new RadioButton()];
      const group = new RadioButtonGroup({ buttons, selectedIndex: 2 });
      openWith([group]);
      // Left from index 2 gives 1, so the focus was on the selected button and not on the first
      // one.
      key('ARROW_LEFT');
      expect(group.getSelectedIndex()).toBe(1);
    });

    it('leaves the focus in the choice to which its user has gone on', async () => {
      const choice = new Select('choice', { items: new Item({ text: 'Butter' }) });
      openWith([new Input('first'), choice]);
      type('Anna');
      // The user moves on before the flush, and the end of the opening must respect that.
      choice.focus();
      await flush();
      expect(choice.getFocusDomRef()).toBe(document.activeElement);
    });
  });

  it('leaves the focus on a tablet in the message that the field below opens as it loses that', async () => {
    useDevice('tablet');
    const message = create().dialog;
    // The typed text is committed only when the field loses the focus, which the second dialog
    // causes by opening. The message thus opens during that opening, and its button must end up
    // with the focus.
    const field = await show(new Input({ change: () => message.open() }));
    field.focus();
    type('Oslo');
    own(new Dialog({ content: new Input() })).open();
    await flush();
    expect(focusedId()).toBe('ok');
  });

  it('closes with Escape while the button that has the focus is busy', async () => {
    const { dialog } = await open();
    // This is the button that has the focus; being busy must not keep Escape from reaching the
    // dialog.
    dialog.getBeginButton()!.setBusy(true);
    key('ESCAPE');
    await flush();
    expect([focusedId(), dialog.isOpen()]).toEqual(['opener', false]);
  });

  it('takes Escape during Space as the end of that press only', async () => {
    const { log } = await open();
    keyDown('SPACE');
    // Escape between the two halves of Space cancels the press. The log stays empty, so neither
    // the button nor Escape has closed the dialog; only the next Escape does.
    key('ESCAPE');
    keyUp('SPACE');
    expect(log).toEqual([]);
    key('ESCAPE');
    expect(log).toEqual(['beforeClose']);
  });

  it('presses the first confirming button within reach on Ctrl+Enter', async () => {
    const pressed = vi.fn();
    // The settings are spread after the type, so the third button is a Reject. The first three are
    // thus disabled, hidden or not confirming, and index 3 is the one to press; the last shows
    // that only one is pressed.
    const buttons = [
      { enabled: false },
      { visible: false },
      { type: 'Reject' as const },
      {},
      {},
    ].map(
      (settings, index) => new Button({ type: 'Accept', press: () => pressed(index), ...settings }),
    );
    const { dialog } = await open({ buttons });
    key('ENTER', dialog, { ctrlKey: true });
    expect(pressed.mock.calls).toEqual([[3]]);
  });

  it('has what is being typed when Ctrl+Enter confirms it', async () => {
    const field = new Input();
    const found = vi.fn();
    // Reads the stored property, so the typed text must have been taken over before the button is
    // pressed.
    const ok = new Button({ type: 'Emphasized', press: () => found(field.getProperty('value')) });
    await open({ content: field, buttons: [ok] });
    field.focus();
    type('12');
    key('ENTER', undefined, { ctrlKey: true });
    expect(found.mock.calls).toEqual([['12']]);
  });

  it.each([
    ['desktop', 'field', 'cancel'],
    ['phone', 'd', 'field'],
  ] as const)(
    'starts on a %s with the focus on "%s", and keeps the Tab key inside',
    async (kind, id, next) => {
      useDevice(kind);
      const { dialog } = await open({
        content: new HTML().setContent('<p><input id="field"></p>'),
      });
      expect(focusedId()).toBe(id);
      // The elements at both edges pass the focus on. From the field on a desktop, the first one
      // leads round to the last button; on a phone the focus comes from the dialog itself and goes
      // on to the field. The last one leads back to the field.
      dialog.getDomRef('firstfe')!.focus();
      expect(focusedId()).toBe(next);
      dialog.getDomRef('lastfe')!.focus();
      expect(focusedId()).toBe('field');
    },
  );

  it('is named by its title and by the state that it has now', async () => {
    const { dialog } = await open({ state: 'Error', icon: 'kaw-icon://error' });
    // Resolves the ids at each call, because the state's id has to disappear from the attribute
    // once the state is None.
    const name = () =>
      dialog
        .getDomRef()!
        .getAttribute('aria-labelledby')!
        .split(' ')
        .map((id) => document.getElementById(id)?.textContent);
    expect([name(), !!dialog.getDomRef('icon')]).toEqual([['Title', 'Error'], true]);
    dialog.setState('None').setIcon('');
    await flush();
    expect([name(), dialog.getDomRef('icon')]).toEqual([['Title'], null]);
  });
});

describe('place and size in a window of 1024 by 768', () => {
  // Centred, this size gives left (1024 - 200) / 2 = 412 and top (768 - 100) / 2 = 334.
  const sized = { contentWidth: '200px', contentHeight: '100px', draggable: true, resizable: true };
  // Reads the inline styles as whole numbers. A style that is not set counts as 0, so a 0 can also
  // mean that no length was given.
  const boxOf = (dialog: Dialog) => {
    const { left, top, width, height } = dialog.getDomRef()!.style;
    return [left, top, width, height].map((length) => Number.parseInt(length, 10) || 0);
  };

  // Stretched on a desktop, the dialog keeps a margin of 5% on each side: 51.2 and 38.4 pixels,
  // cut to 51 and 38. On a phone it may take the full width.
  it.each([
    ['desktop', {}, [412, 334, 200, 100], '921px'],
    ['desktop', { stretch: true }, [51, 38, 0, 0], '921px'],
    ['phone', { stretch: true }, [0, 0, 0, 0], '1024px'],
  ] as const)('on a %s with %j', async (kind, settings, box, maxWidth) => {
    useDevice(kind);
    const { dialog } = await open({ ...sized, ...settings });
    expect([boxOf(dialog), dialog.getDomRef()!.style.maxWidth]).toEqual([box, maxWidth]);
  });

  // One key press moves or resizes by 16 pixels, and the window is the limit: 30 steps left would
  // be 480, but stop at 0, and 30 steps wider stop at 1024 - 412 = 612.
  it.each<[KeyName, boolean, number, number[]]>([
    ['ARROW_DOWN', false, 1, [412, 350, 200, 100]],
    ['ARROW_LEFT', false, 30, [0, 334, 200, 100]],
    ['ARROW_UP', true, 1, [412, 334, 200, 84]],
    ['ARROW_RIGHT', true, 30, [412, 334, 612, 100]],
  ])('follows %s (Shift: %s) %i times, until it closes', async (name, shiftKey, times, box) => {
    const { dialog } = await open(sized);
    for (let count = 0; count < times; count++) {
      key(name, 'd-titleGroup', { shiftKey });
    }
    // A new rendering must keep the place and size that the user chose, while closing and opening
    // again returns to the centre.
    dialog.setTitle('Rendered anew');
    await flush();
    expect(boxOf(dialog)).toEqual(box);
    dialog.close().open();
    await flush();
    expect(boxOf(dialog)).toEqual([412, 334, 200, 100]);
  });

  it('follows the mouse on its header only where it may', async () => {
    const { dialog } = await open(sized);
    const drag = () => {
      mouse('mousedown', 'd-title');
      mouse('mousemove', document.body, { clientX: 8, clientY: -4 });
      mouse('mouseup', document.body);
    };
    drag();
    // The second drag must change nothing: the box has moved by 8 and -4 once, not twice.
    dialog.setDraggable(false);
    drag();
    expect(boxOf(dialog)).toEqual([420, 330, 200, 100]);
  });
});

it('gives the focus back when a finger has closed it', async () => {
  useDevice('phone');
  await open();
  // A tap instead of the mouse press used above; the focus must return to the opener just the
  // same.
  tap('cancel');
  await flush();
  expect(focusedId()).toBe('opener');
});
