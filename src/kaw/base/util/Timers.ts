/** The timers of one owner, so that all of them end with it. */
export class Timers {
  /** Thousands of fields have timers that they never start. */
  _pending: Map<string | symbol, ReturnType<typeof setTimeout>> | undefined;

  start(action: () => void, delay = 0): void {
    this.restart(Symbol(), action, delay);
  }

  /** Takes the place of a pending timer of the same name. */
  restart(name: string | symbol, action: () => void, delay = 0): void {
    this.stop(name);
    const run = () => {
      this._pending?.delete(name);
      action();
    };
    this._pending ??= new Map();
    this._pending.set(name, setTimeout(run, delay));
  }

  isPending(name: string): boolean {
    return !!this._pending?.has(name);
  }

  /** Answers whether the timer was pending. */
  stop(name: string | symbol): boolean {
    clearTimeout(this._pending?.get(name));
    return !!this._pending?.delete(name);
  }

  stopAll(): void {
    for (const name of this._pending?.keys() ?? []) {
      this.stop(name);
    }
  }
}
export default Timers;
