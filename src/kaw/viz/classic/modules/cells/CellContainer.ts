import type { Size } from '../../../../ui/dom/Geometry.ts';
import Logger from '../../../framework/common/log/Logger.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import EventDispatch from '../../base/EventDispatch.ts';
import hasSameSchema from '../../data/hasSameSchema.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { ModuleNode } from '../../manifests/types.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';
import createContext from '../../util/fn/createContext.ts';
import ignite from '../../util/ignite.ts';
import Base from '../Base.ts';
import type {
  ContainerModule,
  Module,
  ModuleContext,
  ModuleWith,
  ResolvedModuleManifest,
} from '../contract.ts';
import manifests from '../Manifest.ts';
import BoundUtil from '../util/BoundUtil.ts';
import updateAxisFormatString from './updateAxisFormatString.ts';

const PLOT = `${Constants.CSS.CLASS.MODULEPREFIX}plot`;
const CATEGORY = 'multiLayout';
const AXES = ['xAxis', 'yAxis', 'xAxis2', 'yAxis2'];
const LISTENER = 'cells';
const FORWARDED = ['showTooltip', 'hideTooltip'];

/** One of the charts. */
export interface Cell {
  module: ContainerModule;
  /** Has the user turn it. */
  rotate?: Module;
  group: NodeSelection;
}

/**
 * The base of main areas that repeat a chart. The charts are made when somebody first asks for them, and
 * anew when there have to be others. They share one context, and so their styles.
 */
