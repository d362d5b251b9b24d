/** One key-value pair that an element carries for others, in the document too if asked for. */
import future from '../../base/future.ts';
import { DataType } from '../base/DataType.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from './Element.ts';

/**
 * The one key with the reserved prefix that may be written; its value is turned into "true" or
 * "false".
 */
const FAST_NAVIGATION_GROUP = 'kaw-ui-fastnavgroup';

export class CustomData extends Element {
  static {
    declareClass(this, 'kaw.ui.core.CustomData', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          key: { type: 'string', group: 'Data', defaultValue: null },
          value: { type: 'any', group: 'Data', defaultValue: null },
          writeToDom: { type: 'boolean', group: 'Data', defaultValue: false },
        },
      },
    });
  }

  constructor(...args: Arguments<CustomData>) {
    super(...args);
  }

  setValue(value: unknown): this {
    // The third argument suppresses rendering while the value stays out of the document. The flag
    // is read at this moment, so whoever changes both sets writeToDom first, as _setCustomData of
    // Element does.
    return this.setProperty('value', value, !this.getWriteToDom());
  }

  /** The attribute for the document, or null when this data is not written or can't be. */
  _checkWriteToDom(element: Element): { key: string; value: string } | null {
    // Data that stays in memory is not checked: its key and value can be anything the properties
    // accept.
    if (!this.getWriteToDom()) {
      return null;
    }

    const key = this.getKey();
    const value = this.getValue();
    const problem = findProblem(key, value);
    if (problem) {
      future.errorThrows(
        `CustomData with key ${key} should be written to HTML of ${element} but ${problem}.`,
      );
      // Reached when the report above does not throw: the pair is left out.
      return null;
    }
    // For the navigation group " X " and "true" give "true", while "yes" gives "false". Other
    // values pass unchanged.
    const isOn = key === FAST_NAVIGATION_GROUP ? String(/^\s*(x|true)\s*$/i.test(value)) : value;
    return { key: `data-${key}`, value: isOn };
  }
}
export default CustomData;

/**
 * Returns the end of the error sentence, or undefined when the pair can be written. The value is
 * tested first, so only one problem is named.
 */
function findProblem(key: string | null, value: unknown): string | undefined {
  if (typeof value !== 'string') {
    return 'the value is not a string';
  }
  if (!key || !DataType.getType('kaw.ui.core.ID')!.isValid(key) || key.includes(':')) {
    return 'the key is not valid (must be a valid kaw.ui.core.ID without any colon)';
  }
  // the document doesn't tell the case of letters
  if (key !== FAST_NAVIGATION_GROUP && key.toLowerCase().startsWith('kaw-ui')) {
    // "KAW-UI-x" is refused like "kaw-ui-x"; the exempt key must match exactly.
    return "the key is not valid (may not start with 'kaw-ui')";
  }
  return undefined;
}
