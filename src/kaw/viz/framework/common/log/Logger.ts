import type { Appender } from './appenders.ts';
import appenders from './appenders.ts';
import Level from './Level.ts';
import layouts from './layouts.ts';

/**
 * The log of all charts. It starts with one appender, which hands everything to the runtime's own
 * log; an application may put others in its place.
 */

export interface KeyedAppender {
  appenderKey?: string;
  appender: Appender;
}

const DEFAULT_KEY = 'kaw.viz.util.analyzer';
const defaultAppender = new appenders.RuntimeLogAppender();
const installed = new Map<string, Appender>([[DEFAULT_KEY, defaultAppender]]);
let isEnabled = true;
let keysChosen = 0;

const Logger = {
  ...appenders,
  ...layouts,
  LEVEL: Level,

  /** Events below this level reach profiling appenders only. */
  level: Level.TRACE as number,

  trace: writer(Level.TRACE),
  debug: writer(Level.DEBUG),
  info: writer(Level.INFO),
  warn: writer(Level.WARN),
  error: writer(Level.ERROR),

  setLevel(level: number): void {
    Logger.level = level;
  },

  enable(): void {
    isEnabled = true;
  },

  disable(): void {
    isEnabled = false;
  },

  /** Answers the key under which the appender is kept. */
  addAppender(
    ...args: [appender: Appender] | [key: string | undefined, appender: Appender]
  ): string {
    const [givenKey, appender] = args.length === 1 ? [undefined, args[0]] : args;
    const key = givenKey ?? `appender-${++keysChosen}`;

    installed.set(key, appender);
    return key;
  },

  /** Answers the appender that was removed. */
  removeAppender(keyOrAppender: string | Appender): Appender | undefined {
    const [key, appender] = [...installed].find((entry) => entry.includes(keyOrAppender)) ?? [];
    installed.delete(key!);
    return appender;
  },

  setAppenders(list: readonly KeyedAppender[]): void {
    installed.clear();
    for (const { appenderKey, appender } of list) {
      Logger.addAppender(appenderKey || undefined, appender);
    }
  },

  /** Goes back to the one appender with which the log starts. */
  resetAppenders(): void {
    Logger.setAppenders([{ appenderKey: DEFAULT_KEY, appender: defaultAppender }]);
  },

  getAppenders(): Record<string, Appender> {
    return Object.fromEntries(installed);
  },

  /** The level of a name in any letter case. */
  toLevel(name: string): number | undefined {
    const level = Object.keys(Level).indexOf(name.toUpperCase());
    return level > Level.NO ? level : undefined;
  },

  toName(level: number): string | undefined {
    return level === Level.NO ? undefined : Object.keys(Level)[level];
  },
};

function writer(level: number): (message: string, extra?: unknown) => void {
  return (message, extra) => {
    if (!isEnabled || Logger.level === Level.NO) {
      return;
    }
    for (const appender of installed.values()) {
      if (takes(appender, level)) {
        appender.doAppend(Date.now(), level, message, extra);
      }
    }
  };
}

function takes(appender: Appender, level: number): boolean {
  if (level <= Level.DEBUG && Object.hasOwn(appender, 'profiling')) {
    return true;
  }
  return appender.threshold > Level.NO && level >= appender.threshold && level >= Logger.level;
}

export default Logger;
