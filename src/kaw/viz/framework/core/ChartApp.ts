/*
 * Joins a chart's settings, data model, view, nodes and events into one life cycle. `init` only
 * stores the inputs; the view is opened by the first `render`, or by `prepareWithoutDrawing`.
 * `update` notes in `_changed` what a record has replaced, and the next full render hands these
 * notes to the view and clears them. Changes of size and locale take a shorter path that draws
 * again without building the model. Listeners may destroy the chart in the middle of this, so the
 * code asks the runtime whether it still lives before it goes on.
 */
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ChartBinding } from '../binding/types.ts';
import LangManager from '../common/lang/LangManager.ts';
import Surface from '../common/svg/Surface.ts';
import TemplateManager from '../common/template/TemplateManager.ts';
import Constants from '../common/util/Constants.ts';
import type { Listener } from '../common/util/EventDispatch.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import guid from '../common/util/guid.ts';
import StatusConstants from '../common/util/StatusConstants.ts';
import type Interaction from '../interaction/Interaction.ts';
import ChartModel from './app/ChartModel.ts';
import ChartNodes from './app/ChartNodes.ts';
import ChartSettings from './app/ChartSettings.ts';
import CustomizationHost from './app/CustomizationHost.ts';
import DrawnChart from './app/DrawnChart.ts';
import EventRouter from './app/EventRouter.ts';
import BaseApp from './BaseApp.ts';
import type { ChartTypeMetadata } from './ChartViewRegistry.ts';
import ChartViewRegistry from './ChartViewRegistry.ts';
import type {
  ChartDataset,
  ChartOptions,
  ChartUpdate,
  LevelOption,
  PropertyTree,
} from './options.ts';
import Runtime from './Runtime.ts';
import type { ChangeSet, RenderReasons, View } from './seams.ts';

/**
 * 'all' stands for every flag of the change set. 'template' has no flag there: it makes the next
 * render apply the template again.
 */
type Change = 'all' | 'data' | 'binding' | 'scales' | 'properties' | 'size' | 'template';

const HOLD_SELECTION = 'interaction.holdSelection';

/**
 * One chart from its creation to its end. It keeps the chart's inputs, notes which have changed, and
 * draws only then: first the size, then the data, then the view.
 */
export class ChartApp extends BaseApp {
  readonly _chartAppId = guid();
  readonly _runtime = Runtime._create();
  /**
   * The helpers below get the chart while it is still being constructed. The runtime already
   * stands by then, but the fields further down have no values yet.
   */
  readonly _settings = new ChartSettings(this);
  readonly _model = new ChartModel(this);
  readonly _customization = new CustomizationHost(this);

  _type = '';
  _data: ChartDataset;
  _bindings?: readonly ChartBinding[];

  // These come with the first render.
  _chartView?: View;
  _nodes?: ChartNodes;
  _drawn?: DrawnChart;
  private _router?: EventRouter;
  private _metadata?: ChartTypeMetadata;

  private _isSketch = false;
  private _templateId?: string | null;
  private _events: ChartOptions['events'];
  /**
   * Marks stay until a full render clears them, so a deferred update is made up for by the next
   * one.
   */
  private readonly _changed = new Set<Change>();

  /** Takes the inputs. Bindings that do not fit are refused before anything is kept. */
  init(options: ChartOptions): void {
    if (!options?.type || !(options.container || options.bNoRender)) {
      FunctionUtils.error(LangManager.get('IDS_ERROR_CHART_OPTIONS'));
    }
    CustomizationHost.checkVersion(options.customizations ?? {});
    ChartModel.checkBindings(options.type, options.bindings, options.data);

    this._runtime.statusManager().add('chartAppId', { value: this._chartAppId });
    this._type = options.type;
    this._runtime.semanticManager().setChartType(options.type);
    this._setData(options.data);
    this._bindings = options.bindings;
    this._templateId = options.template;
    this._settings.setProperties(options.properties);
    this._container = options.container;
    this._isSketch = !!options.isSketch;
    this._events = options.events;
    this._settings.setScales(options.scales);
    this._settings.setSharedScales(options.sharedRuntimeScales);
    // This and the container must be set before `size`, which decides by them whether to observe
    // the container and measures it for a side that was not given.
    this._watchesContainer = !options.disableIntervalSizeCheck && !options.bNoRender;
    // Without a size this call changes nothing, and the first render settles the size from the
    // container. No drawing can come of it here, since there is no view yet.
    this.size(options.size);
    this._customization.set(options.customizations ?? {});
    this._changed.add('all');
  }

