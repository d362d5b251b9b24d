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

/** What cuts off the element. The page doesn't scroll what is fixed in the window. */
function findScrollAreas(element: Element): Element[] {
  const areas: Element[] = [];
  let current: Element | null = element;
  while (current && current !== document.body && getComputedStyle(current).position !== 'fixed') {
    current = current.parentElement;
    if (current && /auto|scroll|hidden/.test(getComputedStyle(current).overflow)) {
      areas.push(current);
    }
  }
  return areas.filter((area) => area !== document.body && area !== document.documentElement);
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
