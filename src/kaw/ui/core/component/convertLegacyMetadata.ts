/** Components of old say in their metadata what others say in a manifest. */
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import type { Json } from '../Manifest.ts';

/** The place of each entry in the section "kaw.zt5", and its form there. */
// biome-ignore lint/suspicious/noExplicitAny: JSON of others
const ENTRIES: [name: string, path: string, convert?: (value: any) => unknown][] = [
  ['config', 'config'],
  ['customizing', 'extends.extensions'],
  ['dependencies', 'dependencies', toDependencies],
  ['includes', 'resources', toResources],
  ['models', 'models'],
  ['rootView', 'rootView'],
  ['routing', 'routing'],
];

/** Adds to the manifest what it doesn't say itself. */
function convertLegacyMetadata(info: Json, manifest: Json): void {
  for (const [name, path, convert] of ENTRIES) {
    const value = info[name];
    const isGiven = value && !(isPlainObject(value) && isEmptyObject(value));
    if (isGiven && ObjectPath.get(path, manifest['kaw.zt5']) === undefined) {
      ObjectPath.set(path, convert ? convert(value) : value, manifest['kaw.zt5']);
    }
  }
}

export default convertLegacyMetadata;

function toDependencies({ libs = [], components = [] }: Record<string, string[]>): Json {
  const byName = (names: string[]) => Object.fromEntries(names.map((name) => [name, {}]));
  return { libs: byName(libs), components: byName(components) };
}

function toResources(uris: string[]): Json {
  const endingIn = (end: string) => uris.filter((uri) => uri.endsWith(end)).map((uri) => ({ uri }));
  return { css: endingIn('.css'), js: endingIn('.js') };
}
