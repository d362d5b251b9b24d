/** What is wider than that is out of sight on purpose. */
const SHEETS = 4;

/**
 * Paper can't be scrolled. Chromium makes a page smaller for what is wider than the sheet, but by no more
 * than a third, and cuts off the rest: so the page becomes as small as that needs.
 */
function fitPaper(): void {
  let zoom = '';

  window.matchMedia?.('print').addEventListener('change', ({ matches }) => {
    const { body } = document;
    if (!matches) {
      body.style.zoom = zoom;
      return;
    }

    zoom = body.style.zoom;
    const widths = [body, ...body.children].map(({ scrollWidth }) => scrollWidth);
    const sheets = Math.max(...widths) / body.clientWidth;
    if (sheets > 1 && sheets < SHEETS) {
      body.style.zoom = `calc(${zoom || 1} / ${sheets})`;
    }
  });
}

export default fitPaper;
