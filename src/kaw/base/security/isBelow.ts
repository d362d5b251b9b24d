/**
 * Browsers take "..;" and "x%2F..%2F" for names. Some servers leave out what follows a ";", or first decode the
 * slashes, and go up.
 */
const LEADS_UP = /(\/|%2f|%5c)(\.|%2e){2}(;|%3b|\/|%2f|%5c|$)/i;

/**
 * Whether a URL stays below the address of its service. What this says of an entity can hold "..", which would
 * lead to another application of the same server, and that would take the request for its user's wish.
 */
function isBelow(url: string, serviceUrl: string): boolean {
  // the root of the page's server can come as an empty text
  const folder = serviceUrl.replace(/\/?$/, '/');
  const [own, whole] = [folder, url].map((given) => new URL(given, document.baseURI));
  return whole!.href.startsWith(own!.href) && !LEADS_UP.test(whole!.pathname);
}

export default isBelow;
