/** The attribute "core:require" gives modules local names: `{ Format: 'my/app/format' }`. */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { LiteralReader } from '../../../base/util/LiteralReader.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import classLoading from '../classLoading.ts';
import namespaces from './namespaces.ts';
import type { Locals } from './types.ts';

const SUBJECT = 'core:require in XMLView';

/** The names that hold in the element: its own hide those from outside. */
function loadRequired(element: Element, outer: Locals, async: boolean): SyncPromise<Locals> {
  // Without the attribute, or with an empty one, the outer names are passed on as the same object.
  const text = element.getAttributeNS(namespaces.CORE, 'require');
  if (!text) {
    return SyncPromise.resolve(outer);
  }
  // The whole map is checked before the first module is requested, and the modules then load side
  // by side.
  const loads = Object.entries(read(text, element.nodeName)).map(([name, path]) =>
    classLoading.load(path, async).then((value) => [name, value]),
  );
  // A new object is made, so names required by one element don't leak to its siblings through the
  // outer map. Of two equal names the inner one wins.
  return SyncPromise.all(loads).then((own) => ({ ...outer, ...Object.fromEntries(own) }));
}

export default loadRequired;

function read(text: string, nodeName: string): Record<string, string> {
  const where = ` on Node: ${nodeName}`;
  let map: unknown;
  try {
    map = LiteralReader.parseJS(text);
  } catch (error) {
    Log.error("Require attribute can't be parsed on Node: ", nodeName);
    throw error;
  }
  if (!isPlainObject(map)) {
    throw new Error(`${SUBJECT} can't be parsed to a valid object${where}`);
  }

  for (const [name, path] of Object.entries(map)) {
    // "Format" and "_x1" pass, "my.format" and "1st" throw. A name that begins with "$" doesn't
    // match either, but is reported through future instead.
    if (!/^[a-z_][\w$]*$/i.test(name)) {
      const message = `${SUBJECT} contains an invalid identifier: '${name}'${where}`;
      if (!name.startsWith('$')) {
        throw new Error(message);
      }
      future.fatalThrows(`${message}. Keys that begin with '$' are reserved by the framework.`);
    }
    // The path has to be a string that isn't empty; nested objects are refused.
    if (!path || typeof path !== 'string') {
      throw new Error(`${SUBJECT} contains an invalid value '${path}' under key '${name}'${where}`);
    }
  }
  return map;
}
