import type { ConfigurationKey } from '../../base/config/keys.ts';
import config from '../../base/config.ts';
import frameworkVersion from '../../base/frameworkVersion.ts';
import _camelize from '../../base/strings/_camelize.ts';
import { Version } from '../../base/util/Version.ts';

const DEFAULT_VERSION = '1.14';

/** Features whose behaviour can be chosen on its own, with the version that they have by default. */
const FEATURES: Readonly<Record<string, string>> = {
  'xx-test': '1.15',
  flexBoxPolyfill: '1.14',
  kawMeTabContainer: '1.14',
  kawMeProgessIndicator: '1.14',
  kawMGrowingList: '1.14',
  kawMListAsTable: '1.14',
  kawMDialogWithPadding: '1.14',
  kawCoreBindingSyntax: '1.24',
};

/**
 * The version, major and minor number only, whose behaviour the page expects of the feature: set for
 * the feature itself, or for all of them, or the feature's default.
 */
function getCompatibilityVersion(feature = ''): Version {
  const ownDefault = Object.hasOwn(FEATURES, feature) ? FEATURES[feature] : undefined;
  const chosen =
    (ownDefault && read(_camelize(`kawUiCompatVersion-${feature.toLowerCase()}`))) ||
    read('kawUiCompatVersion') ||
    ownDefault ||
    DEFAULT_VERSION;
  const version = new Version(/^edge$/i.test(chosen) ? frameworkVersion : chosen);

  return new Version(`${version.getMajor()}.${version.getMinor()}`);
}

function read(key: string | undefined): string | undefined {
  return config.get({ name: key as ConfigurationKey, type: config.Type.String });
}

export default getCompatibilityVersion;
