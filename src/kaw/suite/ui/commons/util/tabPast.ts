/**
 * While a Tab key is handled: has the browser go on from behind an element, or from before it, past everything
 * inside that can take the focus. It does so right after the handlers, and needs the place to start from until then.
 */
function tabPast(element: Element | null, isForward: boolean): void {
  const edge = document.createElement('span');
  edge.tabIndex = 0;
  element?.[isForward ? 'after' : 'before'](edge);
  edge.focus({ preventScroll: true });
  // a quick next key must not lead back to it
  edge.addEventListener('blur', () => edge.remove(), { once: true });
  setTimeout(() => edge.remove());
}

export default tabPast;
