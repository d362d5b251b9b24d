import ObjectPath from '../../base/util/ObjectPath.ts';

/**
 * Makes a value reachable under a global name. Where something stands already it keeps its place and
 * takes the value's members, so that what two engines publish under one name ends as one object.
 */
function publish(path: string | readonly string[], value: unknown): void {
  const names = typeof path === 'string' ? path.split('.') : path;
  const parent = ObjectPath.get<Record<string, unknown>>(names.slice(0, -1));
  const leaf = names.at(-1)!;

  if (!parent || !Object.hasOwn(parent, leaf)) {
    ObjectPath.set(names, value);
  } else if (Object(parent[leaf]) === parent[leaf]) {
    Object.assign(parent[leaf] as object, value);
  }
}

export default publish;
