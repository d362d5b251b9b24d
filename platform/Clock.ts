import { performance } from 'node:perf_hooks';
import { clearTimeout, setImmediate, setTimeout } from 'node:timers';

interface Timer {
  due: number;
  /** Milliseconds between two firings; absent for a timer that fires once. */
  period?: number;
  fire: () => void;
  native?: NodeJS.Timeout;
}

/** No test needs so many; a timer that starts itself anew without delay never ends. */
const maxFirings = 10_000;

const realNow = () => performance.timeOrigin + performance.now();

/**
 * The native timer service. Time is the machine's, or stands still and moves by `advance` only.
 */
export class Clock {
  readonly isControlled: boolean;
  /** How many timers have fired. */
  firings = 0;
  private time: number;
  private readonly timers = new Set<Timer>();
  private readonly running = new Set<Promise<unknown>>();

  constructor({ isControlled = false, now = Date.now() } = {}) {
    this.isControlled = isControlled;
    this.time = now;
  }

  /** Milliseconds since 1970. */
  now(): number {
    return this.isControlled ? this.time : realNow();
  }

  /** How many timers are waiting to fire. */
  get timerCount(): number {
    return this.timers.size;
  }

  /** Starts a timer and answers what stops it. It never fires before this call has returned. */
  start(delay: number, isOneShot: boolean, fire: () => void): () => void {
    const timer: Timer = { due: this.now() + delay, fire };
    if (!isOneShot) {
      timer.period = Math.max(delay, 1);
    }
    this.timers.add(timer);
    this.arm(timer);
    return () => this.stop(timer);
  }

  /** Lets a request or another piece of outside work be waited for by `flush`. */
  track<T>(work: Promise<T>): Promise<T> {
    const settled: Promise<unknown> = work.then(
      () => this.running.delete(settled),
      () => this.running.delete(settled),
    );
    this.running.add(settled);
    return work;
  }

  /** Runs all due timers, promise jobs and requests until nothing is left. */
  async flush(): Promise<void> {
    for (let firings = 0; firings < maxFirings; firings++) {
      await promiseJobs();
      while (this.running.size > 0) {
        await Promise.race(this.running);
        await promiseJobs();
      }

      const timer = this.next();
      if (!timer || timer.due > this.now()) {
        return;
      }
      this.fire(timer);
    }
    throw new Error('Clock.flush: timers without delay keep starting new ones');
  }

  /** Lets time go by, and runs what falls due at its own time. */
  async advance(ms: number): Promise<void> {
    if (!this.isControlled) {
      await new Promise((resolve) => setTimeout(resolve, ms));
      return this.flush();
    }

    const end = this.time + ms;
    await this.flush();
    for (let timer = this.next(); timer && timer.due <= end; timer = this.next()) {
      this.time = timer.due;
      await this.flush();
    }
    this.time = end;
  }

  close(): void {
    for (const timer of this.timers) {
      this.stop(timer);
    }
  }

  private next(): Timer | undefined {
    let first: Timer | undefined;
    for (const timer of this.timers) {
      if (!first || timer.due < first.due) {
        first = timer;
      }
    }
    return first;
  }

  private fire(timer: Timer): void {
    this.stop(timer);
    if (timer.period) {
      timer.due = Math.max(timer.due + timer.period, this.now());
      this.timers.add(timer);
      this.arm(timer);
    }
    this.firings++;
    timer.fire();
  }

  private arm(timer: Timer): void {
    if (!this.isControlled) {
      timer.native = setTimeout(() => this.fire(timer), timer.due - this.now());
    }
  }

  private stop(timer: Timer): void {
    this.timers.delete(timer);
    clearTimeout(timer.native);
  }
}

/** Ends when no promise job is left. */
function promiseJobs(): Promise<void> {
  return new Promise((resolve) => setImmediate(resolve));
}
