/**
 * Work that waits until the present task has ended, and that is done before the next rendering: what many
 * bindings ask for at once leaves as one batch. If nothing is to be rendered, two turns later is soon enough.
 */
import attempt from '../../../../../base/util/attempt.ts';
import RenderingScheduler, { type PrerenderingTask } from '../../../../core/RenderingScheduler.ts';

export class PrerenderingTasks {
  /** Null while nothing waits. */
  aPrerenderingTasks: PrerenderingTask[] | null = null;
  private readonly component: string;

  constructor(component: string) {
    this.component = component;
  }

  add(task: PrerenderingTask, isFirst?: boolean): void {
    this.aPrerenderingTasks ??= this.begin();
    if (isFirst) {
      this.aPrerenderingTasks.unshift(task);
    } else {
      this.aPrerenderingTasks.push(task);
    }
  }

  private begin(): PrerenderingTask[] {
    const tasks: PrerenderingTask[] = [];
    const run = () => {
      clearTimeout(timer);
      // tasks may add others
      for (let task = tasks.shift(); task; task = tasks.shift()) {
        attempt(task, 'A task before rendering failed', this.component);
      }
      if (this.aPrerenderingTasks === tasks) {
        this.aPrerenderingTasks = null;
      }
    };

    let timer = setTimeout(() => {
      timer = setTimeout(run);
    });
    RenderingScheduler.addPrerenderingTask(run);
    return tasks;
  }
}
export default PrerenderingTasks;
