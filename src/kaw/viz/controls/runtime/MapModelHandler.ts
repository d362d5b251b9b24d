import type { DataPoint } from '../common/chartContents.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import FilterHelper from '../common/filter/FilterHelper.ts';
import className from '../common/utils/className.ts';
import InfoModelHandler from './InfoModelHandler.ts';
import type { Feeding } from './types.ts';
import type VizModel from './VizModel.ts';

/** A map is fed layer by layer. Its builder and its view tell each other of the layers themselves. */
export class MapModelHandler extends InfoModelHandler {
  static {
    className(this, 'kaw.viz.controls.runtime.MapModelHandler');
  }

  /** The layers of a map, which the map announces itself. */
  override feedingItemsChanged(layers: Feeding | null | undefined): void {
    this._feedingItems(layers ?? []);
  }

  override getFilterItems(points: readonly DataPoint[], isExclude: boolean): AbstractFilter[] {
    return FilterHelper.getMapFilterItems(
      points,
      isExclude,
      this._filterItems(),
      this._feedingItems(),
    );
  }

  override clone(target: VizModel): VizModel {
    target._type = this._type();
    target._feedingItems = this._feedingItems().map((layer: Feeding) =>
      layer.map((feed) => feed.clone()),
    );
    target._filterItems = this._filterItems().map((filter) => filter.clone());
    return target;
  }
}
export default MapModelHandler;
