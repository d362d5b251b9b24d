import cardLog from '../../util/cardLog.ts';

/** Whether a URL from a card's data may be opened or linked to: one that is a script may not. */
function isSafeUrl(url: unknown): boolean {
  // whoever opens a URL skips the blanks and control characters in its scheme
  const [start] = String(url).split(':', 1);
  const scheme = start.replace(/[\p{Cc}\s]/gu, '').toLowerCase();
  const isScript = start !== url && (scheme === 'javascript' || scheme === 'vbscript');

  if (isScript) {
    const text = `A URL with the scheme "${scheme}" is refused.`;
    cardLog.error(text);
  }
  return !isScript;
}

export default isSafeUrl;
