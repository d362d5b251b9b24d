import isPlainObject from '../../base/util/isPlainObject.ts';
import UnitFormat from '../framework/common/format/UnitFormat.ts';
import NameColorUtils from '../framework/common/util/NameColorUtils.ts';
import ObjectUtils from '../framework/common/util/ObjectUtils.ts';
import classicConfigs from '../framework/core/classicConfigs.ts';
import config from '../framework/core/config.ts';
import engineEnv from '../framework/core/env.ts';
import Format from './env/Format.ts';
import Language from './env/Language.ts';
import Locale from './env/Locale.ts';
import Resource from './env/Resource.ts';
import Template from './env/Template.ts';
import warnOfMisuse from './warnOfMisuse.ts';

interface CanvasSettings {
  enableCanvg?: true;
  enableCanvgConfig: Record<string, unknown>;
}

/** `kaw.viz.api.env`: what holds for all charts of the process. */
const env = {
  Format,
  Language,
  Locale,
  Resource,
  Template,

  globalSettings,
};

/**
 * Sets each member as a global setting, such as `treatAsMobile` or the date class `ZT5Date`. Without an
 * argument it answers what holds for drawing on a canvas.
 */
function globalSettings(): CanvasSettings;
function globalSettings(settings: Readonly<Record<string, unknown>>): void;
function globalSettings(...given: [Readonly<Record<string, unknown>>?]): unknown {
  const [settings] = given;

  if (given.length === 0) {
    const { enableCanvg } = engineEnv.getEnvSetting();
    return {
      ...(enableCanvg && { enableCanvg }),
      enableCanvgConfig: ObjectUtils.extend(true, {}, classicConfigs),
    };
  }
  if (given.length > 1 || !isPlainObject(settings)) {
    return warnOfMisuse();
  }

  for (const [key, value] of Object.entries(settings)) {
    config.globalSetting(key, value);
  }
  if (settings.enableCanvg === true) {
    engineEnv.initialize(settings);
  }
  if (isPlainObject(settings.enableCanvgConfig)) {
    Object.assign(classicConfigs, ObjectUtils.extend(true, {}, settings.enableCanvgConfig));
  }
  if (isPlainObject(settings.colorMapping)) {
    NameColorUtils.register(settings.colorMapping);
  }
  if (settings.useLatestFormatPrefix === true) {
    UnitFormat.register({ useLatestFormatPrefix: true });
  }
  return undefined;
}

export default env;
