import Log from '../Log.ts';

const SCRIPT_SCHEMES = ['javascript', 'vbscript'];

/** Documents that run their scripts, as "data:text/html,…". A picture of this kind doesn't. */
const ACTIVE_DATA = /^(text\/(html|xml|xsl)|application\/xml|multipart\/|[^,;]*\+xml)/;

/**
 * Whether a URL from outside may be opened or linked to, or serve as a picture. Only what brings script
 * along is refused, and logged: any other scheme may belong to an app on the device.
 */
function isSafeUrl(url: unknown, isPicture = false): boolean {
  const [, start = '', rest = ''] = /^([^:]*):(.*)/s.exec(String(url)) ?? [];
  // whoever opens a URL skips the blanks and control characters in its scheme
  const scheme = withoutBlanks(start);
  const isScript =
    SCRIPT_SCHEMES.includes(scheme) ||
    (scheme === 'data' && !isPicture && ACTIVE_DATA.test(withoutBlanks(rest.split(',', 1)[0])));

  if (isScript) {
    Log.error(`A URL with the scheme "${scheme}" is refused.`, null, 'kaw.base.security.isSafeUrl');
  }
  return !isScript;
}

export default isSafeUrl;

function withoutBlanks(text: string): string {
  return text.replace(/[\p{Cc}\s]/gu, '').toLowerCase();
}
