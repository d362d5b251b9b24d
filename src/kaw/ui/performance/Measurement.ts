import Supportability from '../core/Supportability.ts';

/**
 * Measures how long things take, into the performance timeline of the platform. It does so only
 * while statistics are switched on: the timeline keeps every entry.
 */

interface Start {
  start: number;
  detail: { info: string; categories: string[] };
}

export interface MeasurementInfo {
  id: string;
  info: string;
  categories: string[];
}

const running = new Map<string, Start>();
let isActive: boolean | undefined;

const Measurement = {
  /** A measurement of the same id that is still running starts anew. */
  start(id: string, info: string, categories: string[] = []): void {
    isActive ??= Supportability.isStatisticsEnabled() && !!window.performance?.measure;
    if (isActive) {
      running.set(id, { start: window.performance.now(), detail: { info, categories } });
    }
  },

  /** Without a start, nothing is recorded. */
  end(id: string): void {
    const measurement = running.get(id);
    if (running.delete(id)) {
      window.performance.measure(id, measurement);
    }
  },

  /** Measures one action. What it is called is asked for only when anybody wants to know. */
  run<Result>(describe: () => MeasurementInfo, action: () => Result): Result {
    if (isActive === false) {
      return action();
    }
    const { id, info, categories } = describe();
    Measurement.start(id, info, categories);
    try {
      return action();
    } finally {
      Measurement.end(id);
    }
  },
};

export default Measurement;
