/**
 * How far a wrapped element that is written from right to left has been scrolled. Platforms count its
 * `scrollLeft` from different ends; these distances are the same everywhere.
 */
import FeatureDetection from '../../util/_FeatureDetection.ts';
import jQuery from '../jQuery.ts';

declare global {
  interface JQuery {
    /** The hidden width on the left. Undefined when nothing is wrapped. */
    scrollLeftRTL(): number | undefined;
    /** The hidden width on the right, where reading begins. */
    scrollRightRTL(): number | undefined;
  }
}

function getHiddenWidths(element: Element): { left: number; right: number } {
  const { scrollLeft, scrollWidth, clientWidth } = element;
  const hidden = scrollWidth - clientWidth;
  const left = FeatureDetection.initialScrollPositionIsZero() ? hidden + scrollLeft : scrollLeft;
  return { left, right: hidden - left };
}

Object.assign(jQuery.fn, {
  scrollLeftRTL(this: JQuery) {
    return this[0] && getHiddenWidths(this[0]).left;
  },
  scrollRightRTL(this: JQuery) {
    return this[0] && getHiddenWidths(this[0]).right;
  },
});

export default jQuery;
