import type { Module } from './Module.ts';
import { toFolder } from './names.ts';

/**
 * Code that several addresses offer under the same names, as cards with the same id do. Each address is a
 * home: what comes from there finds what lies beside it. Who asks from outside finds the home that was
 * entered last.
 */
export interface Home {
  /** The path that its modules have in common. */
  readonly prefix: string;
  url: string;
  /** By resource name. */
  readonly modules: Map<string, Module>;
}

const homes = new Map<string, Home>();

/** By prefix, those that were entered last. */
const entered = new Map<string, Home>();

/** Enters the home of whoever is at work, where that is known. */
let enterOwn: (() => void) | undefined;

export function setOwnHome(enter: typeof enterOwn): void {
  enterOwn = enter;
}

/** The address says what the code is; the URL, how it can be had at present. */
export function openHome(prefix: string, url: string, address: string): void {
  const key = `${prefix} ${address}`;
  const home = homes.get(key) ?? { prefix, url, modules: new Map() };
  homes.set(key, home);
  enterHome(home, url);
}

/**
 * Answers a function that enters the home of the path again, as it is now. With `keepsUrl`, what is still to
 * be loaded comes from where its latest visitor had it.
 */
export function rememberHome(path: string): (keepsUrl?: boolean) => void {
  const home = findHome(path);
  const url = home?.url;
  return (keepsUrl) => home && enterHome(home, keepsUrl ? home.url : url!);
}

/** Another URL was given for the path, which says nothing of a home. */
export function leaveHome(prefix: string, url: string): void {
  if (entered.get(prefix)?.url !== toFolder(url)) {
    entered.delete(prefix);
  }
}

/** The home in which a path lies, for a module that asks, or for anybody. */
export function findHome(path: string, asker?: Module): Home | undefined {
  if (asker?.home && isBelow(path, asker.home.prefix)) {
    return asker.home;
  }
  const prefix = entered.size > 0 && findPrefix(path);
  if (!prefix) {
    return undefined;
  }
  enterOwn?.();
  return entered.get(prefix);
}

/** All homes that were entered last. */
export function enteredHomes(): Iterable<Home> {
  return entered.values();
}

function enterHome(home: Home, url: string): void {
  home.url = toFolder(url);
  entered.set(home.prefix, home);
}

function findPrefix(path: string): string | undefined {
  let prefix = path;
  while (prefix && !entered.has(prefix)) {
    prefix = prefix.slice(0, Math.max(prefix.lastIndexOf('/'), 0));
  }
  return prefix;
}

function isBelow(path: string, prefix: string): boolean {
  return path === prefix || path.startsWith(`${prefix}/`);
}
