import { Lib } from '../../core/Lib.ts';

/** A text of the card library, in the current language. */
function cardText(key: string, args?: unknown[]): string {
  return Lib.getResourceBundleFor('kaw.ui.integration').getText(key, args);
}

export default cardText;
