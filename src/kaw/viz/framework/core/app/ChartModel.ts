import bindingValidationUtil from '../../binding/bindingValidationUtil.ts';
import type { ChartBinding, GroupOption } from '../../binding/types.ts';
import type DataModel from '../../chartmodel/DataModel.ts';
import DataModelManager from '../../chartmodel/DataModelManager.ts';
import ComboExShapeUtil from '../../common/util/ComboExShapeUtil.ts';
import DynamicScaleUtil from '../../scale/DynamicScaleUtil.ts';
import ScaleManager from '../../scale/ScaleManager.ts';
import type { FeedScale, FeedScales } from '../../scale/types.ts';
import type ChartApp from '../ChartApp.ts';
import ChartAppAddtionalFactory from '../ChartAppAddtionalFactory.ts';
import type { ChartTypeMetadata } from '../ChartViewRegistry.ts';
import ChartViewRegistry from '../ChartViewRegistry.ts';
import type { ChartDataset } from '../options.ts';
import type { View } from '../seams.ts';
import DataSettings from './DataSettings.ts';

/** A colour scale also tells which colour each member has got. */
interface ColorScale extends FeedScale {
  runtimeColorScale?(): unknown;
  mergedRuntimeColorScale?(): unknown;
}

export type ValueRanges = Record<string, { min: number; max: number }>;

const VALUE_FEEDS = ['valueAxis', 'valueAxis2', 'actualValues', 'bubbleWidth', 'weight', 'size'];

/** The data model and the runtime scales of one chart. Each is built anew only when it has to be. */
export class ChartModel {
  readonly manager = new DataModelManager();
  scales?: FeedScales;

  private readonly _app: ChartApp;
  private readonly _settings: DataSettings;

  constructor(app: ChartApp) {
    this._app = app;
    this._settings = new DataSettings(app);
  }

  /** Throws when the bindings of a flat table do not fit a built-in chart type. */
  static checkBindings(type: string, bindings: readonly ChartBinding[] = [], data?: ChartDataset) {
    const definition = ChartViewRegistry.getBindingDefinition(type);
    const isExtension = ['extension', 'extensionChart'].includes(definition?.family ?? '');

    if (definition && !isExtension && String(data?.type).includes('FlatTableDataset')) {
      bindingValidationUtil.acceptable(data, definition.constructor, bindings, type, {
        allowDuplicatedBindings: ChartAppAddtionalFactory.getAddFunc(
          type,
          'allowDuplicatedBindings',
        ),
      });
    }
  }

  /** The next build makes new scales. */
  outdateScales(): void {
    this.manager.getDataModel()?.setNeedRefreshScale(true);
  }

  /** What the view draws. An extension chart that binds nothing gets the data as it was given. */
  build(metadata: ChartTypeMetadata, view: View): object {
    const { _data: data, _bindings: bindings, _runtime: runtime, _type: type } = this._app;
    const { family } = metadata;
    if (family === 'extensionChart' || (family === 'extension' && !bindings?.length)) {
      const scaleDefinitions = this._app._settings.getScales();
      return { dataModel: { _rawData: data }, bindings, scaleDefinitions };
    }

    const properties = runtime.propertyManager();
    const definitions = this._app._settings.getScales();
    const isNew = this._renewModel(metadata);
    const dataModel = this.manager.filterDataModel(definitions, properties);
    ComboExShapeUtil.handleComboExShape(type, dataModel, properties, runtime.semanticManager());
    const scales = this._renewScales(dataModel, view, isNew);

    if (scales.dataFrame) {
      const frame = definitions.find(({ feed }) => feed === 'dataFrame')?.currentValue ?? null;
      dataModel.updateSeriesIndex(frame === null ? 0 : (scales.dataFrame.scale(frame) as number));
      // the next update may change what the scales are made from
      dataModel.setNeedRefreshScale(true);
    }
    dataModel.buildContext();
    DynamicScaleUtil.setUpdynamicScale(type, properties, dataModel, runtime, scales);
    runtime.statusManager().add('data.unit', { value: unitsOf(dataModel) });

    return { dataModel, scales, ...(family === 'extension' && { bindings }) };
  }

