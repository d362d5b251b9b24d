type Members = Record<string, any>;

/** Older callers write and read these through a pair of operations. */
const ACCESSORS = ['data', 'width', 'height', 'size', 'properties'];

/** Gives a module `setWidth` and `getWidth` beside `width`, and so on, where it lacks them. */
function makeInterfaceCompatible<T>(module: T): T {
  const members = module as Members | undefined;

  for (const name of ACCESSORS) {
    const capitalized = name[0].toUpperCase() + name.slice(1);

    if (members?.[name] && !members[`set${capitalized}`]) {
      members[`set${capitalized}`] = (...given: unknown[]) =>
        makeInterfaceCompatible(members[name](...given));
      members[`get${capitalized}`] = members[name];
    }
  }
  return module;
}

export default makeInterfaceCompatible;
