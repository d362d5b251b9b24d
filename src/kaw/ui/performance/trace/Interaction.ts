import requireModule from '../../../base/util/requireModule.ts';
import type { Element } from '../../core/Element.ts';

/**
 * Where the framework reports the steps of user interactions. The operations do nothing until
 * tracing is switched on; then the module that measures replaces them on this very object.
 */

/** One measured interaction. Times are in milliseconds since the page was opened. */
export interface InteractionRecord {
  /** What the user did, and the id of the control that it was done to. */
  event: string;
  trigger: string;
  /** The name that the control's author gave to this step. */
  stepName?: string;
  /** The component that the control belongs to, if it is known. */
  component?: string;
  start: number;
  end: number;
  duration: number;
  /** How long busy indicators were shown. */
  busyDuration: number;
  /** How many requests were sent. */
  requests: number;
  /** Whether the user went to another page. */
  navigation: boolean;
}

/** The operations that do the measuring. */
export interface InteractionOperations {
  /** The finished interactions; with the flag, the pending one is ended first. */
  getAll(finalize?: boolean): InteractionRecord[];
  filter(predicate: (interaction: InteractionRecord) => boolean): InteractionRecord[];
  getPending(): InteractionRecord | undefined;
  clear(): void;
  start(event?: string, element?: Element | null): void;
  end(): void;

  notifyNavigation(): void;
  notifyShowBusyIndicator(control: object): void;
  notifyHideBusyIndicator(control: object): void;
  notifyStepStart(event?: string, element?: Element | null): void;
  notifyStepEnd(): void;
  /** The interaction lasts at least until the answered function is called. */
  notifyAsyncStep(step?: string): () => void;
  notifyAsyncStepStart(): void;
  notifyAsyncStepEnd(): void;
  notifyEventStart(event: { type: string; srcControl?: Element | null }): void;
  notifyScrollEvent(event: object): void;
  notifyEventEnd(event?: object): void;
  setStepComponent(component?: string): void;
  addBusyDuration(milliseconds: number): void;
}

export interface InteractionImplementation extends InteractionOperations {
  _setActive(active: boolean): void;
  _setFESR(trace: object): void;
}

interface InteractionTrace extends InteractionOperations {
  onInteractionStarted: ((interaction: InteractionRecord) => void) | null;
  onInteractionFinished: ((interaction: InteractionRecord) => void) | null;
  getActive(): boolean;
  /** Fulfilled when the operations that measure are there. */
  setActive(active: boolean): Promise<void>;
  setFESR(trace: object): void;
}

let active = false;
let implementation: InteractionImplementation | undefined;

const doNothing = () => {};

const Interaction: InteractionTrace = {
  onInteractionStarted: null,
  onInteractionFinished: null,

  getActive: () => active,

  async setActive(isActive) {
    active = isActive;
    if (active && !implementation) {
      implementation = await loadImplementation();
      Object.assign(Interaction, implementation);
    }
    implementation?._setActive(active);
  },

  setFESR(trace) {
    implementation?._setFESR(trace);
  },

  getAll: () => [],
  filter: () => [],
  getPending: () => undefined,
  clear: doNothing,
  start: doNothing,
  end: doNothing,
  notifyNavigation: doNothing,
  notifyShowBusyIndicator: doNothing,
  notifyHideBusyIndicator: doNothing,
  notifyStepStart: doNothing,
  notifyStepEnd: doNothing,
  notifyAsyncStep: () => doNothing,
  notifyAsyncStepStart: doNothing,
  notifyAsyncStepEnd: doNothing,
  notifyEventStart: doNothing,
  notifyScrollEvent: doNothing,
  notifyEventEnd: doNothing,
  setStepComponent: doNothing,
  addBusyDuration: doNothing,
};

function loadImplementation(): Promise<InteractionImplementation> {
  return requireModule('kaw/ui/performance/trace/_InteractionImpl');
}

export default Interaction;
