import assert from '../../base/assert.ts';
import config from '../../base/config.ts';
import Localization from '../../base/i18n/Localization.ts';
import Log from '../../base/Log.ts';
import capitalize from '../../base/strings/capitalize.ts';
import isEmptyObject from '../../base/util/isEmptyObject.ts';
import Security from '../security/Security.ts';

/**
 * The configuration as one object, for code written before each subject had a settings module of its
 * own. It keeps nothing itself: the settings modules store the values and announce their changes.
 */

export interface FlexibilityService {
  url: string;
  connector: string;
}

const { Type } = config;

const Configuration = {
  /** The switch, or the list of what is to be adapted. */
  getNorva2Adaptation(): boolean | string[] {
    const adaptation = config.get({
      name: 'kawUiXxNorva2Adaptation',
      type: Type.StringArray,
      external: true,
    });

    if (adaptation.length === 0 || (adaptation.length === 1 && adaptation[0] === 'false')) {
      return false;
    }
    return adaptation.length === 1 && adaptation[0] === 'true' ? true : adaptation;
  },

  getFlexibilityServices(): FlexibilityService[] {
    const owner = kaw.ui.require<{ getFlexibilityServices(): FlexibilityService[] }>(
      'kaw/ui/fl/initial/_internal/FlexConfiguration',
    );
    return owner
      ? owner.getFlexibilityServices()
      : config.get({
          name: 'kawUiFlexibilityServices',
          type: toFlexibilityServices,
          defaultValue: () => defaultServices('/kaw/bc/lrep'),
          external: true,
        });
  },

  /** The component that makes up the page, by its dotted name. */
  getRootComponent(): string | undefined {
    return config.get({ name: 'kawUiRootComponent', type: Type.String });
  },

  /** The same for applications of the old kind. */
  getApplication(): string | undefined {
    return config.get({ name: 'kawUiApplication', type: Type.String });
  },

  /** Whether two elements with one id are an error instead of a warning. */
  getNoDuplicateIds(): boolean {
    return config.get({
      name: 'kawUiNoDuplicateIds',
      type: Type.Boolean,
      defaultValue: true,
      external: true,
    });
  },

  setLanguage: Localization.setLanguage,
  setRTL: Localization.setRTL,
  setTimezone: Localization.setTimezone,
  setSecurityTokenHandlers: Security.setSecurityTokenHandlers,

  /**
   * Calls the setter of each member, so that `{ language: 'de' }` calls `setLanguage('de')`. The member
   * "formatSettings" holds format settings, which are applied to their own module in the same way.
   * Each module announces its changes in one event.
   */
  applySettings(settings: Readonly<Record<string, unknown>>): object {
    assert(settings && typeof settings === 'object', 'mSettings must be an object');
    Localization.changeTogether(() => apply(settings ?? {}, Configuration));
    return Configuration;
  },
};

// biome-ignore lint/suspicious/noExplicitAny: setters of any module, found by name
function apply(settings: Readonly<Record<string, any>>, target: any): void {
  for (const [name, value] of Object.entries(settings)) {
    const setter = `set${capitalize(name)}`;

    if (name === 'formatSettings') {
      const formatting = kaw.ui.require('kaw/base/i18n/Formatting');
      if (formatting) {
        formatting.changeTogether(() => apply(value, formatting));
      }
    } else if (typeof target[setter] === 'function') {
      target[setter](value);
    } else {
      Log.warning(`Configuration.applySettings: unknown setting '${name}' ignored`);
    }
  }
}

/** A path stands for the usual service at that path; other texts are JSON. */
function toFlexibilityServices(value: string | FlexibilityService[]): FlexibilityService[] {
  if (typeof value === 'string' && value.startsWith('/')) {
    return defaultServices(value);
  }
  const services = typeof value === 'string' && value ? JSON.parse(value) : value;
  return !services || isEmptyObject(services) ? [] : services;
}

function defaultServices(url: string): FlexibilityService[] {
  return [{ url, connector: 'LrepConnector' }];
}

export default Configuration;
