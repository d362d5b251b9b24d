/*
 * Keeps at most one pending interaction and moves it to the finished list when it ends. Starting a
 * new one ends the one before. Step, event and busy notifications lead to endWhenIdle, which
 * extends the pending record to the present and schedules its end once the count of open steps is
 * 0 and no control is busy. Internal calls go through _InteractionImpl rather than "this", so the
 * operations also work when copied to another object.
 */
import FESRHelper from './FESRHelper.ts';
import Interaction, {
  type InteractionImplementation,
  type InteractionRecord,
} from './Interaction.ts';

/**
 * Measures user interactions. One begins with an event of the user and ends when the work that the
 * event caused is done: when no asynchronous step is open and no busy indicator is shown.
 */

let isActive = false;
let finished: InteractionRecord[] = [];
let pending: InteractionRecord | undefined;
let openSteps = 0;
let endTimer: ReturnType<typeof setTimeout> | undefined;

/** When each of the busy controls became busy. */
const busySince = new Map<object, number>();

const _InteractionImpl: InteractionImplementation = {
  getAll(finalize) {
    if (finalize) {
      _InteractionImpl.end();
    }
    // This is the live list, which later interactions are added to; clear() puts a new array in
    // its place and leaves this one as it is.
    return finished;
  },

  filter: (predicate) => finished.filter(predicate),
  getPending: () => pending,

  clear() {
    finished = [];
  },

  start(event = 'startup', element) {
    _InteractionImpl.end();
    if (!isActive) {
      return;
    }
    const now = performance.now();
    pending = {
      event,
      trigger: element?.getId() ?? '',
      stepName: FESRHelper.getSemanticStepname(element, event),
      start: now,
      end: now,
      duration: 0,
      busyDuration: 0,
      requests: 0,
      navigation: false,
    };
    Interaction.onInteractionStarted?.(pending);
  },

  end() {
    clearTimeout(endTimer);
    if (!pending) {
      return;
    }
    const interaction = pending;
    // Cleared before the listener runs, so that a call of end() from there finds nothing to finish
    // twice.
    pending = undefined;
    // Counts up to the last recorded activity, not to this call: a start at 100 and an end at 250
    // give 150, however late the next interaction closes it.
    interaction.duration = interaction.end - interaction.start;
    interaction.requests = countRequests(interaction);
    finished.push(interaction);
    Interaction.onInteractionFinished?.(interaction);
  },

  notifyNavigation() {
    if (pending) {
      pending.navigation = true;
    }
  },

  notifyShowBusyIndicator(control) {
    if (isActive) {
      busySince.set(control, performance.now());
    }
  },

  notifyHideBusyIndicator(control) {
    const start = busySince.get(control);
    if (start !== undefined) {
      // Must go before endWhenIdle, which would otherwise still find this control busy.
      busySince.delete(control);
      _InteractionImpl.addBusyDuration(performance.now() - start);
      endWhenIdle();
    }
  },

  notifyStepStart: (event, element) => _InteractionImpl.start(event, element),
  notifyStepEnd: endWhenIdle,

  notifyAsyncStep() {
    _InteractionImpl.notifyAsyncStepStart();
    let isOpen = true;

    return () => {
      // Calling the answered function again has no effect, so one step can't close another's.
      if (isOpen) {
        isOpen = false;
        _InteractionImpl.notifyAsyncStepEnd();
      }
    };
  },

  notifyAsyncStepStart() {
    openSteps += 1;
  },

  notifyAsyncStepEnd() {
    // A step may report its end after _setActive(false) has reset the count; the floor keeps it
    // from going below 0.
    openSteps = Math.max(0, openSteps - 1);
    endWhenIdle();
  },

  notifyEventStart: ({ type, srcControl }) => _InteractionImpl.start(type, srcControl),
  notifyEventEnd: endWhenIdle,
  notifyScrollEvent: endWhenIdle,

  setStepComponent(component) {
    if (pending) {
      pending.component = component;
    }
  },

  addBusyDuration(milliseconds) {
    if (pending) {
      pending.busyDuration += milliseconds;
    }
  },

  _setActive(active) {
    if (!active) {
      _InteractionImpl.end();
      busySince.clear();
      openSteps = 0;
    }
    isActive = active;
  },

  _setFESR() {},
};

/** The interaction has lasted until now; it is over unless the next task goes on with it. */
function endWhenIdle(): void {
  if (!pending) {
    return;
  }
  pending.end = performance.now();
  clearTimeout(endTimer);
  if (openSteps === 0 && busySince.size === 0) {
    endTimer = setTimeout(() => {
      // Checked again, since a step or busy indicator may have begun after the timer was set.
      if (openSteps === 0 && busySince.size === 0) {
        _InteractionImpl.end();
      }
    }, 0);
  }
}

function countRequests({ start, end }: InteractionRecord): number {
  const requests = performance.getEntriesByType?.('resource') ?? [];
  // Counts by when a request started, so one still loading at the end is included if the timeline
  // already lists it.
  return requests.filter(({ startTime }) => startTime >= start && startTime <= end).length;
}

export default _InteractionImpl;
