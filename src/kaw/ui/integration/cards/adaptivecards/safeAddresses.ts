import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { StaticConfiguration } from '../../manifest.ts';

/** The members that hold the address of a picture, a film or a page. */
const ADDRESSES = ['url', 'iconUrl', 'backgroundImage', 'poster', 'webUrl'];
/** What an action sends. */
const DATA = 'data';
const HAS_SCHEME = /^[a-z][a-z\d+.-]*:/i;

/**
 * A copy of a payload for those who load its pictures and open its links: a relative address of a
 * picture has gone through `toUrl`, and one that is a script is empty.
 */
function safeAddresses(
  payload: StaticConfiguration,
  toUrl: (source: string) => string,
): StaticConfiguration {
  const isAction = /^action\./i.test(String(payload.type));

  const convert = (member: unknown, name?: string): unknown => {
    if (Array.isArray(member)) {
      return member.map((entry) => convert(entry, name));
    }
    if (isPlainObject(member)) {
      return isAction && name === DATA ? member : safeAddresses(member, toUrl);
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
