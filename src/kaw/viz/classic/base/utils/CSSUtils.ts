/** Styles given as text. */
const CSSUtils = {
  /** The element has no other inline style after that. */
  setDOMStyle(element: Element, text: string): void {
    element.setAttribute('style', text);
  },
};

export default CSSUtils;
