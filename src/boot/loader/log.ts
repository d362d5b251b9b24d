import type { LoaderLogger } from './api.ts';

/**
 * The loader's own logger: it has to speak before the logging module is defined. Debug output
 * is off until the logging facility takes over through `level`.
 */
export const log: LoaderLogger & { debugging: boolean } = {
  debugging: false,
  error: (message, details) => console.error(message, ...given(details)),
  warning: (message, details) => console.warn(message, ...given(details)),
  info: (message, details) => log.debugging && console.info(message, ...given(details)),
  debug: (message, details) => log.debugging && console.debug(message, ...given(details)),
  isLoggable: () => log.debugging,
};

function given(details: unknown): unknown[] {
  return details === undefined ? [] : [details];
}
