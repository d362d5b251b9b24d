import isEmptyObject from '../../base/util/isEmptyObject.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';

type Members = Record<string, unknown>;

/** What the migration does with paths into a tree of properties beside reading and writing there. */
const PropertyPath = {
  /** Whether nothing but records lies on the way to a path. */
  canHold(properties: Members, path: string): boolean {
    const names = path.split('.');
    return names.every((_, depth) =>
      isPlainObject(ObjectPath.get<unknown>(names.slice(0, depth), properties) ?? {}),
    );
  },

  /** Removes a member. The records that become empty go too. */
  remove(holder: Members, [name, ...rest]: readonly string[]): void {
    const member = holder[name];
    if (rest.length > 0 && isPlainObject(member)) {
      PropertyPath.remove(member, rest);
    }
    if (rest.length === 0 || (isPlainObject(member) && isEmptyObject(member))) {
      delete holder[name];
    }
  },
};

export default PropertyPath;
