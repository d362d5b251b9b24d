import Timers from '../../../../../base/util/Timers.ts';
import type { Point } from '../../../../chart/components/contracts.ts';
import ObjectUtils from '../../../../framework/common/util/ObjectUtils.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import BehaviorManager from '../../../behaviors/BehaviorManager.ts';
import type { InputData, Trigger } from '../../../behaviors/contract.ts';
import type MultiAxesDataAdapter from '../../../data/MultiAxesDataAdapter.ts';
import type { NamedPoint } from '../../../data/types.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from '../../../modules/contract.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import type { Operation } from '../../../modules/operationsOf.ts';
import defaultSelectionUtil from '../../../modules/util/defaultSelectionUtil.ts';
import flattenModules from '../../../modules/util/flattenModules.ts';
import type NodeSelection from '../../../svg/NodeSelection.ts';
import tooltipContainer from '../tooltip/tooltipContainer.ts';
import type { DetailMode } from '../tooltip/types.ts';
import LassoDecoration from '../utils/LassoDecoration.ts';
import BaseBehavior from './BaseBehavior.ts';
import ChartDetails from './ChartDetails.ts';
import type { Channel, InteractionProperties } from './contract.ts';
import DragHandlers from './DragHandlers.ts';
import createDecorations from './decorations.ts';
import eventPayloads from './eventPayloads.ts';
import InteractionHelper, { type Modules } from './InteractionHelper.ts';
import keptPoints, { type KeptDetail, type KeptPoint, type KeptSelection } from './keptPoints.ts';
import PointHandlers from './PointHandlers.ts';
import registerPlugin from './registerPlugin.ts';
import selectionApi from './selectionApi.ts';
import selectionModes, { type SelectionMode } from './selectionModes.ts';
import seriesHandlers from './seriesHandlers.ts';
import triggers from './triggers.ts';

const { KEY } = GlobalConstants.TRIGGER;
const NAME = 'interaction';
/** With them the user points at single things. */
const CLICKS: readonly string[] = [
  ...[KEY.CLICK_ON_DATAPOINT, KEY.MOUSEUP_ON_LEGEND, KEY.MOUSEUP_ON_AXIS_LABEL],
];
const CHANNELS: readonly Channel[] = [
  ...(['selectData', 'deselectData', 'showTooltip', 'hideTooltip'] as const),
  ...(['lassoStart', 'lassoEnd', 'contextualData'] as const),
];
/** In milliseconds. Listeners hear of a change when all of it is done. */
const DELAY = 1;

/**
 * What a chart does when the user points at it: data points are highlighted, selected and told of. The
 * handlers around this class decide; here is what they share: the selection, the detail and the events.
 */
