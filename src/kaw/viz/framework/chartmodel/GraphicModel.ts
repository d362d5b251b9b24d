import type { Size } from '../../../ui/dom/Geometry.ts';
import capabilities from '../core/capabilities.ts';
import type { View } from '../core/seams.ts';
import type { ModuleRecords } from './graphicRecords.ts';

/**
 * What a chart has drawn, for customizations to query. It keeps no geometry: each query reads the
 * picture as it is then, so a chart that nobody queries has only told it the names of its parts.
 */
export class GraphicModel {
  private readonly _exposed = new Set<string>();
  private _view: View | undefined;
  private _size: Size = { width: 0, height: 0 };

  /** Lets customizations address the component of this name. */
  registerExposedModule(name: string): void {
    this._exposed.add(name);
  }

  exposedModules(): string[] {
    return [...this._exposed];
  }

  setChartView(view: View | undefined): void {
    this._view = view;
  }

  setChartSize({ width, height }: Size): void {
    this._size = { width, height };
  }

  /** A function that describes the module anew at each call; an unknown one has no members. */
  get<Name extends keyof ModuleRecords>(name: Name): () => ModuleRecords[Name];
  get(name: string): () => object;
  get(name: string): () => object {
    return () => capabilities.describeModule?.(name, this._view, this._size) ?? {};
  }

  destroy(): void {
    this._exposed.clear();
    this._view = undefined;
  }
}

export default GraphicModel;
