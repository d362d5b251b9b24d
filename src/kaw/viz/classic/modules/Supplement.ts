/*
 * Keeps what such a module needs between calls: properties that start from the manifest's
 * defaults, a size that starts at 0 by 0, and a parent selection. Subclasses use this state in
 * their render, which is not called from here. The setters only store, so a change shows at the
 * next drawing.
 */
import type { Size } from '../../../ui/dom/Geometry.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type Manager from '../style/Manager.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import Base from './Base.ts';
import type { ModuleContext, ResolvedModuleManifest } from './contract.ts';

/**
 * The base of modules that stand beside the plot and have no modules of their own. Its accessors read
 * without an argument; with one they write and answer the module.
 */
export abstract class Supplement<Properties extends PropertyTree = PropertyTree> extends Base {
  protected readonly _context: ModuleContext;
  protected readonly _styleManager: Manager | undefined;
  protected _properties: Properties;
  protected _width = 0;
  protected _height = 0;
  private _parent: NodeSelection | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._context = context;
    this._styleManager = context.styleManager;
    this._properties = manifest.props() as Properties;
  }

  /** Draws into the element that the parent has made for the module. */
  abstract render(selection: NodeSelection): void;

  properties(): Properties;
  properties(values: PropertyTree | null): this;
  properties(values?: PropertyTree | null): Properties | this {
    // Only undefined reads; null goes on to the merge and answers the module.
    if (values === undefined) {
      // This is the live object, not a copy: what a caller changes in it changes the module.
      return this._properties;
    }
    // The merge works in place, so a reference to the properties that was taken earlier stays
    // current.
    ObjectUtils.extendByRepalceArray(true, this._properties, values);
    return this;
  }

  parent(): NodeSelection | null;
  parent(selection: NodeSelection): this;
  parent(selection?: NodeSelection): NodeSelection | null | this {
    if (!selection) {
      return this._parent;
    }
    this._parent = selection;
    return this;
  }

  width(): number;
  width(value: number): this;
  width(value?: number): number | this {
    // Compared with undefined, because 0 is a width that can be written.
    if (value === undefined) {
      return this._width;
    }
    this._width = value;
    return this;
  }

  height(): number;
  height(value: number): this;
  height(value?: number): number | this {
    if (value === undefined) {
      return this._height;
    }
    this._height = value;
    return this;
  }

  size(): Size;
  size(value: Size): this;
  size(value?: Size): Size | this {
    if (!value) {
      return { width: this._width, height: this._height };
    }
    // Goes through the accessors, so that a subclass that overrides width or height also gets
    // sizes set here.
    this.width(value.width);
    this.height(value.height);
    return this;
  }

  /**
   * Lets go of the parent and ends the context; size and properties stay readable.
   */
  destroy(): void {
    this._parent = null;
    this._context.destroy?.();
  }
}

export default Supplement;
