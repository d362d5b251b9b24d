import { Element as ControlElement } from '../../../../ui/core/Element.ts';
import type { VizFrame } from '../VizFrame.ts';

let isListening = false;

/**
 * Paper may be narrower than the window: all charts of the page shrink as pictures do while it prints. Where the
 * browser tells that it has laid out the page for paper, they are drawn anew, so that their texts keep their size.
 */
function fitPaper(): void {
  if (!isListening) {
    isListening = true;
    window.addEventListener('beforeprint', () => makePictures(true));
    window.addEventListener('afterprint', () => makePictures(false));
    window.matchMedia?.('print').addEventListener('change', ({ matches }) => {
      for (const chart of findCharts()) {
        ControlElement.closestTo<VizFrame>(chart)?._validateSize();
      }
      makePictures(matches);
    });
  }
}

export default fitPaper;

function makePictures(isPrinting: boolean): void {
  for (const chart of findCharts()) {
    if (isPrinting) {
      chart.setAttribute('viewBox', `0 0 ${chart.clientWidth} ${chart.clientHeight}`);
    } else {
      chart.removeAttribute('viewBox');
    }
  }
}

function findCharts(): Iterable<Element> {
  return document.querySelectorAll('.kawVizFrame svg.v-m-root');
}
