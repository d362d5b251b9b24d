const longest = 2 ** 31 - 1;

/** A delay as the native timers take it: whole milliseconds, never negative. */
export function toDelay(ms: unknown): number {
  return Math.min(Math.max(Math.trunc(Number(ms)) || 0, 0), longest);
}
