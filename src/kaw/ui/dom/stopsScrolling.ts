/**
 * Whether a finger goes down to stop what still scrolls after a flick. That presses nothing: the browser
 * makes no click of it, and its event can't be cancelled.
 */
function stopsScrolling(event: Event | undefined): boolean {
  return event?.type === 'touchstart' && !event.cancelable;
}

export default stopsScrolling;
