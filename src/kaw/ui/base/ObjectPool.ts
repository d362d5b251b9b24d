/** Keeps objects that are costly to make, so that the next one who needs such an object gets it. */

export interface Poolable {
  /** The object is about to be used. */
  init(...args: unknown[]): void;
  /** The object has been used: nothing of that may stay in it. */
  reset(): void;
}

export class ObjectPool<Pooled extends Poolable> {
  _PooledClass: new () => Pooled;
  _idle: Pooled[] = [];

  constructor(PooledClass: new () => Pooled) {
    this._PooledClass = PooledClass;
  }

  /** An idle object, or a new one when there is none. Its `init` gets the arguments. */
  borrowObject(...args: Parameters<Pooled['init']>): Pooled {
    const object = this._idle.pop() ?? new this._PooledClass();
    object.init(...args);
    return object;
  }

  returnObject(object: Pooled): void {
    object.reset();
    this._idle.push(object);
  }
}
export default ObjectPool;
