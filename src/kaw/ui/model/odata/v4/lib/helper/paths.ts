/** Paths into data, with key predicates and positions, and into metadata, without them. */
import { Uri } from '../../../../../../base/util/Uri.ts';

/** In parentheses, which the texts of a key can hold as well. */
const KEY_PREDICATES = /\((?:[^'()]|'[^']*')*\)/g;
const POSITION = /^-?\d+$/;

const paths = {
  /** Joins segments with "/", but for a key predicate, which follows what it belongs to. */
  buildPath(...segments: (string | number | null | undefined)[]): string {
    return segments.reduce<string>((path, segment) => {
      if (segment === undefined || segment === null || segment === '') {
        return path;
      }
      const isJoined = path !== '' && !String(segment).startsWith('(');
      return isJoined ? `${path}/${segment}` : `${path}${segment}`;
    }, '');
  },

  /** The same for all entities of a set: without key predicates and positions. */
  getMetaPath(path: string): string {
    const segments = path.replace(KEY_PREDICATES, '').split('/');
    const isBehindPredicate = path.startsWith('(');
    return segments
      .slice(isBehindPredicate ? 1 : 0)
      .filter((segment) => !POSITION.test(segment))
      .join('/');
  },

  /** As "ns.Employee" in "People('1')/ns.Employee/Cost", which tells whose property it is. */
  isTypeCast(segment: string): boolean {
    return segment.includes('.') && !/[@(#]/.test(segment);
  },

  /** Where data are: types that the path names are no part of them. */
  withoutCasts(path: string): string {
    return path.includes('.')
      ? path
          .split('/')
          .filter((segment) => !paths.isTypeCast(segment))
          .join('/')
      : path;
  },

  /** Where the key predicate of the last segment begins. */
  getPredicateIndex(path: string): number {
    const index = path.indexOf('(', path.lastIndexOf('/') + 1);
    if (index < 0 || !path.endsWith(')')) {
      throw new Error(`Not a list context path to an entity: ${path}`);
    }
    return index;
  },

  /** What follows the base, nothing when the path is not at or below it. */
  getRelativePath(path: string, base: string): string | undefined {
    if (!base) {
      return path;
    }
    const rest = path.startsWith(base) ? path.slice(base.length) : undefined;
    if (rest?.startsWith('/')) {
      return rest.slice(1);
    }
    return rest === '' || rest?.startsWith('(') ? rest : undefined;
  },

  hasPathPrefix(path: string, prefix: string): boolean {
    return paths.getRelativePath(path, prefix) !== undefined;
  },

  hasPathSuffix(path: string, suffix: string): boolean {
    return !suffix || path === suffix || path.endsWith(`/${suffix}`);
  },

  /** The paths at or below the prefix, relative to it. */
  stripPathPrefix(prefix: string, list: string[]): string[] {
    return list
      .map((path) => paths.getRelativePath(path, prefix))
      .filter((path) => path !== undefined);
  },

  /** Those of the data paths that none of the others covers, whatever entities they name. */
  filterPaths(covering: string[], list: string[]): string[] {
    const isCovered = (path: string) =>
      covering.some((prefix) => paths.hasPathPrefix(paths.getMetaPath(path), prefix));
    return list.filter((path) => !isCovered(path));
  },

  /** Of a qualified name, or of a target path that begins with one. */
  namespace(name: string): string {
    const [qualifiedName = ''] = name.split(/[/(]/, 1);
    return qualifiedName.slice(0, Math.max(qualifiedName.lastIndexOf('.'), 0));
  },

  makeAbsolute(url: string, base: string): string {
    return new Uri(url).absoluteTo(base).toString();
  },
};
export default paths;
