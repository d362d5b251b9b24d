import BindingManager, { type ChartKind } from '../binding/BindingManager.ts';
import type {
  ChartBinding,
  DataModelOptions,
  FeedRoles,
  FeedTable,
  GroupOption,
} from '../binding/types.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import ScaleUtil from '../scale/ScaleUtil.ts';
import type DataModel from './DataModel.ts';
import type { ChartDataset } from './datasetTypes.ts';

/** Of the scale settings, only the ends of the time axis decide which data is shown. */
interface ScaleSetting {
  feed: string;
  start?: number | string | Date | null;
  end?: number | string | Date | null;
}

/** Keeps the data model of one chart, and what it was made from. */
export class DataModelManager {
  private _kind: ChartKind | undefined = undefined;
  private _dataset: ChartDataset = {};
  private _bindings: readonly ChartBinding[] = [];
  private _options: DataModelOptions = {};
  private _model: DataModel | null = null;

  /** Says what the next model is made from. */
  init(
    chartType: string,
    _renderType: string,
    dataset: ChartDataset | null | undefined,
    bindings: readonly ChartBinding[] | null | undefined,
    groupOption: GroupOption,
    { family, feeds }: { family: string; feeds: FeedTable },
  ): void {
    this._kind = { chartType, family, feeds, groupOption };
    this._dataset = dataset ?? {};
    this._bindings = bindings ?? [];
  }

  /** Throws where the bindings do not fit the data. */
  createDataModel(options: DataModelOptions = {}): DataModel {
    const kind = this._kind!;

    this._options = { isTimeStacked: /timeseries.*stacked/.test(kind.chartType), ...options };
    this._model = BindingManager.parseDataWithBindingInformation(
      this._dataset,
      this._bindings,
      kind,
      this._options,
    );
    return this._model;
  }

  /** The model, showing only what lies between the ends that the settings give the time axis. */
  filterDataModel(
    scales: readonly ScaleSetting[] | null | undefined,
    properties: PropertyManager,
  ): DataModel {
    const model = this._model!;

    if (model.timeAxis) {
      const needCategoryNum = this._options.isTimeStacked;
      const setting = scales?.find(({ feed }) => feed === 'timeAxis');
      const window = setting && ScaleUtil.truncateScaleOption(this._options, setting, properties);
      const hasEnd = typeof window?.start === 'number' || typeof window?.end === 'number';

      model.filter('timeAxis', hasEnd ? { ...window, needCategoryNum } : null);
      if (needCategoryNum) {
        model.getRange('timeAxis', { needCategoryNum });
      }
    }
    return model;
  }

  getDataModel(): DataModel | null {
    return this._model;
  }

  getFamily(): string | undefined {
    return this._kind?.family;
  }

  /** The feed definitions of the chart type by id. */
  getRole(): FeedRoles {
    return Object.fromEntries(this._kind?.feeds.map((feed) => [feed.id, feed]) ?? []);
  }

  getGroupOption(): GroupOption | undefined {
    return this._kind?.groupOption;
  }

  /** Forgets the model. The view that shows it destroys it. */
  clear(): void {
    this._model = null;
  }

  destroy(): void {
    this.clear();
    this._kind = undefined;
    this._dataset = {};
    this._bindings = [];
    this._options = {};
  }
}

export default DataModelManager;
