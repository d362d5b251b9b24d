import type { ListenerRecord } from '../framework/common/util/Listeners.ts';
import warnOfMisuse from './warnOfMisuse.ts';

export type ChangeListener = ListenerRecord['fn'];

interface Source {
  addListener(record: ListenerRecord): unknown;
  removeListener(record: ListenerRecord): unknown;
}

/** The listener operations of a public interface: it takes functions, where its source takes records. */
export class ListenerBook {
  private readonly _source: Source;
  private readonly _remembers: 'all' | 'latest';
  private readonly _records = new Map<ChangeListener, ListenerRecord[]>();

  /** A function may be added several times; a registration that is not remembered cannot be removed. */
  constructor(source: Source, remembers: 'all' | 'latest') {
    this._source = source;
    this._remembers = remembers;
  }

  /** Both answer the object on which they are called, or nothing after a warning. */
  operations() {
    const checked = (act: (fn: ChangeListener) => void) =>
      function <Self>(this: Self, ...given: [listener: ChangeListener]): Self | undefined {
        if (given.length !== 1 || typeof given[0] !== 'function') {
          return warnOfMisuse();
        }
        act(given[0]);
        return this;
      };

    return {
      addListener: checked((fn) => this._add(fn)),
      removeListener: checked((fn) => this._remove(fn)),
    };
  }

  private _add(fn: ChangeListener): void {
    const record = { fn };
    const former = this._remembers === 'all' ? (this._records.get(fn) ?? []) : [];

    this._records.set(fn, [...former, record]);
    this._source.addListener(record);
  }

  private _remove(fn: ChangeListener): void {
    const records = this._records.get(fn) ?? [];
    const first = records.shift();

    if (first) {
      this._source.removeListener(first);
    }
    if (records.length === 0) {
      this._records.delete(fn);
    }
  }
}

export default ListenerBook;
