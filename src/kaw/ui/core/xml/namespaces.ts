/** The namespaces that mean something else than a library of controls. */
const namespaces = {
  CORE: 'kaw.ui.core',
  VIEW: 'kaw.ui.core.mvc',
  /** Attributes of this one become custom data. */
  CUSTOM_DATA: 'kaw.ui.core.CustomData',
  HTML: 'http://www.w3.org/1999/xhtml',
  SVG: 'http://www.w3.org/2000/svg',
  DECLARATIONS: 'http://www.w3.org/2000/xmlns/',

  isMarkup({ namespaceURI }: Element): boolean {
    return namespaceURI === namespaces.HTML || namespaceURI === namespaces.SVG;
  },

  isCore(element: Element, localName: string): boolean {
    return element.namespaceURI === namespaces.CORE && element.localName === localName;
  },
};

export default namespaces;