export abstract class CellContainer extends Base {
  _cells: Cell[] = [];
  /** What the container itself is set up with. */
  _own: PropertyTree;
  /** All properties of the chart, by category. */
  _tree: PropertyTree = {};
  _data: MultiAxesDataAdapter | null = null;
  _config: ModuleNode | null = null;
  _parent: NodeSelection | null = null;
  _width = 0;
  _height = 0;
  protected _context: ModuleContext | null;
  protected _plotRoot: NodeSelection | null = null;
  private _cellContext: ModuleContext | null = null;
  private readonly _events = new EventDispatch(['initialized', ...FORWARDED]);
  /** How many modules tell when they have been drawn, and how many have since the last drawing. */
  private _expected = 0;
  private _received = 0;
  private _isDrawn = false;
  private _isDataChanged = false;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._context = context;
    this._own = manifest.props();
  }

  /** Reads the data anew, and answers how many charts there are to be. */
  abstract splitData(data: MultiAxesDataAdapter): number;
  /** The share of a chart in the data. */
  abstract dataOf(cell: number): MultiAxesDataAdapter;
  /** Sizes the charts, and moves them to their places. */
  abstract placeCells(): void;

  // Accessors, which read without an argument

  width(value?: number): unknown {
    return this._accessor('_width', value);
  }

  height(value?: number): unknown {
    return this._accessor('_height', value);
  }

  size(): Size;
  size(value: Size): this;
  size(value?: Size): Size | this {
    if (!value) {
      return { width: this._width, height: this._height };
    }
    this.width(value.width);
    this.height(value.height);
    return this;
  }

  parent(selection?: NodeSelection): unknown {
    return this._accessor('_parent', selection);
  }

  config(node?: ModuleNode): unknown {
    return this._accessor('_config', node);
  }

  dispatch(): EventDispatch {
    return this._events;
  }

  /** The charts as a list, and what each of them holds under the name of that: "plot[2].yAxis". */
  modules(): Record<string, Module | Module[]> {
    this._create();
    const inner = this._cells.flatMap(({ module, rotate }, index) =>
      Object.entries({ ...module.modules(), ...(rotate && { rotate }) }).map(([name, child]) => [
        `plot[${index}].${name}`,
        child,
      ]),
    );
    return { plot: this._cells.map(({ module }) => module), ...Object.fromEntries(inner) };
  }

  data(...given: [MultiAxesDataAdapter?]): unknown {
    const [adapter] = given;
    if (!adapter) {
      return given.length === 0 ? this._data : this;
    }
    const isAlike = hasSameSchema(this._data, adapter);

    this._data = adapter;
    this._isDataChanged = true;
    if (this._plotRoot) {
      this._feed(!isAlike);
    }
    return this;
  }

  /** Takes new properties of the chart, and answers those of the container. */
  properties(values?: PropertyTree): unknown {
    if (values === undefined) {
      return this._own;
    }
    ObjectUtils.extendByRepalceArray(true, this._tree, values);
    ObjectUtils.extendByRepalceArray(true, this._own, values[CATEGORY]);
    for (const { module } of this._cells) {
      this._setUp(module);
    }
    return this;
  }

  // Drawing

  render(selection: NodeSelection): void {
    this._parent = selection;
    this._received = 0;
    BoundUtil.drawBound(selection, this._width, this._height);
    this._create();

    const isUpdate = this._isDrawn && this._isDataChanged;
    if (isUpdate) {
      this._animateAs('dataUpdating');
    }
    this.placeCells();
    this.drawAround();
    for (const [index, { module, group }] of this._cells.entries()) {
      this.drawCell(module, group, index);
    }
    if (isUpdate) {
      this._animateAs('dataLoading');
    }

    this._isDrawn = true;
    this._isDataChanged = false;
    if (this._expected === 0) {
      this._events.initialized();
    }
  }

  /** Gives all that the charts hold its place, before others ask their plots for scales. */
  arrange(): void {
    this.placeCells();
    for (const { module } of this._cells) {
      module.arrange?.();
    }
  }

  /** What stands beside the charts is made before them. */
  makeAround(): void {}

  drawAround(): void {}

  drawCell(module: ContainerModule, group: NodeSelection, _index: number): void {
    group.datum(module.data()).call(module);
  }

  destroy(): void {
    this._removeCells();
    this._cellContext?.destroy?.();
    this._context?.destroy?.();
    this._cellContext = this._context = null;
    this._plotRoot = this._parent = this._data = null;
    this._events.destroy();
  }

  /** Counts who has been drawn, and raises the events of the charts as the container's own. */
  protected _listen(module: Module): void {
    const events = module.dispatch?.();

    for (const type of FORWARDED.filter((name) => events?.[name])) {
      events!.on(`${type}.${LISTENER}`, this._events[type]);
    }
    if (events?.initialized) {
      events.on(`initialized.${LISTENER}`, () => this._countInitialized());
      this._expected += 1;
    }
  }

  protected _countInitialized(): void {
    this._received += 1;
    if (this._received === this._expected) {
      this._events.initialized();
    }
  }

  /** The charts get their data again, and are made anew if there are to be more or others. */
  protected _feed(isOther = false): void {
    const count = this.splitData(this._data!);

    if (isOther || count !== this._cells.length) {
      this._removeCells();
      this._createCells(count);
      return;
    }
    for (const [index, { module }] of this._cells.entries()) {
      module.data(this.dataOf(index), this._data);
      this._formatAxes(module);
    }
  }

  private _create(): void {
    if (this._plotRoot || !this._parent || !this._data) {
      return;
    }
    if (!this._config || Object.keys(this._config).length === 0) {
      Logger.error('Container configuration missing');
      return;
    }
    this.makeAround();
    this._plotRoot = this._parent.append('g', { class: PLOT });
    this._feed();
  }

  private _createCells(count: number): void {
    const node = this._config?.modules?.plot;
    const manifest = node && manifests.get(node.id!, true)!;
    if (!manifest) {
      return;
    }

    this._cellContext ??= createContext(manifest, this._context, PLOT);
    this._cells = Array.from({ length: count }, (_, index) => {
      const group = this._plotRoot!.append('g', { class: `${PLOT}${index}` });
      const module = ignite<ContainerModule>(manifest, this._cellContext);

      module.parent(group);
      module.config(node);
      module.data(this.dataOf(index), this._data);
      this._listen(module);
      this._setUp(module);
      return { module, group, ...(node.modules?.rotate && { rotate: this._rotate(module) }) };
    });
  }

  private _rotate(cell: ContainerModule): Module {
    const controller = ignite<ModuleWith<'module'>>(
      'kaw.viz.modules.controller.rotate',
      this._context,
    );
    controller();
    return controller.module(cell);
  }

  private _removeCells(): void {
    for (const { module, group, rotate } of this._cells) {
      rotate?.destroy?.();
      const events = module.dispatch?.();
      for (const type of ['initialized', ...FORWARDED].filter((name) => events?.[name])) {
        events!.on(`${type}.${LISTENER}`, null);
      }
      this._expected -= events?.initialized ? 1 : 0;
      module.destroy?.();
      group.interrupt().remove();
    }
    this._cells = [];
    this._cellContext?.styleManager?.cleanChildren();
  }

  private _setUp(module: ContainerModule): void {
    module.properties(this._tree);
    this._formatAxes(module);
  }

  private _formatAxes(module: ContainerModule): void {
    for (const name of AXES) {
      updateAxisFormatString(module, name, this._tree);
    }
  }

  /** New data is no first drawing, although the plots of new charts take it for one. */
  private _animateAs(setting: 'dataUpdating' | 'dataLoading'): void {
    const category =
      this._config?.modules?.plot?.modules?.plot?.configure?.propertyCategory ?? 'plotArea';
    const animation = this._tree[category]?.animation;

    if (animation) {
      const values = {
        [category]: { animation: { ...animation, dataLoading: animation[setting] } },
      };
      for (const { module } of this._cells) {
        module.properties(values);
      }
    }
  }

  private _accessor<Name extends keyof this>(name: Name, value: this[Name] | undefined): unknown {
    if (value === undefined) {
      return this[name];
    }
    this[name] = value;
    return this;
  }
}

export default CellContainer;