  /** Takes what the record carries, and draws when something has changed. */
  update(update: ChartUpdate): void {
    const { data, propertiesOption, scalesOption } = update;

    // New bindings are checked against the kept data and new data against the kept bindings,
    // before either is replaced.
    ChartModel.checkBindings(this._type, update.bindings ?? this._bindings, data ?? this._data);
    // Before the view exists a record is only checked; nothing of it is kept.
    if (!this._chartView) {
      return;
    }
    const asksForDrawing = this._take(update);
    // With `isRender` false in either option the inputs are taken and marked, but the drawing is
    // left to a later call.
    const isDeferred = propertiesOption?.isRender === false || scalesOption?.isRender === false;
    // a behaviour that the update has loaded may have ended the chart
    if (isDeferred || this._runtime.isDestroyed()) {
      return;
    }

    const changed = this._changed;
    // Scales are left out on purpose of the rule in `_take`: an empty list that replaces nothing
    // marks them as changed, yet asks for no drawing.
    const inputs: Change[] = ['binding', 'properties', 'data', 'template'];
    if (asksForDrawing || inputs.some((input) => changed.has(input))) {
      // The data's own options come first, so that they cannot override the two flags worked out
      // here.
      this.render({
        ...(isPlainObject(data?.options) && data.options),
        propertiesChanged: changed.has('properties'),
        dataChanged: changed.has('data'),
      });
    }
  }

  render(reasons: RenderReasons = {}): void {
    Surface.draw(this._isSketch, () => this._render(reasons));
  }

  /** Draws as if every input had changed. */
  refresh(): void {
    // The mark also makes the template be applied again, which the two reasons passed to `render`
    // would not do.
    this._changed.add('all');
    this._model.outdateScales();
    this.render({ dataChanged: true, propertiesChanged: true });
  }

  /** Builds the data model and the scales, and puts nothing into the document. */
  prepareWithoutDrawing(): void {
    // The view opened here has no nodes, interaction or router, and `render` would reuse it as it
    // is. A chart prepared this way is therefore not one to draw afterwards.
    const view = this._open(false);

    this._applyChangedTemplate();
    this._model.build(this._metadata!, view);
  }

  /** The markup of a sketch's picture; nothing for a chart in the document. */
  getSketch(): string | undefined {
    return this._isSketch ? this._nodes?.rootElement.node.outerHTML : undefined;
  }

  properties(option?: LevelOption): PropertyTree {
    return this._settings.getProperties(option);
  }

  /** The id of the chart's template; the current one for a chart that names none. */
  template(): string | undefined {
    return this._templateId ?? TemplateManager.current().id;
  }

  /** The listeners of an extension chart are called on a later turn. */
  on(name: string, handler: Listener, scope?: unknown): void {
    // The router comes with the first drawing. Before that the call does nothing, and the optional
    // call skips its arguments too, so the missing metadata is not read. Listeners needed from the
    // start belong in the `events` of the options.
    const router = this._router;
    const listener = handler.bind(scope);

    router?.on(name, this._metadata!.isBuiltIn ? listener : router.deferred(listener));
  }

  off(name: string): void {
    this._router?.off(name);
  }

  override destroy(): void {
    const runtime = this._runtime;
    if (runtime.isDestroyed()) {
      return;
    }
    // The managers are collected while the runtime is alive, but destroyed last, after the view,
    // the model and the interaction that were built on them.
    const managers = [
      runtime.propertyManager(),
      runtime.effectManager(),
      runtime.semanticManager(),
      runtime.markManager(),
      runtime.scaleManager(),
      runtime.zoneManager(),
      runtime.statusManager(),
      runtime.envManager(),
      runtime.graphicModel(),
      runtime.eventDispatcher(),
    ];

    const nothingSelected = { name: '_selectionDetails', data: [] };
    // The empty selection has to go out first, while the interaction, the view and the router are
    // still there to pass it on.
    runtime._interaction?._fireExternalEvent('_selectionDetails', nothingSelected);
    // This ends the locale listener and the observer of the container, so neither can call into a
    // chart that is half taken apart.
    super.destroy();
    this._nodes?.remove();
    this._customization.clean();
    this._chartView?.destroy();
    this._model.destroy();
    runtime.destroy();
    runtime._interaction?.destroy();
    this._router?.destroy();
    for (const manager of managers) {
      manager?.destroy();
    }

    this._data = this._bindings = this._container = this._events = undefined;
    // Without a view, later calls of `update`, `_onSizeChange` and `_localeChanged` return early.
    this._chartView = this._nodes = this._drawn = this._router = undefined;
  }

