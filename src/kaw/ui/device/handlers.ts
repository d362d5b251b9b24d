/** Registry of those who want to know when something about the device changes. */

// biome-ignore lint/suspicious/noExplicitAny: each change tells something else
type Handler = (info: any) => void;

interface Entry {
  fFunction: Handler;
  /** The object that the handler is called on. */
  oListener?: object | null;
}

const registry = new Map<string, Entry[]>();

const handlers = {
  attach(event: string, handler: Handler, listener?: object | null): void {
    registry.set(event, [
      ...(registry.get(event) ?? []),
      { fFunction: handler, oListener: listener },
    ]);
  },

  /** Removes the first entry with this handler and this listener. */
  detach(event: string, handler: Handler, listener?: object | null): void {
    const entries = registry.get(event) ?? [];
    const index = entries.findIndex(
      ({ fFunction, oListener }) =>
        fFunction === handler && (oListener ?? null) === (listener ?? null),
    );

    if (index >= 0 && entries.length === 1) {
      registry.delete(event);
    } else if (index >= 0) {
      registry.set(
        event,
        entries.filter((_entry, at) => at !== index),
      );
    }
  },

  detachAll(event: string): void {
    registry.delete(event);
  },

  call(event: string, info: object): void {
    for (const { fFunction, oListener } of registry.get(event) ?? []) {
      fFunction.call(oListener ?? window, info);
    }
  },
};

export default handlers;
