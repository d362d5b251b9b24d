import { findHome } from './homes.ts';
import type { Module } from './Module.ts';
import { joinUrl, toUrl } from './names.ts';

/** Where the file of a path lies, for a module that asks, or for anybody. */
function urlOf(path: string, asker?: Module): string {
  const home = findHome(path, asker);
  return home ? joinUrl(home.url, path.slice(home.prefix.length)) : toUrl(path);
}

export default urlOf;
