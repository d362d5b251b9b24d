/** For how long an area may be still between two steps of a scroll on a busy device, in milliseconds. */
const PAUSE = 250;

/** When each area has scrolled last, on the clock by which the device dates its events. */
const scrolledAt = new WeakMap<EventTarget, number>();
document.addEventListener('scroll', ({ target, timeStamp }) => scrolledAt.set(target!, timeStamp), {
  capture: true,
  passive: true,
});

/**
 * Whether a finger goes down to stop what still scrolls after a flick. That presses nothing: the browser
 * makes no click of it, and its event can't be cancelled. Where the controls stand in the body itself, no
 * touch can be, so that something around it must have scrolled just before.
 */
function stopsScrolling(event: Event | undefined): boolean {
  return event?.type === 'touchstart' && !event.cancelable && isScrolling(event);
}

function isScrolling({ target, timeStamp }: Event): boolean {
  for (let area = target as Node | null; area; area = area.parentNode) {
    if (timeStamp - (scrolledAt.get(area) ?? Number.NEGATIVE_INFINITY) < PAUSE) {
      return true;
    }
  }
  return false;
}

export default stopsScrolling;
