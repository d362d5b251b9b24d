/** What is corrected after the popup has placed a popover: sums over its measures, and nothing else. */
import type { Box, Size } from '../../ui/dom/Geometry.ts';
import pixels, { type Lengths } from '../popup/pixels.ts';
import type { Side } from './chooseSide.ts';

export interface Edges {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** In pixels; boxes count from the corner of the page. */
export interface Measures {
  /** Its place is how far the page has scrolled. */
  window: Box;
  /** What the styles `right` and `bottom` count from the edges of. */
  frame: Size;
  popover: Box;
  opener: Box;
  arrow: Size;
  /** To keep from the edges of the page. */
  margins: Edges;
  borders: Edges;
  /** The heights of the headers, the footer and the margins of the content. */
  bars: { above: number; below: number };
  offset: { x: number; y: number };
  arrowOffset: number;
  shadow: number;
  /** The width of a scroll bar that needs room beside the content. */
  scrollbar: number;
  isRTL: boolean;
}

const corrections = {
  /** Moves one margin up to the opener, so that staying in sight never covers that. */
  keepOffOpener(side: Side, measures: Measures): Measures {
    const { window, opener, offset, isRTL } = measures;
    const gap = measures.arrowOffset + measures.shadow;
    const margins = { ...measures.margins };
    const pageWidth = window.x + window.width;
    const pageHeight = window.y + window.height;
    if (side === 'Top') {
      margins.bottom = Math.max(margins.bottom, pageHeight - opener.y + gap - offset.y);
    } else if (side === 'Bottom') {
      margins.top = opener.y + opener.height + gap + offset.y;
    } else if (side === (isRTL ? 'Left' : 'Right')) {
      margins.left = opener.x + opener.width + gap + (isRTL ? -offset.x : offset.x);
    } else {
      margins.right = pageWidth - opener.x + gap - (isRTL ? opener.width : offset.x);
    }
    return { ...measures, margins };
  },

  /** Nothing for a popover that stands between the margins. */
  ofRoot(side: Side, measures: Measures): Lengths {
    return { ...acrossPage(measures), ...downPage(side, measures) };
  },

  largestContent({ window, margins, borders, bars }: Measures): Size {
    const width = window.x + window.width - margins.left - margins.right;
    const height = window.y + window.height - margins.top - margins.bottom;
    return {
      width: width - borders.left - borders.right,
      height: Math.max(0, height - bars.above - bars.below - borders.top - borders.bottom),
    };
  },

  /** Without a fixed height, the content may become higher and lower while it is shown. */
  ofContent(measures: Measures, fixedHeight: number | undefined): Lengths {
    const { width, height } = corrections.largestContent(measures);
    return fixedHeight === undefined
      ? { 'max-width': width, height: '', 'max-height': height }
      : { 'max-width': width, height: Math.min(fixedHeight, height) };
  },

  /** Points at the middle of the opener, as far as the popover's corners allow. */
  ofArrow(side: Side, measures: Measures): { top: number } | { left: number } | { right: number } {
    const { popover, opener, arrow, borders, arrowOffset } = measures;
    const centre = (start: number, size: keyof Size) =>
      pixels.clamp(
        start + (opener[size] - arrow[size]) / 2,
        arrowOffset,
        popover[size] - arrowOffset - arrow[size],
      );

    if (side === 'Left' || side === 'Right') {
      return { top: centre(opener.y - popover.y - borders.top, 'height') };
    }
    const fromRight = popover.x + popover.width - opener.x - opener.width + borders.right;
    return measures.isRTL
      ? { right: centre(fromRight, 'width') }
      : { left: centre(opener.x - popover.x - borders.left, 'width') };
  },
};

function acrossPage({ window, frame, popover, margins, scrollbar, isRTL }: Measures): Lengths {
  const pageWidth = window.x + window.width;
  const right = frame.width - pageWidth + margins.right;
  if (pageWidth - margins.right - margins.left < popover.width) {
    return { left: margins.left, right };
  }
  if (popover.x < margins.left) {
    return isRTL ? { left: margins.left, right: '' } : { left: margins.left };
  }
  const isOut = pageWidth - popover.x - popover.width < margins.right + scrollbar;
  return isOut ? { left: '', right } : {};
}

/** Where there is too little room, the edge at the opener stays, whatever the content does. */
function downPage(side: Side, { window, frame, popover, margins }: Measures): Lengths {
  const pageHeight = window.y + window.height;
  const bottom = frame.height - pageHeight + margins.bottom;
  if (pageHeight - margins.top - margins.bottom < popover.height) {
    return { top: side === 'Top' ? '' : margins.top, bottom: side === 'Bottom' ? '' : bottom };
  }
  if (popover.y < margins.top) {
    return { top: margins.top };
  }
  return pageHeight - popover.y - popover.height < margins.bottom ? { top: '', bottom } : {};
}

export default corrections;
