/** The base of what reads messages from the answers of servers. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { MessageProcessor } from './MessageProcessor.ts';

export abstract class MessageParser extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.message.MessageParser', { metadata: { abstract: true } });
  }

  /** The owner of the messages that the parser makes. */
  declare _processor: MessageProcessor | null;

  constructor() {
    super();
    this._processor = null;
  }

  abstract parse(...args: unknown[]): void;

  getProcessor(): MessageProcessor | null {
    return this._processor;
  }

  setProcessor(processor: MessageProcessor | null): this {
    this._processor = processor;
    return this;
  }
}
export default MessageParser;
