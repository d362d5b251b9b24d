import Geometry, { type Box } from '../../../ui/dom/Geometry.ts';
import type DataModel from '../chartmodel/DataModel.ts';
import type DataModelManager from '../chartmodel/DataModelManager.ts';
import type EffectManager from '../common/effect/EffectManager.ts';
import type SemanticManager from '../common/semantic/SemanticManager.ts';
import type Selection from '../common/svg/Selection.ts';
import type { DrawnElement } from '../common/svg/Selection.ts';
import GeometryUtils, { type ClientRectangle } from '../common/util/GeometryUtils.ts';
import SVG, { type Matrix } from '../common/util/SVG.ts';
import UADetector from '../common/util/UADetector.ts';
import type Runtime from '../core/Runtime.ts';
import type { View, ViewPart } from '../core/seams.ts';
import type EnvManager from '../env/EnvManager.ts';
import type EventDispatcher from '../event/EventDispatcher.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { FeedScales } from '../scale/types.ts';
import ActionLayer from './ActionLayer.ts';
import type { ChartModules } from './ChartModules.ts';
import type { DataAndFlag, EventName, FiredEvent, InteractionStatuses, Point } from './events.ts';
import scaleOf from './scaleOf.ts';
import selectors, { type NodeKind, type Selector } from './selectors.ts';

export interface InteractionOptions {
  /** A disabled interaction tells its behaviour only that it has been loaded. */
  enabled?: boolean;
  runtime: Runtime;
  chartView: View;
  chartType: string;
  dataModelManager: DataModelManager;
  scales?: FeedScales;
  rootNode: Selection;
  toolTipContainer: HTMLElement;
  /** The container that the chart's user has given. */
  rootContainer: HTMLElement;
}

/** Only where the interaction stands alone may its handlers write properties. */
export type PropertyView = Pick<PropertyManager, 'get' | 'has' | 'add' | 'watch'> &
  Partial<Pick<PropertyManager, 'set' | 'origin'>>;
export type StatusView = Pick<PropertyManager, 'get' | 'set' | 'has' | 'add' | 'watch'>;

type FireListener = (event: FiredEvent) => void;

const SELECTION = 'kaw/viz/classic/svg/NodeSelection';
type NodeSelection = InstanceType<KawModules[typeof SELECTION]>;

const NODE_KINDS = new Set<Selector>(Object.values(selectors.NodeType));
const BOX_KINDS = new Set<Selector>(Object.values(selectors.BoxType));

/**
 * The chart as the handlers of its behaviour see it. It holds the managers itself, since handlers are
 * told of the chart's end after the runtime has let go of them.
 */
export class InteractionService {
  readonly NodeType = selectors.NodeType;
  readonly BoxType = selectors.BoxType;
  readonly OffsetType = selectors.OffsetType;
  readonly _rootNode: Selection;
  readonly _propertyMgr: PropertyView;
  readonly _statusMgr: StatusView;
  readonly _dataModelMgr: DataModelManager;
  _scales?: FeedScales;

  private readonly _options: InteractionOptions;
  private readonly _effectMgr: EffectManager;
  private readonly _semanticMgr: SemanticManager;
  private readonly _envMgr: EnvManager;
  private readonly _chartEvents: EventDispatcher;
  /** The handlers' working state, which the chart's components do not see. */
  private _status: Partial<InteractionStatuses> = Object.create(null);
  private _listener: FireListener | null = null;
  /** They come with the first need, so that the picture of a chart holds no empty groups. */
  private _layers?: Record<'action' | 'decoration', ActionLayer>;

  constructor(options: InteractionOptions, isStandalone: boolean) {
    const { runtime } = options;
    const properties = runtime.propertyManager();
    const { set, ...readOnly } = viewOf(properties);

    this._options = options;
    this._rootNode = options.rootNode;
    this._dataModelMgr = options.dataModelManager;
    this._scales = options.scales;
    this._propertyMgr = isStandalone ? { ...readOnly, set, origin: properties } : readOnly;
    this._statusMgr = viewOf(runtime.statusManager());
    this._effectMgr = runtime.effectManager();
    this._semanticMgr = runtime.semanticManager();
    this._envMgr = runtime.envManager();
    this._chartEvents = runtime.eventDispatcher();
  }