export class Interaction extends BaseBehavior {
  _rootNode: NodeSelection | null = null;
  /** The selected data points, of which the latest come first. */
  _lastSelected: Element[] = [];
  private readonly _context: ModuleContext;
  private _properties: InteractionProperties;
  private _siblings: Readonly<Record<string, Module>> = {};
  private _modules: Modules | null = null;
  private _chartType = '';
  private _data: MultiAxesDataAdapter | null = null;
  /** The data itself says what is selected, until the user does. */
  private _isDefault = true;
  private _isRegistered = false;
  /** What is selected, whichever nodes stand for it. */
  private _kept: readonly KeptPoint[] = [];
  /** What was told before the data changed, until it is told anew or the user goes on. */
  private _keptDetail: KeptDetail | undefined;
  private _lastPoint: Point = { x: 0, y: 0 };
  private readonly _timers = new Timers();
  private _untold: (() => void)[] = [];
  private readonly _lasso = new LassoDecoration();
  private readonly _details = new ChartDetails(this);
  private readonly _points = new PointHandlers(this);
  private readonly _drags = new DragHandlers(this, this._lasso);

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._context = context;
    this._properties = manifest.props() as InteractionProperties;
    this._exposeMoreEvents(CHANNELS);
  }

  // What the container hands over

  module(siblings?: Readonly<Record<string, Module>>): unknown {
    if (!siblings) {
      return this._siblings;
    }
    this._siblings = siblings;
    return this;
  }

  setChartType(chartType: string): void {
    this._chartType = chartType;
  }

  setRootNode(root: NodeSelection): void {
    this._rootNode = root.style('cursor', 'default');
    const around = root.node()?.parentElement;
    if (around) {
      tooltipContainer(around);
    }
  }

  properties(): InteractionProperties;
  properties(values: PropertyTree | null): this;
  properties(values?: PropertyTree | null): InteractionProperties | this {
    if (values === undefined) {
      return this._properties;
    }
    ObjectUtils.extendByRepalceArray(true, this._properties, values);
    this._properties.selectability ??= {};
    if (this._isRegistered) {
      this._unregister();
      this._register();
    }
    return this;
  }

  data(): MultiAxesDataAdapter;
  data(adapter: MultiAxesDataAdapter): this;
  data(adapter?: MultiAxesDataAdapter): unknown {
    if (!adapter) {
      return this._data;
    }
    this._keptDetail ??= this._details.keep();
    this._data = adapter;
    // what the user has selected stays while it is there, which shows when the chart has been drawn
    this._isDefault ||= this._kept.length === 0;
    return this;
  }

  /** The chart has been drawn, or one plot of several has. */
  override initialize(): void {
    this._modules = null;
    if (!this._isRegistered) {
      this._register();
    }
    if (this._context.behaviorManager) {
      registerPlugin(this._context.behaviorManager, this, this._chartType);
      this._context.behaviorManager.setProperties({ enablePan: this.canPan() });
    }
    this._points.reset();
    this._showSelectionAgain();
    this._showDetailAgain();
  }

  override registerDecorations(): void {
    this._addDecorations(createDecorations(() => this._selb_plots, this._lasso));
    this._addDecorations({ hideDetail: (mode: DetailMode) => this._details.noteHidden(mode) });
    this._addDecorations(this._properties.decorations ?? {});
  }

  override registerTriggerHandlers(): void {
    const own = Object.entries(this._properties.handlers ?? {});

    this._addTriggerHandlers(this._points.all());
    this._addTriggerHandlers(this._drags.all());
    this._addTriggerHandlers(seriesHandlers(this));
    this._addTriggerHandlers(selectionApi(this));
    this._addTriggerHandlers(
      Object.fromEntries(own.map(([key, handler]) => [key, handler.bind(this)])),
    );
  }

  /** The plots may have ended before. */
  override destroy(): void {
    this.hideDetail('infoMode');
    this.hideDetail('actionMode');
    this._timers.stopAll();
    this._unregister();
    this._lasso.end();
    this._lastSelected = [];
    this._kept = [];
    this._siblings = {};
    this._modules = this._data = this._rootNode = null;
    super.destroy();
  }

  // What the handlers know of the chart

  /** All modules by their keys, such as "main.plot". */
  get _selb_plots(): Modules {
    this._modules ??= Object.assign(
      {},
      ...Object.entries(this._siblings).map(([rootKey, rootNode]) =>
        flattenModules({ rootKey, rootNode }),
      ),
    ) as Modules;
    return this._modules;
  }

  mainPlots(): Module[] {
    return (Object.values(this._selb_plots).flat() as Module[]).filter(
      (module) => module?.highlight && module.parent?.(),
    );
  }

  /** The chart's dataset. */
  rawData(): { ctx2ArrayData?(context: unknown): NamedPoint | undefined } | undefined {
    return this._context.rawData;
  }

  /** The nodes of all data points. */
  points(): Element[] {
    return this._rootNode?.selectAll('.v-datapoint').nodes() ?? [];
  }

  selectionMode(): SelectionMode {
    return selectionModes.read(this._properties.selectability.mode);
  }

  isSelected(node: Element | undefined): boolean {
    return node !== undefined && this._lastSelected.includes(node);
  }

  isDragging(): boolean {
    return this._drags.isUnderWay();
  }

  /** There is nothing to move unless a plot has been zoomed. */
  canPan(): boolean {
    return Boolean(this._properties.pan?.enable && this._siblings.pan?.isZoomed?.());
  }

  extensionPoint(name: string): Operation | undefined {
    return InteractionHelper.extensionPoint(this._properties, name);
  }

  // The selection

  /** Selects what the user points at, as the mode says. An additive gesture keeps the others. */
  processTargetsSelection(
    targets: Element | readonly Element[],
    trigger: Trigger,
    isAdditive = false,
    mode = this.selectionMode(),
  ): void {
    const ownTargets = this.extensionPoint('processTarget');
    const given = [targets].flat();
    const meant = ownTargets ? (ownTargets.call(this, given, trigger, isAdditive) ?? []) : given;
    const isClick = CLICKS.includes(trigger.key);
    if (mode === 'NONE') {
      return;
    }

    if (this._lastSelected.length === 0) {
      this.runDecoration('clearPlot', true);
    }
    const change = selectionModes.change(this._lastSelected, meant, { mode, isAdditive, isClick });
    this._select(change.selected);
    if (change.removed.length > 0) {
      this.runDecoration('unhighlight', change.removed, false, change.selected.length === 0);
    }
    if (change.selected.length > 0) {
      this.runDecoration('highlightBySelecting', change.selected);
    } else {
      this.runDecoration('clearPlot');
    }
    this._tellOfPoints('selectData', change.added);
    this._tellOfPoints('deselectData', change.removed);
  }

  clearSelection(): void {
    const removed = this._lastSelected;

    if (removed.length > 0) {
      this._select([]);
      this.runDecoration('unhighlight', removed, false, true);
      this.runDecoration('clearPlot');
      this._tellOfPoints('deselectData', removed);
    }
    this.hideDetail('actionMode');
  }

  /** For a chart that takes the place of this one, after which nothing more can be told of it. */
  keptSelection(): KeptSelection {
    this._tellAll();
    return Object.assign([...this._kept], { detail: this._keptDetail ?? this._details.keep() });
  }

  /** Selects them without a word, and tells of those that this chart doesn't have. */
  resumeSelection(kept: KeptSelection): void {
    if (kept.length > 0) {
      this._isDefault = false;
      this._kept = kept;
      this._showSelectionAgain();
    }
    this._keptDetail = kept.detail;
    this._showDetailAgain();
  }

  // The detail

  /**
   * Tells of what is selected: of the data point that the user has pointed at, or of the only one, or
   * else of their number.
   */
  showSelection(place: Point, pointed?: Element | null): void {
    const [first, ...others] = this._lastSelected;
    const only = others.length === 0 ? first : undefined;

    this._lastPoint = place;
    if (pointed) {
      this._points.rest(pointed);
    }
    this.showDetail(
      (pointerInUse.isFinger() ? only : (pointed ?? only)) ?? null,
      'actionMode',
      place,
    );
  }

  /** At the place of the last time. */
  showCount(): void {
    this.showDetail(null, 'actionMode', this._lastPoint);
  }

  showDetail(node: Element | null, mode: DetailMode, position: Point): void {
    this._keptDetail = undefined;
    this._details.show(node, mode, position);
  }

  hideDetail(mode: DetailMode): void {
    this._keptDetail = undefined;
    this.runDecoration('hideDetail', mode);
  }

  /** For a gesture that has nothing to do with what is below it. */
  hideDetails(): void {
    this._points.leave();
    this.hideDetail('actionMode');
  }

  // Events

  tell(channel: Channel, payload: unknown): void {
    this._eDispatch?.[channel](payload);
  }

  tellLater(channel: Channel, payload: object): void {
    this._untold.push(() => this.tell(channel, payload));
    this._timers.restart('untold', () => this._tellAll(), DELAY);
  }

  /** The right button has been pressed on a part of the chart. */
  tellOfMenu(type: string, nodes: readonly Element[], { point }: InputData): void {
    const data = eventPayloads.ofPoints(nodes);
    this.tellLater('contextualData', { name: 'contextualData', type, data, point });
  }

  private _tellAll(): void {
    for (const tell of this._untold.splice(0)) {
      tell();
    }
  }

  private _tellOfPoints(name: 'selectData' | 'deselectData', nodes: readonly Element[]): void {
    if (nodes.length > 0) {
      this.tellLater(name, { name, data: eventPayloads.ofPoints(nodes) });
    }
  }

  private _select(nodes: Element[]): void {
    this._isDefault = false;
    this._lastSelected = nodes;
    this._kept = keptPoints.of(this._data, nodes);
  }

  /** A drawing leaves nothing of the looks of marks, and may have replaced their nodes. */
  private _showSelectionAgain(): void {
    const hadSome = this._lastSelected.length > 0;

    if (this._isDefault) {
      this._lastSelected = this.points().filter((node) => defaultSelectionUtil.isSelected(node));
    } else if (this._kept.length > 0) {
      const { present, lost } = keptPoints.find(this._data, this.points(), this._kept);
      this._lastSelected = present;
      if (lost.length > 0) {
        // other plots of the chart may be drawn only now
        this._timers.start(() => this._tellOfLost(), DELAY);
      }
    }
    if (this._lastSelected.length > 0) {
      this.runDecoration('clearPlot', true);
      this.runDecoration('highlightBySelecting', this._lastSelected);
    } else if (hadSome) {
      this.runDecoration('clearPlot');
    }
  }

  /** With the present values, at the place where the user reads it. */
  private _showDetailAgain(): void {
    const detail = this._keptDetail;
    const [node] = detail ? keptPoints.find(this._data, this.points(), [detail.point]).present : [];

    if (detail && node) {
      this.showDetail(node, detail.mode, detail.position);
    }
  }

  private _tellOfLost(): void {
    const { lost } = keptPoints.find(this._data, this.points(), this._kept);

    if (lost.length > 0) {
      const name = 'deselectData';
      this._kept = this._kept.filter((point) => !lost.includes(point));
      this.tell(name, { name, data: lost.map(({ entry }) => entry) });
    }
  }

  // The behaviour manager

  private _register(): void {
    const manager: BehaviorManager | undefined = this._context.behaviorManager;

    this._siblings.pan?.properties?.(this._properties.pan);
    this._isRegistered = true;
    this._decorations = {};
    this._triggerHandlers = {};
    this.registerDecorations();
    this.registerTriggerHandlers();
    manager?.registerNewBehavior({
      name: NAME,
      triggers: { ...triggers, ...this._properties.triggers },
      logic: (input, trigger) => this._selb_logic(input, trigger),
      rootNode: this._rootNode,
    });
    manager?.setProperties({
      ...this._properties,
      enableHover: this._properties.enableMouseMove,
    });
  }

  private _unregister(): void {
    this._context.behaviorManager?.removeBehavior(NAME);
    this._isRegistered = false;
  }

  /** For a call of the chart's interface the input is the list of its arguments. */
  _selb_logic(input: unknown, trigger: Trigger): unknown {
    const isCall = trigger.type === BehaviorManager.API_TRIGGER;
    const given = isCall ? [...(input as unknown[]), trigger] : [input, trigger, this._selb_plots];
    const results = (this.getTriggerHandler(trigger.key) ?? []).map((handler) => handler(...given));
    return isCall ? results.at(-1) : undefined;
  }
}

export default Interaction;
