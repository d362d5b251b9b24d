import EventDispatch from '../../base/EventDispatch.ts';

/** The base of the parts of a chart that raise events of their own. */
export class Base {
  readonly __new_style__ = true;
  _eDispatch: EventDispatch | null = new EventDispatch();

  getDispatch(): EventDispatch | null {
    return this._eDispatch;
  }

  dispatch(): EventDispatch | null {
    return this._eDispatch;
  }

  _exposeMoreEvents(names: readonly string[]): this {
    this._eDispatch?.addEventTypes(names);
    return this;
  }

  destroy(): void {
    this._eDispatch?.destroy();
    this._eDispatch = null;
  }
}

export default Base;
