/** Whether controls move at all, and when an element has stopped moving. */
import ControlBehavior from '../../ui/core/ControlBehavior.ts';

const END_EVENTS = ['animationend', 'transitionend'];

/** How much longer than its duration an animation may take to report its end, in milliseconds. */
const GRACE = 50;

const animation = {
  isOn(): boolean {
    const mode = ControlBehavior.getAnimationMode();
    return mode !== 'none' && mode !== 'minimal';
  },

  /**
   * Calls back once: when the element's animation or transition has ended or should have, and at once
   * where it has none. Answers a function that gives up the wait.
   */
  whenEnded(element: Element, callback: () => void): () => void {
    const duration = animation.isOn() ? durationOf(element) : 0;
    if (!duration) {
      callback();
      return () => {};
    }

    const cancel = () => {
      clearTimeout(timer);
      for (const type of END_EVENTS) {
        element.removeEventListener(type, end);
      }
    };
    const end = (event?: Event) => {
      if (!event || event.target === element) {
        cancel();
        callback();
      }
    };
    const timer = setTimeout(() => end(), duration + GRACE);
    for (const type of END_EVENTS) {
      element.addEventListener(type, end);
    }
    return cancel;
  },
};

/** The longest that its styles name, in milliseconds. */
function durationOf(element: Element): number {
  const style = getComputedStyle(element);
  const times = ['animation-duration', 'transition-duration']
    .flatMap((name) => style.getPropertyValue(name).split(','))
    .map((time) => (Number.parseFloat(time) || 0) * (time.endsWith('ms') ? 1 : 1000));
  return Math.max(...times);
}

export default animation;
