import FeatureDetection from '../util/_FeatureDetection.ts';

/**
 * Turns the distance from the start edge of a right-to-left box into the value that its horizontal
 * scroll position takes on this platform.
 */
const denormalizeScrollBeginRTL = FeatureDetection.initialScrollPositionIsZero()
  ? (position: number, element: Element | null | undefined): number | undefined =>
      element ? -position : undefined
  : (position: number, element: Element | null | undefined): number | undefined =>
      element ? element.scrollWidth - element.clientWidth - position : undefined;

export default denormalizeScrollBeginRTL;
