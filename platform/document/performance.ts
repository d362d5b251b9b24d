/*
 * Keeps an in-memory list of timeline entries for one document and answers the browser's
 * performance calls from it. Marks, measures and entries handed in from outside go through one
 * insertion function that keeps the list sorted by start time. The readers return new arrays, so a
 * caller can't disturb that order. Default times count from the moment the object was created, not
 * from 1970.
 */
import type { TimelineEntry } from '../../src/boot/adapter/nativeHost.ts';
import type { DocumentServices } from './services.ts';

interface MeasureOptions {
  start?: string | number;
  end?: string | number;
  duration?: number;
  detail?: unknown;
}

/** The window's performance timeline. Scripts can add entries of their own with `addEntry`. */
export function createPerformance({ now }: DocumentServices) {
  const timeOrigin = now();
  let entries: TimelineEntry[] = [];

  function add<T extends TimelineEntry>(entry: T): T {
    // Inserting before the first entry that starts later keeps equal start times in the order of
    // adding.
    const next = entries.findIndex((other) => other.startTime > entry.startTime);
    entries.splice(next < 0 ? entries.length : next, 0, entry);
    return entry;
  }

  function timeOf(mark: string | number): number {
    if (typeof mark === 'number') {
      return mark;
    }
    // The list is sorted, so of several marks with one name the one with the greatest start time
    // counts, even if another was added later.
    const entry = entries.findLast(({ name, entryType }) => name === mark && entryType === 'mark');
    if (!entry) {
      throw new SyntaxError(`performance.measure: there is no mark "${mark}"`);
    }
    return entry.startTime;
  }

  function clear(entryType: string, name?: string): void {
    entries = entries.filter(
      (entry) => entry.entryType !== entryType || (name !== undefined && entry.name !== name),
    );
  }

  return {
    timeOrigin,
    now: () => now() - timeOrigin,
    addEntry: add,
    mark: (name: string, { startTime = now() - timeOrigin, detail = null } = {}) =>
      add({ name, entryType: 'mark', startTime, duration: 0, detail }),

    measure(name: string, from: string | MeasureOptions = {}, to?: string) {
      const options = typeof from === 'string' ? { start: from, end: to } : from;
      const { duration, detail = null } = options;
      // Start 100 with duration 50 gives end 150; end 150 with duration 50 gives start 100. When
      // start and end are both given, the duration is ignored.
      const end =
        options.end === undefined && duration !== undefined
          ? timeOf(options.start ?? 0) + duration
          : timeOf(options.end ?? now() - timeOrigin);
      const startTime =
        options.start === undefined && duration !== undefined
          ? end - duration
          : timeOf(options.start ?? 0);
      return add({ name, entryType: 'measure', startTime, duration: end - startTime, detail });
    },

    getEntries: () => [...entries],
    getEntriesByType: (type: string) => entries.filter(({ entryType }) => entryType === type),
    getEntriesByName: (name: string, type?: string) =>
      entries.filter(
        (entry) => entry.name === name && (type === undefined || entry.entryType === type),
      ),
    clearMarks: (name?: string) => clear('mark', name),
    clearMeasures: (name?: string) => clear('measure', name),
    clearResourceTimings: () => clear('resource'),
    setResourceTimingBufferSize() {},
    toJSON: () => ({ timeOrigin }),
  };
}
