import sanitizeHTML from '../../base/security/sanitizeHTML.ts';
import defaultLinkTypes from '../../ui/util/defaultLinkTypes.ts';

const ELEMENTS = new Set(
  'a abbr b bdi blockquote br cite code dd dl dt em h1 h2 h3 h4 h5 h6 i li ol p pre s span strong sub sup u ul'.split(
    ' ',
  ),
);
const ATTRIBUTES = new Set(['class', 'dir', 'href', 'style', 'title']);

/** The mark of a control. It becomes an element, which must not end up inside an attribute. */
const MARK = /%%\d/;

/** Safe markup with nothing but what formats a text. Other elements leave their text behind. */
function cleanHtml(html: string): string {
  const template = document.createElement('template');
  template.innerHTML = sanitizeHTML(html);

  for (const element of template.content.querySelectorAll('*')) {
    if (!ELEMENTS.has(element.localName)) {
      element.replaceWith(...element.childNodes);
      continue;
    }
    for (const { name, value } of [...element.attributes]) {
      if (!ATTRIBUTES.has(name) || MARK.test(value)) {
        element.removeAttribute(name);
      }
    }
    // a link must not take the page away from what shows the text
    if (element.hasAttribute('href')) {
      element.setAttribute('target', '_blank');
      element.setAttribute('rel', defaultLinkTypes('', '_blank'));
    }
  }
  return template.innerHTML;
}

export default cleanHtml;
