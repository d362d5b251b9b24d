import EngineTexts from '../../../framework/common/lang/LangManager.ts';

/** The texts of the authoring controls, in the language of the chart engines. */
const LangManager = {
  /** Empty for a key without a text. */
  get: (key: string): string => EngineTexts.find(key) ?? '',
};

export default LangManager;
