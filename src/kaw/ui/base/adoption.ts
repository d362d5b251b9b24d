/**
 * Lets constructor functions derive from native classes. `Base.apply(this, arguments)` runs the
 * constructors of a native class on an object that exists already: the root constructor answers
 * that object in place of a new one, and the constructors below it go on with it.
 */

/** Stands as the constructed class while an object is adopted, and so tells it from plain creation. */
function Adoption() {}

let adopted: object | undefined;

const adoption = {
  /** For the root constructor: the object to answer, if `target` (its `new.target`) asks for one. */
  take(target: unknown): object | undefined {
    return target === Adoption ? adopted : undefined;
  },

  /**
   * A constructor for `new` and `apply` alike, from the function of an outside author. A native class
   * below it can be asked to adopt an object, too.
   */
  fromFunction(construct: (...args: any[]) => unknown): (...args: any[]) => object {
    return function (this: object, ...args) {
      const object = adoption.take(new.target) ?? this;
      construct.apply(object, args);
      return object;
    };
  },

  /** The static `apply` and `call` of native classes. */
  apply(this: any, receiver: object, args: ArrayLike<unknown> = []): void {
    const outer = adopted;
    adopted = receiver;
    try {
      Reflect.construct(this, args, Adoption);
    } finally {
      adopted = outer;
    }
  },

  call(this: any, receiver: object, ...args: unknown[]): void {
    adoption.apply.call(this, receiver, args);
  },
};
export default adoption;
