/**
 * The event that an `Eventing` hands to its listeners. Each parameter is also a read-only member of
 * the event, so all listeners see the same values.
 */

const PARAMETERS = Symbol('parameters');

// biome-ignore lint/suspicious/noExplicitAny: each event tells something else
export type EventParameters = Record<string, any>;

/** An event as its listeners see it: with its parameters as members. */
export type EventWith<P extends object> = Event & Readonly<P>;

export class Event {
  declare readonly type: string;
  declare readonly [PARAMETERS]: EventParameters;

  constructor(type: string, parameters: EventParameters = {}) {
    const own: EventParameters = {};

    for (const name in parameters) {
      own[name] = parameters[name];
      Object.defineProperty(this, name, { value: parameters[name], enumerable: true });
    }
    Object.defineProperty(this, PARAMETERS, { value: own });
    Object.defineProperty(this, 'type', { value: type, enumerable: true });
  }

  /** A copy of the parameters that the caller may change. */
  static getParameters<P extends object = EventParameters>(event: Event): P {
    return { ...event[PARAMETERS] } as P;
  }
}

export default Event;
