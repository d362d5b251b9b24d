import isSafeUrl from '../../../../base/security/isSafeUrl.ts';

/** The page itself. Call its operations through the object. */
const page = {
  /** Goes on to another page of the same origin, without a way back. Answers whether it does. */
  replace(url: string): boolean {
    const target = URL.canParse(url, document.URL) ? new URL(url, document.URL) : undefined;
    const isOwn = !!target && isSafeUrl(target.href) && target.origin === window.location.origin;
    if (isOwn) {
      page.go(target.href);
    }
    return isOwn;
  },

  go(url: string): void {
    window.location.replace(url);
  },
};

export default page;
