import Focusable from '../../ui/dom/Focusable.ts';

/** The elements inside the container that the Tab key reaches, in the order of the document. */
function tabbablesIn(container: Element): HTMLElement[] {
  return Array.from(container.querySelectorAll<HTMLElement>('*')).filter(Focusable.isTabbable);
}

export default tabbablesIn;
