/*
 * Stands in for a control bound to a list: it hears the binding's events, and answers each refresh
 * or change by asking for its window again. `show` moves the window, which later events then
 * reuse, so `contexts` is as new as the last of these calls. A test reads `ids` and `takeEvents()`
 * between its steps.
 */
import type { ContextList } from '../../src/kaw/ui/model/ListBinding.ts';
import type { ODataListBinding } from '../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';

const EVENTS = ['refresh', 'change', 'dataRequested', 'dataReceived'];

/** A control that shows a window of a V4 list, and notes what it hears. */
export class ListViewer {
  contexts: ContextList = [];
  prefetchLength = 0;
  private readonly binding: ODataListBinding;
  private readonly events: string[] = [];
  private window: [start: number, length?: number];

  constructor(binding: ODataListBinding, length?: number) {
    this.binding = binding;
    this.window = [0, length];
    for (const name of EVENTS) {
      binding.attachEvent(name, (event) => {
        const { detailedReason, reason, error } = event.getParameters() as Record<string, any>;
        this.events.push([name, detailedReason ?? reason ?? error].filter(Boolean).join(' '));
        if (name === 'refresh' || name === 'change') {
          this.show(...this.window);
        }
      });
    }
    // Comes after the listeners, so that events fired from here on are noted.
    binding.initialize();
  }

  show(start: number, length?: number): void {
    this.window = [start, length];
    this.contexts = this.binding.getContexts(start, length, this.prefetchLength);
  }

  /** What was heard since the last call. */
  takeEvents(): string[] {
    return this.events.splice(0);
  }

  get ids(): string[] {
    return this.contexts.map((context) => context.getProperty('ID'));
  }
}
