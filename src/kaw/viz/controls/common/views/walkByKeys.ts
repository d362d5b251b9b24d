interface Walk {
  rows(): HTMLElement[];
  close(): void;
  /** Another list has opened from this one, and has the keys. */
  isCovered?(): boolean;
  /** Opens the list that hangs on a row, if there is one. */
  open?(row: HTMLElement): boolean;
  /** It hangs on a row of another list itself, and has been opened by the mouse or by keys. */
  openedBy?: 'mouse' | 'keys';
}

/**
 * Lets the user walk through an open list by keys. The focus is on its rows meanwhile, and goes back to where
 * it was when the list ends, unless the user has taken it elsewhere. Answers how to end.
 */
function walkByKeys(
  list: HTMLElement,
  { rows, close, isCovered, open, openedBy }: Walk,
): () => void {
  const opener = document.activeElement as HTMLElement | null;
  const focusRow = (row: HTMLElement | undefined) => {
    row?.setAttribute('tabindex', '-1');
    row?.focus();
  };
  const [inwards, outwards] =
    getComputedStyle(list).direction === 'rtl'
      ? ['ArrowLeft', 'ArrowRight']
      : ['ArrowRight', 'ArrowLeft'];
  const onKey = (event: KeyboardEvent) => {
    if (isCovered?.()) {
      return;
    }
    const all = rows();
    const present = all.indexOf(document.activeElement as HTMLElement);
    const openRow = () => present >= 0 && open?.(all[present]);
    const press = () => openRow() || all[present]?.click();
    const keys: Record<string, () => void> = {
      ArrowDown: () => focusRow(all[(present + 1) % all.length]),
      ArrowUp: () => focusRow(all.at(Math.max(present, 0) - 1)),
      Home: () => focusRow(all[0]),
      End: () => focusRow(all.at(-1)),
      [inwards]: openRow,
      [outwards]: () => openedBy && close(),
      Enter: press,
      ' ': press,
      Escape: close,
      Tab: close,
    };
    if (Object.hasOwn(keys, event.key)) {
      event.preventDefault();
      event.stopPropagation();
      keys[event.key]();
    }
  };

  document.addEventListener('keydown', onKey, true);
  if (openedBy === 'keys') {
    focusRow(rows()[0]);
  }
  return () => {
    document.removeEventListener('keydown', onKey, true);
    if (list.contains(document.activeElement)) {
      opener?.focus();
    }
  };
}

export default walkByKeys;
