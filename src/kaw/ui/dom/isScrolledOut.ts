import Geometry, { type Box } from './Geometry.ts';

/** Whether nothing of an element is in sight, since the page or an area around it has scrolled. */
function isScrolledOut(element: Element): boolean {
  const box = Geometry.boxOf(element);
  const { width, height } = Geometry.windowSize();
  if (!(box.width && box.height && width && height)) {
    return false;
  }
  return (
    !overlap(box, { x: 0, y: 0, width, height }) ||
    findScrollAreas(element).some((area) => !overlap(box, Geometry.boxOf(area)))
  );
}

/**
 * What cuts off the element. The page doesn't scroll what is fixed in the window, and what has its place in a
 * positioned element, such as a popover, is not cut off by those in between.
 */
function findScrollAreas(element: Element): Element[] {
  const areas: Element[] = [];
  let { position } = getComputedStyle(element);
  let area = element.parentElement;
  while (area && position !== 'fixed' && !area.contains(document.body)) {
    const style = getComputedStyle(area);
    if (position !== 'absolute' || style.position !== 'static') {
      position = style.position;
      if (/auto|scroll|hidden/.test(style.overflow)) {
        areas.push(area);
      }
    }
    area = area.parentElement;
  }
  return areas;
}

function overlap(one: Box, other: Box): boolean {
  return (
    one.x < other.x + other.width &&
    other.x < one.x + one.width &&
    one.y < other.y + other.height &&
    other.y < one.y + one.height
  );
}

export default isScrolledOut;
