/**
 * Who sees which messages. There is one audience for all, unless somebody shows components that know
 * nothing of each other: then each of them begins an audience of its own, to which all belongs that it owns.
 */
import type { Component } from '../Component.ts';
import ElementRegistry from '../ElementRegistry.ts';
import type { Message } from './Message.ts';
import type { MessageProcessor } from './MessageProcessor.ts';

/** The component with which it begins; nothing for the audience of all others. */
export type Audience = Component | undefined;

const ofProcessors = new WeakMap<MessageProcessor, Component>();
const ofMessages = new WeakMap<Message, Audience>();

const audiences = {
  /** For whoever shows the components: whether an audience begins with this one. */
  beginsWith: (_component: Component): boolean => false,

  of(ownerId: string | undefined): Audience {
    let component = find(ownerId);
    while (component && !audiences.beginsWith(component)) {
      component = find(component._sOwnerId);
    }
    return component;
  },

  /** What the processor reports is for those around its owner. */
  assign(processor: MessageProcessor, ownerId: string | undefined): void {
    const audience = audiences.of(ownerId);
    if (audience) {
      ofProcessors.set(processor, audience);
    }
  },

  /** A message keeps its audience, also when that has ended. */
  file(message: Message, ownerId: string | undefined): void {
    const processor = message.getMessageProcessor();
    const own = processor && ofProcessors.get(processor);
    ofMessages.set(message, own ?? audiences.of(findElementOwner(message) ?? ownerId));
  },

  ofMessage(message: Message): Audience {
    return ofMessages.get(message);
  },
};

export default audiences;

/** Most cards have none, and the registry never runs for them. */
function find(id: string | undefined): Component | undefined {
  return id ? kaw.ui.require('kaw/ui/core/ComponentRegistry')?.get(id) : undefined;
}

/** Messages about inputs name the element. */
function findElementOwner({ references }: Message): string | undefined {
  const [elementId] = Object.keys(references ?? {});
  return elementId ? ElementRegistry.get(elementId)?._sOwnerId : undefined;
}
