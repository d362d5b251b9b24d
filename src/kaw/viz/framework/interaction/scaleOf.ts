import Geometry from '../../../ui/dom/Geometry.ts';
import type { Point } from './events.ts';

/** By how much CSS transforms enlarge an element; 1 where its size is not known. */
function scaleOf(element: Element): Point {
  const { width, height } = Geometry.boxOf(element);
  const { offsetWidth, offsetHeight } = element as Partial<HTMLElement>;
  // the size in the layout is rounded
  const ratio = (drawn: number, laidOut: number) =>
    drawn && laidOut && Math.abs(drawn - laidOut) >= 1 ? drawn / laidOut : 1;

  return {
    x: ratio(width, offsetWidth || element.clientWidth),
    y: ratio(height, offsetHeight || element.clientHeight),
  };
}

export default scaleOf;
