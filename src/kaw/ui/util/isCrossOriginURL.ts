/**
 * Whether the URL, absolute or relative, belongs to another origin than the page. An opaque origin is
 * foreign to all others. Throws for a text that is no URL.
 */
function isCrossOriginURL(url: string): boolean {
  const { origin } = new URL(url, document.baseURI);
  return origin === 'null' || origin !== window.location.origin;
}

export default isCrossOriginURL;
