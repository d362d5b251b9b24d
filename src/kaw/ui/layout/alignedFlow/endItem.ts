/** Puts the end item of an aligned flow layout into its corner, and keeps the items out of there. */
import Localization from '../../../base/i18n/Localization.ts';

interface Elements {
  root: HTMLElement;
  /** The wrapper of the last item. */
  last: HTMLElement;
  end: HTMLElement;
}

const endItem = {
  position(root: HTMLElement, end: HTMLElement): void {
    const { paddingLeft, paddingRight, paddingTop } = getComputedStyle(root);
    const offset = Localization.getRTL() ? { left: paddingLeft } : { right: paddingRight };
    Object.assign(end.style, offset, { bottom: paddingTop });
  },

  /** Sizes the last spacer: it lies behind the last item where the end item fits there, else below. */
  keepRoom(elements: Elements, doItemsWrap: () => boolean): void {
    const { root, last, end } = elements;
    // behind it may be the indicator of a busy layout
    const spacers = root.querySelectorAll<HTMLElement>(':scope > .kawUiAFLayoutSpacer');
    const { style } = spacers[spacers.length - 1];
    // its former size must not move what is measured
    Object.assign(style, { width: '', minWidth: '', display: '' });

    const [width, height] = [end.offsetWidth, end.offsetHeight];
    const margins = marginsOf(end);
    const fits = getRoomAfterLast(elements) >= margins.left + width + margins.right;
    const isHigherThanRow = end.offsetTop < last.offsetTop;
    const wraps = doItemsWrap();

    if (fits && wraps && !isHigherThanRow) {
      style.height = '0';
    } else {
      if (fits && wraps) {
        style.height = `${Math.max(0, height - last.offsetTop)}px`;
      }
      if (!fits || (isHigherThanRow && (!wraps || coversLast(elements)))) {
        style.height = `${height}px`;
      }
      style.display = 'block';
    }
    Object.assign(style, {
      width: `${width}px`,
      minWidth: `${width}px`,
      marginLeft: `${margins.left}px`,
      marginRight: `${margins.right}px`,
    });
  },
};

export default endItem;

function getRoomAfterLast({ root, last }: Elements): number {
  const { left, right } = marginsOf(last);
  return Localization.getRTL()
    ? last.offsetLeft - left
    : root.offsetWidth - (last.offsetLeft + last.offsetWidth + right);
}

function coversLast({ last, end }: Elements): boolean {
  const inset = end.offsetLeft - last.offsetLeft;
  return last.offsetTop >= end.offsetTop && inset >= 0 && inset <= last.offsetWidth;
}

function marginsOf(element: HTMLElement): { left: number; right: number } {
  const { marginLeft, marginRight } = getComputedStyle(element);
  return { left: Number.parseFloat(marginLeft) || 0, right: Number.parseFloat(marginRight) || 0 };
}
