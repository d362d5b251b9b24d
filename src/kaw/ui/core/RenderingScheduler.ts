/**
 * Collects the UI areas that have something to render and renders them together, on a zero-delay
 * timer. So everything that one event or one model update changes reaches the document at once.
 */
import Log, { type Logger } from '../../base/Log.ts';
import attempt from '../../base/util/attempt.ts';
import Interaction from '../performance/trace/Interaction.ts';

/** What the scheduler knows of a UI area. */
export interface Renderable {
  /** Renders what was recorded. */
  rerender(): void;
}

export type PrerenderingTask = () => void;

const COMPONENT = 'kaw.ui.core.RenderingScheduler';

let areas = new Set<Renderable>();
let tasks: PrerenderingTask[] = [];
let lastTasks: (() => void)[] = [];
let timer: number | undefined;
let isSuspended = false;
let endInteractionStep: (() => void) | undefined;

const RenderingScheduler = {
  invalidateUIArea(area: Renderable): void {
    areas.add(area);
    schedule();
  },

  /** The task runs once, before the next rendering. */
  addPrerenderingTask(task: PrerenderingTask): void {
    tasks.push(task);
    schedule();
  },

  /** The task runs once, when the document has followed all that has changed by now. */
  addPostrenderingTask(task: () => void): void {
    lastTasks.push(task);
    schedule();
  },

  /** For whoever can't wait until the timer has its turn, which comes after all keys that the user has pressed. */
  renderNow(): void {
    if (timer !== undefined) {
      run();
    }
  },

  /** Nothing is rendered until `resume` is called. */
  suspend(): void {
    isSuspended = true;
    cancelTimer();
  },

  resume(reason?: string): void {
    RenderingScheduler.getLogger().debug(`resume rendering${reason ? ` ${reason}` : ''}`);
    isSuspended = false;
    if (areas.size > 0 || tasks.length > 0) {
      schedule();
    }
  },

  /** Counts the time until the end of the next rendering as part of the current interaction. */
  notifyInteractionStep(): void {
    endInteractionStep ??= Interaction.notifyAsyncStep();
  },

  getLogger(): Logger {
    return Log.getLogger(COMPONENT);
  },
};

function schedule(): void {
  if (timer === undefined && !isSuspended) {
    RenderingScheduler.notifyInteractionStep();
    timer = window.setTimeout(run, 0);
  }
}

function cancelTimer(): void {
  clearTimeout(timer);
  timer = undefined;
}

function run(): void {
  const dueTasks = tasks;
  tasks = [];
  for (const task of dueTasks) {
    attempt(task, 'A task before rendering failed', COMPONENT);
  }

  // What the tasks have changed is rendered with the rest.
  cancelTimer();
  if (isSuspended) {
    return;
  }
  const dueAreas = areas;
  areas = new Set();
  for (const area of dueAreas) {
    attempt(() => area.rerender(), 'Rendering failed', COMPONENT);
  }

  const doneTasks = lastTasks;
  lastTasks = [];
  for (const task of doneTasks) {
    attempt(task, 'A task after rendering failed', COMPONENT);
  }

  if (timer === undefined) {
    endInteractionStep?.();
    endInteractionStep = undefined;
  }
}

export default RenderingScheduler;
