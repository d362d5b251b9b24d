/** Styles travel between the drawing operations as a whole attribute, as markup needs them. */
import encodeXML from '../../../../../base/security/encodeXML.ts';
import parseMarkup from '../../../../../ui/dom/parseMarkup.ts';

const styleAttribute = {
  /** No declarations give no attribute. */
  wrap(declarations: string): string {
    return declarations && `style="${encodeXML(declarations)}"`;
  },

  /** The declarations, which may also come bare. */
  unwrap(text: string | null | undefined): string {
    if (!text?.startsWith('style="')) {
      return text ?? '';
    }
    const { firstElementChild } = parseMarkup(`<i ${text}></i>`, document.body);
    return firstElementChild?.getAttribute('style') ?? '';
  },
};

export default styleAttribute;
