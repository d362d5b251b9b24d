/** Writes how long cards take into the performance timeline, while "kawUiXxMeasureCards" is on. */
import config from '../../../base/config.ts';

const Measurement = {
  getActive(): boolean {
    const isOn = config.get({
      name: 'kawUiXxMeasureCards',
      type: config.Type.Boolean,
      external: true,
    });
    return isOn && !!window.performance?.mark && !!window.performance.measure;
  },

  start(name: string, detail?: string): PerformanceMark | null {
    return Measurement.getActive() ? performance.mark(`${name}-start`, { detail }) : null;
  },

  /** Measures from the start of that name. Without one there is only the mark. */
  end(name: string): PerformanceMark | null {
    if (!Measurement.getActive()) {
      return null;
    }
    const start = findMark(`${name}-start`);
    const detail = start?.detail ?? '';
    const mark = performance.mark(`${name}-end`, { detail });
    if (start) {
      performance.measure(name, { start: start.name, end: mark.name, detail });
    }
    return mark;
  },

  hasEnded(name: string): boolean {
    return Measurement.getActive() && !!findMark(`${name}-end`);
  },
};

function findMark(name: string): PerformanceMark | undefined {
  return performance.getEntriesByName(name, 'mark')[0] as PerformanceMark | undefined;
}

export default Measurement;
