import PlacedEntries from './PlacedEntries.ts';

/** Values in an order of their own. Two with the same hash are the same. */
export class LinkedHashSet<Value> extends PlacedEntries<unknown, Value> {
  private readonly _hash: (value: Value) => unknown;

  constructor(hash: (value: Value) => unknown) {
    super();
    this._hash = hash;
  }

  /** Answers the value that was replaced at its place, or null for a new one, which comes last. */
  add(value: Value): Value | null {
    return this._put(this._hash(value), value);
  }

  /** Answers the value, also when it only moved; nothing when the reference is not there. */
  insertBefore(value: Value, reference: Value): Value | undefined {
    const isPlaced = this._place(this._hash(value), value, 'before', this._hash(reference));
    return isPlaced ? value : undefined;
  }

  insertAfter(value: Value, reference: Value): Value | undefined {
    const isPlaced = this._place(this._hash(value), value, 'after', this._hash(reference));
    return isPlaced ? value : undefined;
  }

  /** Answers the value whose place the new one took. */
  replace(value: Value, former: Value): Value | undefined {
    const stored = this._entries.get(this._hash(former));
    const isPlaced = this._place(this._hash(value), value, 'instead', this._hash(former));
    return isPlaced ? stored : undefined;
  }

  moveToFirst(value: Value): void {
    this._moveToEnd(this._hash(value), true);
  }

  moveToLast(value: Value): void {
    this._moveToEnd(this._hash(value), false);
  }

  remove(value: Value): Value | null {
    const key = this._hash(value);
    const stored = this._entries.get(key) ?? null;

    this._entries.delete(key);
    return stored;
  }

  /** A new list of what is there now. */
  values(): Value[] {
    return [...this._entries.values()];
  }

  /** Goes through the values that are there now, whatever happens to the set meanwhile. */
  iterator(isReverse?: boolean): { hasNext(): boolean; next(): Value | undefined } {
    const values = this.values();
    const next = () => (isReverse ? values.pop() : values.shift());
    return { hasNext: () => values.length > 0, next };
  }
}

export default LinkedHashSet;
