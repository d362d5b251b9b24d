import LangManager from '../../framework/common/lang/LangManager.ts';
import warnOfMisuse from '../warnOfMisuse.ts';
import type { Choice } from './isChoice.ts';
import isChoice from './isChoice.ts';

/** `kaw.viz.api.env.Language`: the language of the charts' own texts. */
const Language = {
  /** Answers the language. */
  set(...given: Choice): string | undefined {
    if (!isChoice(given)) {
      return warnOfMisuse();
    }
    const [language, done, failed] = given;

    LangManager.apply(language, done, undefined, failed);
    return language;
  },

  get(): string {
    return LangManager.current();
  },

  getErrorMessage(code: number): string | undefined {
    return typeof code === 'number' ? LangManager.getLogMessageByID(code) : warnOfMisuse();
  },
};

export default Language;
