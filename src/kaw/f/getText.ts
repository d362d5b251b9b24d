import './library.ts';
import { Lib } from '../ui/core/Lib.ts';

/** A text of the library of card parts, in the language that is in force now. */
function getText(key: string): string {
  return Lib.getResourceBundleFor('kaw.f').getText(key);
}

export default getText;
