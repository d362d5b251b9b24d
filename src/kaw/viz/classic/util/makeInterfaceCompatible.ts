import capitalize from '../../../base/strings/capitalize.ts';

// biome-ignore lint/suspicious/noExplicitAny: a module of any class, whose members are found by name
type Members = Record<string, any>;

/** Older callers write and read these through a pair of operations. */
const ACCESSORS = ['data', 'width', 'height', 'size', 'properties'];

/** Gives a module `setWidth` and `getWidth` beside `width`, and so on, where it lacks them. */
function makeInterfaceCompatible<T>(module: T): T {
  const members = module as Members | undefined;

  for (const name of ACCESSORS) {
    const [setter, getter] = [`set${capitalize(name)}`, `get${capitalize(name)}`];

    if (typeof members?.[name] === 'function' && !members[setter]) {
      members[setter] = (...given: unknown[]) => makeInterfaceCompatible(members[name](...given));
      members[getter] = members[name];
    }
  }
  return module;
}

export default makeInterfaceCompatible;
