import isPlainObject from '../../base/util/isPlainObject.ts';
import UnitFormat from '../framework/common/format/UnitFormat.ts';
import NameColorUtils from '../framework/common/util/NameColorUtils.ts';
import config from '../framework/core/config.ts';
import Format from './env/Format.ts';
import Language from './env/Language.ts';
import Locale from './env/Locale.ts';
import Resource from './env/Resource.ts';
import Template from './env/Template.ts';
import warnOfMisuse from './warnOfMisuse.ts';

/** `kaw.viz.api.env`: what holds for all charts of the process. */
const env = {
  Format,
  Language,
  Locale,
  Resource,
  Template,

  /** Sets each member as a global setting, such as `treatAsMobile` or the date class `ZT5Date`. */
  globalSettings(settings: Readonly<Record<string, unknown>>): void {
    if (!isPlainObject(settings)) {
      warnOfMisuse();
      return;
    }

    for (const [key, value] of Object.entries(settings)) {
      config.globalSetting(key, value);
    }
    if (isPlainObject(settings.colorMapping)) {
      NameColorUtils.register(settings.colorMapping);
    }
    if (settings.useLatestFormatPrefix === true) {
      UnitFormat.register({ useLatestFormatPrefix: true });
    }
  },
};

export default env;
