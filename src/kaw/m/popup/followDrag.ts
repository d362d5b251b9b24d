import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';

/**
 * Tells how far the mouse is from where it was pressed, until it is released. The function that is
 * answered ends the drag early; `onEnd` runs once either way.
 */
function followDrag(
  press: ControlEvent,
  onMove: (right: number, down: number) => void,
  onEnd?: () => void,
): () => void {
  const { clientX = 0, clientY = 0 } = press;
  let isOver = false;
  const zoom = PageGeometry.zoom();
  const move = (event: MouseEvent) =>
    onMove((event.clientX - clientX) / zoom, (event.clientY - clientY) / zoom);
  const end = () => {
    if (!isOver) {
      isOver = true;
      document.removeEventListener('mousemove', move);
      document.removeEventListener('mouseup', end);
      onEnd?.();
    }
  };
  document.addEventListener('mousemove', move);
  document.addEventListener('mouseup', end);
  return end;
}

export default followDrag;
