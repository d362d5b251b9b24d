import StandardLocale from '../../../api/env/Locale.ts';
import warnOfMisuse from '../../../api/warnOfMisuse.ts';

/** The locale as the classic interface offers it: a callback that is given has to be a function. */
const Locale = {
  ...StandardLocale,

  set<Self>(this: Self, ...given: [id: string, done?: () => void]): Self | undefined {
    const isValid = given.length === 1 || (given.length === 2 && typeof given[1] === 'function');
    return isValid
      ? StandardLocale.set.apply<Self, typeof given, Self | undefined>(this, given)
      : warnOfMisuse('IDS_WARN_LOCALE_NOT_CORRECT');
  },
};

export default Locale;
