import type { LoaderLogger } from './api.ts';

/**
 * The loader's logger. It has to speak before the logging module has run: until then errors and
 * warnings go to the console, and what serves for debugging is left out.
 */
export const log: LoaderLogger = {
  fatal: writer('fatal', 'error'),
  error: writer('error', 'error'),
  warning: writer('warning', 'warn'),
  info: writer('info'),
  debug: writer('debug'),
  trace: writer('trace'),
  isLoggable: (level) => facility()?.isLoggable(level) ?? false,
};

function writer(
  level: Exclude<keyof LoaderLogger, 'isLoggable'>,
  output?: 'error' | 'warn',
): (message: string, details?: unknown) => void {
  return (message, details) => {
    const logging = facility();

    if (logging) {
      logging[level](message, details, 'kaw.ui.ModuleSystem');
    } else if (output) {
      console[output](details === undefined ? message : `${message}: ${details}`);
    }
  };
}

type Facility = typeof import('../../kaw/base/Log.ts').default;

let known: Facility | undefined;

function facility(): Facility | undefined {
  known ??= window.kaw?.ui?.require?.<Facility>('kaw/base/Log');
  return known;
}
