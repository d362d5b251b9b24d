import FormatManager from '../format/FormatManager.ts';
import LangManager from '../lang/LangManager.ts';
import { type ListenerRecord, Listeners } from '../util/Listeners.ts';

/** The locale of all charts, which chooses their formats and the language of their texts. */
export interface ChartLocale {
  locale(): string;
  /**
   * Formats follow at once. The listeners, and then the callback, hear of it when the texts of the
   * language are in place.
   */
  locale(id: string, callback?: (() => void) | null, failed?: unknown): ChartLocale;
  addListener(listener: ListenerRecord): ChartLocale;
  removeListener(listener: ListenerRecord): ChartLocale;
}

const listeners = new Listeners();
let localeId = 'en';

function locale(): string;
function locale(id: string, callback?: (() => void) | null, failed?: unknown): ChartLocale;
function locale(
  id?: string,
  callback?: (() => void) | null,
  failed?: unknown,
): string | ChartLocale {
  if (id === undefined) {
    return localeId;
  }

  const announce = (): void => {
    listeners.notify(id);
    if (typeof callback === 'function') {
      callback();
    }
  };
  localeId = id;
  FormatManager.apply(id);
  LangManager.apply(id, announce, null, failed);
  return Locale;
}

const Locale: ChartLocale = {
  locale,

  addListener(listener) {
    listeners.add(listener);
    return Locale;
  },

  removeListener(listener) {
    listeners.remove(listener);
    return Locale;
  },
};

export default Locale;
