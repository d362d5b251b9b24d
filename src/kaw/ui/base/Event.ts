/** What the listeners of an event provider receive. */
import assert from '../../base/assert.ts';
import { BaseObject } from './BaseObject.ts';
import { declareClass } from './declareClass.ts';
import type { EventProvider } from './EventProvider.ts';

export class Event extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.base.Event');
  }

  declare sId: string;
  declare oSource: EventProvider;
  declare mParameters: Record<string, any>;
  declare bCancelBubble: boolean;
  declare bPreventDefault: boolean;

  constructor(id: string, source: EventProvider, parameters?: Record<string, any>) {
    super();
    this.init(id, source, parameters);
  }

  init(id: string, source: EventProvider, parameters?: Record<string, any>): void {
    assert(typeof id === 'string', 'Event.init: sId must be a string');
    assert(
      BaseObject.isObjectA(source, 'kaw.ui.base.EventProvider'),
      'Event.init: oSource must be an EventProvider',
    );
    this.sId = id;
    this.oSource = source;
    this.mParameters = parameters || {};
    this.bCancelBubble = false;
    this.bPreventDefault = false;
  }

  getId(): string {
    return this.sId;
  }

  /** The object that fired the event first, also while the event bubbles. */
  getSource<T extends EventProvider = any>(): T {
    return this.oSource as T;
  }

  getParameters(): Record<string, any> {
    return this.mParameters;
  }

  getParameter(name: string): any {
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
