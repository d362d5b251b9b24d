/** Who wants to hear of a change of the language, the locale or the template. */

export interface ListenerRecord<A extends unknown[] = [id: string]> {
  fn(...args: A): void;
  scope?: unknown;
}

export class Listeners<A extends unknown[] = [id: string]> {
  private _records: readonly ListenerRecord<A>[] = [];

  add(record: ListenerRecord<A>): void {
    this._records = [...this._records, record];
  }

  /** Removes the first registration of this very record. */
  remove(record: ListenerRecord<A>): void {
    const first = this._records.indexOf(record);
    this._records = this._records.filter((_, index) => index !== first);
  }

  /** Calls those that are registered now, in their order, whatever they add or remove meanwhile. */
  notify(...args: A): void {
    for (const { fn, scope } of this._records) {
      fn.apply(scope, args);
    }
  }
}

export default Listeners;
