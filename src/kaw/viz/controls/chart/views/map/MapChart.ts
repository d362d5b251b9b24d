import type { PropertyTree } from '../../../../framework/core/options.ts';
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
    this.map = engine.action('getMap') as GeoMap;
  }

  on(name: string, handler: EngineListener): void {
    this.map.on(name, handler);
  }

  off(name: string): void {
    this.map.off?.(name);
  }

  update({ data = [], feeding, properties }: ChartChanges): void {
    for (const [index, dataset] of (data as OfLayers<any>).entries()) {
      const layer = dataset === undefined ? undefined : this.map.getLayer(index);
      layer?.data(dataset, feeding ? (feeding as any)[index] : null, true);
    }
    const layers: OfLayers<{ formats?: LayerFormats }> = properties?.layers ?? [];
    for (const [index, { formats } = {}] of layers.entries()) {
      layerFormats.apply(this.map.getLayer(index), formats);
    }
  }

  data(data?: OfLayers<any>): any {
    return data ? this._hand(data, 'data') : this._layers().map((layer) => layer.data());
  }

  feeding(feeding?: OfLayers<LayerBinding>): any {
    return feeding?.length
      ? this._hand(feeding, 'feeding')
      : this._layers().map((layer) => layer.feeding());
  }

  /** The legends of all layers show or hide together. */
  properties(properties?: PropertyTree): any {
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

  selection(...given: unknown[]): any {
    return this._engine.selection(...given);
  }

  description(): any {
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
    return this.map.getLayers?.() ?? this.map._layers ?? [];
  }

  private _hand(values: OfLayers<any>, member: 'data' | 'feeding'): void {
    for (const [index, layer] of this._layers().entries()) {
      if (values[index] !== undefined) {
        layer[member](values[index]);
      }
    }
  }
}
export default MapChart;
