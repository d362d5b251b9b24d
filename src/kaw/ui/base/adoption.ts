/**
 * Lets constructor functions derive from classes. `Base.apply(this, arguments)` runs the constructors
 * of a class on an object that exists already: the topmost one answers that object in place of a new
 * one, and those below it go on with it.
 */

/** Stands as the constructed class while an object is adopted, and so tells it from plain creation. */
function Adoption() {}

let adopted: object | undefined;

type Constructor = new (...args: never[]) => object;

const adoption = {
  /** For the topmost constructor: the object to answer, if `target` (its `new.target`) asks for one. */
  take(target: unknown): object | undefined {
    return target === Adoption ? adopted : undefined;
  },

  /** A constructor from the function of an outside author, which calls its base itself. */
  fromFunction(construct: (...args: unknown[]) => unknown): (...args: unknown[]) => object {
    return function (this: object, ...args) {
      const object = adoption.take(new.target) ?? this;
      construct.apply(object, args);
      return object;
    };
  },

  /** The static `apply` and `call` of all classes, in place of those that native classes refuse. */
  apply(this: Constructor, receiver: object, args?: ArrayLike<unknown> | null): void {
    const outer = adopted;
    adopted = receiver;
    try {
      Reflect.construct(this, args ?? [], Adoption);
    } finally {
      adopted = outer;
    }
  },

  call(this: Constructor, receiver: object, ...args: unknown[]): void {
    adoption.apply.call(this, receiver, args);
  },
};
export default adoption;
