import Geometry, { type Size } from '../../../ui/dom/Geometry.ts';
import scaleOf from './scaleOf.ts';

/** The size of an element without the scale of the page, or of a dialog that is about to open. */
function layoutSizeOf(element: Element): Size {
  const { width, height } = Geometry.boxOf(element);
  const scale = scaleOf(element);
  return { width: width / scale.x, height: height / scale.y };
}

export default layoutSizeOf;
