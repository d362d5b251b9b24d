import PlacedEntries from './PlacedEntries.ts';

/** Values by name, in an order of their own. Unlike in a set, a name that is taken is not moved. */
export class LinkedHashMap<Value> extends PlacedEntries<string, Value> {
  /** Answers the value that was replaced at its place, or null for a new name, which comes last. */
  add(key: string, value: Value): Value | null {
    return this._put(key, value);
  }

  get(key: string): Value | undefined {
    return this._entries.get(key);
  }

  /** Answers the value; nothing when the name is taken or the reference is not there. */
  insertBefore(key: string, value: Value, reference: string): Value | undefined {
    return this._place(key, value, 'before', reference) ? value : undefined;
  }

  insertAfter(key: string, value: Value, reference: string): Value | undefined {
    return this._place(key, value, 'after', reference) ? value : undefined;
  }

  /** Answers the value whose place the new one took. */
  replace(former: string, key: string, value: Value): Value | undefined {
    const stored = this._entries.get(former);
    return this._place(key, value, 'instead', former) ? stored : undefined;
  }

  moveToFirst(key: string): void {
    this._moveToEnd(key, true);
  }

  moveToLast(key: string): void {
    this._moveToEnd(key, false);
  }

  remove(key: string): Value | undefined {
    const stored = this._entries.get(key);
    this._entries.delete(key);
    return stored;
  }

  /** Each `hasMore` goes on to the next of the entries that are there now, while there is one. */
  iterator(isReverse?: boolean) {
    const entries = [...this._entries];
    let entry: [string, Value] | undefined;

    return {
      hasMore(): boolean {
        const next = isReverse ? entries.pop() : entries.shift();
        entry = next ?? entry;
        return next !== undefined;
      },
      key: () => entry?.[0],
      value: () => entry?.[1],
    };
  }

  protected override _place(...entry: Parameters<PlacedEntries<string, Value>['_place']>): boolean {
    return !this._entries.has(entry[0]) && super._place(...entry);
  }
}

export default LinkedHashMap;
