/**
 * Holds all messages of the runtime: those that models report about their data, and those about
 * inputs that could not be taken over. It hands each owner its messages, and offers all of them in a
 * model to which controls can bind.
 */
import type { Event } from '../base/Event.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import { ManagedObjectWatcher } from '../base/ManagedObjectWatcher.ts';
import creation from '../base/managed/creation.ts';
import { MessageModel } from '../model/message/MessageModel.ts';
import type { Component } from './Component.ts';
import audiences, { type Audience } from './message/audiences.ts';
import { ControlMessageProcessor } from './message/ControlMessageProcessor.ts';
import { Message } from './message/Message.ts';
import type { MessageProcessor } from './message/MessageProcessor.ts';
import { MessageStore } from './message/MessageStore.ts';
import MessageType from './message/MessageType.ts';

/** One message, or any nesting of lists and maps of them. */
export type Messages = Message | Messages[] | { [key: string]: Messages } | null | undefined;

const store = new MessageStore();
const messageModels = new Map<Audience, MessageModel>();

/** What was said about inputs into an element ends with it. */
const endOfElements = new ManagedObjectWatcher(({ object }) => {
  const isAboutElement = ({ validation, references }: Message) =>
    validation && Object.hasOwn(references, object.getId());
  change(store.getAll().filter(isAboutElement), []);
});

const endOfAudiences = new ManagedObjectWatcher(({ object }) => {
  messageModels.delete(object as Component);
});

const Messaging = {
  addMessages(messages: Messages): void {
    change([], toList(messages));
  },

  /** With `onlyValidation`, messages stay that others than the framework itself have made. */
  removeMessages(messages: Messages, onlyValidation?: boolean): void {
    const list = toList(messages);
    change(onlyValidation ? list.filter((message) => message.validation) : list, []);
  },

  /** Removes the first and adds the second in one change. */
  updateMessages(oldMessages: Messages, newMessages: Messages): void {
    change(toList(oldMessages), toList(newMessages));
  },

  /** Whoever has been given no messages yet gets those that are filed for it. */
  registerMessageProcessor(processor: MessageProcessor): void {
    if (!processor.mMessages) {
      processor.setMessages(store.getByTarget(processor));
    }
  },

  /**
   * Takes over the events that tell how inputs below the object were received. With
   * `handleValidation` a failure becomes a message, which the next success takes back. This is for
   * the owner of a form or a page to ask for: nothing is registered by itself.
   */
  registerObject(object: ManagedObject, handleValidation?: boolean): void {
    Messaging.unregisterObject(object);
    for (const [eventId, handler] of Object.entries(inputHandlers)) {
      object.attachEvent(eventId, !!handleValidation, handler);
    }
  },

  unregisterObject(object: ManagedObject): void {
    for (const [eventId, handler] of Object.entries(inputHandlers)) {
      object.detachEvent(eventId, handler);
    }
  },

  /**
   * Its data is the list of all messages. Where components have audiences of their own, it has those for
   * the one that the caller runs in.
   */
  getMessageModel(): MessageModel {
    const audience = audiences.of(creation.ownerId);
    let model = messageModels.get(audience);
    if (!model) {
      model = new MessageModel();
      model.setData(getMessagesFor(audience));
      messageModels.set(audience, model);
      if (audience) {
        endOfAudiences.observe(audience, { destroy: true });
      }
    }
    return model;
  },

  /** Messages have changed by themselves; with the flag also for bindings that see no difference. */
  checkMessageModels(forceUpdate: boolean): void {
    for (const model of messageModels.values()) {
      model.checkUpdate(forceUpdate, true);
    }
  },
};

const inputHandlers = {
  formatError: onInputFailure,
  parseError: onInputFailure,
  validationError: onInputFailure,
  validationSuccess: onInputSuccess,
};

function onInputFailure(event: Event, handleValidation: boolean): void {
  if (handleValidation) {
    const { element, property, message } = event.getParameters();
    const failure = new Message({
      type: MessageType.Error,
      message,
      target: getTarget(event),
      processor: new ControlMessageProcessor(),
      technical: event.getId() === 'formatError',
      references: {
        [element.getId()]: {
          properties: { [property]: true },
          fieldGroupIds: element.getFieldGroupIds?.(),
        },
      },
      validation: true,
    });
    endOfElements.observe(element, { destroy: true });
    change(getInputMessages(event), [failure]);
  }
  event.cancelBubble();
}

/**
 * The field forgets its former message at once: listeners of "change" come next, and may find that the
 * new input is wrong for a reason of their own.
 */
function onInputSuccess(event: Event, handleValidation: boolean): void {
  if (handleValidation) {
    const { element, property } = event.getParameters();
    change(getInputMessages(event), []);
    const binding = element.getBinding(property);
    if (!binding?.getDataState()?.getMessages().length) {
      binding?._reportDataStateNow();
    }
  }
  event.cancelBubble();
}

/** What was said about earlier inputs into the same property. */
function getInputMessages(event: Event): Message[] {
  return store
    .getAt(new ControlMessageProcessor(), getTarget(event))
    .filter((message) => message.validation);
}

function getTarget(event: Event): string {
  return `${event.getParameter('element').getId()}/${event.getParameter('property')}`;
}

function toList(messages: Messages): Message[] {
  if (!messages) {
    return [];
  }
  return messages instanceof Message ? [messages] : Object.values(messages).flatMap(toList);
}

function getProcessor(message: Message): MessageProcessor | undefined {
  return message.getMessageProcessor();
}

/** Brings the store, the processors concerned and the model up to date. */
function change(removed: Message[], added: Message[]): void {
  if (!removed.length && !added.length) {
    return;
  }

  for (const message of removed) {
    store.unfile(message);
  }
  for (const message of added) {
    audiences.file(message, creation.ownerId);
    store.file(message);
  }
  for (const processor of new Set([...removed, ...added].map(getProcessor))) {
    processor?.setMessages(store.getByTarget(processor));
  }
  for (const [audience, model] of messageModels) {
    model.setData(getMessagesFor(audience));
  }
}

function getMessagesFor(audience: Audience): Message[] {
  return store.getAll().filter((message) => audiences.ofMessage(message) === audience);
}

export default Messaging;
