import Log from '../../../base/Log.ts';
import requireModule from '../../../base/util/requireModule.ts';
import Version from '../../../base/util/Version.ts';

/**
 * Warns when the framework is older than a component needs. Of several minimal versions, the one
 * with the major version of the running framework counts, or else the closest one below it. Rejects
 * when two of them have the same major version.
 */
async function checkVersion(required: string | string[], componentName: string): Promise<void> {
  const running = await runningVersion(componentName);

  const versions = [required].flat().map(toVersion);
  const majors = versions.map((version) => version.getMajor());
  if (new Set(majors).size < majors.length) {
    throw new Error(
      `The minimal ZT5 versions defined in the manifest must not include multiple versions with the same major version, Component: ${componentName}.`,
    );
  }
  if (!running) {
    return;
  }

  versions.sort((a, b) => a.compareTo(b));
  const minimum =
    versions.findLast((version) => version.getMajor() <= running.getMajor()) ?? versions[0];
  if (minimum && minimum.compareTo(running) > 0) {
    Log.warning(
      `Component "${componentName}" requires at least version "${minimum}" but running on "${running}"!`,
    );
  }
}

async function runningVersion(componentName: string): Promise<Version | undefined> {
  try {
    const info = await (await requireModule('kaw/ui/VersionInfo')).load();
    return info && toVersion(info.version);
  } catch (error) {
    Log.warning(
      `The validation of the version for Component "${componentName}" failed! Reason: ${error}`,
    );
    return undefined;
  }
}

/** A version that is still being built counts as the finished one. */
function toVersion(text: string): Version {
  return new Version(text.replace(/-.*/, ''));
}

export default checkVersion;