  /** The domains of the bound value feeds; for the first axis, the bounds that its property fixes. */
  valueRanges(): ValueRanges {
    const ranges: ValueRanges = {};

    for (const { feed, source } of this._app._bindings ?? []) {
      const scale = VALUE_FEEDS.includes(feed) && source?.length > 0 && this.scales?.[feed];
      if (scale) {
        const [min, max] = scale.getDomain() as number[];
        ranges[feed] = { min, max };
      }
    }

    const primary = this._app.properties().plotArea?.primaryScale;
    const boundOf = (...candidates: unknown[]) => candidates.find(Number.isFinite) as number;
    ranges.valueAxis = {
      min: boundOf(primary?.minValue, primary?.autoMinValue, ranges.valueAxis?.min),
      max: boundOf(primary?.maxValue, primary?.autoMaxValue, ranges.valueAxis?.max),
    };
    return ranges;
  }

  /** The colours that the members have got, in the form that other charts can share. */
  runtimeColors(isMerged?: boolean): unknown[] {
    const { color, color2 }: Partial<Record<string, ColorScale>> = this.scales ?? {};
    const found = isMerged
      ? [color?.mergedRuntimeColorScale?.()]
      : [color?.runtimeColorScale?.(), color2?.runtimeColorScale?.()];
    return found.filter(Boolean);
  }

  destroy(): void {
    for (const scale of Object.values(this.scales ?? {})) {
      scale?.destroy();
    }
    this.scales = undefined;
    this.manager.destroy();
  }

  /** Answers whether a new model was made. One that fails leaves none behind. */
  private _renewModel({ family = '', bindings: feeds = [] }: ChartTypeMetadata): boolean {
    const { _data: data, _bindings: bindings = [], _runtime: runtime, _type: type } = this._app;
    const properties = runtime.propertyManager();
    const grouping: GroupOption = {
      groupData: properties.get('general.groupData') ?? true,
      respectOrderInGroup: properties.get('general.respectOrderInGroup') ?? false,
      legendOrder: properties.get('legend.order') ?? undefined,
    };
    const former = this.manager.getGroupOption();

    if (
      !this._settings.haveChanged() &&
      this.manager.getDataModel() &&
      former?.groupData === grouping.groupData &&
      former?.respectOrderInGroup === grouping.respectOrderInGroup
    ) {
      return false;
    }

    const renderType = ChartViewRegistry.getRenderType(type)!;
    this.manager.init(type, renderType, data, bindings, grouping, { family, feeds });
    try {
      this.manager.createDataModel(this._settings.modelOptions());
    } catch (error) {
      this.manager.clear();
      throw error;
    }
    return true;
  }

  private _renewScales(dataModel: DataModel, view: View, isNewModel: boolean): FeedScales {
    const app = this._app;
    if (this.scales && !dataModel.isNeedRefreshScale()) {
      dataModel.setNeedRefreshScale(true);
      return this.scales;
    }

    const scales = ScaleManager.create(
      dataModel,
      this.manager.getRole(),
      this.manager.getFamily(),
      app._type,
      app._runtime,
      view._customerColorPalette,
      app._settings.template.isGhost,
      app._bindings,
    );
    this.scales = scales;
    app._runtime._interaction?._setScales(scales);
    dataModel.setRebuildAddr(!isNewModel);
    return scales;
  }
}

/** From the id of each measure that has a unit to that unit. */
function unitsOf(dataModel: DataModel): Record<string, string> {
  const fields = Object.keys(dataModel._bindingResults).flatMap(
    (id) => dataModel.feed(id)?.metaData ?? [],
  );
  return Object.fromEntries(
    fields.flatMap(({ id, type, unit }) => (type === 'Measure' && unit ? [[id, unit]] : [])),
  );
}

export default ChartModel;
