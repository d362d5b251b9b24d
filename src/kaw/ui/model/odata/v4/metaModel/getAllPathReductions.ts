/**
 * Shortens data paths that go from an entity to another and straight back: they lead to the entity that they
 * came from.
 */

import _Helper from '../lib/_Helper.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import operations, { type Overload } from './operations.ts';

type GetObject = (metaPath: string) => MetadataValue;

interface Walk {
  segments: string[];
  /** The metadata of each segment. */
  elements: MetadataValue[];
}

const POSITION = /^-?\d+$/;

/**
 * The path with every choice of such detours removed, the path itself first; with `isSingle` only the shortest.
 * The root path is never touched. With `stopsAtCollections` neither is what lies before the last collection.
 */
function getAllPathReductions(
  path: string,
  rootPath: string,
  getObject: GetObject,
  isSingle?: boolean,
  stopsAtCollections?: boolean,
): string[] {
  const segments = path.split('/');
  const firstOpen = rootPath.split('/').length;
  const elements = segments.map((segment, index) =>
    index < firstOpen || /^[#@]/.test(segment) || POSITION.test(segment) || segment === '$Parameter'
      ? {}
      : (getObject(_Helper.getMetaPath(segments.slice(0, index + 1).join('/'))) ?? {}),
  );
  const results = new Set([path]);

  const reduce = (walk: Walk, from: number): Walk => {
    let current = walk;
    for (let position = from; position >= firstOpen; position -= 1) {
      const length = detourAt(current, position, getObject);
      if (length > 0) {
        if (!isSingle) {
          reduce(current, position - 1);
        }
        current = {
          segments: current.segments.toSpliced(position, length),
          elements: current.elements.toSpliced(position, length),
        };
        results.add(current.segments.join('/'));
      } else if (stopsAtCollections && current.elements[position].$isCollection) {
        break;
      }
    }
    return current;
  };

  if (stopsAtCollections && elements.at(-1).$isCollection) {
    return [path];
  }
  const shortest = reduce({ segments, elements }, segments.length - 2);
  return isSingle ? [shortest.segments.join('/')] : [...results];
}

export default getAllPathReductions;

/** How many segments from the position on lead back to where they came from. */
function detourAt({ segments, elements }: Walk, position: number, getObject: GetObject): number {
  const element = elements[position];
  const back = position + (POSITION.test(segments[position + 1] ?? '') ? 2 : 1);

  if (
    back < segments.length &&
    element.$Partner === segments[back] &&
    !elements[back].$isCollection &&
    elements[back].$Partner === segments[position]!.replace(/\(.*/s, '')
  ) {
    return back - position + 1;
  }

  if (operations.isOperation(element) && segments[position + 1] === '$Parameter') {
    const metaPath = _Helper.getMetaPath(segments.slice(0, position + 1).join('/'));
    const overloads: Overload[] = getObject(`${metaPath}/@$zt5.overload`) ?? [];
    const [binding] = overloads.length === 1 ? (overloads[0]!.$Parameter ?? []) : [];
    return binding && binding.$Name === segments[position + 2] ? 3 : 0;
  }
  return 0;
}
