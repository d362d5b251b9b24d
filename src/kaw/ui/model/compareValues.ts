import Localization from '../../base/i18n/Localization.ts';
import type { ModelData } from './Model.ts';

let collator: Intl.Collator | undefined;
let listening = false;

/**
 * Compares two values of a model: negative, zero or positive, and not a number when they cannot be
 * compared. Texts stand in the order of the current language; absent values equal each other.
 */
function compareValues(a: ModelData, b: ModelData): number {
  if (a === b || (isAbsent(a) && isAbsent(b))) {
    return 0;
  }
  if (isAbsent(a) || isAbsent(b)) {
    return Number.NaN;
  }
  if (typeof a === 'string' && typeof b === 'string') {
    return currentCollator().compare(a, b);
  }
  if (a < b) {
    return -1;
  }
  return a > b ? 1 : Number.NaN;
}

export default compareValues;

function isAbsent(value: unknown): boolean {
  return value === null || value === undefined;
}

/** Making a collator takes much longer than comparing with it, so it stays until the next change. */
function currentCollator(): Intl.Collator {
  if (!collator) {
    if (!listening) {
      listening = true;
      Localization.attachChange(() => {
        collator = undefined;
      });
    }
    collator = new Intl.Collator(Localization.getLanguage());
  }
  return collator;
}
