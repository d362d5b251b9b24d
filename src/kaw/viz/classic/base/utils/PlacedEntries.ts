type Place = 'before' | 'after' | 'instead';

/** Entries by key in an order that can be changed: what the linked collections have in common. */
export abstract class PlacedEntries<Key, Value> {
  protected _entries = new Map<Key, Value>();

  get _length(): number {
    return this._entries.size;
  }

  first(): Value | undefined {
    return this._entries.values().next().value;
  }

  last(): Value | undefined {
    return [...this._entries.values()].at(-1);
  }

  /** Answers the value that was replaced, or null. An entry that is there keeps its place. */
  protected _put(key: Key, value: Value): Value | null {
    const former = this._entries.get(key) ?? null;
    this._entries.set(key, value);
    return former;
  }

  /** Puts the entry at the place of another, from wherever it is. Answers whether there is another. */
  protected _place(key: Key, value: Value, where: Place, other: Key): boolean {
    if (key === other || !this._entries.has(other)) {
      return false;
    }
    const entries = [...this._entries].filter(([former]) => former !== key);
    const index = entries.findIndex(([former]) => former === other) + (where === 'after' ? 1 : 0);

    entries.splice(index, where === 'instead' ? 1 : 0, [key, value]);
    this._entries = new Map(entries);
    return true;
  }

  protected _moveToEnd(key: Key, isFirst: boolean): void {
    const value = this._entries.get(key);

    if (this._entries.delete(key)) {
      const entry: [Key, Value] = [key, value!];
      this._entries = new Map(isFirst ? [entry, ...this._entries] : [...this._entries, entry]);
    }
  }
}

export default PlacedEntries;
