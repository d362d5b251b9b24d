/**
 * The element that gives the chart of a card the size of an image. A chart that can't be sketched is
 * drawn in it, and cut out as text.
 */
import XMLHelper from '../../ui/util/XMLHelper.ts';
import type { CardInfo } from '../CardInfo.ts';

const NAMESPACE = 'http://www.w3.org/2000/svg';

/** A start tag without its end. In markup only attribute values may hold a further "<". */
const START_TAG = /<[^\s/>]+(?:\s[^\s=>]+="[^"]*")*/;

const imageRoot = {
  /** Charts find their size by this start of its id. */
  PREFIX: '--AnalyticalContent--',

  /** The root is emptied, so it does not grow with the contents that the card has had. */
  setupDomRefForViz(info: CardInfo, width: number, height: number): HTMLElement {
    const id = imageRoot.PREFIX + info.cardId;
    const root = document.getElementById(id) ?? createRoot(id);
    const content = info.card?.getBaseContent()?.getId();

    // as a card of another type it had another root
    if (info.domRef !== root) {
      info.domRef?.remove();
      info.domRef = root;
    }
    for (const child of root.firstChild ? Array.from(root.children) : []) {
      if (child.id !== content) {
        child.remove();
      }
    }
    root.setAttribute('width', `${width}px`);
    root.setAttribute('height', `${height}px`);
    return root;
  },

  /**
   * A document of its own; nothing where there is no chart. One that has left no sketch is looked for in
   * the root by its class, since a message or a placeholder may stand before it.
   */
  extractVizSVG(
    { domRef }: CardInfo,
    width: number,
    height: number,
    sketch?: string,
  ): string | undefined {
    const markup = sketch ?? toXml(domRef?.querySelector('svg.v-m-root')?.outerHTML);
    const size = `xmlns="${NAMESPACE}" height="${Number(height)}" width="${Number(width)}"`;

    return (
      markup &&
      XMLHelper.withoutForbidden(
        withOrderedTexts(markup).replace(START_TAG, (tag) => toRootTag(tag, size)),
      )
    );
  },
};

export default imageRoot;

function createRoot(id: string): HTMLElement {
  const root = document.createElement('div');
  root.id = id;
  return (document.getElementById('content') ?? document.body).appendChild(root);
}

function toRootTag(tag: string, size: string): string {
  return tag
    .replace(/\s(?:xmlns|width|height)="[^"]*"/g, '')
    .replace(/\b(?:height|width): ?100%;? ?/g, '')
    .replace(' class=', ` ${size} class=`);
}

/** On a page the style sheet says it: "-5 °C" begins with its minus, whichever way the chart runs. */
function withOrderedTexts(markup: string): string {
  return START_TAG.exec(markup)?.[0].includes(' direction="rtl"')
    ? markup.replace(/<text(?=[\s>])/g, '$& unicode-bidi="plaintext"')
    : markup;
}

/** The document writes HTML; a sketch is XML already. */
function toXml(html: string | undefined): string | undefined {
  return html
    ?.replace(new RegExp(START_TAG, 'g'), (tag) => `<${tag.slice(1).replaceAll('<', '&lt;')}`)
    .replaceAll('&nbsp;', '&#160;');
}
