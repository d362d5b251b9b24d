import LangManager from '../framework/common/lang/LangManager.ts';
import Logger from '../framework/common/log/Logger.ts';

/** How the public interface answers wrong arguments: it never throws for them. */
function warnOfMisuse(key = 'IDS_WARN_PARAMETER_NOT_CORRECT'): undefined {
  Logger.warn(LangManager.get(key));
  return undefined;
}

export default warnOfMisuse;
