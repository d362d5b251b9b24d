import type Selection from '../../framework/common/svg/Selection.ts';
import EventDispatch from '../../framework/common/util/EventDispatch.ts';
import type Runtime from '../../framework/core/Runtime.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type {
  Child,
  Edge,
  Pagination,
  Point,
  Position,
  PreferredSize,
  RenderOptions,
  Size,
} from './contracts.ts';

export interface ComponentOptions {
  /** The path of the component's properties; without one it reads the whole tree. */
  name?: string;
  /** The view under which the name is looked up, in place of the chart's whole tree. */
  properties?: PropertyManager;
}

/**
 * The base of every part of a chart. A container asks it for its preferred size, gives it a size and
 * renders it into a group of its own. The real size exceeds the size where content is scrolled.
 *
 * The constructor calls `_addDefaultProperties` before a subclass's fields exist. It sets its own fields
 * itself, since initialisers that serve many subclasses are slow.
 */
export class BaseComponent<Data = unknown, Options extends ComponentOptions = ComponentOptions> {
  /** The name under which its container holds it. */
  declare alias: string;
  /** Its container publishes its laid-out size as "layout.autoWidth" and "layout.autoHeight". */
  declare supportFixedLayout: boolean;
  declare readonly _runtime: Runtime;
  declare readonly _options: Options;
  declare readonly _properties: PropertyManager;
  declare readonly _eventDispatch: EventDispatch;
  /** A second dispatcher, for the listeners of the chart's user. */
  declare _customerDispatch?: EventDispatch;
  declare _data: Data | null;
  declare _size: Size;
  declare _realSize: Size;
  /** The size of the whole chart, known before any layout. */
  declare _roughSize: Size;
  /** The window through which the component is seen, where that is not its own size. */
  declare _windowSize?: Size;
  declare _positionInWindow?: Point;
  declare _parent: Selection | null;
  declare private _isDestroyed: boolean;

  constructor(runtime: Runtime, options: Options = {} as Options) {
    this.alias = '';
    this.supportFixedLayout = this._isDestroyed = false;
    this._data = this._parent = null;
    this._size = { width: 0, height: 0 };
    this._realSize = { width: 0, height: 0 };
    this._roughSize = { width: 0, height: 0 };
    this._eventDispatch = new EventDispatch();
    this._runtime = runtime;
    this._options = options;
    this._properties = (options.properties ?? runtime.propertyManager()).proxy(options.name);
    this._addDefaultProperties();
  }

  // What a container uses where a component has it.
  setPosition?(position: Position): unknown;
  getPosition?(): Edge | null;
  /** Called once the component has its sizes. */
  layout?(options?: RenderOptions): unknown;
  /** Pins the limits to the previous size; asked for on a further page of paged data. */
  resetPreviousLimit?(limits: PreferredSize): void;
  setOffset?(offset: Partial<Point>): unknown;
  zoom?(ratio: Partial<Point>): unknown;

  runtime(): Runtime {
    return this._runtime;
  }

  getName(): string {
    return this._options.name ?? '';
  }

  /** The component's settings as a fresh record. */
  properties<T = Record<string, unknown>>(): T {
    return this._properties.get<T | undefined>() ?? ({} as T);
  }

  setData(data: Data): this {
    this._data = data;
    return this;
  }

  getData(): Data | null {
    return this._data;
  }

  /** Here and for the other sizes, a side that is not given stays as it is. */
  setSize(size: Partial<Size>): this {
    this._size = resized(this._size, size);
    return this;
  }

  getSize(): Size {
    return { ...this._size };
  }

  width(): number;
  width(width: number): this;
  width(width?: number): number | this {
    return width === undefined ? this._size.width : this.setSize({ width });
  }

  height(): number;
  height(height: number): this;
  height(height?: number): number | this {
    return height === undefined ? this._size.height : this.setSize({ height });
  }

  setRealSize(size: Partial<Size>): this {
    this._realSize = resized(this._realSize, size);
    return this;
  }

  getRealSize(): Size {
    return { ...this._realSize };
  }

  setRoughSize(size: Partial<Size>): this {
    this._roughSize = resized(this._roughSize, size);
    return this;
  }

  /** Forgets the sizes of the last layout. */
  clearSize(): this {
    this._size = { width: 0, height: 0 };
    this._realSize = { width: 0, height: 0 };
    return this;
  }

  getPreferredSize(_available?: Size, _options?: RenderOptions): PreferredSize {
    return { width: 0, height: 0 };
  }

  /** Whether the settings show the component. */
  visible(): boolean {
    return this._properties.get('visible') !== false;
  }

  /** Whether it is shown and has got room. */
  isVisible(): boolean {
    return this.visible() && this._size.width > 0 && this._size.height > 0;
  }

  /** The kind of element that it draws into: "SVG", "DIV" or "BorderDIVFlow". */
  renderTo(): string {
    return 'SVG';
  }

  render(selection: Selection, ..._more: unknown[]): void {
    this._parent = selection;
  }

  /** What the component was last rendered into. */
  getParent(): Selection | null {
    return this._parent;
  }

  /** Only containers have children. */
  getChild(_name: string): Child | undefined {
    return undefined;
  }

  getDispatch(): EventDispatch {
    return this._eventDispatch;
  }

  /** Set while the chart's data comes page by page. */
  paginationOptions(): Pagination | undefined {
    return this._runtime.statusManager().get<Pagination | null>('pagination') ?? undefined;
  }

  /** Marks the group as one that only decorates, for screen readers. */
  addARIATag(selection: Selection): void {
    selection.attr('role', 'presentation');
  }

  /** Gives the group the class of the component's name, where its container calls it otherwise. */
  appendSynonymClass(selection: Selection): void {
    const name = this.getName();
    if (name && name !== this.alias) {
      selection.classed(`v-m-${name.replaceAll('.', '-')}`, true);
    }
  }

  isDestroyed(): boolean {
    return this._isDestroyed;
  }

  /** Ends the listeners. The properties stay readable for the subclasses' own clean-up. */
  destroy(): void {
    this._isDestroyed = true;
    this._eventDispatch.destroy();
    this._customerDispatch?.destroy();
    this._data = this._parent = null;
  }

  _isRTL(): boolean {
    return this._runtime.envManager()?.isRTL() ?? false;
  }

  _exposeMoreEvents(...names: string[]): void {
    this._eventDispatch.addEventTypes(...names);
  }

  /** For properties that the chart type's defaults do not hold, and for hooks on those they do. */
  _addDefaultProperties(): void {}
}

function resized(size: Size, { width, height }: Partial<Size>): Size {
  return { width: width ?? size.width, height: height ?? size.height };
}

export default BaseComponent;