  /** Its handlers have run when the call returns. With the flag only those for all chart types run. */
  fireEvent<Name extends EventName>(name: Name, ...rest: DataAndFlag<Name>): this;
  fireEvent(event: FiredEvent, useDefault?: boolean): this;
  // biome-ignore lint/suspicious/noExplicitAny: two forms of arguments
  fireEvent(first: EventName | FiredEvent, ...rest: any[]): this {
    const [name, data, useDefault] =
      typeof first === 'string'
        ? [first, ...rest]
        : [first?.name, first?.data, rest[0] ?? first?.useDefault];

    if (typeof name === 'string') {
      this._listener?.({ name: name as EventName, data: data ?? {}, useDefault });
    }
    return this;
  }

  /** Goes to the listeners of the chart's user. */
  fireExternalEvent(name: string, payload?: unknown): this {
    this._chartEvents.fire(name, payload);
    return this;
  }

  on(_channel: 'fire', listener: FireListener | null): this {
    this._listener = listener;
    return this;
  }

  getStatus<Key extends keyof InteractionStatuses>(key: Key): InteractionStatuses[Key] | undefined {
    return this._status[key];
  }

  setStatus<Key extends keyof InteractionStatuses>(
    key: Key,
    value: InteractionStatuses[Key],
  ): this {
    this._status[key] = value;
    return this;
  }

  removeStatus(key: keyof InteractionStatuses): this {
    delete this._status[key];
    return this;
  }

  getProperties(): PropertyView {
    return this._propertyMgr;
  }

  /** The state that handlers share with the chart's components. */
  getStatusManager(): StatusView {
    return this._statusMgr;
  }

  getEffectManager(): EffectManager {
    return this._effectMgr;
  }

  getSemanticManager(): SemanticManager {
    return this._semanticMgr;
  }

  getEnvManager(): EnvManager {
    return this._envMgr;
  }

  getDataModel(): DataModel | null | undefined {
    return this._dataModelMgr.getDataModel();
  }

  /** The part at a path of child names. */
  getModule<Path extends keyof ChartModules>(path: Path): ChartModules[Path] | undefined;
  getModule(path: string): ViewPart | undefined;
  getModule(path: string): ViewPart | undefined {
    return path
      .split('.')
      .reduce<ViewPart | undefined>(
        (part, name) => part?.getChild?.(name)?.module,
        this._options.chartView,
      );
  }

  /** The plot between the axes, or the one that stands alone. */
  getPlot(): ChartModules['plot'] | undefined {
    return this.getModule('main.plot') ?? this.getModule('plot');
  }

  /**
   * The drawn elements of a kind, in the order of the document. Null for what is no `NodeType`. Handlers
   * of outside authors get a selection; it comes with the classic engine, so our own ask for the list.
   */
  getNodes(kind: NodeKind, asSelection: false): DrawnElement[];
  getNodes(kind: Selector, asSelection: false): DrawnElement[] | null;
  getNodes(kind: Selector, asSelection?: boolean): NodeSelection | null;
  getNodes(kind: Selector, asSelection = true): DrawnElement[] | NodeSelection | null {
    if (!NODE_KINDS.has(kind)) {
      return null;
    }
    const nodes = this._find(kind);
    return asSelection ? kaw.ui.requireSync(SELECTION).of(...nodes) : nodes;
  }

  /** Where the first element of a kind is. Null when the chart has none, or for what is no `BoxType`. */
  getBBox(kind: Selector): ClientRectangle | null {
    if (!BOX_KINDS.has(kind)) {
      return null;
    }
    const node = kind === this.BoxType.ROOT_NODE ? this._rootForMeasuring() : this._find(kind)[0];
    return GeometryUtils.getBoundingClientRect(node) ?? null;
  }

