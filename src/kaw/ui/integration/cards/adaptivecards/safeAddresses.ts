import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { StaticConfiguration } from '../../manifest.ts';

/** The members that hold the address of a picture, a film or a page. */
const ADDRESSES = ['url', 'iconUrl', 'backgroundImage', 'poster', 'webUrl'];
/** What an action sends. */
const DATA = 'data';
/**
 * Of parts within one another. Each asks all around it how it looks, several times: 40 KB of containers from a server
 * would hold the page for a minute.
 */
const MAX_DEPTH = 50;
/**
 * Of all its tables. Rows get the cells that they lack, so 20 KB of empty rows and columns would hold the page for half a
 * minute.
 */
const MAX_CELLS = 50_000;
const HAS_SCHEME = /^[a-z][a-z\d+.-]*:/i;

/**
 * A copy of a payload for those who load its pictures and open its links: a relative address of a
 * picture has gone through `toUrl`, and one that is a script is empty. Fails for one that is nested too deep, and for one
 * whose tables are too large.
 */
function safeAddresses(
  payload: StaticConfiguration,
  toUrl: (source: string) => string,
  depth = 0,
): StaticConfiguration {
  if (depth > MAX_DEPTH) {
    throw new RangeError('The payload has too many parts within one another');
  }
  if (depth === 0 && countCells(payload) > MAX_CELLS) {
    throw new RangeError('The tables of the payload have too many cells');
  }
  const isAction = /^action\./i.test(String(payload.type));

  const convert = (member: unknown, name?: string): unknown => {
    if (Array.isArray(member)) {
      return member.map((entry) => convert(entry, name));
    }
    if (isPlainObject(member)) {
      return isAction && name === DATA ? member : safeAddresses(member, toUrl, depth + 1);
    }
    if (typeof member !== 'string' || !name || !ADDRESSES.includes(name)) {
      return member;
    }
    const isLink = isAction && name === 'url';
    const address = isLink || HAS_SCHEME.test(member) ? member : toUrl(member);
    return isSafeUrl(address, !isLink && name !== 'webUrl') ? address : '';
  };
  return Object.fromEntries(
    Object.entries(payload).map(([name, member]) => [name, convert(member, name)]),
  );
}

export default safeAddresses;

function countCells(part: unknown): number {
  if (typeof part !== 'object' || part === null) {
    return 0;
  }
  const { columns, rows } = part as StaticConfiguration;
  const isTable = Array.isArray(columns) && Array.isArray(rows);
  return Object.values(part).reduce(
    (count, member) => count + countCells(member),
    isTable ? columns.length * rows.length : 0,
  );
}
