/**
 * The preprocessed XML of views, kept under a key that changes with all that it depends on. The cache
 * manager of this runtime keeps nothing, so every view is read anew.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import merge from '../../../../base/util/merge.ts';
import type { ManagedObject } from '../../../base/ManagedObject.ts';
import XMLHelper from '../../../util/XMLHelper.ts';
import VersionInfo from '../../../VersionInfo.ts';
import type { Component } from '../../Component.ts';
import CacheManagerNOP from '../../cache/CacheManagerNOP.ts';
import owners from '../../component/owners.ts';
import type { View } from '../View.ts';

/** Keeps what a preprocessor has found out beside the XML. */
interface CacheDataProvider {
  setAdditionalCacheData(data: object): void;
  getAdditionalCacheData(): object;
}

export interface CacheSettings {
  keys?: (string | Promise<string>)[];
  additionalData?: CacheDataProvider | object | undefined;
}

export interface CacheRequest extends Pick<CacheSettings, 'additionalData'> {
  key: string;
  /**
   * The manifest as JSON text, so that `read` can compare it with a plain `===`.
   */
  componentManifest: string | undefined;
}

interface CacheEntry extends Omit<CacheRequest, 'key'> {
  xml: string;
}

const cache: {
  get(key: string): Promise<CacheEntry | undefined>;
  set(key: string, entry: CacheEntry): Promise<void>;
} = CacheManagerNOP;

const xmlViewCache = {
  async createRequest(
    view: View,
    { keys = [], additionalData }: CacheSettings,
  ): Promise<CacheRequest> {
    const component = xmlViewCache.getRootComponent(view);
    const own = [view.sViewName, Localization.getLanguageTag(), xmlViewCache.getBuildTimestamp()];
    // Awaits plain texts and promises alike and keeps their order, so the same parts give the same
    // key. With the view "my.Main", the language "en", the timestamp "7" and the keys "a" and "b",
    // it is "my.Main_en_7_a_b".
    const key = (await Promise.all([...own, ...keys])).join('_');
    // Without a component this is undefined, and `read` then matches only entries that were also
    // written without a manifest.
    return { key, additionalData, componentManifest: JSON.stringify(component?.getManifest()) };
  },

  /** Nothing for an entry that was made under another manifest. */
  async read({
    key,
    componentManifest,
    additionalData,
  }: CacheRequest): Promise<Element | undefined> {
    const entry = await cache.get(key);
    if (!entry || entry.componentManifest !== componentManifest) {
      return undefined;
    }
    // A provider is handed the stored data. A plain object is changed in place instead, so whoever
    // holds the reference sees the restored values.
    if (entry.additionalData && isProvider(additionalData)) {
      additionalData.setAdditionalCacheData(entry.additionalData);
    } else if (entry.additionalData && additionalData) {
      Log.error(
        "Deprecated: Don't use an object reference for caching additional Data! Use a CacheDataProvider instead!",
      );
      merge(additionalData, entry.additionalData);
    }
    return XMLHelper.parse(entry.xml).documentElement;
  },

  write(
    { key, componentManifest, additionalData: data }: CacheRequest,
    root: Element,
  ): Promise<void> {
    // A provider is asked only now, at the time of writing, so the entry holds what it has
    // gathered up to this point.
    const additionalData = isProvider(data) ? data.getAdditionalCacheData() : data;
    return cache.set(key, { componentManifest, additionalData, xml: XMLHelper.serialize(root) });
  },

  /** The outermost component above the object. */
  getRootComponent(object: ManagedObject): Component | undefined {
    let root: Component | undefined;
    // Climbs to the very top, preferring the owner to the parent at each step. Each component met
    // replaces the one before, so the last one found is the outermost; with none on the way the
    // result is undefined.
    for (
      let link: ManagedObject | null = object;
      link;
      link = owners.of(link) ?? link.getParent()
    ) {
      root = link.isA('kaw.ui.core.Component') ? (link as Component) : root;
    }
    return root;
  },

  async getBuildTimestamp(): Promise<string> {
    try {
      const { libraries, buildTimestamp } = await VersionInfo.load();
      // The timestamps of all libraries are joined, so a new build of a single one changes the
      // key. The overall timestamp serves only when there is no list of libraries.
      return libraries?.map((library) => library.buildTimestamp).join('') ?? buildTimestamp;
    } catch (error) {
      // A failure is logged and not passed on, because a rejection here would also reject
      // `createRequest`.
      Log.warning('version info could not be retrieved', null, 'kaw.ui.core.mvc.XMLView');
      Log.debug(String(error));
      return '';
    }
  },
};

export default xmlViewCache;

function isProvider(data: object | undefined): data is CacheDataProvider {
  // Both methods have to be present; an object with just one of them is treated as plain data. The
  // check for a value comes first because `in` throws on undefined.
  return !!data && 'setAdditionalCacheData' in data && 'getAdditionalCacheData' in data;
}
