/*
 * Plays through a form in a modal popup, opened from a page, whose fields open popups of their own
 * with suggestions. Entered text goes through the type of the binding, which yields either a new
 * model value or a message shown at the field. The model is shared by all tests, while the page is
 * built anew and its opener focused each time. The last test destroys the form at its busiest
 * moment and counts what remains.
 */
import { beforeEach, expect, it } from 'vitest';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import ElementRegistry from '../../../../src/kaw/ui/core/ElementRegistry.ts';
import EventBus from '../../../../src/kaw/ui/core/EventBus.ts';
import LabelEnablement from '../../../../src/kaw/ui/core/LabelEnablement.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../src/kaw/ui/core/message/Message.ts';
import { Popup } from '../../../../src/kaw/ui/core/Popup.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import Integer from '../../../../src/kaw/ui/model/type/Integer.ts';
import { Entry } from '../../../support/Entry.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, create, Field, startPage } from '../../../support/testControls.ts';

/** Shows suggestions below itself on F4. */
class EntryWithHelp extends Entry {
  static {
    declareClass(this, 'test.EntryWithHelp', { metadata: { library: 'test' } });
  }

  declare help: Popup;

  /**
   * The list is held only by the popup and is not a child of the field, so the field has to look
   * after its life itself.
   */
  override init(): void {
    const list = create(Box, `${this.getId()}-help`, {
      content: create(Field, `${this.getId()}-suggestion`),
    });
    // The last flag makes the popup close by itself when users turn elsewhere. Durations of zero
    // spare the tests any waiting for animations.
    this.help = new Popup(list, false, false, true).setDurations(0, 0);
  }

  override exit(): void {
    // The list is fetched before the popup goes, and is then destroyed by hand. Otherwise it would
    // stay in the registry, and a second field of the same id could not create its list.
    const list: any = this.help.getContent();
    this.help.destroy();
    list.destroy();
  }

  override onkeydown({ key }: { key?: string }): void {
    if (key === 'F4') {
      this.help.open(0, 'begin top', 'begin bottom', this);
    }
  }
}

/** A form that users have to deal with before they go on. */
class FormDialog extends VBox {
  static {
    declareClass(this, 'test.FormDialog', { metadata: { library: 'test' } });
  }

  declare popup: Popup;

  override init(): void {
    super.init();
    // Modal, unlike the help: users cannot reach the page behind it. The dialog is its own popup
    // content, so exit has only the popup to destroy.
    this.popup = new Popup(this, true).setDurations(0, 0);
    // Lets messages from failed input find their way to the fields in this dialog.
    Messaging.registerObject(this, true);
  }

  override exit(): void {
    this.popup.destroy();
  }
}

const model = new JSONModel({ age: 30, size: 170 });
let page: any;

beforeEach(async () => {
  startPage();
  page = create(Box, 'page', { content: create(Field, 'opener'), models: model });
  page.placeAt('area');
  await platform.flush();
  // The focus needs a known place outside the dialog, to which it can return.
  byId('opener').focus();
});

async function openForm(): Promise<FormDialog> {
  // Each name yields a label and a field, so the items alternate: label, age, label, size.
  const dialog = create(FormDialog, 'form', {
    items: ['age', 'size'].flatMap((name) => [
      new Label(`${name}-label`, { text: name, labelFor: name, required: true }),
      create(EntryWithHelp, name, { value: { path: `/${name}`, type: new Integer() } }),
    ]),
  });
  // The dialog gets the model through the page, so it has to become its dependent for the bindings
  // to have a source.
  page.addDependent(dialog);
  dialog.popup.open();
  await platform.flush();
  return dialog;
}

async function enter(id: string, text: string): Promise<void> {
  // Setting the value from code fires no event, so the change that a user would cause is sent by
  // hand.
  (byId(id) as HTMLInputElement).value = text;
  byId(id).dispatchEvent(new Event('change', { bubbles: true }));
  await platform.flush();
}

async function askForHelp(id: string): Promise<void> {
  byId(id).dispatchEvent(new KeyboardEvent('keydown', { key: 'F4', bubbles: true }));
  await platform.flush();
}

const messages = () =>
  Messaging.getMessageModel()
    .getData()
    .map((message: Message) => `${message.getAdditionalText()}: ${message.getMessage()}`);

/**
 * An absent attribute gives null, which keeps it apart from an empty one.
 */
const attributesOf = (id: string, ...names: string[]) =>
  names.map((name) => byId(id).getAttribute(name));

it('tells users in a dialog what is wrong, and helps them without closing it', async () => {
  const dialog = await openForm();
  // Skips the label and takes the first field.
  const [, age] = dialog.getItems() as any[];
  expect(document.activeElement).toBe(byId('age'));
  expect(attributesOf('age', 'aria-required', 'aria-labelledby')).toEqual(['true', 'age-label']);
  expect(attributesOf('age-label', 'for')).toEqual(['age']);

  // The type refuses the text. The same message must then reach both the tooltip of the field and
  // the message model.
  await enter('age', 'x');
  expect(attributesOf('age', 'aria-invalid', 'title')).toEqual(['true', 'Enter a whole number.']);
  expect(messages()).toEqual(['age: Enter a whole number.']);

  await askForHelp('age');
  // The focus may leave the modal dialog for the help, because that was opened from within it and
  // lies on top.
  expect(document.activeElement).toBe(byId('age-suggestion'));
  expect(age.help.isTopmost()).toBe(true);
  // A valid text takes the message back and reaches the model as the number 31, not as text. The
  // open help is not disturbed.
  await enter('age', '31');
  expect(attributesOf('age', 'aria-invalid', 'title')).toEqual([null, '']);
  expect([messages(), model.getProperty('/age')]).toEqual([[], 31]);
  expect([dialog.popup.isOpen(), age.help.isOpen()]).toEqual([true, true]);

  // A press inside the dialog but outside the help closes only the help.
  byId('size').dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  await platform.flush();
  expect([dialog.popup.isOpen(), age.help.isOpen()]).toEqual([true, false]);
});

it('leaves nothing of a dialog that goes while users are in its help', async () => {
  const openAndDestroy = async () => {
    const dialog = await openForm();
    // Leaves a message and an open help behind on purpose, so that destroying the dialog has all
    // of this to clear away.
    await enter('size', 'x');
    await askForHelp('size');
    expect(messages()).toHaveLength(1);
    dialog.destroy();
    await platform.flush();
    // Taken after rendering has settled. All counts are compared as one object, so a failure shows
    // which kind of thing was left over.
    return {
      elements: ElementRegistry.size,
      nodes: document.querySelectorAll('*').length,
      subscriptions: EventBus.getInstance()._subscriptions.size,
      bindings: model.getBindings().length,
      layers: Popup.blStack.length,
      labels: LabelEnablement.getReferencingLabels({ getId: () => 'size' }).length,
      messages: messages().length,
      focused: document.activeElement?.id,
    };
  };
  const first = await openAndDestroy();
  // The two elements are the page and its opener. All the rest belonged to the dialog and must be
  // gone, and the focus is back where it started.
  expect(first).toMatchObject({
    elements: 2,
    subscriptions: 0,
    bindings: 0,
    layers: 0,
    labels: 0,
    messages: 0,
    focused: 'opener',
  });
  // The number of nodes has no fixed value to expect, so a second round must simply match the
  // first. Anything left over each time would make it grow.
  expect(await openAndDestroy()).toEqual(first);
});
