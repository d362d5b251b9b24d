import PageGeometry from '../../../../../ui/dom/PageGeometry.ts';
import type { Dock } from './FeedList.ts';

type Part = JQuery<HTMLElement>;
type Parts = Record<'root$' | 'container$' | 'content$' | 'header$' | 'list$' | 'arrow$', Part>;

const MARGIN = 8;
/** From the top of the page. */
const LEAST_TOP = 5;

const heightOf = (part$: Part) => part$.outerHeight() ?? 0;
const widthOf = (part$: Part) => part$.outerWidth() ?? 0;

/**
 * Places a list beside its dock, to the left where there is room, so that its arrow points there. A dock
 * that lies too low is raised.
 */
function placeFeedList(parts: Parts, dock: Dock, side?: 'left' | 'right'): 'left' | 'right' {
  const { root$, container$, content$, header$, list$, arrow$ } = parts;
  const page = Math.max(document.body.offsetHeight, PageGeometry.windowSize().height);
  const header = heightOf(header$);
  list$.css('max-height', page - header - 15);

  const height = heightOf(list$) + header + 5;
  const width = Math.max(widthOf(list$), widthOf(header$));
  const arrow = widthOf(arrow$);
  const pointer = heightOf(arrow$) + 18;
  const placed = side ?? (width + (3 / 4) * arrow > dock.x ? 'right' : 'left');

  const overshoot = Math.max(0, dock.y - page + pointer / 2 + MARGIN);
  dock.y = Math.min(dock.y, page - pointer / 2 - MARGIN);
  const top = Math.max(dock.y - overshoot + pointer / 2 + MARGIN - height, LEAST_TOP);
  const arrowTop = Math.min(dock.y - top - 12, page - pointer - MARGIN - top - overshoot);

  const isRight = placed === 'right';
  const gap = (3 / 4) * arrow;
  const beside = isRight ? dock.x + dock.shelfWidth + gap : dock.x - width - gap;
  const left = keepInWindow(beside, width + 2);
  root$.css({ position: 'absolute', left, top });
  // over its dock, the list has nowhere to point
  arrow$.css('visibility', left === beside ? '' : 'hidden');
  arrow$.css({ left: isRight ? 2 - arrow / 2 : width - arrow / 2 - 2, top: arrowTop });
  content$.css({ width, height });
  container$.css({ width: width + 2, height });
  return placed;
}

export default placeFeedList;

/** A shelf can be as wide as a phone, with no room on either side. */
function keepInWindow(left: number, width: number): number {
  const { x } = PageGeometry.scrolled();
  const most = x + PageGeometry.windowSize().width - width - MARGIN;
  return Math.max(Math.min(left, most), x);
}
