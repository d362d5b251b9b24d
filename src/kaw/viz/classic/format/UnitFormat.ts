import formatWithUnits from '../../framework/common/format/formatWithUnits.ts';
import SharedUnitFormat, {
  type UnitFormatSettings,
} from '../../framework/common/format/UnitFormat.ts';
import FormatManager from './FormatManager.ts';

/** Formats measures with their units, such as 1.5B or 12K, as classic charts format values. */
const UnitFormat = {
  /** The text of a value; null for none; the value itself where the format string cannot scale it. */
  format<Value>(
    value: Value,
    formatString?: unknown,
    unitFormatType?: string | null,
  ): string | NonNullable<Value> | null {
    if (value === null || value === undefined) {
      return null;
    }
    return formatWithUnits(value, formatString, {
      unitFormatType,
      prefixRule: SharedUnitFormat.prefixRule(),
      formatPlain: FormatManager.format,
    });
  },

  register<Self>(this: Self, settings?: UnitFormatSettings | null): Self {
    SharedUnitFormat.register(settings);
    return this;
  },
};

export default UnitFormat;
