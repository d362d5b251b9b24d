import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import EventDispatch from '../../framework/common/util/EventDispatch.ts';

/** Raises its event, and knows who listens. */
export interface Trigger {
  (...args: Parameters<Listener>): void;
  on(name: string, listener: Listener | null): void;
  /** Removes all listeners. */
  destroy(): void;
}

/** A name is "type" or "type.namespace". A name has one listener; null removes it. */
type Listen<Type extends string> = (
  name: Type | `${Type}.${string}`,
  listener: Listener | null | undefined,
) => Dispatcher<Type>;

/** Named events, with a member for each that raises it: `dispatcher.initialized(size)`. */
export type Dispatcher<Type extends string = string> = { [Name in Type]: Trigger } & {
  on: Listen<Type>;
};

/** A trigger that is copied from one dispatcher to another can be listened to at both. */
function createDispatcher<Type extends string>(...types: Type[]): Dispatcher<Type> {
  const triggers: Record<string, Trigger> = {};

  const on = (name: string, listener: Listener | null | undefined) => {
    const type = EventDispatch.typeOf(name);
    if (Object.hasOwn(triggers, type)) {
      triggers[type].on(name, listener ?? null);
    } else if (listener) {
      throw new Error(`createDispatcher: there is no event "${type}" to listen to`);
    }
    return triggers;
  };

  for (const type of types) {
    triggers[type] = createTrigger(type);
  }
  return Object.assign(triggers, { on }) as Dispatcher<Type>;
}

function createTrigger(type: string): Trigger {
  const channel = new EventDispatch(type);

  return Object.assign(
    (...args: unknown[]) => {
      channel.fire(type, ...args);
    },
    {
      on(name: string, listener: Listener | null) {
        channel.on(name, listener);
      },
      destroy: () => channel.destroy(),
    },
  );
}

export default createDispatcher;
