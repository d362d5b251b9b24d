import FormatManager, { type FormatOptions } from './FormatManager.ts';
import formatWithUnits from './formatWithUnits.ts';
import type { PrefixRule } from './SIPrefix.ts';

/** Formats measures with their units, such as 1.5B or 12K, on top of the format manager. */

export interface UnitFormatSettings {
  /** Fractions get their SI prefix too: 0.5 is shown as 500m. */
  useLatestFormatPrefix?: boolean;
}

let useLatestFormatPrefix = false;

const UnitFormat = {
  SUPPORT_CUSTOM_COMPONENTS: FormatManager.SUPPORT_CUSTOM_COMPONENTS,
  getDecimalFormatString: FormatManager.getDecimalFormatString,

  /**
   * The text of a value; null for none; the value itself where the code cannot show it. The id of a
   * component may stand for its options.
   */
  format<Value>(
    value: Value,
    code?: unknown,
    unitFormatType?: string | null,
    options?: FormatOptions | string | null,
  ): string | NonNullable<Value> | null {
    if (value === null || value === undefined) {
      return null;
    }

    const plainOptions =
      typeof options === 'string'
        ? { decimalFormatString: FormatManager.getDecimalFormatString(options) }
        : options;
    return formatWithUnits(value, code, {
      unitFormatType,
      prefixRule: UnitFormat.prefixRule(),
      formatPlain: (plain, plainCode) =>
        FormatManager.format(plain, plainCode, unitFormatType, plainOptions),
    });
  },

  prefixRule(): PrefixRule {
    return useLatestFormatPrefix ? 'standard' : 'plainFractions';
  },

  register<Self>(this: Self, settings?: UnitFormatSettings | null): Self {
    useLatestFormatPrefix = settings?.useLatestFormatPrefix ?? useLatestFormatPrefix;
    return this;
  },
};

export default UnitFormat;
