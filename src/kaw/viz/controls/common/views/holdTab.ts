import Focusable from '../../../../ui/dom/Focusable.ts';

/**
 * Keeps the Tab key within an element, which gets the focus unless it has it already. Answers how to end:
 * the focus then goes back to where it was, if that was elsewhere.
 */
function holdTab(holder: HTMLElement, close?: () => void): () => void {
  const opener = document.activeElement as HTMLElement | null;
  const isOutside = !holder.contains(opener);
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Tab') {
      const search = { scope: holder, forward: !event.shiftKey };
      event.preventDefault();
      Focusable.findTabbable(event.target as Node, search).element?.focus();
    } else if (event.key === 'Escape' && close) {
      event.preventDefault();
      event.stopPropagation();
      close();
    }
  };

  holder.addEventListener('keydown', onKey);
  if (isOutside) {
    holder.tabIndex = -1;
    holder.focus({ preventScroll: true });
  }
  return () => {
    holder.removeEventListener('keydown', onKey);
    if (isOutside && holder.contains(document.activeElement)) {
      opener?.focus();
    }
  };
}

export default holdTab;
