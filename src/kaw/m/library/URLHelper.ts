/** Hands addresses to the platform, which opens the page or the app that they belong to. */
import Log from '../../base/Log.ts';
import URLListValidator from '../../base/security/URLListValidator.ts';
import withoutQuery from '../../base/util/withoutQuery.ts';
import openWindow from '../../ui/util/openWindow.ts';

const URLHelper = {
  /** A URL that could run code is refused. */
  redirect(url: string, inNewWindow = false): void {
    if (!URLListValidator.validate(url)) {
      Log.error(`redirect: '${withoutQuery(url)}' is not an allowed URL`, null, 'kaw.m.URLHelper');
    } else if (inNewWindow) {
      openWindow(url, '_blank');
    } else {
      window.location.href = url;
    }
  },

  /** The URL that starts an e-mail. What is not given stays empty. */
  normalizeEmail(recipient?: string | null, subject?: string | null, body?: string | null): string {
    const address = encodeURIComponent(recipient?.trim() ?? '').replaceAll('%40', '@');
    const query = Object.entries({ subject, body })
      .flatMap(([name, value]) => (value ? `${name}=${encodeURIComponent(value)}` : []))
      .join('&');
    return `mailto:${address}${query && `?${query}`}`;
  },

  triggerEmail(recipient?: string | null, subject?: string | null, body?: string | null): void {
    URLHelper.redirect(URLHelper.normalizeEmail(recipient, subject, body));
  },
};

export default URLHelper;
