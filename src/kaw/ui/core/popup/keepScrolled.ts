/**
 * A rendering takes away the size of a popup for a moment, and with it what its user has scrolled to. Answers what
 * brings that back.
 */
function keepScrolled(root: Element | null): () => void {
  const parts = [root, ...(root?.querySelectorAll('*') ?? [])].flatMap((element) =>
    element?.scrollTop || element?.scrollLeft
      ? [{ element, left: element.scrollLeft, top: element.scrollTop }]
      : [],
  );
  return () => {
    for (const { element, left, top } of parts) {
      // one that has been scrolled since then stays there
      element.scrollLeft ||= left;
      element.scrollTop ||= top;
    }
  };
}

export default keepScrolled;
