import FocusHandler from '../../../../ui/core/FocusHandler.ts';

/**
 * Moves an element in the document. By itself it would lose the focus, and all that was scrolled would be back at its
 * beginning.
 */
function keepState(root: Element, move: () => void): void {
  const { activeElement } = document;
  const scrolled = [root, ...root.querySelectorAll('*')]
    .map((element) => ({ element, left: element.scrollLeft, top: element.scrollTop }))
    .filter(({ left, top }) => left || top);
  move();
  for (const { element, left, top } of scrolled) {
    element.scrollLeft = left;
    element.scrollTop = top;
  }
  if (root.contains(activeElement)) {
    FocusHandler.giveBack(activeElement as HTMLElement);
  }
}

export default keepState;
