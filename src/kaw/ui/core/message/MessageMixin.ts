/**
 * Lets a class of controls show the messages of its bound properties: the first one becomes the value
 * state and its text. Applied to the prototype of the class: `MessageMixin.call(Input.prototype)`.
 */
import Log from '../../../base/Log.ts';
import type { DataState } from '../../model/DataState.ts';
import type { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';
import LabelEnablement from '../LabelEnablement.ts';
import library from '../library.ts';
import type { Message } from './Message.ts';

/** What the classes have after the call. */
export interface ShowsMessages {
  refreshDataState(name: string, dataState: DataState): void;
  propagateMessages(name: string, messages: Message[]): void;
}

interface ControlWithValueState extends Control {
  getValueState(): string;
  setValueState(valueState: string): this;
  getValueStateText(): string;
  setValueStateText(text: string | undefined): this;
}

/** Messages whose additional text consists of the texts of labels. */
const labelledMessages = new WeakSet<Message>();

interface State {
  type: string;
  text: string;
}

interface ShownState {
  /** What the control would say without the message. */
  own: State;
  message: State;
}

/** Of controls that show a message. */
const shownStates = new WeakMap<Control, ShownState>();

/** The record that a control leaves keeps the state that a message has given it, and brings it back. */
const lastStates = new WeakMap<Message, { control: Control; shown: ShownState }>();

// biome-ignore lint/suspicious/noExplicitAny: it runs on the prototype of any element
function MessageMixin(this: any): void {
  const { destroy } = this;

  Object.assign(this, messageOperations, {
    fnDestroy: destroy,

    destroy(this: Control, suppressInvalidate?: boolean | 'KeepDom') {
      for (const { binding } of Object.values(this.mBindingInfos)) {
        for (const message of binding?.getDataState()?.getAllMessages() ?? []) {
          message.removeControlId(this.getId());
        }
      }
      destroy.call(this, suppressInvalidate);
    },
  });
}

const messageOperations: ShowsMessages & ThisType<ControlWithValueState> = {
  /** The messages of a binding may have changed. */
  refreshDataState(name, dataState) {
    const isShown =
      !this._bIsBeingDestroyed && this.getBinding(name)?.isA('kaw.ui.model.PropertyBinding');
    if (!isShown || !dataState.getChanges().messages) {
      return;
    }

    showMessages(this, dataState.getMessages());
  },

  /** Shows the messages of a property that has no binding. */
  propagateMessages(_name, messages) {
    showMessages(this, messages);
  },
};

/** The messages name the control from now on; the first one becomes its state. */
function showMessages(control: ControlWithValueState, messages: Message[]): void {
  const changes = messages.map((message) => nameControl(message, control));
  kaw.ui.require('kaw/ui/core/Messaging')?.checkMessageModels(changes.includes(true));

  const [first] = messages;
  if (!first) {
    endMessage(control);
  } else if (Object.hasOwn(library.ValueState, first.getType())) {
    const own = getReturningState(control, first) ?? getOwnState(control);
    control.setValueState(first.getType()).setValueStateText(first.getMessage());
    const shown = { own, message: getState(control) };
    shownStates.set(control, shown);
    lastStates.set(first, { control, shown });
  }
}

/** A state that is bound tells of more than the last input: it holds again, and so does its text. */
function endMessage(control: ControlWithValueState): void {
  const { type, text } = control.isBound('valueState')
    ? getOwnState(control)
    : { type: library.ValueState.None, text: '' };
  shownStates.delete(control);
  control.setValueState(type).setValueStateText(text);
  control.updateProperty('valueState');
  control.updateProperty('valueStateText');
}

/** The application may have set another state since the message came. */
function getOwnState(control: ControlWithValueState): State {
  const { type, text } = getState(control);
  const { own, message } = shownStates.get(control) ?? {};
  if (!own || text !== message?.text) {
    return { type, text };
  }
  return { type: type === message.type ? own.type : type, text: own.text };
}

function getReturningState(control: ControlWithValueState, message: Message): State | undefined {
  const last = lastStates.get(message);
  const isBack = last?.control === control && last.shown.message.type === control.getValueState();
  return isBack ? last.shown.own : undefined;
}

function getState(control: ControlWithValueState): State {
  return { type: control.getValueState(), text: control.getValueStateText() };
}

/** Has the message name the control and its label. Answers whether it says more than before. */
function nameControl(message: Message, control: Control): boolean {
  const [labelId] = LabelEnablement.getReferencingLabels(control);
  const hasNewLabel = !!labelId && addLabelText(message, labelId, control);

  if (message.getControlIds().includes(control.getId())) {
    return hasNewLabel;
  }
  message.addControlId(control.getId());
  return true;
}

function addLabelText(message: Message, labelId: string, control: Control): boolean {
  const label = ControlElement.getElementById<Control & { getText?(): string }>(labelId);
  if (!label?.isA('kaw.ui.core.Label') || !label.getText) {
    Log.warning(
      "kaw.ui.core.message.Message: Can't create labelText." +
        `Label with id ${labelId} is no valid kaw.ui.core.Label.`,
      control,
    );
    return false;
  }

  const text = label.getText();
  const before = message.getAdditionalText();
  if (!text || `, ${before}, `.includes(`, ${text}, `)) {
    return false;
  }
  const isContinued = before && labelledMessages.has(message);
  message.setAdditionalText(isContinued ? `${before}, ${text}` : text);
  labelledMessages.add(message);
  return true;
}

export default MessageMixin;
