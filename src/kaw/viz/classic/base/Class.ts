import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';

/**
 * Lets code from outside declare classes as records of members. An overriding method reaches the one
 * that it overrides as `this._super`. The engine itself has native classes.
 */

// biome-ignore lint/suspicious/noExplicitAny: authors write members of any kind
type Members = Record<string, any>;

export interface ExtensibleClass {
  // biome-ignore lint/suspicious/noExplicitAny: arguments and members are those that an author has written
  new (...args: any[]): any;
  /** A class of its own with these members; its constructor runs after the base's. */
  extend(members: Members): ExtensibleClass;
  /** Makes the constructor of a derived class from its own one, in place of the usual chain. */
  chain?(own: unknown): ExtensibleClass;
}

const OWN = { writable: true, enumerable: true, configurable: true };

const Class = {
  /** A class of the members, one of which can be its constructor. A constructor is taken as it is. */
  define(spec: Members | (new (...args: never[]) => unknown)): ExtensibleClass {
    if (typeof spec === 'function') {
      return Object.assign(spec, { extend }) as ExtensibleClass;
    }
    const own = ownConstructorOf(spec);
    // a method of a record cannot be called with "new"
    const made = own?.prototype
      ? own
      : function (this: Members, ...args: unknown[]) {
          own?.apply(this, args);
        };

    Object.assign(made.prototype, spec, { constructor: made });
    return Object.assign(made, { extend });
  },
};

function extend(this: ExtensibleClass, spec: Members): ExtensibleClass {
  const own = ownConstructorOf(spec);
  // biome-ignore lint/suspicious/noExplicitAny: a function becomes a class here
  const derived: any = this.chain ? this.chain(own) : FunctionUtils.createCallChain(this, own);
  const members: Members = Object.setPrototypeOf(derived.prototype, this.prototype);

  for (const name in spec) {
    if (name !== 'constructor') {
      const value = withSuper(spec[name], this.prototype[name]);
      // an assignment would fail where the base has an accessor
      Object.defineProperty(members, name, { ...OWN, value });
    }
  }
  return Object.assign(derived, { extend });
}

// biome-ignore lint/suspicious/noExplicitAny: authors write a function or a class
function ownConstructorOf(spec: Members): any {
  return Object.hasOwn(spec, 'constructor') ? spec.constructor : undefined;
}

/** `_super` is put back, since the method can call others that override something too. */
function withSuper(member: unknown, overridden: unknown): unknown {
  const asksForIt =
    typeof member === 'function' &&
    typeof overridden === 'function' &&
    /\b_super\b/.test(Function.prototype.toString.call(member));
  if (!asksForIt) {
    return member;
  }

  return function (this: Members, ...args: unknown[]) {
    const outer = this._super;
    this._super = overridden;
    try {
      return member.apply(this, args);
    } finally {
      this._super = outer;
    }
  };
}

export default Class;
