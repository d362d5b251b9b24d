import type { LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';
import toTrigger from './toTrigger.ts';
import type { FunctionDefinition, Handler, Trigger, TriggerEntry } from './types.ts';

/** One action of a behaviour: a trigger, and the functions that it runs. */
export class ActionItem {
  private _trigger: Trigger | null = null;
  /** Never changed in place, so copies share it. */
  private _handlers: readonly Handler[] | null = null;

  constructor({ triggerEvent, handler, destroy }: Omit<FunctionDefinition, 'id'> = {}) {
    if (triggerEvent) {
      const hook = typeof destroy === 'function' && { onBeforeUnregistered: destroy };
      this._trigger = toTrigger({ ...triggerEvent, ...hook });
    }
    if (handler) {
      this.addHandler(handler);
    }
  }

  setTrigger(entry: TriggerEntry): this {
    this._trigger = Object.assign(this._trigger ?? {}, toTrigger(entry));
    return this;
  }

  getTrigger(): Trigger | null {
    return this._trigger;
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
    const handlers = handler && this._handlers;
    const index = handlers?.indexOf(handler!);

    this._handlers = handlers?.filter((_, at) => at !== index) ?? null;
    return this;
  }

  getHandler(): readonly Handler[] | null {
    return this._handlers;
  }

  /** All that set it off; an action of a class has several. */
  getTriggers(): readonly Trigger[] {
    return this._trigger ? [this._trigger] : [];
  }

  /** Takes what is left of its own triggers when some have been narrowed or dropped. */
  setTriggers([trigger]: readonly Trigger[]): void {
    this._trigger = trigger ?? null;
  }

  /** Answers what the last handler answers. The trigger tells which of several has set it off. */
  run(event: LogicalEvent, service: InteractionService, id: string, _trigger?: Trigger): unknown {
    return this._handlers?.map((handler) => handler(event, service, id)).at(-1);
  }

  clone(): ActionItem {
    const copy = new ActionItem();

    copy._trigger = this._trigger && { ...this._trigger };
    copy._handlers = this._handlers;
    return copy;
  }

  destroy(): void {
    this._trigger = this._handlers = null;
  }
}

export default ActionItem;
