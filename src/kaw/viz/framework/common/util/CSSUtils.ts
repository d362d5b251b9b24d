/** Style texts from chart properties. */
const CSSUtils = {
  /** Sets each declaration of the text as an inline style. A value ends at its first colon. */
  setDOMStyle(element: ElementCSSInlineStyle, text: string | null | undefined): void {
    for (const declaration of text?.split(';') ?? []) {
      const [name, value] = declaration.split(':').map((part) => part.trim());
      if (name && value !== undefined) {
        element.style.setProperty(name.replace(/([a-z])([A-Z])/g, '$1-$2').toLowerCase(), value);
      }
    }
  },
};

export default CSSUtils;
