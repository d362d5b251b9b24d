import leadsUp from './leadsUp.ts';

/**
 * Whether a URL stays below the address of its service. What this says of an entity can hold "..", which would
 * lead to another application of the same server, and that would take the request for its user's wish.
 */
function isBelow(url: string, serviceUrl: string): boolean {
  // the root of the page's server can come as an empty text
  const folder = serviceUrl.replace(/\/?$/, '/');
  const [own, whole] = [folder, url].map((given) => new URL(given, document.baseURI));
  return whole!.href.startsWith(own!.href) && !leadsUp(whole!.pathname);
}

export default isBelow;
