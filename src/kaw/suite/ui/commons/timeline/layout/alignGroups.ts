import isDisplayed from '../../../../../ui/dom/isDisplayed.ts';
import marks from '../marks.ts';
import measure from './measure.ts';

/** Pixels between the start of an entry and its piece of the axis. */
const AXIS_DISTANCE = 30;

/** Moves the first lower entry of each group of a horizontal timeline under its piece of the axis. */
function alignGroups(root: HTMLElement, isRtl: boolean): void {
  const side = isRtl ? 'right' : 'left';
  const startOf = (element: HTMLElement) =>
    isRtl ? measure.width(root) - element.offsetLeft - measure.width(element) : element.offsetLeft;
  const endOf = (element: HTMLElement) => startOf(element) + measure.width(element);

  const row = marks.find(root, 'HorizontalBottomLine');
  const entries = marks.findAll(row, 'ItemLiWrapperV').filter(isDisplayed);
  for (const [index, entry] of entries.entries()) {
    const line =
      entry.hasAttribute('firstgroupevenitem') && document.getElementById(`${entry.id}-line`);
    if (line) {
      const taken =
        index > 0
          ? endOf(entries[index - 1])
          : measure.style(entry.parentElement, `padding-${side}`);
      entry.style.setProperty(`margin-${side}`, `${startOf(line) - AXIS_DISTANCE - taken}px`);
    }
  }
}

export default alignGroups;
