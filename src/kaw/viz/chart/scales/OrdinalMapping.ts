/** Maps keys to the values of a list by their position, starting over where the list ends. */
export class OrdinalMapping<Value> {
  private readonly _positions = new Map<string, number>();
  private readonly _range: readonly Value[];
  private _next: number;

  /** Of equal keys the first counts. The list is not copied: what its owner changes in it shows. */
  constructor(keys: readonly string[], range: readonly Value[]) {
    for (let position = keys.length - 1; position >= 0; position--) {
      this._positions.set(keys[position], position);
    }
    this._range = range;
    this._next = keys.length;
  }

  /** A key that is new takes the next position. */
  map(key: string): Value {
    let position = this._positions.get(key);
    if (position === undefined) {
      this._positions.set(key, (position = this._next++));
    }
    return this._range[position % this._range.length];
  }
}

export default OrdinalMapping;
