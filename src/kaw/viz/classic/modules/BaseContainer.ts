import type { Size } from '../../../ui/dom/Geometry.ts';
import Logger from '../../framework/common/log/Logger.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import type { ModuleNode } from '../manifests/types.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import dombuilder from '../util/fn/dombuilder.ts';
import domposition from '../util/fn/domposition.ts';
import modulebuilder from '../util/fn/modulebuilder.ts';
import ignite from '../util/ignite.ts';
import BaseComposition from './BaseComposition.ts';
import type {
  Module,
  ModuleContext,
  ModuleData,
  ResolvedModuleManifest,
  SizedModule,
} from './contract.ts';
import GlobalConstants from './GlobalConstants.ts';
import type { DockLayout } from './layout/Dock.ts';
import type { Bounds, DockItem } from './layout/types.ts';
import modules from './Manifest.ts';
import BackgroundUtil, { type BackgroundModule } from './util/BackgroundUtil.ts';

type Selections = Record<string, NodeSelection | undefined>;

const { Behavior, Controller, Scientific } = GlobalConstants.Type;
const DOCK = 'kaw.viz.modules.layout.dock';
/** The size of their marks depends on the room that these find, and what is left on their legends. */
const SIZED_BY_ROOM = [
  'bubble',
  'time_bubble',
  'multi_bubble',
  'geobubble',
  'geopie',
  'multi_geobubble',
];
/** At most so often are those laid out anew. */
const ROUNDS = 6;
/** Small charts have less around them, unless the user has chosen it: the share of the shorter side. */
const PADDING_SHARE = 0.06;
const NO_LINES = Object.fromEntries(
  ['left', 'right', 'top', 'bottom'].map((side) => [side, { visible: false }]),
);

/**
 * A composition that is drawn: it lays its modules out, draws a background, and then each module into an
 * element of its own. Its modules are made with the first properties that it gets after its
 * configuration and its element.
 */
