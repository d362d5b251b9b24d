/** Paths that lead from an entity through navigation properties to others. */
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType } from './types.ts';

export interface SplitPath {
  pathBeforeLastNavigationProperty: string;
  /** With its slash and, if it has one, its key predicate; empty where the path has none. */
  lastNavigationProperty: string;
  /** Whether its target can be reached without the way through the others. */
  addressable: boolean;
  pathAfterLastNavigationProperty: string;
}

const navigationPaths = {
  /** Leaves out navigations that go back to where they came from. */
  reduce(metadata: ODataMetadata, path: string): string {
    const parts = path.split('/');
    if (parts.length < 4) {
      return path;
    }
    for (let index = 1; index < parts.length - 2; index++) {
      if (isRoundTrip(metadata, parts, index)) {
        parts.splice(index + 1, 2);
        return navigationPaths.reduce(metadata, parts.join('/'));
      }
    }
    return path;
  },

  splitAtLast(metadata: ODataMetadata, path: string): SplitPath {
    const parts = path.split('/');
    let type: EntityType | null | undefined = metadata._getEntityTypeByPath(`/${parts[1]}`);
    let last = 0;

    for (let index = 2; index < parts.length && type; index++) {
      const [name] = parts[index].split('(');
      const target: EntityType | null | undefined = metadata._getEntityTypeByNavProperty(
        type,
        name,
      );
      if (!target) {
        break;
      }
      type = target;
      last = index;
    }
    if (!last) {
      return {
        pathBeforeLastNavigationProperty: path,
        lastNavigationProperty: '',
        addressable: true,
        pathAfterLastNavigationProperty: '',
      };
    }
    const rest = parts.slice(last + 1);
    return {
      pathBeforeLastNavigationProperty: parts.slice(0, last).join('/'),
      lastNavigationProperty: `/${parts[last]}`,
      addressable: metadata._isAddressable(type),
      pathAfterLastNavigationProperty: rest.length ? `/${rest.join('/')}` : '',
    };
  },
};
export default navigationPaths;

/** Whether the two segments behind the one at the index lead back to its entity. */
function isRoundTrip(metadata: ODataMetadata, parts: string[], index: number): boolean {
  const type = metadata._getEntityTypeByPath(parts.slice(0, index + 1).join('/'));
  const way = type && metadata._getNavigationProperty(type, parts[index + 1].split('(')[0]);
  const target = way && metadata._getEntityTypeByNavPropertyObject(way);
  const [backName] = parts[index + 2].split('(');
  const wayBack = target && metadata._getNavigationProperty(target, backName);
  if (!wayBack || wayBack.relationship !== way.relationship) {
    return false;
  }
  const key = parts[index + 2].slice(backName.length);
  const isSingle = metadata._getEntityAssociationEnd(target, backName)?.multiplicity !== '*';
  return isSingle || (key !== '' && parts[index].endsWith(key));
}
