/**
 * The logging facility. Messages have a level and usually the dotted name of the class or module that
 * writes them; they go to the console when the level in force for that component lets them through.
 */

/** A level lets its own messages through and all less detailed ones. */
const Level = {
  NONE: -1,
  FATAL: 0,
  ERROR: 1,
  WARNING: 2,
  INFO: 3,
  DEBUG: 4,
  TRACE: 5,
} as const;

export type LogLevel = (typeof Level)[keyof typeof Level];

/** Describes the message to support tools; called only when one of them asks. */
export type SupportInfo = () => { type: string; name?: string };

export interface Logger {
  fatal(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  error(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  warning(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  info(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  debug(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  trace(message: string, details?: unknown, supportInfo?: SupportInfo): void;
  isLoggable(level?: LogLevel): boolean;
  getLevel(): LogLevel;
  setLevel(level: LogLevel): void;
}

type Write = (
  message: string,
  details?: unknown,
  component?: string | null,
  supportInfo?: SupportInfo | null,
) => void;

let globalLevel: LogLevel = Level.ERROR;
const componentLevels = new Map<string, LogLevel>();

const Log = {
  Level,

  fatal: writer(Level.FATAL, 'FATAL', 'error'),
  error: writer(Level.ERROR, 'ERROR', 'error'),
  warning: writer(Level.WARNING, 'WARNING', 'warn'),
  info: writer(Level.INFO, 'INFO', 'info'),
  debug: writer(Level.DEBUG, 'DEBUG', 'debug'),
  // the console's own trace would add a stack to every message
  trace: writer(Level.TRACE, 'TRACE', 'debug'),

  /** Whether a message of this level would be written. */
  isLoggable(level: LogLevel = Level.DEBUG, component?: string | null): boolean {
    return level <= Log.getLevel(component);
  },

  /** The level in force for the component, or the global one. */
  getLevel(component?: string | null): LogLevel {
    const own = component ? componentLevels.get(component) : undefined;
    return own ?? globalLevel;
  },

  /** Sets the global level, or that of one component only. */
  setLevel(level: LogLevel, component?: string | null): void {
    if (component) {
      componentLevels.set(component, level);
    } else {
      globalLevel = level;
    }
  },

  /** The same operations, bound to one component. */
  getLogger(component: string): Logger {
    const bound =
      (name: 'fatal' | 'error' | 'warning' | 'info' | 'debug' | 'trace'): Logger['error'] =>
      (message, details, supportInfo) =>
        Log[name](message, details, component, supportInfo);

    return {
      fatal: bound('fatal'),
      error: bound('error'),
      warning: bound('warning'),
      info: bound('info'),
      debug: bound('debug'),
      trace: bound('trace'),
      isLoggable: (level) => Log.isLoggable(level, component),
      getLevel: () => Log.getLevel(component),
      setLevel: (level) => Log.setLevel(level, component),
    };
  },
};

function writer(
  level: LogLevel,
  label: string,
  output: 'error' | 'warn' | 'info' | 'debug',
): Write {
  return (message, details, component) => {
    if (!Log.isLoggable(level, component)) {
      return;
    }
    const source = component ? ` (${component})` : '';
    const text = `${new Date().toISOString()} ${label} ${message}${source}`;

    if (details === undefined || details === null || details === '') {
      console[output](text);
    } else {
      // the app's console puts nothing between its arguments
      console[output](`${text}: `, details);
    }
  };
}

export default Log;
