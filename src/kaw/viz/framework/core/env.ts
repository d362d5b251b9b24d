import Locale from '../common/locale/Locale.ts';
import type { Appender } from '../common/log/appenders.ts';
import type { KeyedAppender } from '../common/log/Logger.ts';
import Logger from '../common/log/Logger.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';

/** The settings with which an application has set the engine up. They add up over the calls. */

export interface EnvSettings {
  log?: {
    enable?: boolean;
    /** Any level, without `appenders`, brings back the default appender. It is not applied itself. */
    level?: unknown;
    appenders?: readonly KeyedAppender[];
  };
  locale?: string;
  enableCanvg?: boolean;
}

const kept: EnvSettings = {};

const env = {
  /** Calls back once the locale is in place. */
  initialize(settings: EnvSettings | null | undefined, done?: () => void): void {
    if (!settings) {
      return;
    }
    applyLogSettings(settings.log ?? {});
    if (settings.locale) {
      Locale.locale(settings.locale, done);
    } else {
      done?.();
    }
    ObjectUtils.extend(true, kept, settings);
  },

  getEnvSetting(): EnvSettings {
    return kept;
  },

  setLoggerEnable(isEnabled: boolean): void {
    if (isEnabled === true) {
      Logger.enable();
    } else if (isEnabled === false) {
      Logger.disable();
    }
  },

  addLogAppender(...args: Parameters<typeof Logger.addAppender>): string | undefined {
    return args.length === 1 || args.length === 2 ? Logger.addAppender(...args) : undefined;
  },

  removeLogAppender(keyOrAppender: string | Appender): Appender | undefined {
    return Logger.removeAppender(keyOrAppender);
  },
};

function applyLogSettings({ enable, level, appenders }: NonNullable<EnvSettings['log']>): void {
  if (enable) {
    Logger.enable();
  }
  if (appenders) {
    Logger.setAppenders(appenders);
  } else if (level) {
    Logger.resetAppenders();
  }
}

export default env;
