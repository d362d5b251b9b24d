import type { Appender } from '../../framework/common/log/appenders.ts';
import EngineLogger from '../../framework/common/log/Logger.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

const { NO: OFF, ...levels } = EngineLogger.LEVEL;
const LEVEL = { OFF, ...levels };

function appenders(): Record<string, Appender>;
function appenders<Self>(this: Self, added: readonly Appender[]): Self;
function appenders(this: unknown, added?: readonly Appender[]): unknown {
  if (!Array.isArray(added)) {
    return EngineLogger.getAppenders();
  }
  for (const appender of added) {
    if (typeof appender?.doAppend === 'function') {
      EngineLogger.addAppender(appender);
    } else {
      warnOfMisuse();
    }
  }
  return this;
}

/** `kaw.viz.api.log.Logger`: what the charts log, and where. */
const Logger = {
  LEVEL,

  /** Adds the appenders; without a list it answers all by their keys. */
  appenders,

  /** Sets one of the levels and answers nothing; for anything else it answers the current one. */
  level(level?: number): number | undefined {
    if (!Object.values<unknown>(LEVEL).includes(level)) {
      return EngineLogger.level;
    }
    EngineLogger.level = level!;
    EngineLogger[level === OFF ? 'disable' : 'enable']();
    return undefined;
  },
};

export default Logger;
