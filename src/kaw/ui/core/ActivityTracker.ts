/**
 * Knows whether anything goes on in the page: events, renderings, a new size. What looks for changes
 * again and again can rest while nothing happens, so that an idle card costs no timer.
 */
const IDLE_AFTER = 3_000;

let lastActivity = Date.now();
let sleepers: (() => void)[] = [];

const ActivityTracker = {
  /** Something has happened. */
  refresh(): void {
    lastActivity = Date.now();
    if (sleepers.length > 0) {
      window.removeEventListener('resize', ActivityTracker.refresh);
      const woken = sleepers;
      sleepers = [];
      for (const wake of woken) {
        wake();
      }
    }
  },

  isActive(): boolean {
    return Date.now() - lastActivity < IDLE_AFTER;
  },

  /** Calls back once, at the next activity. */
  sleep(wake: () => void): void {
    window.addEventListener('resize', ActivityTracker.refresh);
    sleepers.push(wake);
  },
};

export default ActivityTracker;