  _getChanges(): ChangeSet {
    const has = (change: Change) => this._changed.has('all') || this._changed.has(change);

    return {
      dataChanged: has('data'),
      bindingChanged: has('binding'),
      scalesChanged: has('scales'),
      propertiesChanged: has('properties'),
      sizeChanged: has('size'),
    };
  }

  _onSizeChange(size: Size): void {
    const view = this._chartView;
    if (!view || !this._nodes) {
      return;
    }

    this._nodes.resize(size);
    view.setSize(size);
    // The size is not marked in `_changed`, so its flag is set by hand. The marks are not cleared
    // either: changes of a deferred update are still due in the next full render, which builds the
    // model.
    view.changes?.({ ...this._getChanges(), sizeChanged: true });
    this._drawKeepingSelection({ isSizeChanged: true });
  }

  _localeChanged(): void {
    if (this._chartView && this._nodes) {
      this._setupRTL();
      this._chartView.statusChanged?.(StatusConstants.LOCALE_CHANGED);
      this._drawKeepingSelection({});
    }
  }

  /** The chart runs the way that the text around it does. Answers whether that is right to left. */
  _setupRTL(): boolean {
    const { KEY, LTR, RTL } = Constants.LANGUAGE_DIRECTION;
    let holder: Element | null | undefined = this._container;

    // The nearest element with a `dir` attribute decides, whatever its value: "auto" counts as
    // left to right, as does a chart where no ancestor has the attribute.
    while (holder && !holder.hasAttribute('dir')) {
      holder = holder.parentElement;
    }
    const isRTL = holder?.getAttribute('dir')?.toLowerCase() === RTL;

    this._runtime.envManager().set(KEY, isRTL ? RTL : LTR);
    this._nodes?.setDirection(isRTL);
    return isRTL;
  }

  /** Answers whether the record asks for a drawing by itself, whatever has changed. */
  private _take(update: ChartUpdate): boolean {
    const { data, properties, propertiesOption, bindings, scales, scalesOption } = update;
    const { sharedRuntimeScales, customizations } = update;

    if (data) {
      this._setData(data);
      this._changed.add('data');
    }
    // The key alone counts. A record with `template: undefined` returns the chart to the current
    // template, while one without the key leaves the template as it is.
    if (Object.hasOwn(update, 'template')) {
      this._templateId = update.template;
      this._changed.add('template');
    }
    if (properties) {
      this._settings.setProperties(properties, propertiesOption);
      // Empty properties change something only when they replace the old ones.
      if (propertiesOption?.replace || !isEmptyObject(properties)) {
        this._changed.add('properties');
      }
    }
    if (bindings) {
      this._bindings = bindings;
      this._model.manager.clear();
      this._changed.add('binding');
    }
    if (scales) {
      this._settings.setScales(scales, scalesOption);
      this._changed.add('scales');
    }
    if (sharedRuntimeScales) {
      this._settings.setSharedScales(sharedRuntimeScales);
    }
    if (customizations) {
      this._customization.set(customizations);
    }

    if (properties || scales || sharedRuntimeScales || this._changed.has('template')) {
      this._model.outdateScales();
    }
    // An empty list of scales asks for a drawing only if it replaces the old scales. Shared scales
    // and customizations leave no mark in `_changed`, so this answer is the only sign of them.
    const hasNewScales = scales && (scales.length > 0 || scalesOption?.replace);
    return Boolean(hasNewScales || sharedRuntimeScales || customizations);
  }

  private _setData(data: ChartDataset): void {
    this._model.manager.clear();
    this._runtime.semanticManager().setDataset(data);
    this._data = data;
  }

  private _render(reasons: RenderReasons): void {
    // The order of the operands matters: the size must be settled on the first render too, because
    // `_open` creates the nodes with it. That render does not count as a resize, as there are no
    // nodes yet.
    const isResized = this._settleSize() && !!this._nodes;
    const view = this._chartView ?? this._open(true);

    if (isResized) {
      this._changed.add('size');
      this._nodes!.resize(this._getCurrentSize());
    }
    // This follows `_open`, since the direction is also set on the nodes.
    this._setupRTL();
    this._applyChangedTemplate();
    this._customization.beforeDrawing();
    view.setSize(this._getCurrentSize());
    view.setRawData(this._model.build(this._metadata!, view));

    const changes = this._getChanges();
    // The marks are read and cleared before the view is called, so a change noted by a listener
    // during the drawing survives for the next render.
    this._changed.clear();
    view.changes?.(changes);
    this._draw({ ...reasons, ...(isResized && { isSizeChanged: true }) });
  }

