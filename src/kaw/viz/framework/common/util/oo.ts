/**
 * Lets code from outside derive with constructor functions, also from the engine's own classes. The
 * engine itself does not use it.
 */

// biome-ignore lint/complexity/noBannedTypes: a constructor function has no other type
type Constructor = Function;

const oo = {
  /** The derived class keeps its own members and reaches the base's through `superclass`. */
  // biome-ignore lint/suspicious/noExplicitAny: a prototype whose members only the author knows
  extend<D extends Constructor>(derived: D, base: Constructor): D & { superclass: any } {
    Object.setPrototypeOf(derived.prototype, base.prototype);
    derived.prototype.constructor = derived;
    if (base !== Object && base.prototype.constructor === Object) {
      base.prototype.constructor = base;
    }

    const superclass = isCallable(base)
      ? base.prototype
      : Object.create(base.prototype, { constructor: { value: oo.createCallChain(base) } });
    return Object.assign(derived, { superclass });
  },

  /** A constructor function that runs the base's constructor and then its own, with its arguments. */
  createCallChain(base: Constructor, own?: Constructor): Constructor {
    return function (this: object, ...args: unknown[]) {
      if (isCallable(base)) {
        base.apply(this, args);
      } else {
        // a class builds an object of its own, whose fields are then taken over
        const built = Reflect.construct(base, args, this.constructor);
        Object.defineProperties(this, Object.getOwnPropertyDescriptors(built));
      }
      own?.apply(this, args);
    };
  },
};

/** Only a class has a prototype that cannot be replaced. */
function isCallable(base: Constructor): boolean {
  return Object.getOwnPropertyDescriptor(base, 'prototype')?.writable === true;
}

export default oo;
