import isPlainObject from '../../../base/util/isPlainObject.ts';
import ListenerBook from '../../api/ListenerBook.ts';
import warnOfMisuse from '../../api/warnOfMisuse.ts';
import type { LanguagePackage } from '../../framework/common/lang/LangManager.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';

/** `kaw.viz.extapi.env.Language`: the charts' texts, to which extensions add their own. */
const Language = {
  get(): string {
    return LangManager.current();
  },

  register<Self>(this: Self, ...given: [texts: LanguagePackage]): Self | undefined {
    if (given.length !== 1 || !isPlainObject(given[0])) {
      return warnOfMisuse();
    }
    LangManager.register(given[0]);
    return this;
  },

  /** Nothing for a key without a text, so that the caller can take its own. */
  getResourceString(key: string): string | undefined {
    return LangManager.find(key);
  },

  getErrorMessage(code: number): string | undefined {
    return LangManager.getLogMessageByID(code);
  },

  ...new ListenerBook(LangManager, 'latest').operations(),
};

export default Language;
