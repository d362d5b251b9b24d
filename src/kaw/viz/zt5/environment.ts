/** Starts the chart engine once for all chart controls, and keeps it in step with the framework. */
import CalendarWeekNumbering from '../../base/i18n/date/CalendarWeekNumbering.ts';
import Formatting from '../../base/i18n/Formatting.ts';
import Localization from '../../base/i18n/Localization.ts';
import Log from '../../base/Log.ts';
import NumericFormatManager from '../../common/globalization/NumericFormatManager.ts';
import CalendarUtils from '../../ui/core/date/CalendarUtils.ts';
import UniversalDate from '../../ui/core/date/UniversalDate.ts';
import UniversalDateUtils from '../../ui/core/date/UniversalDateUtils.ts';
import ZT5Date from '../../ui/core/date/ZT5Date.ts';
import TimezoneUtil from '../../ui/core/format/TimezoneUtil.ts';
import Theming from '../../ui/core/Theming.ts';
import Device from '../../ui/Device.ts';
import env from '../api/env.ts';
import publish from '../moduleloader/publish.ts';
import registerStandardTemplates from '../resources/chart/templates/standard_norva/template.ts';
import startEngine from '../startEngine.ts';
import VizFrame from '../vizframe/api/VizFrame.ts';
import BindingService from '../vizservices/service/binding/BindingService.ts';
import BVRService from '../vizservices/service/bvr/BVRService.ts';
import FeedService from '../vizservices/service/feed/FeedService.ts';
import PropertyService from '../vizservices/service/property/PropertyService.ts';
import ScaleService from '../vizservices/service/scale/ScaleService.ts';

const VERSION = '1.9.1';
const TEMPLATE_PATHS = 'kaw.viz.api.env.Template.loadPaths';

let isStarted = false;

const environment = {
  __svg_support: true,

  /** Throws where a file of the locale fails to come. The next chart then starts the engine anew. */
  _initializeVIZControls(_isContainer: boolean, ready: (canDraw: boolean) => void): void {
    if (kaw.viz.__svg_support && !isStarted) {
      environment._initializeENV();
      isStarted = true;
    }
    ready(kaw.viz.__svg_support);
  },

  /**
   * The engine is given no language folders: it has its texts with it, and each folder would cost the
   * first image a round of failing requests.
   */
  _initializeENV(): void {
    startEngine();
    publishLibraries();
    env.globalSettings({
      treatAsMobile: treatAsMobile(),
      ZT5Date,
      UniversalDate,
      UniversalDateUtils,
      CalendarWeekNumbering,
      CalendarUtils,
      Formatting,
      TimezoneUtil,
      Localization,
    });
    env.Format.useDefaultFormatter(true);
    env.globalSettings({ useLatestFormatPrefix: true });
    env.Resource.path(TEMPLATE_PATHS, [
      `${kaw.ui.require.toUrl('kaw/viz/resources/chart/templates')}/`,
    ]);

    environment._applyTheme();
    environment._applyLocale();

    // last, so that a start which fails leaves no listeners
    Theming.attachApplied(() => environment._applyTheme());
    // language and formats may change while there is no control to notice
    Localization.attachChange(({ language, timezone }) => {
      if (language || timezone) {
        environment._applyLocale();
      }
    });
    Formatting.attachChange(() => {
      // other symbols don't always come with another locale
      NumericFormatManager.setPVL(null);
      environment._applyLocale();
    });
  },

  /** Each control derives the template of its theme from the standard ones, so those have to be there. */
  _applyTheme(): void {
    registerStandardTemplates();
  },

  /** Charts write their numbers as the page around them does. */
  _applyLocale(done?: () => void): void {
    const { language, region } = Formatting.getLanguageTag();
    const chinese = Localization.getKAWLogonLanguage() === 'ZH' ? 'CN' : 'TW';
    const place = region ?? (language === 'zh' ? chinese : null);

    env.Locale.set(place ? `${language}_${place}` : language, () => done?.());
    Log.info(`VIZ: env initialized (locale=${Localization.getLanguage()})`);
  },
};

export default environment;

function treatAsMobile(): string {
  const isDesktop: boolean | undefined = Device.system.desktop;
  if (isDesktop === undefined) {
    return 'auto';
  }
  return isDesktop ? 'off' : 'on';
}

function publishLibraries(): void {
  publish('kaw.viz.vizframe', { VERSION, VizFrame });
  publish('kaw.viz.vizservices', {
    VERSION,
    BVRService,
    FeedService,
    __internal__: { BindingService, PropertyService, ScaleService },
  });
}
