import { collectGarbage } from './heap.ts';
import type { Holdings, WatchedApp } from './WatchedApp.ts';

export interface Outcome {
  number: number;
  /** What was damaged, and how. */
  description: string;
  /** Counts by their names, which are summed up. */
  figures: Record<string, number>;
  faults: string[];
  /** In milliseconds. */
  duration: number;
}

/** Watches one case in a runtime that goes on behind it: nothing may escape, stay, or change for others. */
export class CaseWatch {
  readonly #app: WatchedApp;
  readonly #start = performance.now();
  readonly #before: Holdings;
  readonly #faults: string[] = [];

  constructor(app: WatchedApp) {
    app.forget();
    this.#app = app;
    this.#before = app.countHoldings();
  }

  demand(isMet: unknown, fault: string): void {
    if (!isMet) {
      this.#faults.push(fault);
    }
  }

  /** To be called when all that the case has made has been ended. */
  async expectNothingLeft(): Promise<void> {
    const grown = () =>
      Object.entries(this.#app.countHoldings())
        .map(([name, count]) => ({ name, count: count - this.#before[name] }))
        .filter(({ count }) => count > 0);

    if (!(await this.#app.waitUntil(() => grown().length === 0))) {
      await collectGarbage();
      this.#faults.push(...grown().map(({ name, count }) => `left behind: ${count} ${name}`));
    }
    this.demand(!this.#app.isPolluted(), 'a prototype has been written to');
  }

  get result(): Pick<Outcome, 'faults' | 'duration'> {
    return {
      faults: [...this.#app.getEscapes(), ...this.#faults],
      duration: performance.now() - this.#start,
    };
  }
}
