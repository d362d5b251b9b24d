import Logger from '../../../../framework/common/log/Logger.ts';

interface MemoryFigures {
  usedJSHeapSize: number;
  totalJSHeapSize: number;
  jsHeapSizeLimit: number;
}

/** Lines for who measures the engine. */
const LogUtil = {
  /** With the figures of the memory before it, where the platform tells them. */
  profiling(message: string): void {
    const { memory } = (globalThis.performance ?? {}) as { memory?: MemoryFigures };
    const figures = memory
      ? [memory.usedJSHeapSize, memory.totalJSHeapSize, memory.jsHeapSizeLimit]
      : [];

    Logger.debug(figures.map((figure) => `[${figure}]`).join('') + message, 'PROFILING');
  },

  /** With the user agent before it. */
  context(message: string): void {
    Logger.debug(`[${navigator.userAgent}]${message}`, 'CONTEXT');
  },
};

export default LogUtil;
