import type { LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';
import toTrigger from './toTrigger.ts';
import type { FunctionDefinition, Handler, Trigger, TriggerEntry } from './types.ts';

/** One action of a behaviour: a trigger, and the functions that it runs. */
export class ActionItem {
  protected _triggers: readonly Trigger[] = [];
  /** Never changed in place, so copies share it. */
  private _handlers: readonly Handler[] | null = null;

  constructor({ triggerEvent, handler, destroy }: Omit<FunctionDefinition, 'id'> = {}) {
    if (triggerEvent) {
      const hook = typeof destroy === 'function' && { onBeforeUnregistered: destroy };
      this.setTrigger({ ...triggerEvent, ...hook });
    }
    if (handler) {
      this.addHandler(handler);
    }
  }

  /** Changes the first trigger in place. */
  setTrigger(entry: TriggerEntry): this {
    const [first = {}, ...others] = this._triggers;

    this._triggers = [Object.assign(first, toTrigger(entry)), ...others];
    return this;
  }

  getTrigger(): Trigger | null {
    return this._triggers[0] ?? null;
  }

  setHandler(handler: Handler): this {
    return this.removeHandler().addHandler(handler);
  }

  /** What is no function is ignored. */
  addHandler(handler: Handler): this {
    if (typeof handler === 'function') {
      this._handlers = [...(this._handlers ?? []), handler];
    }
    return this;
  }

  /** Removes the first occurrence of the handler, or without one all handlers. */
  removeHandler(handler?: Handler): this {
    const index = handler && this._handlers?.indexOf(handler);

    this._handlers = index === undefined ? null : this._handlers!.filter((_, at) => at !== index);
    return this;
  }

  getHandler(): readonly Handler[] | null {
    return this._handlers;
  }

  /** All that set it off; an action of a class has several. */
  getTriggers(): readonly Trigger[] {
    return this._triggers;
  }

  /** Takes what is left of its own triggers when some have been narrowed or dropped. */
  setTriggers(triggers: readonly Trigger[]): void {
    this._triggers = triggers;
  }

  /** Answers what the last handler answers. The trigger tells which of several has set it off. */
  run(event: LogicalEvent, service: InteractionService, id: string, _trigger?: Trigger): unknown {
    return this._handlers?.map((handler) => handler(event, service, id)).at(-1);
  }

  clone(): ActionItem {
    const copy = new ActionItem();

    copy._triggers = this._triggers.map((trigger) => ({ ...trigger }));
    copy._handlers = this._handlers;
    return copy;
  }

  destroy(): void {
    this._triggers = [];
    this._handlers = null;
  }
}

export default ActionItem;