  /** Makes the view and what stands on it. Only now does the property store know the chart's paths. */
  private _open(isDrawn: boolean): View {
    const runtime = this._runtime;

    this._metadata = ChartViewRegistry.getMetadata(this._type, true);
    const view = ChartViewRegistry.getViewInstance(this._type, runtime, this._bindings);
    this._chartView = view;
    this._drawn = new DrawnChart(view, runtime);

    if (isDrawn) {
      this._nodes = this._createNodes(view);
      // The interaction takes the root element from the nodes, so these are made first. A sketch
      // has no interaction, which is why other methods call it optionally.
      runtime._interaction = this._isSketch ? null : this._createInteraction(view, this._nodes);
      this._router = this._createRouter(view);
    }
    this._settings.open();
    return view;
  }

  private _createNodes(view: View): ChartNodes {
    const isDiv = ['DIV', 'BorderDIVFlow'].includes(view.renderTo?.() ?? '');
    // A sketch is drawn outside the document even if a container was given; `getSketch` reads its
    // markup from the root element.
    const container = this._isSketch ? undefined : this._container;
    const nodes = new ChartNodes(container, this._chartAppId, isDiv, this._getCurrentSize());

    this._runtime.effectManager().container(nodes.definitions?.node ?? null);
    return nodes;
  }

  private _createInteraction(view: View, nodes: ChartNodes): Interaction {
    // The import at the top brings only the type, so the class itself is fetched from the loader
    // when a chart is first drawn.
    const InteractionClass = kaw.ui.requireSync('kaw/viz/framework/interaction/Interaction');

    return new InteractionClass({
      runtime: this._runtime,
      chartView: view,
      chartType: this._type,
      dataModelManager: this._model.manager,
      rootNode: nodes.rootElement,
      toolTipContainer: nodes.tooltipContainer.node,
      rootContainer: this._container!,
    });
  }

  private _createRouter(view: View): EventRouter {
    const router = new EventRouter(view, this._runtime.eventDispatcher());
    // there the plot fires the events that end a render
    const isExtensionChart = this._metadata?.family === 'extensionChart';

    for (const [name, { fn, scope }] of Object.entries(this._events ?? {})) {
      // A name that the view's own dispatch knows is attached there directly, the others go
      // through the router. Entries without a function are skipped.
      if (fn && !isExtensionChart && view.getDispatch().has(name)) {
        view.getDispatch().on(name, fn.bind(scope));
      } else if (fn) {
        router.on(name, fn.bind(scope));
      }
    }
    return router;
  }

  private _applyChangedTemplate(): void {
    if (this._changed.has('all') || this._changed.has('template')) {
      this._settings.applyTemplate(this._templateId);
    }
  }

  private _drawKeepingSelection(reasons: RenderReasons): void {
    const status = this._runtime.statusManager();

    // The status is held only for this drawing. The `finally` resets it even when the drawing
    // throws; otherwise it would still be set in the next full render.
    status.set(HOLD_SELECTION, true);
    try {
      Surface.draw(this._isSketch, () => this._draw(reasons));
    } finally {
      status.set(HOLD_SELECTION, false);
    }
  }

  private _draw(reasons: RenderReasons): void {
    const view = this._chartView!;
    const nodes = this._nodes!;

    nodes.describe(this._metadata?.name, this._runtime.propertyManager());
    // A chart with a side of 0, or a hidden one whose size has `invisibleRender` false, is not
    // drawn but still reports that it is initialized, and the steps after the drawing run for it
    // as well.
    if (this._isRenderable()) {
      view.render(nodes.rootElement, reasons);
    } else {
      view._dispatchInitialized();
    }

    // a listener of the view may have ended the chart
    if (!this._runtime.isDestroyed()) {
      this._customization.afterDrawing();
      this._runtime._interaction?.initialize();
      this._runtime.fireInteractionEvent('focusOnChart', {
        rootContainer: nodes.rootContainer,
        rootElement: nodes.rootElement,
        chartAppId: this._chartAppId,
      });
    }
  }
}

export default ChartApp;
