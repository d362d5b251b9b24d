import isPlainObject from '../../../base/util/isPlainObject.ts';

const PREFIX = 'module!';

/** Texts inside a component's instance that stand for the values of modules: "module!" and the id. */
const moduleReferences = {
  to(id: string): string {
    return PREFIX + id;
  },

  /** The ids that the value refers to, at any depth. */
  collect(value: unknown): string[] {
    if (typeof value === 'string') {
      return value.startsWith(PREFIX) ? [value.slice(PREFIX.length)] : [];
    }
    return Array.isArray(value) || isPlainObject(value)
      ? Object.values(value).flatMap(moduleReferences.collect)
      : [];
  },

  /** The value with the modules in place of their references. Records are changed where they are. */
  replace(value: unknown, modules: ReadonlyMap<string, unknown>): unknown {
    if (typeof value === 'string' && value.startsWith(PREFIX)) {
      return modules.get(value.slice(PREFIX.length));
    }
    if (Array.isArray(value)) {
      return value.map((element) => moduleReferences.replace(element, modules));
    }
    if (isPlainObject(value)) {
      for (const name of Object.keys(value)) {
        value[name] = moduleReferences.replace(value[name], modules);
      }
    }
    return value;
  },
};

export default moduleReferences;
