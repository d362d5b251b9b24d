/**
 * A rendering takes away the size of a popup for a moment, and with it what its user has scrolled to. Answers what
 * brings that back, unless something else shows there by then: the next step of a wizard begins at its top.
 */
function keepScrolled(root: Element | null): () => void {
  const elements = root ? [root, ...root.querySelectorAll('*')] : [];
  const parts = elements
    .filter(({ scrollLeft, scrollTop }) => scrollLeft || scrollTop)
    .map(keepPart);
  return () => {
    for (const bringBack of parts) {
      bringBack();
    }
  };
}

export default keepScrolled;

function keepPart(element: Element): () => void {
  const { scrollLeft, scrollTop } = element;
  const first = findFirstInView(element);
  return () => {
    if (!first || isShown(first.id)) {
      // one that has been scrolled since then stays there
      element.scrollLeft ||= scrollLeft;
      element.scrollTop ||= scrollTop;
    }
  };
}

/** The first part in view that can be found again. Rows may be others by then, so their list stands for them. */
function findFirstInView(scroller: Element): Element | undefined {
  const { top } = scroller.getBoundingClientRect();
  const first = [...scroller.querySelectorAll('[id]')].find(
    (each) => each.getBoundingClientRect().bottom > top && !each.querySelector('[id]'),
  );
  return first?.closest('li, tr')?.parentElement?.closest('[id]') ?? first;
}

function isShown(id: string): boolean {
  return !!document.getElementById(id)?.getClientRects().length;
}
