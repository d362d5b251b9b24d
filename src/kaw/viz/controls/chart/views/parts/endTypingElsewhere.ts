/**
 * A press beside the host ends the typing elsewhere, which a chart's own elements do not do. Answers how
 * to stop that.
 */
function endTypingElsewhere(host: HTMLElement): () => void {
  const leave = ({ target }: MouseEvent) => {
    const focused = document.activeElement as HTMLElement | null;
    const isElsewhere = focused && focused !== document.body && !host.contains(focused);

    if (isElsewhere && host.parentNode?.contains(target as Node)) {
      focused.blur();
    }
  };
  document.addEventListener('mousedown', leave);
  return () => document.removeEventListener('mousedown', leave);
}

export default endTypingElsewhere;
