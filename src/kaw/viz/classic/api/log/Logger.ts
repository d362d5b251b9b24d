import StandardLogger from '../../../api/log/Logger.ts';
import EngineLogger from '../../../framework/common/log/Logger.ts';

/** The log as the classic interface offers it: any level is taken, and none switches the log off. */
const Logger = {
  ...StandardLogger,

  level(level?: number): number | undefined {
    if (level === undefined) {
      return EngineLogger.level;
    }
    EngineLogger.level = level;
    return undefined;
  },
};

export default Logger;
