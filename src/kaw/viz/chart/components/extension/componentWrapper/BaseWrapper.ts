import type { Listener } from '../../../../framework/common/util/EventDispatch.ts';
import type PropertyManager from '../../../../framework/property/PropertyManager.ts';
import type BaseComponent from '../../BaseComponent.ts';

/** Takes the listeners of an extension chart to the component that fires their event. */
export interface EventSource {
  addEventListener(type: string, handler: Listener, scope?: unknown, extra?: unknown): void;
  removeEventListener(type: string, handler: Listener, scope?: unknown): void;
}

/** All that an extension chart may do with one of the engine's components. */
export abstract class BaseWrapper {
  /** The name by which the chart has asked for the component. */
  abstract readonly name: string;
  protected readonly _component: BaseComponent;
  private readonly _source: EventSource;
  private readonly _properties: PropertyManager;

  constructor(component: BaseComponent, source: EventSource, properties = component._properties) {
    this._component = component;
    this._source = source;
    this._properties = properties;
  }

  /** Reads all of the component's properties or one; with a value or a record it writes them. */
  properties<T = unknown>(path?: string): T;
  properties(path: string, value: unknown): void;
  properties(values: object): void;
  properties(first?: string | object, ...rest: unknown[]): unknown {
    if (typeof first === 'object') {
      return this._properties.set(first);
    }
    return first !== undefined && rest.length > 0
      ? this._properties.set(first, rest[0])
      : this._properties.get(first);
  }

  setData(data: unknown): void {
    this._component.setData(data);
  }

  supportedEvent(): string[] {
    return [];
  }

  /** An event that the component does not support is ignored. */
  addEventListener(type: string, handler: Listener, scope?: unknown, extra?: unknown): void {
    if (this.supportedEvent().includes(type)) {
      this._source.addEventListener(type, handler, scope, extra);
    }
  }

  removeEventListener(type: string, handler: Listener, scope?: unknown): void {
    this._source.removeEventListener(type, handler, scope);
  }
}

export default BaseWrapper;
