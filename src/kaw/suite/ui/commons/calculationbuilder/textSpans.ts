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

export default { create, read };
