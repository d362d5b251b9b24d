/** The plain values by which a navigation describes its source, into selection variants and out of them. */
import Log from '../../base/Log.ts';
import library from './library.ts';
import { NavError } from './NavError.ts';
import { type Range, SelectionVariant, type SelectionVariantJSON } from './SelectionVariant.ts';

export type Attributes = Record<string, unknown>;

/**
 * Each flag is a bit of its own, so they can be added up: 1 + 2 ignores empty strings and raises
 * an error on null.
 */
const { ignoreEmptyString, raiseErrorOnNull, raiseErrorOnUndefined } = library.SuppressionBehavior;

const semanticAttributes = {
  /**
   * A new variant of select options only. An attribute replaces all that the given variant has for
   * its name. `suppression` holds flags of `SuppressionBehavior`.
   */
  mix(
    attributes: Attributes | Attributes[] | undefined,
    variant: string | SelectionVariantJSON | SelectionVariant | undefined,
    suppression = 0,
  ): SelectionVariant {
    // A variant that is passed in is only read from here on; the result is always a new object.
    const given = variant instanceof SelectionVariant ? variant : new SelectionVariant(variant);
    const mixed = new SelectionVariant()
      .setFilterContextUrl(given.getFilterContextUrl())
      .setParameterContextUrl(given.getParameterContextUrl());

    // Attributes go in first, because the loop below skips each name that the new variant already
    // has. An attribute that was suppressed adds nothing, so the ranges given for its name are
    // kept.
    for (const record of [attributes ?? []].flat()) {
      semanticAttributes.addAsSelectOptions(record, mixed, suppression);
    }
    for (const name of given.getPropertyNames().filter((one) => !mixed.getSelectOption(one))) {
      // Ranges are added one at a time with all four parts, so exclusions and intervals survive
      // the mix.
      for (const { Sign, Option, Low, High } of given.getValue(name)!) {
        mixed.addSelectOption(name, Sign, Option, Low, High);
      }
    }
    return mixed;
  },

  // Changes the variant it is given and returns it. Each value becomes one including "EQ" range: {
  // Plant: 5 } adds I EQ "5" for Plant.
  addAsSelectOptions(attributes: Attributes, variant: SelectionVariant, suppression = 0) {
    for (const [name, value] of Object.entries(attributes)) {
      if (!isSuppressed(name, value, suppression)) {
        variant.addSelectOption(name, 'I', 'EQ', toText(value));
      }
    }
    return variant;
  },

  /** What a URL can carry of a variant: its parameters, and the select options that are one value. */
  toParameters(given: string | SelectionVariant): Record<string, string> {
    const variant = typeof given === 'string' ? new SelectionVariant(given) : given;
    // Callers without type checks may pass anything, which is refused here before methods are
    // called on it.
    if (!(variant instanceof SelectionVariant)) {
      throw invalidInput();
    }

    // Region with the single range I EQ "A" gives the pair Region and "A"; with two ranges, or
    // with an exclusion, it gives nothing.
    const ofOptions = variant.getSelectOptionsPropertyNames().flatMap((name) => {
      const ranges = variant.getSelectOption(name)!;
      return semanticAttributes.isSingleValue(ranges) ? [[name, ranges[0].Low]] : [];
    });
    const ofParameters = variant
      .getParameterNames()
      .map((name) => [name, variant.getParameter(name)]);
    // Parameters come last, so for a name that is also a select option the parameter's value
    // stays.
    return Object.fromEntries([...ofOptions, ...ofParameters]);
  },

  // An empty list is no single value; the length is tested first, so that ranges[0] exists when it
  // is read.
  isSingleValue(ranges: Range[]): boolean {
    return ranges.length === 1 && ranges[0].Sign === 'I' && ranges[0].Option === 'EQ';
  },
};

export default semanticAttributes;

/**
 * Decides whether an attribute is left out, and throws where the flags ask for it. An empty string
 * without its flag is a value like any other and is kept.
 */
function isSuppressed(name: string, value: unknown, suppression: number): boolean {
  if (value === '' && suppression & ignoreEmptyString) {
    Log.info(
      `Semantic attribute ${name} is an empty string and due to the chosen Suppression Behiavour is being ignored.`,
    );
    return true;
  }
  if (value !== null && value !== undefined) {
    return false;
  }
  // Only the flag for the very kind of missing value counts: with 4 set, undefined raises the
  // error, while null gives 4 & 2 = 0 and is merely logged.
  if (suppression & (value === null ? raiseErrorOnNull : raiseErrorOnUndefined)) {
    throw invalidInput();
  }
  Log.warning(`Semantic attribute ${name} is ${value} and ignored for mix in to selection variant`);
  return true;
}

function toText(value: unknown): string {
  // Dates are objects too, so they must be caught before the next test; JSON.stringify would put
  // quotes around the text.
  if (value instanceof Date) {
    return value.toJSON();
  }
  if (typeof value === 'object') {
    return JSON.stringify(value);
  }
  // Functions, symbols and bigints have no agreed text form here and are refused.
  if (!['string', 'number', 'boolean'].includes(typeof value)) {
    throw invalidInput();
  }
  return String(value);
}

function invalidInput(): NavError {
  return new NavError('NavigationHandler.INVALID_INPUT');
}
