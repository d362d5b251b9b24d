import Log from '../base/Log.ts';

/** The log, under the component name of the bridge. */
const bridgeLog = {
  error: (message: string, details?: unknown) => Log.error(message, details, 'CardManager'),
  warning: (message: string) => Log.warning(message, undefined, 'CardManager'),
  info: (message: string) => Log.info(message, undefined, 'CardManager'),
  debug: (message: string) => Log.debug(message, undefined, 'CardManager'),
};

export default bridgeLog;
