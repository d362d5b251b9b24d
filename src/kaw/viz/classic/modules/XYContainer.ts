import type { Size } from '../../../ui/dom/Geometry.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import EventDispatch from '../base/EventDispatch.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import SingleChartDataHandler from '../data/handler/SingleChartDataHandler.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { ModuleNode } from '../manifests/types.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import Constants from '../util/Constants.ts';
import ignite from '../util/ignite.ts';
import type { AxisProperties } from './axis/contract.ts';
import Base from './Base.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from './contract.ts';
import BoundUtil from './util/BoundUtil.ts';
import propertyZone, { type PropertyZone } from './util/propertyZone.ts';
import arrangeAxes from './xy/arrangeAxes.ts';
import joinAxes from './xy/joinAxes.ts';
import type { AxisName, PartName, XYModules } from './xy/modules.ts';

const AXES = ['xAxis', 'xAxis2', 'yAxis', 'yAxis2'] as const;
const OTHERS = ['plot', 'dataLabel', 'background'] as const;
const FORWARDED = ['showTooltip', 'hideTooltip'];

/**
 * The main area of a chart with one plot: it arranges the axes around the plot, and joins them with it.
 * Its modules are made when they are first asked for or drawn.
 */
export class XYContainer extends Base {
  /** Their modules, by which the others are joined with the plot. */
  readonly _xyc_axes: readonly AxisName[] = AXES;
  _xyc_width = 0;
  _xyc_height = 0;
  /** All properties of the chart, by category. */
  _xyc_properties: PropertyTree = {};
  _xyc_data: MultiAxesDataAdapter | null = null;
  _xyc_config: ModuleNode | null = null;
  _xyc_modules: XYModules = {};
  _xyc_selections: Partial<Record<PartName, NodeSelection>> = {};
  _xyc_parent: NodeSelection | null = null;
  _xyc_ctx: ModuleContext | null;
  _xyc_eDispatch = new EventDispatch(['initialized', ...FORWARDED]);
  /** How many modules tell when they have been drawn, and how many have since the last drawing. */
  _xyc_initializedModules = 0;
  _xyc_initializedCount = 0;
  _xyc_innerProperties: PropertyTree;
  /** Of the whole chart, when this container shows a part of it. */
  _fullData: unknown = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._xyc_ctx = context;
    this._xyc_innerProperties = manifest.props();
  }

  // Accessors, which read without an argument

  width(value?: number): unknown {
    return this._accessor('_xyc_width', value);
  }

  height(value?: number): unknown {
    return this._accessor('_xyc_height', value);
  }

  size(): Size;
  size(value: Size): this;
  size(value?: Size): Size | this {
    if (!value) {
      return { width: this._xyc_width, height: this._xyc_height };
    }
    this.width(value.width);
    this.height(value.height);
    return this;
  }

  parent(selection?: NodeSelection): unknown {
    return this._accessor('_xyc_parent', selection);
  }

  config(node?: ModuleNode): unknown {
    const result = this._accessor('_xyc_config', node);
    const hasProperties = Object.keys(this._xyc_properties).length > 0;

    if (node && hasProperties && this._xyc_data && this._xyc_parent) {
      this.modules();
    }
    return result;
  }

  dispatch(): EventDispatch {
    return this._xyc_eDispatch;
  }

  /** By name; they are made when they are missing. */
  modules(): XYModules {
    if (!this._hasModules() && this._xyc_config && this._xyc_parent) {
      this._createModules();
    }
    return this._xyc_modules;
  }

  data(...given: [MultiAxesDataAdapter?, unknown?]): unknown {
    if (given.length === 0) {
      return this._xyc_data;
    }
    [this._xyc_data = null, this._fullData = null] = given;
    if (this._hasModules() && this._xyc_data) {
      this._feedModules();
    }
    return this;
  }

  /** Takes new properties of the chart, and answers those of the container. */
  properties(values?: PropertyTree): unknown {
    if (values === undefined) {
      return { ...this._xyc_innerProperties, ...this._xyc_properties.xyContainer };
    }
    ObjectUtils.extendByRepalceArray(true, this._xyc_properties, values);
    if (this._hasModules() && this._xyc_data) {
      for (const name of this._childNames()) {
        this._updateProperties(name);
      }
      // before plots that share a range tell each other how far they reach
      joinAxes.fixRanges(this._xyc_modules);
    }
    return this;
  }

  // Drawing

  render(selection: NodeSelection): void {
    this._xyc_initializedCount = 0;
    this._xyc_parent = selection;
    BoundUtil.drawBound(selection, this._xyc_width, this._xyc_height);

    const modules = this.modules();
    this.arrange();

    for (const name of this._childNames()) {
      const [module, group] = [modules[name], this._xyc_selections[name]];
      if (module && group) {
        Analyzer.profile(`Render:drawing-paint-chart-main-${name}`, () =>
          group.datum(module.data?.()).call(module),
        );
      }
    }
    modules.dataLabel?.();
    if (this._xyc_initializedModules === 0) {
      this._xyc_eDispatch.initialized();
    }
  }

  /** Gives plot and axes their places for the present size, before others ask the plot for its scales. */
  arrange(): void {
    arrangeAxes(this.modules(), this._xyc_selections, this.size());
  }

  /** Makes the elements of the modules anew, after the container has got another parent. */
  retry(): void {
    for (const name of this._childNames().filter(
      (one) => this._xyc_modules[one] && one !== 'dataLabel',
    )) {
      const attributes = { class: Constants.CSS.CLASS.MODULEPREFIX + name };

      this._xyc_selections[name]?.remove();
      this._xyc_selections[name] =
        name === 'background'
          ? this._xyc_parent!.insert('g', ':first-child', attributes)
          : this._xyc_parent!.append('g', attributes);
    }
  }

  /** Where the plot is on the screen. */
  getPropertyZone(): PropertyZone[] {
    const plot = this._xyc_selections.plot;
    const bound = plot?.select('.v-bound');

    return propertyZone('plot', bound?.isEmpty() ? plot : bound);
  }

  destroy(): void {
    for (const module of Object.values(this._xyc_modules)) {
      this._listen(module, null);
      module.destroy?.();
    }
    this._xyc_modules = {};
    this._xyc_selections = {};
    this._xyc_parent = null;
    this._xyc_data = null;
    this._fullData = null;
    this._xyc_ctx?.destroy?.();
    this._xyc_ctx = null;
  }

  // Modules

  /** In this order they get their properties. */
  _childNames(): PartName[] {
    return [...this._xyc_axes, ...OTHERS];
  }

  private _hasModules(): boolean {
    return Object.keys(this._xyc_modules).length > 0;
  }

  private _createModules(): void {
    for (const name of this._childNames()) {
      const node = this._xyc_config!.modules?.[name];

      if (node) {
        const module = ignite(node.id!, this._xyc_ctx, classOf(name));
        module.alias = name;
        Object.assign(this._xyc_modules, { [name]: module });
      }
    }
    this.retry();
    this._feedModules();

    const { plot, dataLabel, ...others } = this._xyc_modules;
    const events = plot?.dispatch?.();

    dataLabel?.module?.(plot);
    if (events?.stretch) {
      for (const name of this._xyc_axes) {
        events.on(`stretch.${name}`, others[name]?.stretchFromPlot);
      }
    }
    if (events?.scale) {
      events.on('scale.axes', () => this._redrawAxes());
      // other marks are in sight now
      events.on('stretchEnd.labels', () => dataLabel?.showLabel?.());
    }
    for (const name of this._childNames()) {
      const module = this._xyc_modules[name];
      if (module) {
        module.properties?.(this._propertiesOf(name, true));
        module.parent?.(this._xyc_selections[name]);
        this._listen(module, this._xyc_eDispatch);
      }
    }
  }

  /** While fingers zoom the plot. */
  private _redrawAxes(): void {
    joinAxes.toPresentScales(this._xyc_modules);
    for (const name of this._xyc_axes) {
      const axis = this._xyc_modules[name];
      if (axis) {
        this._xyc_selections[name]?.call(axis);
      }
    }
  }

  /** The plot gets its values as its feeds have them. */
  private _feedModules(): void {
    const { plot } = this._xyc_modules;
    const adapter = this._xyc_data!;

    if (this._fullData) {
      plot?.setRawData?.(this._fullData);
    }
    plot?.data?.(new SingleChartDataHandler(adapter).getDataAdapter());
    this._feedAxes(adapter);
  }

  /** Each gets its own labels. */
  _feedAxes(adapter: MultiAxesDataAdapter): void {
    for (const name of this._xyc_axes) {
      const share = this._xyc_config!.modules?.[name]?.data;
      if (share) {
        this._xyc_modules[name]?.data(adapter.createDataAdapterForModule(share));
      }
    }
  }

  /** Counts who has been drawn, and raises the events of the plot as the container's own. */
  private _listen(module: Module, target: EventDispatch | null): void {
    const events = module.dispatch?.();

    for (const type of FORWARDED.filter((name) => events?.[name])) {
      events!.on(`${type}.xycontainer`, target?.[type]);
    }
    if (events?.initialized) {
      events.on('initialized.xycontainer', target && (() => this._countInitialized()));
      this._xyc_initializedModules += 1;
    }
  }

  private _countInitialized(): void {
    this._xyc_initializedCount += 1;
    if (this._xyc_initializedCount === this._xyc_initializedModules) {
      this._xyc_eDispatch.initialized();
    }
  }

  // Properties

  private _updateProperties(name: PartName): void {
    if (this._xyc_config?.modules?.[name]) {
      this._xyc_modules[name]?.properties?.(this._propertiesOf(name, false));
    }
  }

  /** What the chart type gives a module counts only when that is made. */
  private _propertiesOf(name: PartName, isNew: boolean): PropertyTree {
    const { propertyCategory = '', properties } = this._xyc_config!.modules![name]!.configure ?? {};
    const values = this._xyc_properties[propertyCategory];
    const own: PropertyTree = ObjectUtils.extendByRepalceArray(
      true,
      {},
      isNew ? properties : null,
      values,
    );

    const axis = this._xyc_axes.find((one) => one === name);
    if (axis) {
      this._fitAxis(own, this._xyc_modules[axis]!.properties());
    }
    return own;
  }

  /** No category axis has gridlines, also when it is asked for them. */
  private _fitAxis(values: AxisProperties, present: AxisProperties): void {
    values.hideTitleFirst ??= this._xyc_properties.general?.layout?.hideAxisTitleFirst ?? true;
    if ((values.type ?? present.type) === 'category') {
      values.gridline = { ...values.gridline, disable: true };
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

export default XYContainer;

/** Under which style sheets find the module: the class that it has in the document. */
function classOf(name: string): string {
  return Constants.CSS.CLASS.MODULEPREFIX + (name === 'dataLabel' ? 'datalabel' : name);
}
