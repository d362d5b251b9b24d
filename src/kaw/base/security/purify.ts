import DOMPurify, { type Config } from 'dompurify';

/** Styles that load something, or lay the text over the page; any of them may be meant by escapes, comments, variables. */
const REACHING_STYLE = /\\|\/\*|(?:^|[;\s])--|attr\(|url\(|image-set|image\(|src\(|position/i;

/** Over a long text, one or two of these hold the page while it is laid out or painted. */
const SLOW_STYLE = /filter|text-shadow|reflect|(?:^|[^-\w]|webkit-)column(?:s|-count|-width)/i;

/** Two hundred of these, over a long text, hold the page while it is painted. Who inherits them has them all. */
const PAINTED_STYLE = /shadow|gradient|dotted|dashed/i;
const INHERITED_STYLE =
  /(?:all|display|ground|image|shadow|(?:border|outline)[-\w]{0,20})\s*:\s*inherit/i;

/** So many characters the painted styles of a text may have: some fifty usual ones, or a hundred gradients in one. */
const MAX_PAINTED = 3_000;

/**
 * Grids, flexible boxes and what is laid out like them, also by the system's own classes. A browser lays each of them
 * out several times for every one around it: three within one another are fast, and a dozen hold the page for good.
 */
const BOX =
  ':is(fieldset, [style*="grid" i], [style*="flex" i], [class*="kaw" i], [class*="viz-" i], [class*="suiteUi" i])';
const BOX_WITHIN_THREE = `${BOX} ${BOX} ${BOX} ${BOX}`;

/** For each tag, a parser looks through the elements that are open: 1 MB of tags would hold the page for minutes. */
const MAX_TAGS = 50_000;

/** A browser's layout goes as deep as the text: some hundred boxes within one another crash the page. */
const MAX_DEPTH = 100;

/**
 * What all sanitisers share: the body of a document that holds what `config` allows of the markup. It
 * has no code, no data attributes and no styles that reach out, and its ids have a prefix. Tags that
 * a browser can't take are shown as they are written, and what lies too deep is plain text, or has no styles.
 */
function purify(markup: string, config: Config): HTMLElement {
  const body = DOMPurify.sanitize(withoutHarmToParsers(markup), {
    ...config,
    ALLOW_DATA_ATTR: false,
    SANITIZE_NAMED_PROPS: true,
    RETURN_DOM: true,
  }) as HTMLElement;

  limitDepth(body, MAX_DEPTH);
  let painted = 0;
  for (const element of body.querySelectorAll('[style]')) {
    const style = element.getAttribute('style')!;
    const isPainted = PAINTED_STYLE.test(style);
    painted += isPainted ? style.length : 0;
    if (
      [REACHING_STYLE, SLOW_STYLE, INHERITED_STYLE].some((refused) => refused.test(style)) ||
      (isPainted && painted > MAX_PAINTED)
    ) {
      element.removeAttribute('style');
    }
  }
  for (const element of body.querySelectorAll(BOX_WITHIN_THREE)) {
    element.removeAttribute('style');
    element.removeAttribute('class');
  }
  return body;
}

export default purify;

/** Thousands of templates within one another crash the page while they are being parsed. */
function withoutHarmToParsers(markup: string): string {
  let count = 0;
  return markup.replace(/<(template)?/gi, (start, template?: string) => {
    count += 1;
    return template || count > MAX_TAGS ? start.replace('<', '&lt;') : start;
  });
}

function limitDepth(parent: Element, depth: number): void {
  let element = parent.firstElementChild;
  while (element) {
    const next = element.nextElementSibling;
    if (depth > 0) {
      limitDepth(element, depth - 1);
    } else {
      element.replaceWith(element.textContent ?? '');
    }
    element = next;
  }
}
