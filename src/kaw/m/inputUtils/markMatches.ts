import encodeXML from '../../base/security/encodeXML.ts';

/** Gives the start and end of each place to mark in a text, in their order. */
type Finder = (text: string) => [start: number, end: number][];

/** Marks places in the texts of elements, in place of earlier marks. Too many elements stay as they are. */
function markMatches(
  elements: ArrayLike<Element> | null | undefined,
  find: Finder,
  limit = 200,
): void {
  if (!elements || elements.length > limit) {
    return;
  }
  // all are read before one is written
  const markups = Array.from(elements, (element) => toMarkup(element.textContent ?? '', find));
  markups.forEach((markup, index) => {
    elements[index].innerHTML = markup;
  });
}

export default markMatches;

function toMarkup(text: string, find: Finder): string {
  let markup = '';
  let done = 0;
  for (const [start, end] of find(text)) {
    markup += encodeXML(text.slice(done, start));
    markup += `<span class="kawMInputHighlight">${encodeXML(text.slice(start, end))}</span>`;
    done = end;
  }
  return markup + encodeXML(text.slice(done));
}
