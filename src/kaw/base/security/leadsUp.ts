/**
 * Browsers take "..;" and "x%2F..%2F" for names. Some servers leave out what follows a ";", or first decode the
 * slashes, and go up.
 */
const STEP_UP = /(^|[/\\]|%2f|%5c)(\.|%2e){2}(;|%3b|[/\\]|%2f|%5c|$)/i;

/** A relative address can begin with steps. */
const START = /^([a-z][a-z\d+.-]*:)?([/\\]|\.{1,2}(?=[/\\]))*/i;

/** Whether the path of a URL goes up behind a name, as that of "notes/7/../../orders". */
function leadsUp(url: string): boolean {
  // browsers skip these
  const [path = ''] = url.replace(/[\t\n\r]/g, '').split(/[?#]/, 1);
  return STEP_UP.test(path.replace(START, ''));
}

export default leadsUp;
