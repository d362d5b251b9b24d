/*
 * Wraps a chart engine that draws a map, so that callers can treat the map like any other chart.
 * Events, data, feeding, legends and saving go to the map object or its layers, while selection,
 * description, actions, size and destruction go to the engine. Lists are matched to layers by
 * position, and an undefined entry leaves its layer untouched.
 */
import type { PropertyTree } from '../../../../framework/core/options.ts';
import type {
  ChartDataset,
  DataPoint,
  SelectionArguments,
  SelectionOptions,
} from '../../../common/chartContents.ts';
import type { Saved } from '../../../common/records.ts';
import type { ChartChanges, EngineChart } from '../parts/createEngineChart.ts';
import type { EngineListener } from '../types.ts';
import type { GeoLayer, GeoMap, LayerBinding } from './geoLibrary.ts';
import layerFormats, { type LayerFormats } from './layerFormats.ts';

/** Of each layer something; a layer without an entry stays as it is. */
type OfLayers<Value> = readonly (Value | undefined)[];

/** A map with the interface of a chart. Data and feeding are lists with an entry for each layer. */
export class MapChart implements EngineChart {
  readonly map: GeoMap;
  /** What the map is drawn in. */
  private readonly _engine: EngineChart;

  constructor(engine: EngineChart) {
    this._engine = engine;
    // The map is fetched once and kept, so the engine must already be able to answer this action
    // when it is wrapped.
    this.map = engine.action('getMap') as GeoMap;
  }

  on(name: string, handler: EngineListener): void {
    this.map.on(name, handler);
  }

  off(name: string): void {
    // Takes no handler, so it is the name alone that says what to remove. Where the map has no
    // such method, nothing happens.
    this.map.off?.(name);
  }

  update({ data = [], feeding, properties }: ChartChanges): void {
    const bindings = feeding as OfLayers<LayerBinding> | null | undefined;
    for (const [index, dataset] of (data as OfLayers<ChartDataset>).entries()) {
      if (dataset !== undefined) {
        // Dataset and binding go to the layer in one call. Without any feeding the binding is
        // null, and an index without a layer is skipped.
        this.map.getLayer(index)?.data(dataset, bindings ? bindings[index] : null, true);
      }
    }
    const layers: OfLayers<{ formats?: LayerFormats }> = properties?.layers ?? [];
    // Layers without an entry fall back to an empty object, whose undefined formats make
    // layerFormats return at once.
    for (const [index, { formats } = {}] of layers.entries()) {
      layerFormats.apply(this.map.getLayer(index), formats);
    }
  }

  data(): ChartDataset[];
  data(data: OfLayers<ChartDataset>): void;
  data(data?: OfLayers<ChartDataset>) {
    // Without an argument this reads the data of all layers. An empty list still counts as
    // writing, and changes nothing.
    return data
      ? this._hand(data, (layer, dataset) => layer.data(dataset))
      : this._layers().map((layer) => layer.data());
  }

  feeding(): LayerBinding[];
  feeding(feeding: OfLayers<LayerBinding>): void;
  feeding(feeding?: OfLayers<LayerBinding>) {
    // Unlike data, an empty list counts as reading here and returns the bindings of the layers.
    return feeding?.length
      ? this._hand(feeding, (layer, binding) => layer.feeding(binding))
      : this._layers().map((layer) => layer.feeding());
  }

  /** The legends of all layers show or hide together. */
  properties(): undefined;
  properties(properties: PropertyTree): undefined;
  properties(properties?: PropertyTree): undefined {
    if (properties?.legend) {
      for (const layer of this._layers()) {
        layer.legendVisibility(properties.legend.visible);
      }
    }
  }

  css(): undefined {
    return undefined;
  }

  cssProperty(): undefined {
    return undefined;
  }

  selection(options?: SelectionOptions): DataPoint[];
  selection(points: readonly DataPoint[], options?: object): unknown;
  selection(...given: SelectionArguments) {
    return this._engine.selection(...given);
  }

  description(): ReturnType<EngineChart['description']> {
    return this._engine.description();
  }

  action(name: string, argument?: unknown): unknown {
    return this._engine.action(name, argument);
  }

  size(size: { width: number; height: number }): void {
    this._engine.size(size);
  }

  feedingZone(): [] {
    return [];
  }

  propertyZone(): [] {
    return [];
  }

  toJSON(options?: object): Saved {
    return this.map.toJSON(options);
  }

  destroy(): void {
    this._engine.destroy();
  }

  private _layers(): readonly GeoLayer[] {
    // The public getter is preferred, then the map's own field, and a map with neither counts as
    // having no layers.
    return this.map.getLayers?.() ?? this.map._layers ?? [];
  }

  private _hand<Value>(
    values: OfLayers<Value>,
    hand: (layer: GeoLayer, value: Value) => unknown,
  ): void {
    // Goes by the layers, so surplus values are ignored. With three layers and the values
    // [undefined, b], the second layer gets b and the others stay as they are.
    for (const [index, layer] of this._layers().entries()) {
      const value = values[index];
      if (value !== undefined) {
        hand(layer, value);
      }
    }
  }
}
export default MapChart;
