import Log from '../../../base/Log.ts';

const COMPONENT = 'kaw.ui.integration.widgets.Card';

/** The log, under the component name that a card and its parts share. */
const cardLog = {
  error(message: string, details?: unknown): void {
    Log.error(message, details, COMPONENT);
  },

  warning(message: string, details?: unknown): void {
    Log.warning(message, details, COMPONENT);
  },

  /** For warnings that cost time to find. */
  logsWarnings(): boolean {
    return Log.isLoggable(Log.Level.WARNING, COMPONENT);
  },

  info(message: string, details?: unknown): void {
    Log.info(message, details, COMPONENT);
  },
};

export default cardLog;
