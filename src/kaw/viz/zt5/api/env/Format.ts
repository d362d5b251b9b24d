import EngineFormat from '../../../api/env/Format.ts';

const Format = {
  /** Installs the formatter that all charts ask first, and answers the one in force. */
  numericFormatter(...given: Parameters<typeof EngineFormat.numericFormatter>) {
    return EngineFormat.numericFormatter(...given);
  },
};

export default Format;
