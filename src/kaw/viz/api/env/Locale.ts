import ChartLocale from '../../framework/common/locale/Locale.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

/** `kaw.viz.api.env.Locale`: chooses the formats and the language of all charts. */
const Locale = {
  /** Calls back once the texts are in place and the charts have been drawn anew. */
  set<Self>(
    this: Self,
    ...given: [id: string, done?: (() => void) | null, failed?: unknown]
  ): Self | undefined {
    const [id, done] = given;

    if (
      typeof id !== 'string' ||
      (given.length > 1 && done !== null && typeof done !== 'function')
    ) {
      return warnOfMisuse('IDS_WARN_LOCALE_NOT_CORRECT');
    }
    ChartLocale.locale(...given);
    return this;
  },

  get(): string {
    return ChartLocale.locale();
  },
};

export default Locale;
