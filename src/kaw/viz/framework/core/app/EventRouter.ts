import type { EventDispatch, Listener } from '../../common/util/EventDispatch.ts';
import type EventDispatcher from '../../event/EventDispatcher.ts';
import type { View, ViewPart } from '../seams.ts';

/** Takes the listeners of a chart's user to the part of the chart that fires their event. */
export class EventRouter {
  private readonly _view: View;
  private readonly _bus?: EventDispatcher;
  /** The dispatchers of parts on which a name has been registered. */
  private readonly _attached = new Map<string, EventDispatch[]>();
  private readonly _timers = new Set<ReturnType<typeof setTimeout>>();

  /** The bus, which takes any name, is given for a chart that has an interaction. */
  constructor(view: View, bus?: EventDispatcher) {
    this._view = view;
    this._bus = bus;
  }

  on(name: string, listener: Listener): void {
    const view = this._view;
    const plot = view.getChild?.('plot')?.module;
    const first = [view._customerDispatch, plot?.getDispatch?.(), view.getDispatch()].find(
      (dispatch) => dispatch?.has(name),
    );

    this.off(name);
    if (!first && this._bus) {
      this._bus.on(name, listener);
      return;
    }

    const dispatchers = first ? [first] : dispatchersBelow(view, name);
    this._attached.set(name, dispatchers);
    for (const dispatch of dispatchers) {
      dispatch.on(name, listener);
    }
  }

  off(name: string): void {
    for (const dispatch of this._attached.get(name) ?? []) {
      dispatch.on(name, null);
    }
    this._attached.delete(name);
    this._bus?.off(name);
  }

  /** A listener that calls the given one on a later turn, unless the chart has ended by then. */
  deferred(listener: Listener): Listener {
    return (...args) => {
      const timer = setTimeout(() => {
        this._timers.delete(timer);
        listener(...args);
      });
      this._timers.add(timer);
    };
  }

  destroy(): void {
    for (const timer of this._timers) {
      clearTimeout(timer);
    }
    this._attached.clear();
  }
}

/** On each branch, the topmost part that knows the event. */
function dispatchersBelow(part: ViewPart, name: string): EventDispatch[] {
  return [...(part._children?.values() ?? [])].flatMap(({ module }) => {
    const dispatch = module.getDispatch?.();
    if (!dispatch) {
      return [];
    }
    return dispatch.has(name) ? dispatch : dispatchersBelow(module, name);
  });
}

export default EventRouter;
