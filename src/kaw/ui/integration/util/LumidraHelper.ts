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
  debugLog?: 'true';
}

export interface PreloadCallbacks {
  renderComplete: {
    onSuccess(): void;
    onFailure(error: { message: string; details: string }): void;
  };
}

/** What the widget script defines. */
export interface WidgetApi {
  setup(settings: WidgetSettings): void;
  preload(tenant: { proxy: string }, callbacks: PreloadCallbacks): void;
  export(containerId: string, format: 'svg', options: object): Promise<string>;
  getWidgetSummary(containerId: string): Promise<string>;
}

const API = 'kaw.qex.api.widget';

let loading: Promise<void> | undefined;
let scriptLoading: Promise<void> | undefined;

const LumidraHelper = {
  /** Beside the document, unless the deployment or the host names another place. */
  WIDGET_SCRIPT_SRC: 'lumidra/widget.js',

  /** Cards that ask meanwhile share one load. After a failure the next call tries again. */
  loadWidget(host?: Host): Promise<void> {
    if (!loading && LumidraHelper.getWidget()) {
      return Promise.resolve();
    }
    loading ??= load(host?.getLumidraWidgetSrc?.() || LumidraHelper.WIDGET_SCRIPT_SRC).finally(
      () => {
        loading = undefined;
      },
    );
    return loading;
  },

  /** Nothing until the script has run. */
  getWidget(): WidgetApi | undefined {
    return ObjectPath.get<WidgetApi>(API);
  },

  /** Only runs the script. Whoever asks while it is on its way shares that load. */
  loadScript(url: string): Promise<void> {
    scriptLoading ??= LumidraHelper._includeScript(url).finally(() => {
      scriptLoading = undefined;
    });
    return scriptLoading;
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
  await LumidraHelper.loadScript(url).catch(() =>
    Promise.reject(`There was a problem loading the widget from '${url}'`),
  );
  const widget = LumidraHelper.getWidget();
  if (!widget) {
    return Promise.reject(`Object ${API} is undefined after the script was loaded.`);
  }
  widget.setup(LumidraHelper._getSettings());
}

export default LumidraHelper;
