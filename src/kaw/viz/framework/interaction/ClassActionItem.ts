import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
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
  private _handler: object;
  private _instance?: Methods;

  /** The handler is a class, or an object with the methods. */
  constructor(handler: object, triggers: readonly Trigger[]) {
    super();
    this._handler = handler;
    this._triggers = triggers.map((trigger) => ({ ...trigger }));
  }

  /** Replaces the handler of all triggers. */
  override setHandler(handler: object): this {
    this._handler = handler;
    this._instance = undefined;
    return this;
  }

  /** Without a trigger it takes the first of the event's name. */
  override run(
    event: LogicalEvent,
    service: InteractionService,
    _id: string,
    trigger = this._triggers.find(({ name }) => name === event.name),
  ): unknown {
    this._instance ??= instanceOf(this._handler);
    return trigger?.method && this._instance[trigger.method](event, service);
  }

  /** The copy has a handler instance of its own. */
  override clone(): ClassActionItem {
    return new ClassActionItem(this._handler, this._triggers);
  }

  override destroy(): void {
    super.destroy();
    this._instance = undefined;
  }
}

/** What a handler keeps between events is one chart's, so a record of methods is copied too. */
function instanceOf(handler: object): Methods {
  if (typeof handler === 'function') {
    return Reflect.construct(handler, []);
  }
  return (isPlainObject(handler) ? ObjectUtils.extend(true, {}, handler) : handler) as Methods;
}

export default ClassActionItem;
