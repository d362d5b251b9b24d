/** Milliseconds between two steps. */
const FRAME = 16;

/** The latest run of each element that scrolls. */
const running = new WeakMap<Element, object>();

/** Scrolls an element by a distance, within so many milliseconds. Another call takes over. */
function scrollOver(
  element: Element,
  delta: { left?: number; top?: number },
  duration: number,
): void {
  const { scrollLeft, scrollTop } = element;
  const start = performance.now();
  const run = {};
  running.set(element, run);

  const step = (): void => {
    const share = duration > 0 ? Math.min((performance.now() - start) / duration, 1) : 1;
    if (running.get(element) === run) {
      element.scrollLeft = scrollLeft + (delta.left ?? 0) * share;
      element.scrollTop = scrollTop + (delta.top ?? 0) * share;
      if (share < 1) {
        setTimeout(step, FRAME);
      }
    }
  };
  step();
}

export default scrollOver;
