/**
 * Has a graph laid out. Runs may overlap, since layouts may work aside: a newer one calls the older ones off,
 * and the graph is drawn once, when none is left.
 */
import Log from '../../../../../base/Log.ts';
import type { LayoutAlgorithm } from '../layout/LayoutAlgorithm.ts';
import type { LayoutTask } from '../layout/LayoutTask.ts';

interface Outcomes {
  succeed(): void;
  /** The reason is what the layout gives: a text, or the record of an engine. */
  fail(reason: unknown): void;
}

export class LayoutRuns {
  readonly #outcomes: Outcomes;
  #running = 0;
  #latest: LayoutTask | undefined;
  /** Of the latest run. */
  #outcome: (() => void) | undefined;

  constructor(outcomes: Outcomes) {
    this.#outcomes = outcomes;
  }

  start(algorithm: LayoutAlgorithm): LayoutTask {
    this.callOff();
    const task = algorithm.layout();
    this.#latest = task;
    this.#running += 1;
    return task
      .then(
        () => this.#end(task, () => this.#outcomes.succeed()),
        (reason) => this.#end(task, () => this.#outcomes.fail(reason)),
      )
      .catch((error) => Log.error('A graph can not be drawn', error, task.getMetadata().getName()));
  }

  /** Nothing comes of what has been started any more. */
  callOff(): void {
    this.#latest?.terminate();
    this.#latest = this.#outcome = undefined;
  }

  #end(task: LayoutTask, outcome: () => void): void {
    this.#running -= 1;
    if (task === this.#latest) {
      this.#latest = undefined;
      this.#outcome = outcome;
    }
    if (this.#running === 0) {
      const run = this.#outcome;
      this.#outcome = undefined;
      run?.();
    }
  }
}
export default LayoutRuns;
