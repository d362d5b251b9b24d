/** Loads and sets up the widget of the analytics service, once for all cards. */
import Localization from '../../../base/i18n/Localization.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { Locale } from '../../core/Locale.ts';
import Theming from '../../core/Theming.ts';
import includeScript from '../../dom/includeScript.ts';
import type { Host } from '../Host.ts';

export interface WidgetSettings {
  language: string;
  dataAccessLanguage: string;
  theme: string;
}

interface WidgetApi {
  setup(settings: WidgetSettings): void;
}

const API = 'kaw.qex.api.widget';

let loading: Promise<void> | undefined;

const LumidraHelper = {
  /** Beside the document, unless the deployment or the host names another place. */
  WIDGET_SCRIPT_SRC: 'lumidra/widget.js',

  /** Cards that ask meanwhile share one load. After a failure the next call tries again. */
  loadWidget(host?: Host): Promise<void> {
    if (!loading && ObjectPath.get(API)) {
      return Promise.resolve();
    }
    loading ??= load(host?.getLumidraWidgetSrc?.() || LumidraHelper.WIDGET_SCRIPT_SRC).finally(
      () => {
        loading = undefined;
      },
    );
    return loading;
  },

  _getSettings(): WidgetSettings {
    const language = new Locale(Localization.getLanguageTag()).toString();
    return { language, dataAccessLanguage: language, theme: Theming.getTheme() };
  },

  _includeScript(url: string): Promise<void> {
    return includeScript({ url });
  },
};

async function load(url: string): Promise<void> {
  await LumidraHelper._includeScript(url).catch(() =>
    Promise.reject(`There was a problem loading the widget from '${url}'`),
  );
  const widget = ObjectPath.get<WidgetApi>(API);
  if (!widget) {
    return Promise.reject(`Object ${API} is undefined after the script was loaded.`);
  }
  widget.setup(LumidraHelper._getSettings());
}

export default LumidraHelper;
