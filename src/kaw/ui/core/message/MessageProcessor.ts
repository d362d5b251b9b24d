/**
 * An owner of messages, such as the model that reports them. The message facade files messages by
 * their owner and hands each owner its part again.
 */
import uid from '../../../base/util/uid.ts';
import { declareClass } from '../../base/declareClass.ts';
import { type EventHandler, EventProvider } from '../../base/EventProvider.ts';
import type MessagingModule from '../Messaging.ts';
import type { Message } from './Message.ts';

export type MessagesByTarget = Record<string, Message[]>;

export interface MessageChange {
  oldMessages?: Message[];
  newMessages?: Message[];
}

type Facade = typeof MessagingModule;

const FACADE = 'kaw/ui/core/Messaging';

export class MessageProcessor extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.core.message.MessageProcessor', { metadata: { abstract: true } });
  }

  static M_EVENTS = { messageChange: 'messageChange' };

  declare id: string;
  /** The current messages by target; absent until the facade hands some over. */
  declare mMessages: MessagesByTarget | undefined;

  constructor() {
    super();
    this.id = uid();
  }

  getId(): string {
    return this.id;
  }

  setMessages(messages: MessagesByTarget): void {
    this.mMessages = messages;
  }

  attachMessageChange(handler: EventHandler, listener?: object): this;
  attachMessageChange(data: unknown, handler: EventHandler, listener?: object): this;
  // biome-ignore lint/suspicious/noExplicitAny: three forms of arguments, as of any event
  attachMessageChange(...args: [any, any, any?]): this {
    return this.attachEvent(MessageProcessor.M_EVENTS.messageChange, ...args);
  }

  detachMessageChange(handler: EventHandler, listener?: object): this {
    return this.detachEvent(MessageProcessor.M_EVENTS.messageChange, handler, listener);
  }

  /** Brings the facade up to date, then fires "messageChange"; later if it has yet to be loaded. */
  fireMessageChange(change: MessageChange): this {
    const report = (facade: Facade) => {
      facade.registerMessageProcessor(this);
      facade.updateMessages(change.oldMessages, change.newMessages);
      this.fireEvent(MessageProcessor.M_EVENTS.messageChange, change);
    };

    const facade = kaw.ui.require<Facade>(FACADE);
    if (facade) {
      report(facade);
    } else {
      kaw.ui.require([FACADE], report);
    }
    return this;
  }

  /** Its messages go with it: there is nothing left that they could be about. */
  override destroy(): void {
    if (this.mMessages) {
      kaw.ui.require<Facade>(FACADE)?.removeMessages(this.mMessages);
    }
    super.destroy();
  }
}
export default MessageProcessor;
