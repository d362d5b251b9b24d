/**
 * Names of the window that stay Node's own in a shared realm: jsdom and the test runner build on
 * them, and they do the same.
 */
const keptNames = new Set(['atob', 'btoa', 'console', 'crypto', 'TextDecoder', 'TextEncoder']);

/**
 * Makes Node's global object double as the window: it gets the window's members and stands for it
 * in events and in the document. Answers what puts the former members back.
 */
export function publishWindow(window: any, globals: Record<string, unknown>): () => void {
  const scope = globalThis as any;
  const former = new Map<PropertyKey, PropertyDescriptor | undefined>();

  function publish(name: PropertyKey, descriptor: PropertyDescriptor): void {
    if (!former.has(name)) {
      former.set(name, Object.getOwnPropertyDescriptor(scope, name));
    }
    Object.defineProperty(scope, name, { ...descriptor, configurable: true });
  }

  for (const name of Reflect.ownKeys(window)) {
    if (isPublished(name) && !Object.is(window[name], scope[name])) {
      publish(name, Object.getOwnPropertyDescriptor(window, name)!);
    }
  }
  for (const name of ['addEventListener', 'removeEventListener', 'dispatchEvent']) {
    publish(name, { value: window[name], writable: true });
  }
  for (const name of ['window', 'self', 'top', 'parent', 'frames', '_globalProxy']) {
    publish(name, { value: scope, writable: true });
  }
  for (const [name, value] of Object.entries(globals)) {
    publish(name, { value, writable: true, enumerable: true });
  }
  window._globalProxy = scope;
  Object.defineProperty(window.document, 'defaultView', { configurable: true, get: () => scope });

  return () => {
    for (const [name, descriptor] of former) {
      delete scope[name];
      if (descriptor) {
        Object.defineProperty(scope, name, descriptor);
      }
    }
  };
}

function isPublished(name: PropertyKey): boolean {
  return (
    typeof name === 'symbol' ||
    !(name.toString().startsWith('_') || keptNames.has(`${String(name)}`))
  );
}
