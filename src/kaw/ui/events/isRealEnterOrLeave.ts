import type { ControlEvent } from './ControlEvent.ts';

/**
 * Whether a pointer-over or pointer-out event really enters or leaves the element, and does not only
 * move between the element's own parts.
 */
function isRealEnterOrLeave(event: ControlEvent, element: Element): boolean {
  const other = event.relatedTarget as Node | null | undefined;
  return other !== element && !(other && element.contains(other));
}

export default isRealEnterOrLeave;
