/*
 * Follows messages from their origin to the fields that show them: errors from the input of a
 * form, messages added by code for a model or a control, and the processors that own them.
 * Messaging keeps all messages in one central model, which allTexts reads, and hands each
 * processor its own, grouped by target; bound fields turn them into a value state. Tests mostly
 * let platform.flush pass before they read a field, so that pending updates arrive. The central
 * model outlives a single test, so it is emptied after each one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import LabelEnablement from '../../../../src/kaw/ui/core/LabelEnablement.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import { ControlMessageProcessor } from '../../../../src/kaw/ui/core/message/ControlMessageProcessor.ts';
import { Message } from '../../../../src/kaw/ui/core/message/Message.ts';
import { MessageProcessor } from '../../../../src/kaw/ui/core/message/MessageProcessor.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import Integer from '../../../../src/kaw/ui/model/type/Integer.ts';
import { Entry } from '../../../support/Entry.ts';
import { platform } from '../../../support/platform.ts';
import { create, startPage } from '../../../support/testControls.ts';

class Owner extends MessageProcessor {
  /**
   * Reduces the messages this processor was given to their texts by target, for comparison with a
   * literal. Before the first message mMessages may be unset, which counts as empty. textsOf is
   * declared further down, which works because this function runs after the module has been
   * evaluated.
   */
  targets = () =>
    Object.fromEntries(
      Object.entries(this.mMessages ?? {}).map(([target, messages]) => [target, textsOf(messages)]),
    );
}

const textsOf = (messages: Message[]) => messages.map((message) => message.getMessage());
const allTexts = () => textsOf(Messaging.getMessageModel().getData());
const stateOf = (entry: any) => `${entry.getValueState()}: ${entry.getValueStateText()}`;

const NO_INTEGER = 'Enter a whole number.';
/**
 * What stateOf gives for a field without a message: the state None, and an empty text after the
 * colon.
 */
const FINE = 'None: ';

beforeEach(startPage);
afterEach(() => {
  Messaging.removeMessages(Messaging.getMessageModel().getData());
});

