import type { ChartData, ChartFeeding, DataPoint } from '../common/chartContents.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import FilterHelper from '../common/filter/FilterHelper.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import type { ExplicitOptions, Feeding, ModelChange } from './types.ts';
import type VizModel from './VizModel.ts';

/**
 * What a change of a chart's definition means for the rest of it. Each family of chart types has a
 * handler of its own, which ends each change by announcing it.
 */
export class ModelHandler {
  static {
    className(this, 'kaw.viz.controls.runtime.ModelHandler');
  }

  readonly _vizModel: VizModel;
  /** What the next announcement still has to tell. */
  _isMNDVisibleChanged = false;
  _feedingItemsChanged = false;

  constructor(model: VizModel) {
    this._vizModel = model;
  }

  // the definition's fields; to write them announces nothing

  _type(): string | null;
  _type(type: string | null): this;
  _type(...given: [] | [string | null]) {
    if (given.length === 0) {
      return this._vizModel._type;
    }
    [this._vizModel._type] = given;
    return this;
  }

  _feedingItems(): Feeding;
  _feedingItems(feeds: Feeding): this;
  _feedingItems(...given: [] | [Feeding]) {
    if (given.length === 0) {
      return this._vizModel._feedingItems;
    }
    [this._vizModel._feedingItems] = given;
    return this;
  }

  _filterItems(): AbstractFilter[];
  _filterItems(filters: AbstractFilter[]): this;
  _filterItems(...given: [] | [AbstractFilter[]]) {
    if (given.length === 0) {
      return this._vizModel._filterItems;
    }
    [this._vizModel._filterItems] = given;
    return this;
  }

  // reactions

  explicitFeedingItems(_options?: ExplicitOptions): Feeding {
    return this._feedingItems();
  }

  /** The definition leaves the handler's family. */
  deactive(): void {}

  /** A saved definition has come in. */
  postLoad(): void {}

  feedingItemsChanged(_feeds: Feeding | null | undefined, _enableTrellis?: boolean): void {}

  isMNDVisibleChanged(): void {}

  _setIsMNDVisible(_isVisible: boolean): void {}

  vizModelChanged(_change: ModelChange): void {}

  propertiesChanged(_oldType: string | null, _isTypeChanged: boolean): void {}

  /** The filters that keep the selected data points, or leave them out. */
  getFilterItems(
    selection: readonly DataPoint[],
    isExclude: boolean,
    data: ChartData | null,
    feeding: ChartFeeding | null | undefined,
  ): AbstractFilter[] | undefined {
    return FilterHelper.getFilterItems(
      selection,
      isExclude,
      this._filterItems(),
      this._feedingItems(),
      data,
      feeding,
    );
  }

  cloneFeeds(_feeds: Feeding): Feeding | undefined {
    return undefined;
  }

  /** Writes copies into another definition, and answers that. */
  clone(target: VizModel): VizModel {
    target._type = this._type();
    for (const [index, feed] of this._feedingItems().entries()) {
      target._feedingItems[index] = feed.clone();
    }
    for (const [index, filter] of this._filterItems().entries()) {
      target._filterItems[index] = filter.clone();
    }
    return target;
  }

  /** A chart that can't be played puts its slice dimension aside, and one that can takes it up again. */
  _restorePlayerFieldHistory(type: string | null): void {
    const model = this._vizModel;

    if (!ChartTypeUtil.supportAnimation(type)) {
      const field = model.playerField()?.clone();
      model.playerField(null);
      if (field) {
        model._playerFieldHistory = field;
      }
    } else if (!model.playerField()) {
      model.playerField(model._playerFieldHistory);
    }
  }
}
export default ModelHandler;
