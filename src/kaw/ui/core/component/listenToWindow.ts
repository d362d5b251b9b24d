/*
 * Attaches listeners to the window for those of three hooks that the component has at the time of
 * the call, and collects for each a function that removes it again. The returned function runs
 * these, so the caller has to keep it and call it when the component ends.
 */
import type { Component } from '../Component.ts';

/** Lets a component hear the events of the window that it has hooks for. Answers what ends that. */
function listenToWindow(component: Component): () => void {
  const { onWindowError, onWindowBeforeUnload, onWindowUnload } = component;
  const stops: (() => void)[] = [];
  const listen = <Fired extends Event>(type: string, listener: (event: Fired) => unknown) => {
    window.addEventListener(type, listener as EventListener);
    stops.push(() => window.removeEventListener(type, listener as EventListener));
  };

  if (onWindowError) {
    listen<ErrorEvent>('error', ({ message, filename, lineno }) =>
      onWindowError.call(component, message, filename, lineno),
    );
  }
  if (onWindowBeforeUnload) {
    listen<BeforeUnloadEvent>('beforeunload', (event) => {
      const question = onWindowBeforeUnload.call(component, event);
      if (typeof question !== 'string') {
        return undefined;
      }
      event.returnValue = question;
      event.preventDefault();
      return question;
    });
  }
  if (onWindowUnload) {
    listen('unload', (event) => onWindowUnload.call(component, event));
  }
  return () => {
    // Taking the entries out makes a second call do nothing.
    for (const stop of stops.splice(0)) {
      stop();
    }
  };
}

export default listenToWindow;
