import { Lib } from '../core/Lib.ts';

/** A text of this library, in the language that is in force now. */
function getText(key: string, parameters?: string[]): string {
  return Lib.getResourceBundleFor('kaw.ui.commons').getText(key, parameters);
}

export default getText;
