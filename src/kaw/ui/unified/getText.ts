import './library.ts';
import { Lib } from '../core/Lib.ts';

/** A text of this library, in the language that is in force now. */
function getText(key: string, ...parameters: (string | number)[]): string {
  const bundle = Lib.getResourceBundleFor('kaw.ui.unified');
  return bundle.getText(key, parameters.length ? parameters : undefined);
}

export default getText;
