/** The functions that say which kind of scale a feed gets. */
import type { RoleTypeMap } from './types.ts';

type Key = string | null | undefined;

const entries: { family: Key; feed: Key; map: RoleTypeMap }[] = [];

const ScaleRoleTypeMapFactory = {
  register(family: Key, feed: Key, map: RoleTypeMap): void {
    entries.push({ family, feed, map });
  },

  /** The oldest for that family and feed, else the newest for the feed, else the oldest for all. */
  get(family: string, feed: string): RoleTypeMap | null {
    const found =
      entries.find((entry) => entry.family === family && entry.feed === feed) ??
      entries.findLast((entry) => !entry.family && entry.feed === feed) ??
      entries.find((entry) => !entry.family && !entry.feed);
    return found?.map ?? null;
  },
};

export default ScaleRoleTypeMapFactory;
