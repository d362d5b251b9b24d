/** The parameters that every card has. Each value is computed when it is used. */
import Localization from '../../../base/i18n/Localization.ts';
import { Locale } from '../../core/Locale.ts';

const predefined = Object.entries({
  NOW_ISO: () => new Date().toISOString(),
  TODAY_ISO: () => new Date().toISOString().slice(0, 10),
  LOCALE: () => new Locale(Localization.getLanguageTag()).toString(),
});

const ParameterMap = {
  /** The text with the values in place of "{{parameters.NOW_ISO}}" and its like. */
  processPredefinedParameter(text: string): string {
    return predefined.reduce((result, [name, compute]) => {
      const placeholder = `{{parameters.${name}}}`;
      return result.includes(placeholder) ? result.replaceAll(placeholder, compute()) : result;
    }, text);
  },

  getParamsForModel(): Record<string, string> {
    return Object.fromEntries(predefined.map(([name, compute]) => [name, compute()]));
  },
};

export default ParameterMap;
