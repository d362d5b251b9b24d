/** What is wider than that is out of sight on purpose. */
const SHEETS = 4;

/** The style sheet reads it on paper alone, so the window keeps its sizes and scroll positions. */
const ZOOM = '--kawPaperZoom';

/**
 * Paper can't be scrolled. Chromium makes a page smaller for what is wider than the sheet, but by no more
 * than a third, and cuts off the rest: so that becomes as small as it needs, and what is around it stays readable.
 */
function fitPaper(): void {
  window.matchMedia?.('print').addEventListener('change', ({ matches }) => {
    if (matches) {
      fitTables();
      const { body, documentElement } = document;
      const { dir } = documentElement;
      if (dir === 'rtl') {
        // an element tells how far its content reaches out at the end of its lines, but not at their beginning
        documentElement.dir = 'ltr';
        shrink(body, body.clientWidth);
        documentElement.dir = dir;
      }
      shrink(body, body.clientWidth);
    } else {
      for (const element of document.querySelectorAll<HTMLElement>(`[style*="${ZOOM}"]`)) {
        element.style.removeProperty(ZOOM);
      }
    }
  });
}

export default fitPaper;

/** A table is as wide as its words ask for, and would lie over what stands beside it. */
function fitTables(): void {
  const parts = [...document.querySelectorAll('table')].map(
    (table) => [table, table.parentElement!.clientWidth / table.offsetWidth] as const,
  );
  for (const [table, part] of parts) {
    if (part < 1 && part > 1 / SHEETS) {
      table.style.setProperty(ZOOM, `${part}`);
    }
  }
}

function shrink(element: HTMLElement, room: number): void {
  const { clientWidth } = element;
  const wide =
    clientWidth > room ? [] : boxesIn(element).filter((child) => widthOf(child) > clientWidth);
  if (wide.length === 1) {
    shrink(wide[0]!, clientWidth);
  }

  // several have one size, and beside others there is less room
  const sheets = widthOf(element) / room;
  if (sheets > 1 && sheets < SHEETS) {
    const { zoom } = getComputedStyle(element);
    element.style.setProperty(ZOOM, `${Number(zoom) / sheets}`);
  }
}

/** On paper, dialogs are in line with the page: what holds them has no box of its own. */
function boxesIn({ children }: Element): HTMLElement[] {
  return ([...children] as HTMLElement[]).flatMap((child) =>
    getComputedStyle(child).display === 'contents' ? boxesIn(child) : child,
  );
}

/** With all that reaches out of it in view. An element that has become smaller tells the width that it had. */
function widthOf(element: HTMLElement): number {
  const { overflowX, zoom } = getComputedStyle(element);
  return Number(zoom) * (overflowX === 'visible' ? element.scrollWidth : element.clientWidth);
}
