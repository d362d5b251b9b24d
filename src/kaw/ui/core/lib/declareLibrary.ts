import frameworkVersion from '../../../base/frameworkVersion.ts';
import { DataType } from '../../base/DataType.ts';
import { Lib } from '../Lib.ts';
import type { LibrarySettings } from './settings.ts';

/**
 * Declares a library of the runtime with its enumerations, which may stand in groups. Each becomes a
 * type that properties can have. The answer is the value of the "library" module: the enumerations.
 */
function declareLibrary<const Enumerations extends object>(
  settings: LibrarySettings,
  enumerations: Enumerations,
): Enumerations {
  const types = registerEnums(settings.name, enumerations);
  const namespace = Lib.init({
    apiVersion: 2,
    version: frameworkVersion,
    ...settings,
    types: [...types, ...(settings.types ?? [])],
  });
  return Object.assign(namespace, enumerations);
}

/** Answers the full names. */
function registerEnums(prefix: string, members: object): string[] {
  return Object.entries(members).flatMap(([name, member]) => {
    const fullName = `${prefix}.${name}`;
    if (!DataType._isEnumCandidate(member)) {
      return registerEnums(fullName, member);
    }
    DataType.registerEnum(fullName, member);
    return [fullName];
  });
}

export default declareLibrary;
