import ActionItem from './ActionItem.ts';
import type { LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';
import type { Trigger } from './types.ts';

type Methods = Record<string, (event: LogicalEvent, service: InteractionService) => unknown>;

/**
 * An action whose triggers call the methods of one handler. A handler's class gets its instance with
 * the first event, so a chart pays nothing for the handlers that it never needs.
 */
export class ClassActionItem extends ActionItem {
  private _triggers: readonly Trigger[];
  private _handler: object;
  private _instance?: Methods;

  /** The handler is a class, or an object with the methods. */
  constructor(handler: object, triggers: readonly Trigger[]) {
    super();
    this._handler = handler;
    this._triggers = triggers;
  }

  /** Replaces the handler of all triggers. */
  override setHandler(handler: object): this {
    this._handler = handler;
    this._instance = undefined;
    return this;
  }

  override getTriggers(): readonly Trigger[] {
    return this._triggers;
  }

  override setTriggers(triggers: readonly Trigger[]): void {
    this._triggers = triggers;
  }

  /** Without a trigger it takes the first of the event's name. */
  override run(
    event: LogicalEvent,
    service: InteractionService,
    _id: string,
    trigger = this._triggers.find(({ name }) => name === event.name),
  ): unknown {
    return trigger?.method && this._methods()[trigger.method](event, service);
  }

  /** The copy has a handler instance of its own. */
  override clone(): ClassActionItem {
    return new ClassActionItem(this._handler, this._triggers);
  }

  override destroy(): void {
    super.destroy();
    this._triggers = [];
    this._instance = undefined;
  }

  private _methods(): Methods {
    const handler = this._handler;

    this._instance ??= typeof handler === 'function' ? Reflect.construct(handler, []) : handler;
    return this._instance!;
  }
}

export default ClassActionItem;
