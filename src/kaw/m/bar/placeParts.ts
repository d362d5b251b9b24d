/** Shares the width of a bar: the right part comes first, then the left one; the middle gets the rest. */
import Localization from '../../base/i18n/Localization.ts';
import widths from '../shared/widths.ts';

export interface BarPart {
  element: HTMLElement;
  hasContent: boolean;
}

type Parts = Record<'left' | 'middle' | 'right', BarPart>;

/** The middle fills the room between the others, begins at the left one, or is centred in the bar. */
type MiddleMode = 'fill' | 'start' | 'centre';

interface Widths {
  bar: number;
  left: number;
  right: number;
}

/** Changes nothing while the width of the bar is unknown. */
function placeParts(root: HTMLElement, parts: Parts, mode: MiddleMode): void {
  const bar = widths.outer(root);
  if (!bar) {
    return;
  }
  const { left, middle, right } = parts;
  left.element.style.width = '';
  right.element.style.width = '';
  Object.assign(middle.element.style, {
    position: '',
    width: '',
    left: '',
    right: '',
    visibility: 'hidden',
  });

  const rightWidth = widths.outer(right.element);
  if (rightWidth > bar) {
    for (const { element } of [left, middle].filter((part) => part.hasContent)) {
      element.style.width = '0px';
    }
    right.element.style.width = `${bar}px`;
    return;
  }

  const leftWidth = neededWidth(left.element);
  if (bar < leftWidth + rightWidth) {
    left.element.style.width = `${bar - rightWidth}px`;
    middle.element.style.width = '0px';
    return;
  }
  const style = getMiddleStyle(middle.element, { bar, left: leftWidth, right: rightWidth }, mode);
  Object.assign(middle.element.style, { visibility: '', ...style });
}

/** The children may stick out of their part. */
function neededWidth(part: HTMLElement): number {
  const children = [...part.children].reduce((sum, child) => sum + widths.outer(child), 0);
  return Math.max(widths.outer(part), children);
}

/** Empty where the middle keeps its centred place. */
function getMiddleStyle(
  middle: HTMLElement,
  { bar, left, right }: Widths,
  mode: MiddleMode,
): Record<string, string> {
  const isRTL = Localization.getRTL();
  const free = bar - left - right;
  if (mode === 'fill') {
    const width = `${free - widths.margins(middle)}px`;
    return { position: 'absolute', width, [isRTL ? 'right' : 'left']: `${left}px` };
  }

  const besideCentred = (bar - widths.outer(middle)) / 2;
  const collides = free > 0 && Math.max(left, right) > besideCentred;
  return mode === 'start' || collides
    ? { position: 'absolute', width: `${free}px`, left: `${isRTL ? right : left}px` }
    : {};
}

export default placeParts;
