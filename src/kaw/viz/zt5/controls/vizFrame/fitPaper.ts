let isListening = false;

/**
 * No chart is drawn anew for paper, which may be narrower than the window: all that the page shows shrink
 * as pictures do while it prints.
 */
function fitPaper(): void {
  if (!isListening) {
    isListening = true;
    window.addEventListener('beforeprint', () => {
      for (const chart of findCharts()) {
        chart.setAttribute('viewBox', `0 0 ${chart.clientWidth} ${chart.clientHeight}`);
      }
    });
    window.addEventListener('afterprint', () => {
      for (const chart of findCharts()) {
        chart.removeAttribute('viewBox');
      }
    });
  }
}

export default fitPaper;

function findCharts(): Iterable<Element> {
  return document.querySelectorAll('.kawVizFrame svg.v-m-root');
}
