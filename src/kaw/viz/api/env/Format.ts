import FormatManager from '../../framework/common/format/FormatManager.ts';
import UnitFormat from '../../framework/common/format/UnitFormat.ts';

/** `kaw.viz.api.env.Format`: how charts format their values. */
const Format = {
  /** What a formatter answers to ask for the default formatting. */
  DEFAULT_FORMATTED_VALUE: FormatManager.DEFAULT_FORMATTED_VALUE,

  format: UnitFormat.format,

  /** An object with a `format` function becomes the active formatter; the active one is answered. */
  numericFormatter(...given: Parameters<typeof FormatManager.formatFunc>) {
    return FormatManager.formatFunc(...given);
  },

  /** Only true and false switch; the current state is answered. */
  useDefaultFormatter(isUsed?: boolean): boolean {
    return FormatManager.useDefaultFormatter(typeof isUsed === 'boolean' ? isUsed : undefined);
  },

  /** The settings are taken only while the default formatter is switched on. */
  customDefaultFormatter(...given: Parameters<typeof FormatManager.customDefaultFormatter>) {
    return FormatManager.customDefaultFormatter(...given);
  },
};

export default Format;