describe('a form', () => {
  let form: any;
  let model: JSONModel;

  beforeEach(async () => {
    model = new JSONModel({ age: 30, size: 170 });
    // Labels and fields alternate, so the field age is item 1 and size item 3. The helper enter
    // and the destructuring in the tests rely on this order.
    form = create(VBox, 'form', {
      items: [
        new Label('ageLabel', { text: 'Age', labelFor: 'age', required: true }),
        create(Entry, 'age', {
          value: { path: '/age', type: new Integer() },
          fieldGroupIds: 'person',
        }),
        new Label({ text: 'Size, in cm', labelFor: 'size' }),
        create(Entry, 'size', { value: { path: '/size', type: new Integer() } }),
      ],
    });
    form.setModel(model);
    // Errors of the fields become messages through this registration; once a test has undone it, a
    // wrong input leaves no trace.
    Messaging.registerObject(form, true);
    form.placeAt('area');
    await platform.flush();
  });

  // Sets the text as input, so that it passes through the Integer type of the binding, and returns
  // the field's state after pending updates have run.
  const enter = async (index: number, text: string) => {
    form.getItems()[index].setValue(text);
    await platform.flush();
    return stateOf(form.getItems()[index]);
  };

  it('shows what is wrong with the last input, until it is corrected', async () => {
    expect(await enter(1, 'x')).toBe(`Error: ${NO_INTEGER}`);
    // The second wrong input replaces the message of the first. The list below therefore has one
    // entry for age and not two.
    expect(await enter(1, 'y')).toBe(`Error: ${NO_INTEGER}`);
    expect(await enter(3, 'z')).toBe(`Error: ${NO_INTEGER}`);

    const messages: Message[] = Messaging.getMessageModel().getData();
    // The additional text is that of the label whose labelFor names the field. No caller provided
    // it.
    expect(messages.map((message) => [message.getTargets(), message.getAdditionalText()])).toEqual([
      [['age/value'], 'Age'],
      [['size/value'], 'Size, in cm'],
    ]);
    expect(messages[0]).toMatchObject({
      type: 'Error',
      technical: false,
      validation: true,
      controlIds: ['age'],
      references: { age: { properties: { value: true }, fieldGroupIds: ['person'] } },
    });

    // A corrected input removes the message of its own field; the one for size stays.
    expect(await enter(1, '30')).toBe(FINE);
    expect([allTexts(), model.getProperty('/age')]).toEqual([[NO_INTEGER], 30]);
    // A new value from the model also ends the error, although nobody corrected the text: the
    // input that the message was about has been overwritten.
    model.setProperty('/size', 180);
    await platform.flush();
    expect([allTexts(), stateOf(form.getItems()[3])]).toEqual([[], FINE]);
  });

  it('leaves nothing behind', async () => {
    const [, age, , size] = form.getItems();
    await enter(1, 'x');
    await enter(3, 'x');
    // The message goes together with the binding it came from. The error fired next concerns a
    // property without a binding, and destroying the form has to clear that one as well.
    size.unbindProperty('value');
    await platform.flush();
    expect([stateOf(size), allTexts()]).toEqual([FINE, [NO_INTEGER]]);
    // The event is fired on the field while the registration is on the form, so it has to travel
    // up to the parent to become a message.
    size.fireValidationError({ element: size, property: 'value', message: 'Too much.' });
    expect([stateOf(size), allTexts()]).toEqual(['Error: Too much.', [NO_INTEGER, 'Too much.']]);

    form.destroy();
    await platform.flush();
    // Looks in the places where a reference could linger after the form is gone: the central
    // model, the bindings of the JSON model and the form's own event registry, then the control
    // messages and the labels of the field.
    expect([allTexts(), model.getBindings(), form.mEventRegistry]).toEqual([[], [], {}]);
    expect(new ControlMessageProcessor().mMessages).toEqual({});
    expect(LabelEnablement.getReferencingLabels(age)).toEqual([]);
  });

  it('tells format errors as technical ones, and nothing once it is unregistered', async () => {
    const [, age] = form.getItems();
    const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The error runs the other way here: the model holds a text that the Integer type cannot
    // format. No user typed it, so the message is technical, unlike those from input above.
    model.setProperty('/age', 'many');
    await platform.flush();
    expect(logged).toHaveBeenCalledOnce();
    expect(Messaging.getMessageModel().getData()).toMatchObject([{ technical: true }]);

    model.setProperty('/age', 3);
    expect(allTexts()).toEqual([]);
    // The handlers have to be detached from the form, so that the same wrong input now gives
    // neither a message nor a state.
    Messaging.unregisterObject(form);
    await enter(1, 'x');
    expect([allTexts(), stateOf(age)]).toEqual([[], FINE]);
  });

  it('shows the messages of fields after one that is gone', async () => {
    const processor = new ControlMessageProcessor();
    // The first target names a control that does not exist, and the loop over the messages must
    // get past it. The last one belongs to a field without a binding, which is found by the
    // control id in the target alone.
    const [gone, shown, unbound] = ['gone/value', 'size/value', 'free/value'].map(
      (target) => new Message({ type: 'Warning', message: target, target, processor }),
    );
    const free = create(Entry, 'free');
    Messaging.addMessages([gone, shown, unbound]);
    await platform.flush();
    expect([stateOf(form.getItems()[3]), stateOf(free)]).toEqual([
      'Warning: size/value',
      'Warning: free/value',
    ]);

    // The message for the absent control stays in the model until the clean-up after the test.
    Messaging.removeMessages([shown, unbound]);
    await platform.flush();
    expect([stateOf(form.getItems()[3]), stateOf(free)]).toEqual([FINE, FINE]);
  });
});

