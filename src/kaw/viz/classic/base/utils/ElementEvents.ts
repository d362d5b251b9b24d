export type Handler = (this: EventTarget, event: Event) => unknown;

/** The handlers of one element. It listens once to each type that has some. */
export class ElementEvents {
  private readonly _element: EventTarget;
  private readonly _handlers = new Map<string, readonly Handler[]>();

  constructor(element: EventTarget) {
    this._element = element;
  }

  add(type: string, handler: Handler): void {
    if (!this._handlers.has(type)) {
      this._element.addEventListener(type, this._dispatch);
    }
    this._handlers.set(type, [...(this._handlers.get(type) ?? []), handler]);
  }

  /** Removes the first registration of the handler, or all of the type, or all. */
  remove(type?: string, handler?: Handler): void {
    for (const name of type === undefined ? [...this._handlers.keys()] : [type]) {
      const present = this._handlers.get(name) ?? [];
      const first = handler ? present.indexOf(handler) : -1;
      const rest = handler ? present.filter((_, index) => index !== first) : [];

      if (rest.length > 0) {
        this._handlers.set(name, rest);
      } else {
        this._handlers.delete(name);
        this._element.removeEventListener(name, this._dispatch);
      }
    }
  }

  private readonly _dispatch = (event: Event): void => {
    for (const handler of this._handlers.get(event.type) ?? []) {
      if (handler.call(this._element, event) === false) {
        event.preventDefault();
        event.stopPropagation();
      }
    }
  };
}

export default ElementEvents;
