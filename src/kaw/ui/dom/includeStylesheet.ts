/** Adds a style sheet to the document, after those that are there. */
function includeStylesheet(url: string, attributes: Record<string, string> = {}): HTMLLinkElement {
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  for (const [name, value] of Object.entries(attributes)) {
    link.setAttribute(name, value);
  }
  link.href = url;
  document.head.append(link);
  return link;
}

export default includeStylesheet;
