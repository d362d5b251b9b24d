/** What the log tells and how, and the tool for performance traces that a detailed level switches on. */
import Log, { type LogLevel } from '../base/Log.ts';
import bridgeLog from './bridgeLog.ts';
import resourceUrls from './resourceUrls.ts';

const LEVELS = new Map<string, LogLevel>([
  ['TRACE', Log.Level.TRACE],
  ['DEBUG', Log.Level.DEBUG],
  ['INFO', Log.Level.INFO],
  ['WARN', Log.Level.WARNING],
  ['ERROR', Log.Level.ERROR],
]);

const OUTPUTS = ['log', 'info', 'warn', 'error', 'debug', 'trace'] as const;

/** The app's console cuts off longer lines. */
const MAX_LINE_LENGTH = 3000;

const diagnostics = {
  /** People know no card resource URLs, and such a one hides the login that a manifest's URL may have. */
  nameRealUrls(): void {
    for (const name of OUTPUTS) {
      const write = console[name];
      console[name] = (...args: unknown[]) =>
        write.call(console, resourceUrls.resolveUrlsIn(concat(...args)));
    }
  },

  setLogLevel(name: string): void {
    const level = LEVELS.get(name);
    if (level === undefined) {
      console.warn(`Unknown log level ${name}`);
    } else if (level !== Log.getLevel()) {
      Log.setLevel(level);
      location.search = Log.isLoggable(Log.Level.DEBUG) ? 'enableMOLTR=true' : '';
    }
  },

  /** Writes what the trace tool has recorded, where it is switched on and loaded. */
  dumpMOLTR(context: string): void {
    if (!Log.isLoggable(Log.Level.DEBUG) || !kaw.moltr) {
      return;
    }

    bridgeLog.info(`==== Start of MOLTR Logs for ${context}`);
    const { info } = console;
    console.info = logInLines;
    try {
      kaw.moltr.print('', 'json');
    } finally {
      console.info = info;
    }
    bridgeLog.info(`==== End of MOLTR Logs for ${context}`);
  },
};

export default diagnostics;

function logInLines(message: string): void {
  let start = 0;
  do {
    console.log(message.slice(start, (start += MAX_LINE_LENGTH)));
  } while (start < message.length);
}
