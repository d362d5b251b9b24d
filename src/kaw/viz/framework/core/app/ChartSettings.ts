import isPlainObject from '../../../../base/util/isPlainObject.ts';
import scaleMigrator from '../../../migrate/scaleMigrator.ts';
import type { Template } from '../../common/template/TemplateManager.ts';
import TemplateManager from '../../common/template/TemplateManager.ts';
import Constants from '../../common/util/Constants.ts';
import FiscalUtil from '../../common/util/FiscalUtil.ts';
import ObjectUtils from '../../common/util/ObjectUtils.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import type ChartApp from '../ChartApp.ts';
import type { LevelOption, PropertyTree, ScaleDefinition } from '../options.ts';

const SHARED = 'sharedRuntime';

/** The properties that stand for scales; they go when the scales are replaced. */
const SCALE_PROPERTIES = [
  'colorPalette',
  'primaryValuesColorPalette',
  'secondaryValuesColorPalette',
  'startColor',
  'endColor',
  'nullColor',
  'primaryScale',
  'secondaryScale',
  'legendValues',
  'shapePalette',
  'actualColor',
  'additionalColor',
  'forecastColor',
];

/**
 * What the user and the template say of one chart's properties and scales. The property store takes
 * only the paths that the view has declared, so what comes before the view is kept for `open`.
 */
export class ChartSettings {
  /** The template that has last been applied. */
  template: Partial<Template> = {};

  private readonly _app: ChartApp;
  private readonly _properties: PropertyManager;
  private readonly _scales: PropertyManager;
  private _isOpen = false;
  private _lastProperties?: PropertyTree;
  private _sharedScales?: readonly unknown[];
  /** The user's scales by feed, as they were given. */
  private readonly _userScales = new Map<string, ScaleDefinition>();

  constructor(app: ChartApp) {
    this._app = app;
    this._properties = app._runtime.propertyManager();
    this._scales = app._runtime.scaleManager();
  }

  /** Called once the view has declared its properties. */
  open(): void {
    this._isOpen = true;
    this.setProperties(this._lastProperties);
    // fiscal bounds depend on the properties
    this.setScales([...this._userScales.values()]);
  }

  /** With an option, only the level "user" sets anything. */
  setProperties(tree: PropertyTree | undefined, option?: LevelOption): void {
    if (option && option.level !== 'user') {
      return;
    }
    if (option?.replace) {
      this._clearProperties();
      this._clearScales();
    }
    if (!isPlainObject(tree)) {
      return;
    }

    this._lastProperties = tree;
    if (this._isOpen) {
      // a behaviour declares properties of its own, which the rest of the tree may name
      if (tree.interaction?.behaviorType !== undefined) {
        this._properties.set('interaction.behaviorType', tree.interaction.behaviorType);
      }
      this._properties.set(tree);
    }
  }

  /** The effective values, or for the level "user" just what the user has set. */
  getProperties(option?: LevelOption): PropertyTree {
    const tree = this._isOpen
      ? this._properties.get<PropertyTree>('', 'value', option?.level === 'user')
      : this._lastProperties;
    return tree ?? {};
  }

  setScales(list: readonly (ScaleDefinition | null)[] | undefined, option?: LevelOption): void {
    if (option && option.level !== 'user') {
      return;
    }
    if (option?.replace) {
      this._clearScales();
      for (const name of SCALE_PROPERTIES) {
        this._properties.reset(`plotArea.${name}`);
      }
    }

    for (const scale of Array.isArray(list) ? ObjectUtils.clone<ScaleDefinition[]>(list) : []) {
      if (scale?.feed) {
        this._userScales.set(scale.feed, scale);
        this._store(this._asStored(scale));
      }
    }
  }

  /** Fiscal bounds come back as they were given. */
  getScales(option?: LevelOption): ScaleDefinition[] {
    return this._asGiven(this._scales.get('', 'value', option?.level === 'user'));
  }

  serializeProperties(): PropertyTree {
    return ObjectUtils.clone(this._properties.serialize());
  }

  serializeScales(): ScaleDefinition[] {
    return ObjectUtils.clone(this._asGiven(this._scales.serialize()));
  }

  getSharedScales(): readonly unknown[] | undefined {
    return this._isOpen ? this._scales.get(SHARED) : this._sharedScales;
  }

  setSharedScales(list: readonly unknown[] | undefined): void {
    if (!this._sharedScales || !ObjectUtils.deepEqual(this._sharedScales, list)) {
      this._sharedScales = list;
      this._scales.add(SHARED);
      this._scales.set(SHARED, list);
    }
  }

  /** Lays the template, or the current one when that is not registered, under the user's values. */
  applyTemplate(id: string | null | undefined): void {
    const type = this._app._type;
    const template = TemplateManager.get(id) ?? TemplateManager.current();
    const properties = template.props?.(type);
    const scales: ScaleDefinition[] = scaleMigrator.ChartPropsToScalesProps(
      properties ?? {},
      [...(template.getScales?.(type) ?? [])],
      type,
    );

    if (this.template.id) {
      this._scales.reset('templateValue');
      this._properties.reset('templateValue');
    }
    for (const scale of scales) {
      const definition = ObjectUtils.extend({}, this._scales.getDefault<object>(scale.feed), scale);
      this._scales.add(scale.feed, { serializable: true });
      this._scales.set(scale.feed, definition, true, 'templateValue');
    }
    this._properties.set(properties, true, 'templateValue');
    this._app._runtime.effectManager().setTemplate(template);
    this.template = template;
  }

  private _clearProperties(): void {
    const custom = this._properties.proxy();

    this._properties.reset();
    custom.flag(Constants.PROPERTY_FLAGS.CUSTOM);
    for (const path of custom.names()) {
      custom.remove(path);
    }
  }

  /** The shared scales are another chart's doing, so they stay. */
  private _clearScales(): void {
    this._userScales.clear();
    this._scales.reset();
    this._scales.set(SHARED, this._sharedScales);
  }

  private _asStored(scale: ScaleDefinition): ScaleDefinition {
    if (scale.feed === 'valueAxis' && this._app._type.includes('bullet')) {
      return { ...scale, feed: 'actualValues' };
    }
    if (scale.feed === 'timeAxis' && FiscalUtil.isFiscal(this._app._data)) {
      const quantityOf = (bound: unknown) => FiscalUtil.fiscalToQuantity(bound, this._properties);
      return { ...scale, start: quantityOf(scale.start), end: quantityOf(scale.end) };
    }
    return scale;
  }

  private _store(scale: ScaleDefinition): void {
    this._scales.add(scale.feed);
    this._scales.set(scale.feed, scale);
  }

  private _asGiven(stored: PropertyTree | undefined): ScaleDefinition[] {
    const time = FiscalUtil.isFiscal(this._app._data) && this._userScales.get('timeAxis');

    return Object.entries(stored ?? {}).flatMap(([feed, scale]) => {
      if (!scale || feed === SHARED || (feed === 'dataFrame' && scale.domain?.length === 0)) {
        return [];
      }
      return time && feed === 'timeAxis' ? { ...scale, start: time.start, end: time.end } : scale;
    });
  }
}

export default ChartSettings;
