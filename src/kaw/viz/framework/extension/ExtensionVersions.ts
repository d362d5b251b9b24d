import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import VERSION from '../../api/VERSION.ts';
import VersionComparator from '../common/util/VersionComparator.ts';
import Constants from './Constants.ts';

const { compare } = VersionComparator;

/**
 * Whether a chart type fits this engine. A component names the engine for which it was built in its
 * custom property `requires`, a list of ids with versions; one that names none fits.
 */
const ExtensionVersions = {
  checkVersion(metadata: ServiceMetadata | undefined): boolean {
    const required = requiredBy(metadata);
    return (
      !required ||
      (compare(required, String(Constants.MINVERSION)) >= 0 && compare(required, VERSION) <= 0)
    );
  },

  /** Whether it was built for this version or an earlier one; a "*" stands for any number. */
  checkVersionTo(metadata: ServiceMetadata | undefined, latest: string): boolean {
    const required = requiredBy(metadata);
    return !!required && compare(required, latest) <= 0;
  },
};

function requiredBy(metadata: ServiceMetadata | undefined): string | undefined {
  const requires: { id: string; version: string }[] = metadata?.customProperties?.requires ?? [];
  return requires.find(({ id }) => id === Constants.SDK_NAME)?.version;
}

export default ExtensionVersions;
