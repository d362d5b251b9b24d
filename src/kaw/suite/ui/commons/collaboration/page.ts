import isSafeUrl from '../../../../base/security/isSafeUrl.ts';

/** The page itself. Call its operations through the object. */
const page = {
  /** Goes on to another page of the same origin, without a way back. Answers whether it does. */
  replace(url: string): boolean {
    const target = URL.canParse(url, document.URL) ? new URL(url, document.URL) : undefined;
    const isOwn = !!target && isSafeUrl(target.href) && isSamePlace(target, window.location);
    if (isOwn) {
      page.go(target.href);
    }
    return isOwn;
  },

  go(url: string): void {
    window.location.replace(url);
  },
};

/** Origins alone don't tell: all that have none of their own read "null". */
function isSamePlace(one: URL, other: Location): boolean {
  return one.origin === other.origin && one.protocol === other.protocol && one.host === other.host;
}

export default page;