describe('a message of a model', () => {
  it('names all fields that show it by their labels, each once', async () => {
    const model = new JSONModel({ name: 'x' });
    const [first, second] = ['a', 'b'].map((id) => create(Entry, id, { value: '{/name}' }));
    const form = create(VBox, 'form', {
      items: [new Label({ text: 'A, b', labelFor: 'a' }), first, second],
      models: model,
    });
    const message = new Message({
      type: 'Information',
      message: 'Note',
      additionalText: 'by the server',
      target: '/name',
      processor: model,
    });
    Messaging.addMessages(message);
    await platform.flush();
    // The label replaces the additional text that the caller gave. Field b has no label yet, so a
    // single text appears here, whose comma belongs to the label itself.
    expect([message.getAdditionalText(), message.getControlIds()]).toEqual(['A, b', ['a', 'b']]);
    expect([stateOf(first), stateOf(second)]).toEqual(['Information: Note', 'Information: Note']);

    // The existing text "A, b" already contains a comma and a b, which must not be taken for the
    // new label: the labels "A, b" and "B" make "A, b, B". Adding another message brings the
    // update in which the first one picks up the new label.
    form.addItem(new Label({ text: 'B', labelFor: 'b' }));
    Messaging.addMessages(new Message({ message: 'Another', target: '/name', processor: model }));
    await platform.flush();
    expect(message.getAdditionalText()).toBe('A, b, B');

    // A destroyed field leaves the message at once, without a flush, and must not be given a new
    // state on its way out.
    const changed = vi.spyOn(second, 'setValueState');
    second.destroy();
    expect([message.getControlIds(), changed.mock.calls]).toEqual([['a'], []]);
    // The model is the processor of both messages, so both go with it and the remaining field
    // returns to its plain state.
    model.destroy();
    await platform.flush();
    expect([allTexts(), stateOf(first)]).toEqual([[], FINE]);
  });

  it('warns of a label without text', async () => {
    const warned = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const model = new JSONModel({});
    const entry = create(Entry, 'a', { value: '{/name}', models: model });
    const label = new Label('l', { labelFor: 'a' });
    // An own property set to undefined hides the method of the prototype. The label is still found
    // through labelFor but cannot tell its text.
    (label as any).getText = undefined;
    Messaging.addMessages(new Message({ message: 'Note', target: '/name', processor: model }));
    await platform.flush();
    expect(warned).toHaveBeenCalledExactlyOnceWith(
      "kaw.ui.core.message.Message: Can't create labelText." +
        'Label with id l is no valid kaw.ui.core.Label.',
      entry,
    );
  });
});

describe('the owners of messages', () => {
  const owner = new Owner();
  const other = new Owner();
  // The settings are spread last, so a test can replace the processor, also by undefined for a
  // message that belongs to nobody.
  const make = (message: string, settings: object = {}) =>
    new Message({ message, processor: owner, ...settings });

  it('get theirs by target, and everybody can see all of them once', () => {
    const both = make('both', { target: ['/a', '/b'] });
    const input = make('input', { target: '/a', validation: true });
    // On a plain object, assigning to __proto__ sets the prototype and adds no key. As a target it
    // has to be stored like any other, which the keys of other show below.
    const foreign = make('foreign', { processor: other, target: ['__proto__', '/a'] });
    const general = make('general', { processor: undefined });
    Messaging.addMessages([both, input, make('none'), foreign, general]);
    // A message with two targets is filed under both, yet appears once in the central model. One
    // without a target is filed under the empty string.
    expect(owner.targets()).toEqual({ '/a': ['both', 'input'], '/b': ['both'], '': ['none'] });
    expect(Object.keys(other.mMessages!)).toEqual(['__proto__', '/a']);
    expect(allTexts()).toEqual(['both', 'input', 'none', 'foreign', 'general']);

    // Messages may be passed in nested objects. With true as second argument those from validation
    // are removed, so input goes while both, passed along with it, stays.
    Messaging.removeMessages({ x: [both, input], y: { z: foreign } }, true);
    expect(owner.targets()).toEqual({ '/a': ['both'], '/b': ['both'], '': ['none'] });

    // Takes the old messages out and puts the new one in with a single call. Targets whose last
    // message is gone disappear as keys, which is why /a and /b are missing afterwards.
    Messaging.updateMessages([both, foreign], make('new', { target: '/c' }));
    expect([owner.targets(), other.targets()]).toEqual([{ '': ['none'], '/c': ['new'] }, {}]);
    expect(allTexts()).toEqual(['none', 'general', 'new']);
  });

  it('hear nothing more once they are gone', () => {
    const gone = new Owner();
    // An event with neither old nor new messages must be accepted as well.
    gone.fireMessageChange({});
    gone.destroy();
    const heard = vi.spyOn(gone, 'setMessages');
    Messaging.addMessages(make('new'));
    expect(heard).not.toHaveBeenCalled();
  });

  it('see the change before those who listen to it', () => {
    // Notes what the central model holds at the moment of each event. If listeners were told
    // before the model is updated, the results would be [] and then ['new'], the reverse of what
    // is expected.
    const seen = vi.fn(() => allTexts());
    owner.attachMessageChange(seen);
    const message = make('new');
    expect(owner.fireMessageChange({ newMessages: [message] })).toBe(owner);
    owner.fireMessageChange({ oldMessages: [message] });
    expect(seen.mock.results.map(({ value }) => value)).toEqual([['new'], []]);
  });
});
