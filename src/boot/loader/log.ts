import type { LoaderLogger } from './api.ts';

/**
 * The loader's logger. It has to speak before the logging module has run: until then errors and
 * warnings go to the console, and what serves for debugging is left out.
 */
export const log: LoaderLogger = {
  error: (message, details) => write('error', message, details, console.error),
  warning: (message, details) => write('warning', message, details, console.warn),
  info: (message, details) => write('info', message, details),
  debug: (message, details) => write('debug', message, details),
  isLoggable: () => facility()?.isLoggable() ?? false,
};

function write(
  level: 'error' | 'warning' | 'info' | 'debug',
  message: string,
  details: unknown,
  fallback?: (...texts: unknown[]) => void,
): void {
  const logging = facility();

  if (logging) {
    logging[level](message, details, 'kaw.ui.ModuleSystem');
  } else {
    fallback?.(message, ...(details === undefined ? [] : [details]));
  }
}

function facility() {
  const { require } = window.kaw?.ui ?? {};
  return require?.<typeof import('../../kaw/base/Log.ts').default>('kaw/base/Log');
}
