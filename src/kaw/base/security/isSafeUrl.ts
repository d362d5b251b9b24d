import Log from '../Log.ts';

const SCRIPT_SCHEMES = ['javascript', 'vbscript'];

/**
 * Whether a URL from outside may be opened or linked to. Only a script is refused, and logged: any
 * other scheme may belong to an app on the device.
 */
function isSafeUrl(url: unknown): boolean {
  const [, start = ''] = /^([^:]*):/.exec(String(url)) ?? [];
  // whoever opens a URL skips the blanks and control characters in its scheme
  const scheme = start.replace(/[\p{Cc}\s]/gu, '').toLowerCase();
  const isScript = SCRIPT_SCHEMES.includes(scheme);

  if (isScript) {
    Log.error(`A URL with the scheme "${scheme}" is refused.`, null, 'kaw.base.security.isSafeUrl');
  }
  return !isScript;
}

export default isSafeUrl;
