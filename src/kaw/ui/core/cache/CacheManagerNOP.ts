/*
 * Keeps no state: writes and deletions resolve without effect and lookups resolve to undefined or
 * false, so a caller can await them as usual and takes its path for a miss. `init` hands back this
 * one shared object.
 */
import Log from '../../../base/Log.ts';

/** Takes the cache manager's place where nothing can be cached: every request finds nothing. */
const CacheManagerNOP = {
  name: 'CacheManagerNOP',

  logResolved(): void {
    Log.debug('Cache Manager is not supported on this environment.');
  },

  async set(_key?: string, _value?: unknown): Promise<void> {},
  async get(_key?: string): Promise<undefined> {},
  async has(_key?: string): Promise<boolean> {
    return false;
  },
  async del(_key?: string): Promise<void> {},
  async delWithFilters(_filters?: object): Promise<void> {},
  async reset(): Promise<void> {},

  async init(): Promise<object> {
    return CacheManagerNOP;
  },

  _db: { close(): void {} },
  async _getCount(): Promise<number> {
    return 0;
  },
  _destroy(): void {},
  _getVersion: (): string => '',
};

export default CacheManagerNOP;