export class BaseContainer extends BaseComposition {
  _bc_manifest: ResolvedModuleManifest;
  _bc_width = 0;
  _bc_height = 0;
  /** What is done when new data has changed the modules. */
  _bc_update_checklist: (() => void)[] = [
    () => this._bindControllers((controller) => (controller() ?? controller) as Module),
  ];
  _bc_backgroundModule: BackgroundModule | null;
  /** The layout of a container whose configuration names none. */
  _bc_defaultLayout: DockLayout | null = null;
  /** Where the last layout has put the modules. */
  _layout: Record<string, Bounds> = {};

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    this._bc_manifest = manifest;
    this._bc_backgroundModule = BackgroundUtil.initModule(context);
  }

  width(value?: number): unknown {
    return this._length('_bc_width', value);
  }

  height(value?: number): unknown {
    return this._length('_bc_height', value);
  }

  size(): Size;
  size(value: Size): this;
  size(value?: Size): Size | this {
    if (!value) {
      return { width: this._bc_width, height: this._bc_height };
    }
    this.width(value.width);
    this.height(value.height);
    return this;
  }

  override properties(values?: PropertyTree): unknown {
    const result = super.properties(values);

    if (values && this._parentNode && Object.keys(this._modules).length === 0) {
      this._createModules();
    }
    return result;
  }

  override data(...given: [ModuleData?]): unknown {
    if (given.length === 0) {
      return this._data;
    }
    const [adapter] = given;

    super.data(adapter);
    for (const [alias, module] of Object.entries(this._modules)) {
      const share = this._config.modules?.[alias]?.data;
      module.data?.(share ? adapter.createDataAdapterForModule(share) : adapter);
    }
    return this;
  }

  /** Joins the modules anew after their data has changed. */
  refresh(): this {
    for (const step of this._bc_update_checklist) {
      step();
    }
    return this;
  }

  render(selection: NodeSelection): void {
    const { interaction } = this._modules;
    this._inits = 0;
    this._parentNode = selection;

    interaction?.runDecoration?.('hideDetail', 'infoMode');
    interaction?.runDecoration?.('hideDetail', 'actionMode');

    Analyzer.profile('Render:drawing-layout', () => this._layOut());
    Analyzer.profile('Render:drawing-paint', () => {
      Analyzer.profile('Render:drawing-paint-background', () => this.drawBackground());
      Analyzer.profile('Render:drawing-paint-chart', () => this._drawModules());
    });
    if (this._count === 0) {
      this._dispatch.initialized();
    }
  }

  /** Sizes the modules, moves their elements and answers where they stand. */
  layout(
    config: ModuleNode,
    width: number,
    height: number,
    children: Record<string, Module>,
    selections: Selections,
  ): Record<string, Bounds> {
    const { padding, vgap, hgap, adjustPolicy, ...sides } = this._ownProperties.layout ?? {};
    const standard = this._bc_manifest.props().layout?.padding;
    const around =
      padding === standard ? Math.min(padding, PADDING_SHARE * Math.min(width, height)) : padding;
    const dock = this._layoutModule();
    const items = Object.entries(children).flatMap(([alias, module]): DockItem | [] => {
      const { position, priority } = this._placeOf(config.modules?.[alias]);
      // what draws nothing has no size, and takes no room
      return position && module.size ? { module: module as SizedModule, position, priority } : [];
    });

    const paddings = [
      sides.paddingTop,
      sides.paddingRight,
      sides.paddingBottom,
      sides.paddingLeft,
    ].map((side) => side ?? around);
    const [top, right, bottom, left] = paddings;

    // how high a legend is depends on how wide it can be
    for (const { module } of items) {
      module.room?.({ width: width - left - right, height: height - top - bottom });
    }
    dock
      .sort((a: DockItem, b: DockItem) => (a.priority ?? 0) - (b.priority ?? 0))
      .size(({ module }: DockItem) => module.getPreferredSize?.())
      .width(width)
      .height(height)
      .padding(paddings)
      .hgap(hgap)
      .vgap(vgap)
      .rewire(this._charger);

    const bounds = dock(items, adjustPolicy);
    domposition(bounds, selections);
    return bounds;
  }

  /** The frame around the chart is the user's background, which has no lines here. */
  drawBackground(): void {
    const { _bc_width: width, _bc_height: height } = this;
    const options = {
      width,
      height,
      properties: { border: NO_LINES },
      parentCtx: this._context,
    };
    BackgroundUtil.drawBackground(this._parentNode!, this._bc_backgroundModule!, options);
  }

  override destroy(): void {
    super.destroy();
    this._bc_backgroundModule?.destroy?.();
    this._bc_backgroundModule = null;
    this._bc_defaultLayout?.destroy?.();
    this._bc_defaultLayout = null;
  }

  private _createModules(): void {
    const request = { dataset: this._data, props: this._properties, conf: this._config };

    this._selections = dombuilder(this._parentNode!, this._config.modules ?? {});
    this._modules = modulebuilder(request, this._selections, this._context!);
    this._wireChildren();
    this._bindBehaviors();
    this._bindControllers((controller) => controller);
  }

  private _bindBehaviors(): void {
    for (const behavior of this._modulesOf(Behavior).filter(({ module }) => module)) {
      behavior.module?.(this._modules);
      behavior.setChartType?.(this._chartType);
      behavior.setRootNode?.(this._parentNode!);
    }
  }

  /** Hands each controller the sibling that it drives. */
  private _bindControllers(targetOf: (controller: Module) => Module): void {
    for (const controller of this._modulesOf(Controller).filter(({ module }) => module)) {
      const { id, configure } = this._config.modules![controller.alias!]!;

      if (!configure?.clientID) {
        Logger.error(`A clientID is required for a controller module:${id}`);
      }
      targetOf(controller).module!(this._modules[configure?.clientID ?? '']);
    }
  }

  private _layOut(): void {
    const run = () => {
      this._layout = this.layout(
        this._config,
        this._bc_width,
        this._bc_height,
        this._modules,
        this._selections,
      );
    };

    run();
    if (SIZED_BY_ROOM.includes(this._chartType.slice(this._chartType.indexOf('/') + 1))) {
      this._settle(run);
    }
  }

  /** A larger plot has larger marks, these widen their legend, and that leaves the plot less room. */
  private _settle(run: () => void): void {
    const { main } = this._modules;
    const roomOf = () => [main?.width?.(), main?.height?.()].map((side) => side?.toFixed(1)).join();
    let room = '';

    for (let round = 0; round < ROUNDS && room !== roomOf(); round += 1) {
      room = roomOf();
      main?.arrange?.();
      run();
    }
    main?.arrange?.();
  }

  private _drawModules(): void {
    for (const [alias, selection] of Object.entries(this._selections)) {
      const module = this._modules[alias];
      if (selection && module) {
        Analyzer.profile(`Render:drawing-paint-chart-${alias}`, () => selection.call(module));
      }
    }
  }

  private _layoutModule(): DockLayout {
    const [layout] = this._modulesOf(Scientific.Layout);
    return (
      (layout as object as DockLayout) ??
      (this._bc_defaultLayout ??= ignite<DockLayout>(DOCK, this._context))
    );
  }

  private _modulesOf(type: string): Module[] {
    return Object.entries(this._modules)
      .filter(([alias]) => modules.get(this._config.modules?.[alias]?.id ?? '')?.type === type)
      .map(([, module]) => module);
  }

  /** The place of a module as the user has set it, or the chart type, or the module's own manifest. */
  private _placeOf(node: ModuleNode | null | undefined): Partial<DockItem> {
    const { propertyCategory: category = '', properties } = node?.configure ?? {};
    const defaults = modules.get(node?.id ?? '')?.props();

    return { ...defaults?.layout, ...properties?.layout, ...this._properties[category]?.layout };
  }

  private _length(name: '_bc_width' | '_bc_height', value: number | undefined): unknown {
    if (value === undefined) {
      return this[name];
    }
    this[name] = value;
    return this;
  }
}

export default BaseContainer;
