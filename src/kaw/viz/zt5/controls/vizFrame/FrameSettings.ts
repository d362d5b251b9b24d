import isPlainObject from '../../../../base/util/isPlainObject.ts';
import serialization from '../../../api/serialization.ts';
import type { FlatTableDataset } from '../../../framework/chartmodel/FlatTableDataset.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type {
  Customizations,
  LevelOption,
  PropertyTree,
  ScaleDefinition,
} from '../../../framework/core/options.ts';
import type { FrameOptions } from '../../../vizframe/frame/viz/VizUtil.ts';
import FeedConst from '../../../vizservices/common/feed/FeedConst.ts';
import type { Feeds } from '../../../vizservices/common/feed/types.ts';
import FeedUtils from '../../../vizservices/service/feed/ServiceFeedUtils.ts';
import PropertyService from '../../../vizservices/service/property/PropertyService.ts';
import CommonUtil from '../../utils/CommonUtil.ts';
import fitTimeAxis from '../common/helpers/fitTimeAxis.ts';
import Helper from '../common/helpers/RuntimeOptionsHelper.ts';
import type { VizFrame } from '../VizFrame.ts';
import lookTemplates from './lookTemplates.ts';
import themeTemplates from './themeTemplates.ts';

const BULLETS = ['info/bullet', 'info/vertical_bullet'];
const TIME_BULLET = 'info/timeseries_bullet';
const TIME_WATERFALL = 'info/timeseries_waterfall';

/**
 * All properties, scales and customizations that the user has given a chart control. They outlast its
 * charts, each of which knows only the paths of its own type. What is added is answered as an update.
 */
export class FrameSettings {
  /** Nobody can scroll or zoom an image, so its chart has to show everything at once. */
  isForImage = false;

  private readonly _control: VizFrame;
  private readonly _bulletProperties = { plotArea: {} };
  private readonly _waterfallProperties = { plotArea: {} };
  private _scalesOption: LevelOption | undefined;

  constructor(control: VizFrame) {
    this._control = control;
  }

  addProperties(tree: PropertyTree): FrameOptions {
    const type = this._control._getCalculatedType();
    const given: FrameOptions = { type, properties: tree };
    const { properties, scales } = serialization.migrate(given);

    if (BULLETS.includes(type)) {
      Helper.processBulletProperty(this._bulletProperties, tree);
    } else if (type === TIME_WATERFALL) {
      Helper.processWaterfallProperty(this._waterfallProperties, tree);
    }
    const all = PropertyService.mergeProperties(type, this._control.getVizProperties(), properties);
    this._control.setProperty('vizProperties', all, true);
    this._decorateForLook(properties ?? {});
    if (type.includes('bullet') && Helper.namesBulletColors(tree)) {
      return this._withBulletColors(type, properties ?? {}, scales ?? []);
    }
    return { properties, ...(scales && this.addScales(scales)) };
  }

  addScales(scales: ScaleDefinition[], option?: { replace?: boolean }): FrameOptions {
    const scalesOption = option && { level: 'user', replace: option.replace };
    const kept = option?.replace ? [] : this._control.getVizScales();

    this._control.setProperty('vizScales', CommonUtil.extendScales(kept, scales), true);
    this._scalesOption = scalesOption?.replace ? scalesOption : this._scalesOption;
    return { scales, scalesOption };
  }

  addCustomizations(customizations: Customizations): FrameOptions {
    const kept = this._control.getVizCustomizations();
    const all = ObjectUtils.extendByRepalceArray(true, {}, kept, customizations);

    this._control.setProperty('vizCustomizations', all, true);
    return { customizations };
  }

  /** An image needs no elements of the document, unless somebody's code is to draw on them. */
  allowsSketch(): boolean {
    const control = this._control;
    const isCustom = control._isExtension() || !!control.getVizCustomizations();
    return !isCustom && !holdsCode(control.getVizProperties());
  }

  /** Everything, as that chart type takes it. Throws for a type that nobody knows. */
  take(type: string, feeds: Feeds): FrameOptions {
    const control = this._control;
    const scalesOption = this._scalesOption;
    const properties = PropertyService.removeInvalid(
      type,
      PropertyService.mergeProperties(
        type,
        {},
        ...(control._isExtension() ? this._getThemeOf(type) : []),
        control.getVizProperties(),
      ),
    );
    const add = (tree: PropertyTree) => PropertyService.mergeProperties(type, properties, tree);

    this._decorateForLook(properties);
    this._decorateForType(properties, type, feeds);
    add(fitTimeAxis(properties, this._readTimes(feeds), type));
    if (this.isForImage) {
      add({ interaction: { noninteractiveMode: true } });
    }
    this._scalesOption = undefined;
    return {
      properties,
      scales: control.getVizScales() ?? undefined,
      scalesOption,
      customizations: control.getVizCustomizations() ?? undefined,
    };
  }

  /** For a type of others, which no template has. */
  private _getThemeOf(type: string): PropertyTree[] {
    const { look } = this._control._theme;
    const defaults = themeTemplates.getDefaults(type, this._control._getApplicationSet());
    return look ? [defaults, lookTemplates.getProperties(type, look)] : [defaults];
  }

  /**
   * The chart makes one scale of a bullet's colours, which goes before its properties. So it is told
   * all of them whenever one changes, and no such scale is kept, since it would outlast their choice.
   */
  private _withBulletColors(
    type: string,
    properties: PropertyTree,
    scales: ScaleDefinition[],
  ): FrameOptions {
    const control = this._control;
    const isOther = ({ feed }: ScaleDefinition) => feed !== 'color';
    const colors = { plotArea: Helper.bulletColorsOf(control.getVizProperties() ?? {}) };

    this._decorateForType(colors, type, []);
    control.setProperty('vizScales', control.getVizScales()?.filter(isOther), true);
    return {
      properties: { ...properties, plotArea: { ...properties.plotArea, ...colors.plotArea } },
      ...this.addScales(scales.filter(isOther)),
    };
  }

  /** None where the time axis has no field of dates. */
  private _readTimes(feeds: Feeds): unknown[] {
    const [field] = FeedUtils.getFeedValues(feeds, FeedConst.ID_TIME_AXIS);
    const table: FlatTableDataset | undefined =
      field && this._control._getVizDataset()?._FlatTableD;
    const column = table?.columnOf(field.id) ?? -1;
    const { dataType } = table?.getMetadataByIndex(column) ?? {};
    const rows = dataType === FeedConst.DATA_TYPE_DATE ? table!._data : [];

    return rows.map(({ [column]: cell }) => (cell && typeof cell === 'object' ? cell.v : cell));
  }

  private _decorateForLook(properties: PropertyTree): void {
    if (this._control._getApplicationSet() === 'norva') {
      Helper.decorateNorva(properties);
    }
  }

  private _decorateForType(properties: PropertyTree, type: string, feeds: Feeds): void {
    if (BULLETS.includes(type)) {
      PropertyService.mergeProperties(type, properties, this._bulletProperties);
      Helper.decorateBullet(properties);
    } else if (type === TIME_BULLET) {
      Helper.decorateTimeBullet(properties);
    } else if (type === TIME_WATERFALL) {
      Helper.decorateWaterfall(properties, feeds);
      PropertyService.mergeProperties(type, properties, this._waterfallProperties);
    }
  }
}

export default FrameSettings;

function holdsCode(value: unknown): boolean {
  const isBranch = isPlainObject(value) || Array.isArray(value);
  return isBranch ? Object.values(value).some(holdsCode) : typeof value === 'function';
}
