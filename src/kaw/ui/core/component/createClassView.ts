/** A class of components as it is seen through a manifest that was loaded before it. */
import type { Model } from '../../model/Model.ts';
import type { ComponentMetadata } from '../ComponentMetadata.ts';
import type { Manifest } from '../Manifest.ts';
import type { ComponentClass } from './types.ts';

/** Its instances are those of the real class. The first of them takes the models over. */
function createClassView(
  RealClass: ComponentClass,
  manifest: Manifest,
  models?: Map<string, Model>,
): ComponentClass {
  // The class is passed as a function because classView is assigned only further down; calling it
  // before then would throw.
  const metadata = createMetadataView(RealClass.getMetadata(), manifest, () => classView);

  function construct(idOrSettings?: string | object, settings?: object) {
    // Accepts (id, settings) as well as (settings) alone, in which case the id stays undefined.
    const [id, given] =
      typeof idOrSettings === 'object' ? [undefined, idOrSettings] : [idOrSettings, settings];
    // Copied before the shared map is cleared, so the models move to this instance and a later one
    // starts with an empty map.
    const _manifestModels = new Map(models);
    models?.clear();
    // An object returned from a constructor replaces the one that new made. The two internal
    // entries come last, so the caller's settings can't override them.
    return new RealClass(id, { ...given, _metadataProxy: metadata, _manifestModels });
  }
  // With the prototype shared, instanceof holds for this class as for the real one.
  construct.prototype = RealClass.prototype;

  // Static members that aren't replaced here are inherited from the real class.
  const classView: ComponentClass = Object.assign(Object.setPrototypeOf(construct, RealClass), {
    isProxy: true,
    getMetadata: () => metadata,
    extend() {
      throw new Error('Extending Components created by Manifest is not supported!');
    },
  });
  return classView;
}

export default createClassView;

function createMetadataView(
  metadata: ComponentMetadata,
  manifest: Manifest,
  getClass: () => ComponentClass,
): ComponentMetadata {
  const view = Object.create(metadata);
  for (const name of namesOfMethods(metadata)) {
    // Bound to the real metadata, so such a method works on that object and doesn't see the
    // replacements below.
    view[name] = view[name].bind(metadata);
  }

  const getJson = () => manifest.getJson();
  const getEntry = (key: string, merged?: boolean) => metadata._getEntryOf(manifest, key, merged);
  return Object.assign(view, {
    isProxy: true,
    _oMetadata: metadata,
    _oManifest: manifest,
    getClass,
    getManifest: getJson,
    _getManifest: getJson,
    getManifestObject: () => manifest,
    getManifestEntry: getEntry,
    _getManifestEntry: getEntry,
    getMetadataVersion: () => 2,
  });
}

function namesOfMethods(object: object): Set<string> {
  const names = new Set<string>();
  let link = Object.getPrototypeOf(object);
  // Collects inherited methods up to Object.prototype, where the chain has to end. The set holds
  // an overridden name once.
  for (; link !== Object.prototype; link = Object.getPrototypeOf(link)) {
    for (const name of Object.getOwnPropertyNames(link)) {
      if (name !== 'constructor' && typeof link[name] === 'function') {
        names.add(name);
      }
    }
  }
  return names;
}
