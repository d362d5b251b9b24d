/** The spans of which the text view consists, so that it can mark what is wrong. */
import PLACEHOLDER from './PLACEHOLDER.ts';
import type { ValidationError } from './tokens.ts';

const PREFIX = 'kawCalculationBuilderItemText';
/** What the user sees in place of a placeholder. */
const GAP = '\u00a0\u00a0';

function create(
  text: string,
  error: ValidationError | undefined,
  isOperator: boolean,
): HTMLElement {
  const isPlaceholder = !text || text === PLACEHOLDER;
  const span = document.createElement('span');
  span.title = error?.title ?? '';
  span.textContent = isPlaceholder ? GAP : text;
  if (isPlaceholder) {
    span.className = `${PREFIX}Empty`;
  } else if (error) {
    span.className = `${PREFIX}Error`;
  } else {
    span.className = PREFIX + (isOperator ? 'Operator' : 'Default');
  }
  return span;
}

/** The text of a line of spans. What the user has typed may stand outside of them. */
function read(line: Element): string {
  return Array.from(line.childNodes, (node) => {
    const text = node.textContent!;
    const isPlaceholder = (node as Element).className === `${PREFIX}Empty` && text === GAP;
    // the browser writes some blanks so that they don't collapse
    return isPlaceholder ? PLACEHOLDER : text.replaceAll('\u00a0', ' ');
  }).join('');
}

/** Spans that are the same as before stay: the browser takes long to lay out hundreds of new ones. */
function show(line: Element, spans: HTMLElement[]): void {
  const former = Array.from(line.childNodes);
  const start = countEqual(former, spans);
  const end = countEqual(former.slice(start).reverse(), spans.slice(start).reverse());
  for (const node of former.slice(start, former.length - end)) {
    node.remove();
  }
  const fragment = document.createDocumentFragment();
  fragment.append(...spans.slice(start, spans.length - end));
  line.insertBefore(fragment, line.childNodes[start] ?? null);
}

/** At the beginning of both. */
function countEqual(one: Node[], other: Node[]): number {
  const index = one.findIndex((node, each) => !other[each]?.isEqualNode(node));
  return index < 0 ? one.length : index;
}

export default { create, read, show };
