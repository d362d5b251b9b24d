/** A model over the texts of a resource bundle, which are bound by their keys. */
import { type BundleConfiguration, ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import { declareClass } from '../../base/declareClass.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import BindingMode from '../BindingMode.ts';
import { ClientPropertyBinding } from '../ClientPropertyBinding.ts';
import { Model } from '../Model.ts';

export interface ResourceModelSettings extends Omit<BundleConfiguration, 'locale'> {
  /** A bundle that is there already, in place of its configuration. It is not changed. */
  bundle?: MaybeLater<ResourceBundle>;
  /** Absent: the current language. */
  bundleLocale?: string;
  defaultBindingMode?: BindingMode;
}

type MaybeLater<T> = T | Promise<T>;

export class ResourceModel extends Model {
  static {
    declareClass(this, 'kaw.ui.model.resource.ResourceModel');
  }

  declare oData: ResourceModelSettings;
  /** The bundle and those that enhance it, each as it is or as a promise. */
  declare _sources: MaybeLater<ResourceBundle>[];
  /** All of them in one. What is there stays until the next one has loaded. */
  declare _bundle: SyncPromise<ResourceBundle>;
  declare _next: SyncPromise<ResourceBundle>;

  constructor(settings: ResourceModelSettings) {
    super();
    this.mSupportedBindingModes = { OneWay: true, OneTime: true };
    this.sDefaultBindingMode = BindingMode.OneWay;
    if (settings.defaultBindingMode) {
      this.setDefaultBindingMode(settings.defaultBindingMode);
    }

    this.oData = settings;
    this._use([settings.bundle ?? ResourceModel.loadResourceBundle(settings, settings.async)]);
  }

  /** The bundle of a configuration, or with `async` a promise of it. */
  static loadResourceBundle(
    configuration: ResourceModelSettings,
    async?: boolean,
  ): MaybeLater<ResourceBundle> {
    const { bundle: _bundle, bundleLocale, defaultBindingMode: _mode, ...source } = configuration;
    return ResourceBundle.create({ ...source, locale: bundleLocale, async: !!async });
  }

  /** A promise while the first texts are loading. */
  getResourceBundle(): MaybeLater<ResourceBundle> {
    return this._bundle.unwrap();
  }

  /** The texts of the given bundle go before those that are there. */
  enhance(bundle: MaybeLater<ResourceBundle>): void {
    this._use([...this._sources, bundle]);
  }

  /** Back to the texts that the model was made with. */
  removeEnhancements(): void {
    if (this._sources.length > 1) {
      this._use(this._sources.slice(0, 1));
    }
  }

  override getProperty(key = ''): string | null {
    return this._bundle.isFulfilled() ? this._bundle.getResult().getText(key) : null;
  }

  /** Keys are no paths: they mean the same everywhere. */
  override resolve(key?: string): string | undefined {
    return key;
  }

  override bindProperty(key: string): ClientPropertyBinding {
    return new ClientPropertyBinding(this, key);
  }

  /** A promise while the texts of the new language are loading. */
  override _handleLocalizationChange(): MaybeLater<void> {
    return this._use(this._sources.map(inCurrentLanguage)).unwrap();
  }

  _use(sources: MaybeLater<ResourceBundle>[]): SyncPromise<void> {
    const next = SyncPromise.all(sources).then(combine);
    this._sources = sources;
    this._next = next;
    if (!this._bundle?.isFulfilled()) {
      this._bundle = next;
    }
    return next.then(() => {
      if (this._next === next) {
        this._bundle = next;
        this.checkUpdate(true);
      }
    });
  }
}
export default ResourceModel;

/** Others may use the bundle too, so it is enhanced in a form of its own. */
function combine([bundle, ...enhancements]: ResourceBundle[]): ResourceBundle {
  if (!enhancements.length) {
    return bundle;
  }
  const enhanced: ResourceBundle = Object.create(bundle);
  enhanced.aCustomBundles = [...bundle.aCustomBundles, ...enhancements];
  return enhanced;
}

/** A bundle that nobody can make again stays as it is. */
function inCurrentLanguage(source: MaybeLater<ResourceBundle>): MaybeLater<ResourceBundle> {
  const bundle = SyncPromise.resolve(source);
  return bundle
    .then((current) => current._recreate())
    .catch(() => bundle)
    .unwrap() as MaybeLater<ResourceBundle>;
}
