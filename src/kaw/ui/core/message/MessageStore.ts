/**
 * Files messages by their processor and each of their targets, so that a processor gets its own and
 * knows where they belong.
 */
import type { Message } from './Message.ts';
import type { MessageProcessor, MessagesByTarget } from './MessageProcessor.ts';

type Processor = MessageProcessor | undefined;
type Targets = Map<string, Set<Message>>;

export class MessageStore {
  /** Every message once, in the order in which they were filed. */
  readonly _all = new Set<Message>();
  /** No processor without a target, and no target without a message. */
  readonly _byProcessor = new Map<Processor, Targets>();

  file(message: Message): void {
    const processor = message.getMessageProcessor();
    const targets: Targets = this._byProcessor.get(processor) ?? new Map();
    this._byProcessor.set(processor, targets);

    for (const target of getTargets(message)) {
      targets.set(target, (targets.get(target) ?? new Set()).add(message));
    }
    this._all.add(message);
  }

  unfile(message: Message): void {
    const processor = message.getMessageProcessor();
    const targets = this._byProcessor.get(processor);
    if (!targets) {
      return;
    }

    for (const target of getTargets(message)) {
      const messages = targets.get(target);
      messages?.delete(message);
      if (!messages?.size) {
        targets.delete(target);
      }
    }
    if (!targets.size) {
      this._byProcessor.delete(processor);
    }
    this._all.delete(message);
  }

  getAll(): Message[] {
    return [...this._all];
  }

  /** The messages of a processor, in a record of its own. */
  getByTarget(processor: Processor): MessagesByTarget {
    const record: MessagesByTarget = Object.create(null);
    for (const [target, messages] of this._byProcessor.get(processor) ?? []) {
      record[target] = [...messages];
    }
    return record;
  }

  getAt(processor: Processor, target: string): Message[] {
    return [...(this._byProcessor.get(processor)?.get(target) ?? [])];
  }
}
export default MessageStore;

/** A message about nothing in particular has the empty target. */
function getTargets(message: Message): string[] {
  const targets = message.getTargets();
  return targets.length ? targets : [''];
}
