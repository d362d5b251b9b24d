/**
 * Owns the messages about inputs. Their targets name a property of an element, "<id>/<property>", and
 * this processor takes them there: to the binding of the property, else to the element itself.
 */

import { declareClass } from '../../base/declareClass.ts';
import { Element as ControlElement } from '../Element.ts';
import type { Message } from './Message.ts';
import { MessageProcessor, type MessagesByTarget } from './MessageProcessor.ts';

interface MessageTarget extends ControlElement {
  propagateMessages?(property: string, messages: Message[]): void;
}

export class ControlMessageProcessor extends MessageProcessor {
  static {
    declareClass(this, 'kaw.ui.core.message.ControlMessageProcessor');
  }

  /** The one processor of the runtime; every `new` answers it. */
  static _instance: ControlMessageProcessor | undefined;

  declare mMessages: MessagesByTarget;
  /** What it had before, so that targets without messages are cleared. */
  declare mOldMessages: MessagesByTarget;

  constructor() {
    super();
    if (ControlMessageProcessor._instance) {
      // biome-ignore lint/correctness/noConstructorReturn: messages of one element have one owner
      return ControlMessageProcessor._instance;
    }
    ControlMessageProcessor._instance = this;
    this.mMessages = {};
    this.mOldMessages = {};
  }

  override setMessages(messages: MessagesByTarget): void {
    this.mOldMessages = this.mMessages;
    super.setMessages(messages);
    this.checkMessages();
  }

  /** Shows the current messages at their elements. */
  checkMessages(): void {
    const targets = new Set([...Object.keys(this.mMessages), ...Object.keys(this.mOldMessages)]);

    for (const target of targets) {
      const [elementId, property] = target.replace(/^\//, '').split('/');
      const element = ControlElement.getElementById<MessageTarget>(elementId);
      if (!element || element._bIsBeingDestroyed) {
        continue;
      }

      const messages = this.mMessages[target] ?? [];
      const binding = element.getBinding(property);
      if (binding) {
        binding.getDataState()?.setControlMessages(messages);
        binding.checkDataState();
      } else {
        element.propagateMessages?.(property, messages);
      }
    }
  }
}
export default ControlMessageProcessor;
