import type { Module } from './contract.ts';

// biome-ignore lint/suspicious/noExplicitAny: a module of any class, whose members are found by name
export type Instance = Record<PropertyKey, any>;

/**
 * Stands for the instance as a function that draws it, with the type that its callers know. The operations of its class know whose they
 * are, since they are passed on as listeners.
 */
function callable<Known extends object = Module>(instance: Instance): Known {
  const operations = new Map<PropertyKey, (...args: unknown[]) => unknown>();

  function bind(name: PropertyKey): (...args: unknown[]) => unknown {
    return (...args) => {
      const result = instance[name](...args);
      return result === instance ? module : result;
    };
  }

  const module: object = new Proxy((...args: unknown[]) => instance.render(...args), {
    get(draw, name) {
      if (!(name in instance)) {
        return Reflect.get(draw, name);
      }
      if (typeof instance[name] !== 'function' || Object.hasOwn(instance, name)) {
        return instance[name];
      }
      return operations.get(name) ?? operations.set(name, bind(name)).get(name);
    },
    set: (_, name, value) => Reflect.set(instance, name, value),
    has: (_, name) => name in instance,
    getPrototypeOf: () => Object.getPrototypeOf(instance),
  });
  return module as Known;
}

export default callable;
