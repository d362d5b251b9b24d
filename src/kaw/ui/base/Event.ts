/** What the listeners of an event provider receive. */
import assert from '../../base/assert.ts';
import { BaseObject } from './BaseObject.ts';
import { declareClass } from './declareClass.ts';
import type { EventProvider } from './EventProvider.ts';

// biome-ignore lint/suspicious/noExplicitAny: each event tells something else
export class Event<Parameters = Record<string, any>, Source = any> extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.base.Event');
  }

  declare sId: string;
  declare oSource: EventProvider;
  declare mParameters: Parameters;
  declare bCancelBubble: boolean;
  declare bPreventDefault: boolean;

  constructor(id: string, source: EventProvider, parameters?: Parameters) {
    super();
    this.init(id, source, parameters);
  }

  init(id: string, source: EventProvider, parameters?: Parameters): void {
    assert(typeof id === 'string', 'Event.init: sId must be a string');
    assert(
      BaseObject.isObjectA(source, 'kaw.ui.base.EventProvider'),
      'Event.init: oSource must be an EventProvider',
    );
    this.sId = id;
    this.oSource = source;
    this.mParameters = parameters || ({} as Parameters);
    this.bCancelBubble = false;
    this.bPreventDefault = false;
  }

  getId(): string {
    return this.sId;
  }

  /** The object that fired the event first, also while the event bubbles. */
  getSource(): Source {
    return this.oSource as Source;
  }

  getParameters(): Parameters {
    return this.mParameters;
  }

  getParameter<Name extends keyof Parameters>(name: Name): Parameters[Name] {
    return this.mParameters[name];
  }

  cancelBubble(): void {
    this.bCancelBubble = true;
  }

  /** Takes effect only where the event allows it. */
  preventDefault(): void {
    this.bPreventDefault = true;
  }
}
export default Event;
