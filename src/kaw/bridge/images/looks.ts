/** The colours and fonts of an image: those of its colour scheme, under the app's own. */
import LoaderExtensions from '../../base/util/LoaderExtensions.ts';
import Theming from '../../ui/core/Theming.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import type { ColorScheme } from '../CardInfo.ts';

/** Values of theme parameters by name. */
export type Look = ReadonlyMap<string, string>;

const THEMES = { light: 'kaw_pellam', dark: 'kaw_pellam_dark' };

/** The latest look of each scheme: an app mostly sends the same styles, and charts keep what they derive. */
const known = new Map<ColorScheme, { parameters: object; styles?: string; look?: Look }>();

const looks = {
  /** A request without styles goes by the app's standing ones. Styles without a value don't count. */
  async get(scheme: ColorScheme, styles = window.kaw.poc?.UIStyle?.customStyles): Promise<Look> {
    const entry = known.get(scheme) ?? { parameters: await loadParameters(THEMES[scheme]) };
    const given = Object.entries(styles ?? {}).filter(([, one]) => one && typeof one === 'string');

    known.set(scheme, entry);
    if (!entry.look || entry.styles !== JSON.stringify(given)) {
      entry.styles = JSON.stringify(given);
      entry.look = new Map([...Object.entries(entry.parameters), ...given]);
    }
    return entry.look;
  },
};

export default looks;

/** The framework knows only the parameters of its current theme, which the chart reads there as well. */
async function loadParameters(theme: string): Promise<object> {
  if (theme === Theming.getTheme()) {
    await Parameters._load();
    const parameters: object = Parameters.get();
    if (Object.keys(parameters).length > 0) {
      return parameters;
    }
  }
  const name = `kaw/ui/core/themes/${theme}/library-parameters.json`;
  return (
    (await LoaderExtensions.loadResource<object>({ name, dataType: 'json', async: true })) ?? {}
  );
}
