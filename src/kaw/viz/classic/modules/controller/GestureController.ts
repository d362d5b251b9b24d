import type { Point } from '../../../chart/components/contracts.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import scaleOf from '../../../framework/interaction/scaleOf.ts';
import type { Module, ModuleContext, ModuleWith, ResolvedModuleManifest } from '../contract.ts';
import type { GestureOrientation } from '../plot/PlotGestures.ts';

export interface GestureProperties {
  enable?: boolean;
  /** The directions in which the gesture works. */
  orientation?: GestureOrientation;
}

/** Hands a gesture to the plots of the container that the controller has been given. It draws nothing. */
export abstract class GestureController {
  protected readonly _context: ModuleContext;
  private readonly _properties: GestureProperties;
  protected _container: Module | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    this._properties = manifest.props();
    this._context = context;
  }

  properties(): GestureProperties;
  properties(changes: GestureProperties | null): this;
  properties(changes?: GestureProperties | null): GestureProperties | this {
    if (changes === undefined) {
      return this._properties;
    }
    ObjectUtils.extend(true, this._properties, changes);
    return this;
  }

  module(container?: Module | null): unknown {
    if (container === undefined) {
      return this._container;
    }
    this._container = container;
    return this;
  }

  render(): void {}

  destroy(): void {
    this._container = null;
    this._context.destroy?.();
  }

  protected _isEnabled(): boolean {
    return this._properties.enable !== false;
  }

  /** The drawn modules that have the operations. */
  protected _plots<Name extends keyof Module>(
    ...operations: Name[]
  ): ModuleWith<Name | 'parent'>[] {
    const modules = Object.values(this._container?.modules?.() ?? {}).flat();
    return modules.filter(
      (module): module is ModuleWith<Name | 'parent'> =>
        operations.every((operation) => module[operation]) && Boolean(module.parent?.()),
    );
  }

  /** From lengths on the screen to those of the plot, which a scaled page shows in another size. */
  protected _inPlot(plot: ModuleWith<'parent'>, { x, y }: Point): Point {
    const root = plot.parent()!.node() as SVGElement;
    const scale = scaleOf(root.ownerSVGElement ?? root);
    return { x: x / scale.x, y: y / scale.y };
  }
}

export default GestureController;
