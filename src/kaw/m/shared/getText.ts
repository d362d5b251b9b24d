import { Lib } from '../../ui/core/Lib.ts';

/** A text of the mobile library, in the language that is in force now. */
function getText(key: string, ...parameters: (string | number)[]): string {
  return Lib.getResourceBundleFor('kaw.m').getText(key, parameters.length ? parameters : undefined);
}

export default getText;
