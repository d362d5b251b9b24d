import type { AggregationBindingInfo } from '../../../../../ui/base/bindingRecords.ts';
import type { Control } from '../../../../../ui/core/Control.ts';

/**
 * The bound lists of a graph whose entries have been asked for and are not there yet. Each may come by
 * a request of its own, so that lines are there before their nodes.
 */
export class AwaitedLists {
  readonly #graph: Control;
  readonly #onArrival: () => void;
  readonly #names = new Set<string>();

  constructor(graph: Control, onArrival: () => void) {
    this.#graph = graph;
    this.#onArrival = onArrival;
  }

  hasAny(): boolean {
    return [...this.#names].some((name) => this.#graph.isBound(name));
  }

  /** Makes the binding and listens to it. */
  listenTo(name: string, info: AggregationBindingInfo, bind: () => void): void {
    const { events } = info;
    this.#names.delete(name);
    // a binding may ask for its data while it is made, so this handler has to go in with the caller's
    info.events = {
      ...events,
      dataRequested: (event) => {
        this.#names.add(name);
        events?.dataRequested?.call(info.binding, event);
      },
    };
    try {
      bind();
    } finally {
      info.events = events;
    }
    info.binding?.attachDataReceived(() => {
      this.#names.delete(name);
      this.#onArrival();
    });
  }
}
export default AwaitedLists;
