/** For how long the page may be still between two steps of a scroll on a busy device, in milliseconds. */
const PAUSE = 250;

/** On the clock by which the device dates its events. */
let scrolledAt = Number.NEGATIVE_INFINITY;
document.addEventListener('scroll', ({ timeStamp }) => (scrolledAt = timeStamp), {
  capture: true,
  passive: true,
});

/**
 * Whether a finger goes down to stop what still scrolls after a flick. That presses nothing: the browser
 * makes no click of it, and its event can't be cancelled. Where the controls stand in the body itself, no
 * touch can be, so that the page must have scrolled just before.
 */
function stopsScrolling(event: Event | undefined): boolean {
  return event?.type === 'touchstart' && !event.cancelable && event.timeStamp - scrolledAt < PAUSE;
}

export default stopsScrolling;
