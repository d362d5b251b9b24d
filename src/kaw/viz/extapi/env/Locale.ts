import ListenerBook from '../../api/ListenerBook.ts';
import ChartLocale from '../../framework/common/locale/Locale.ts';

/** `kaw.viz.extapi.env.Locale`. Its listeners get the new locale after each change. */
const Locale = {
  get(): string {
    return ChartLocale.locale();
  },

  ...new ListenerBook(ChartLocale, 'latest').operations(),
};

export default Locale;
