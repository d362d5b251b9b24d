/** Lets the native app have its say in themes and charts, at no cost to cards without a chart. */
import { Lib } from '../../ui/core/Lib.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import imageRoot from './imageRoot.ts';

const nativeStyles = {
  /** Whether the charts have been fitted to the app. */
  _analyticalConfigured: false,

  install(): void {
    overrideThemeParameters();

    // as the library declares itself, which is before any of its controls can exist
    Lib.attachLibraryChanged(({ name }) => {
      if (name === 'kaw.viz' && !nativeStyles._analyticalConfigured) {
        nativeStyles._analyticalConfigured = true;
        kaw.ui.requireSync('kaw/viz/host/adaptCharts')(imageRoot.PREFIX);
      }
    });
  },
};

export default nativeStyles;

/** A request for a list of names is answered at once, by the app's styles before the theme. */
function overrideThemeParameters(): void {
  const ofTheme = Parameters.get;

  Parameters.get = function (...given) {
    const [request] = given;
    const names = request && typeof request === 'object' && 'name' in request && request.name;
    if (!Array.isArray(names)) {
      return ofTheme.apply(this, given);
    }

    const styles = window.kaw.poc?.UIStyle?.customStyles ?? {};
    const values = names.map(
      (name) =>
        (Object.hasOwn(styles, name) && styles[name]) || ofTheme.call(this, { name: [name] }),
    );
    return names.length === 1
      ? values[0]
      : Object.fromEntries(names.map((name, index) => [name, values[index]]));
  };
}
