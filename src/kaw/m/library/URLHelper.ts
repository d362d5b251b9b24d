/** Hands addresses to the platform, which opens the page or the app that they belong to. */
import isSafeUrl from '../../base/security/isSafeUrl.ts';
import toWellFormed from '../../base/strings/toWellFormed.ts';
import openWindow from '../../ui/util/openWindow.ts';

const URLHelper = {
  /** A URL that could run code is refused. */
  redirect(url: string, inNewWindow = false): void {
    if (!isSafeUrl(url)) {
      return;
    }
    if (inNewWindow) {
      openWindow(url, '_blank');
    } else {
      window.location.href = url;
    }
  },

  /** The URL that starts an e-mail. What is not given stays empty. */
  normalizeEmail(recipient?: string | null, subject?: string | null, body?: string | null): string {
    const address = encodeURIComponent(toWellFormed(recipient?.trim() ?? '')).replaceAll(
      '%40',
      '@',
    );
    const query = Object.entries({ subject, body })
      .flatMap(([name, value]) =>
        value ? `${name}=${encodeURIComponent(toWellFormed(String(value)))}` : [],
      )
      .join('&');
    return `mailto:${address}${query && `?${query}`}`;
  },

  triggerEmail(recipient?: string | null, subject?: string | null, body?: string | null): void {
    URLHelper.redirect(URLHelper.normalizeEmail(recipient, subject, body));
  },
};

export default URLHelper;
