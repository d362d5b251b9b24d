const sameServer = Object.assign(
  /**
   * Whether two URLs, relative to the page or not, lead to the same server. What proves to a server who
   * asks must not reach another, whoever names that.
   */
  (url: string, other: string): boolean => serverOf(url) === serverOf(other),
  {
    /** An app that gives URLs of its own for real ones says here which they stand for. */
    getRealUrl: (url: string): string => url,
  },
);

export default sameServer;

/** A URL that can't be read leads nowhere, and so to no server of another. */
function serverOf(url: string): string | symbol {
  try {
    const { href } = new URL(url, document.baseURI);
    const { protocol, host } = new URL(sameServer.getRealUrl(href));
    return `${protocol}//${host}`;
  } catch {
    return Symbol(url);
  }
}