  /** From the coordinates of an element to the chart's; the identity when the chart has none. */
  getOffsetMatrix(kind: Selector): Matrix {
    const [node] = this._find(kind) as SVGGraphicsElement[];
    const root = this._rootNode.node as SVGGraphicsElement;

    return node?.closest('svg') === root
      ? SVG.getTransformToElement(node, root)
      : { a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 };
  }

  /** The "transform" of the chart's own element; null without one. */
  getTransform(): string | null {
    return this._rootNode.node.getAttribute('transform');
  }

  setTransform(transform: string | null): void {
    this._rootNode.attr('transform', transform);
  }

  /** By how much CSS enlarges the chart. */
  getTransformScaleRatio(): Point {
    return scaleOf(this._rootNode.node);
  }

  /** A box or point of the window in the pixels in which the chart is drawn, however CSS scales that. */
  toChart({ x, y, width = 0, height = 0 }: Point & Partial<Box>): Box {
    const root = Geometry.boxOf(this._rootForMeasuring());
    const ratio = this.getTransformScaleRatio();

    return {
      x: (x - root.x) / ratio.x,
      y: (y - root.y) / ratio.y,
      width: width / ratio.x,
      height: height / ratio.y,
    };
  }

  getRootContainer(): HTMLElement {
    return this._options.rootContainer;
  }

  getTooltipContainer(): HTMLElement {
    return this._options.toolTipContainer;
  }

  /** Whether the categories run from top to bottom. Nothing for a chart without axes. */
  isHorizontal(): boolean | undefined {
    return this.getModule('main.plot')?.isHorizontal?.();
  }

  /** Whether the plot draws whole series, and no element for each point. */
  isBigDataMode(): boolean {
    return this.getPlot()?.isBigDataMode?.() ?? false;
  }

  isDisableSyncHightlight(): boolean {
    return this._options.chartView.isDisableSyncHightlight?.() ?? false;
  }

  isTrellis(): boolean {
    return this._getChartType().includes('trellis');
  }

  isCombChart(): boolean {
    return this._getChartType().includes('combination');
  }

  /** While something is selected, the other points stand back. */
  shouldUseDeselectedColor(): boolean {
    return Boolean(this.getStatus('selectedDataPoints')?.length);
  }

  _getChartType(): string {
    return this._options.chartType;
  }

  _getRenderType(): string {
    return this._options.chartView._renderType ?? '';
  }

  _getActionLayer(): ActionLayer {
    return this._getLayers().action;
  }

  /** It lies above the action layer. */
  _getDecorationLayer(): ActionLayer {
    return this._getLayers().decoration;
  }

  /** A drawing may have put new parts on top of them. */
  _raiseLayers(): void {
    this._layers?.action.raise();
    this._layers?.decoration.raise();
  }

  destroy(): void {
    this._listener = null;
    this._status = Object.create(null);
    this._layers?.action.clear();
    this._layers?.decoration.clear();
  }

  private _getLayers(): Record<'action' | 'decoration', ActionLayer> {
    this._layers ??= {
      action: new ActionLayer(this._rootNode, 'v-m-action-layer-group'),
      decoration: new ActionLayer(this._rootNode, 'v-m-decoration-layer-group'),
    };
    return this._layers;
  }

  private _find(kind: Selector): DrawnElement[] {
    for (const selector of kind) {
      const found = this._rootNode.node.querySelectorAll<DrawnElement>(selector);
      if (found.length > 0) {
        return Array.from(found);
      }
    }
    return [];
  }

  /** Firefox measures an SVG root by what it holds. */
  private _rootForMeasuring(): Element {
    const root = this._rootNode.node;
    return (UADetector.isFirefox() && root.querySelector('.v-m-background')) || root;
  }
}

function viewOf(manager: PropertyManager): StatusView {
  return {
    get: manager.get.bind(manager),
    set: manager.set.bind(manager),
    has: manager.has.bind(manager),
    add: manager.add.bind(manager),
    watch: manager.watch.bind(manager),
  };
}

export default InteractionService;
