import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ChartBinding, FeedTable } from '../binding/types.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import type { PropertyTree, ScaleDefinition } from '../core/options.ts';
import type { ChangeSet, Zone } from '../core/seams.ts';

export interface ExtensionMetadata {
  id: string;
  name?: string;
  /** "raw" takes the data as it was given, "csv" as rows. */
  dataType: string;
  bindingDefinition: FeedTable;
  scales: ScaleDefinition[];
  css: string | null;
  properties: PropertyTree;
  events: string[];
  /** The engine's title or colour legend, by the names of the extension constants. */
  builtInComponents: { name: string; properties?: PropertyTree }[];
}

export type ExtensionChartClass = typeof BaseChart;

/**
 * The base of the charts that outside bundles draw themselves. The view that frames such a chart
 * gives it its container and size, and puts its own tooltip and event operations in place of these.
 */
export class BaseChart {
  static metadata: ExtensionMetadata = {
    id: '',
    dataType: 'raw',
    bindingDefinition: [],
    scales: [],
    css: null,
    properties: {},
    events: [],
    builtInComponents: [],
  };

  _builtInComponents: Record<string, unknown> = {};
  _data: unknown = null;
  _bindings: readonly ChartBinding[] | null = null;
  _scales: unknown = null;
  _properties: PropertyTree = {};
  _container?: Element;
  _size?: Size;

  /** A derived class with metadata of its own, to which its author adds the members. */
  static extend(): ExtensionChartClass {
    const metadata = ObjectUtils.clone(this.metadata);
    return class extends this {
      static override metadata = metadata;
    };
  }

  /** The colours of the present render. */
  colorPalette?(): string[];
  /** The colour that the chart's style rules give a data point of this context. */
  getSemanticColor?(dataPoint: unknown): unknown;

  init(): void {}

  render(_builtInComponents?: Record<string, unknown>, _changes?: Partial<ChangeSet>): void {}

  destroy(): void {}

  getSelection(): unknown[] {
    return [];
  }

  /** An extension answers whether it has succeeded. */
  setSelection(_items: unknown[], _options?: unknown): boolean | undefined {
    return undefined;
  }

  propertyZone(): Zone[] {
    return [];
  }

  feedingZone(): Zone[] {
    return [];
  }

  updateBuiltInComponents(_components?: Record<string, unknown>): void {}

  container(): Element | undefined {
    return this._container;
  }

  size(): Size | undefined {
    return this._size;
  }

  /** Here and for data and scales: a value that is not empty is stored; the stored one is answered. */
  bindings(bindings?: readonly ChartBinding[] | null): readonly ChartBinding[] | null {
    return (this._bindings = bindings || this._bindings);
  }

  data(data?: unknown): unknown {
    return (this._data = data || this._data);
  }

  scales(scales?: unknown): unknown {
    return (this._scales = scales || this._scales);
  }

  showTooltip(_data: unknown, _options?: unknown): void {}

  hideTooltip(_options?: unknown): void {}

  /** All of the chart's properties, as they were at the last render. */
  properties(properties?: PropertyTree): PropertyTree {
    return (this._properties = properties || this._properties);
  }

  /** A chart fires "initialized" after each drawing: its control and its image wait for that. */
  dispatchEvent(_name: string, _data?: unknown): void {}
}

export default BaseChart;
