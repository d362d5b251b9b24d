import './Status.ts';
import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import type { SuggestionItem } from '../../../../m/SuggestionItem.ts';
import type { AggregationBindingInfo } from '../../../../ui/base/bindingRecords.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import GraphRenderer from './GraphRenderer.ts';
import type { Group } from './Group.ts';
import { AwaitedLists } from './graph/AwaitedLists.ts';
import { Focus, type FocusRecord } from './graph/Focus.ts';
import findMissing from './graph/findMissing.ts';
import { Gestures } from './graph/Gestures.ts';
import graphMetadata from './graph/graphMetadata.ts';
import { LayoutRuns } from './graph/LayoutRuns.ts';
import { Legend, type LegendLabel } from './graph/Legend.ts';
import { Painter } from './graph/Painter.ts';
import type { GraphElement } from './graph/places.ts';
import relations from './graph/relations.ts';
import { Search } from './graph/Search.ts';
import { Selection, type SelectionSettings } from './graph/Selection.ts';
import { Toolbar } from './graph/Toolbar.ts';
import { Viewport, type ZoomSettings } from './graph/Viewport.ts';
import { KeyboardNavigator } from './KeyboardNavigator.ts';
import type { Line } from './Line.ts';
import type { Point } from './layout/Geometry.ts';
import { LayeredLayout } from './layout/LayeredLayout.ts';
import type { LayoutAlgorithm } from './layout/LayoutAlgorithm.ts';
import { NoopLayout } from './layout/NoopLayout.ts';
import type { Node } from './Node.ts';
import collapsing from './node/collapsing.ts';
import type { Status } from './Status.ts';
import { Tooltip } from './Tooltip.ts';

const FAILURE_TYPE = {
  /** The layout could not be made, or left elements without a place. */
  LAYOUT_FAILURE: 'LayoutFailure',
  /** Nodes, lines and groups don't fit together. */
  INCONSISTENT_MODEL: 'InconsistentModel',
} as const;
type FailureType = (typeof FAILURE_TYPE)[keyof typeof FAILURE_TYPE];

const CENTERED_CLASS = 'kawSuiteUiCommonsNetworkGraphInnerScrollerCenter';
const SWIM_LANE_LAYOUT = 'kaw.suite.ui.commons.networkgraph.layout.SwimLaneChainLayout';
/** What most often keeps elements from fitting together. */
const SIZE_HINT =
  " This may be due to the model size restriction. For its increase use model's 'setSizeLimit' method.";

/**
 * Shows nodes, the lines between them and the groups that hold them. Each rendering measures the nodes, has
 * the layout algorithm place all elements, and then draws them.
 */
export class Graph extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Graph', {
      metadata: graphMetadata,
      renderer: GraphRenderer,
    });
  }

  static FAILURE_TYPE = FAILURE_TYPE;

  // the elements by key, joined before each rendering
  declare _mNodes: Map<string, Node>;
  declare mGroups: Map<string, Group>;
  declare _oStatuses: Map<string, Status>;
  /** They don't fit together, and nothing can be shown. */
  declare _bIsInvalid: boolean;
  /** They don't fit together yet, while lists are on their way. */
  declare _isIncomplete: boolean;
  /** Elements have come or gone, and the state of the others has yet to follow. */
  declare _bNeedNodeProcessing: boolean;

  // what is selected; lines by their id
  declare _mSelectedNodes: Map<string, Node>;
  declare _mSelectedLines: Map<string, Line>;
  declare _aShadedNodes: Node[];
  declare _oFocus: FocusRecord | null;

  /** 1 is the size in which the graph was laid out. */
  declare _fZoomLevel: number;
  /** Of the whole drawing at that size. */
  declare _iWidth: number;
  declare _iHeight: number;
  declare _iNodeMaxWidth: number;
  declare _bIsRtl: boolean;
  declare _bIsLayedOut: boolean;
  /** The nodes are drawn together, and get their places later. */
  declare _bMainRender: boolean;

  declare _bIsFullScreen: boolean;
  declare _sControlHeight: string;
  declare _sControlWidth: string;

  declare _awaitedLists: AwaitedLists;
  declare _timers: Timers;
  declare _painter: Painter;
  declare _layoutRuns: LayoutRuns;
  declare _viewport: Viewport;
  declare _gestures: Gestures;
  declare _selection: Selection;
  declare _search: Search;
  declare _legend: Legend;
  declare _focus: Focus;
  declare _toolbar: Toolbar;
  declare _tooltip: Tooltip;
  declare _keyboard: KeyboardNavigator | undefined;

  constructor(...args: Arguments<Graph>) {
    super(...args);
  }

  override init(): void {
    this._mNodes = new Map();
    this.mGroups = new Map();
    this._oStatuses = new Map();
    this._mSelectedNodes = new Map();
    this._mSelectedLines = new Map();
    this._aShadedNodes = [];
    this._oFocus = null;
    this._fZoomLevel = 1;
    this._iWidth = this._iHeight = this._iNodeMaxWidth = 0;
    this._bIsInvalid = this._bIsLayedOut = this._bMainRender = this._bIsFullScreen = false;
    this._isIncomplete = false;
    this._bNeedNodeProcessing = true;
    this._bIsRtl = Localization.getRTL();

    this._awaitedLists = new AwaitedLists(this, () => {
      if (this._isIncomplete) {
        this.invalidate();
      }
    });
    this._timers = new Timers();
    this._painter = new Painter(this);
    this._layoutRuns = new LayoutRuns({
      succeed: () => this._showLayout(),
      fail: (reason) => this._failLayout(reason),
    });
    this._viewport = new Viewport(this);
    this._gestures = new Gestures(this);
    this._selection = new Selection(this);
    this._search = new Search(this);
    this._legend = new Legend(this);
    this._focus = new Focus(this);
    this._toolbar = new Toolbar(this);
    this._tooltip = new Tooltip(this.getId('tooltip'));
    this.addDependent(this._tooltip);
  }

  override exit(): void {
    this._gestures.end();
    this._stopDrawing();
    this._timers.stopAll();
  }

  // what the graph is like

  getNodeByKey(key: string): Node | undefined {
    return this._mNodes.get(key);
  }

  /** The one that the application has set, or else the layered one. */
  _getAlgorithm(): LayoutAlgorithm {
    if (!this.getLayoutAlgorithm()) {
      this.setAggregation('layoutAlgorithm', new LayeredLayout(), true);
    }
    return this.getLayoutAlgorithm()!;
  }

  /** Groups have places of their own. */
  _isLayered(): boolean {
    return this._getAlgorithm().isLayered();
  }

  _isSwimLane(): boolean {
    return this._getAlgorithm().isA(SWIM_LANE_LAYOUT);
  }

  _isTwoColumnsLayout(): boolean {
    return this._getAlgorithm().getLayoutRenderType() === 'TwoColumns';
  }

  /** Nodes are elements of the page, above the picture. */
  _isUseNodeHtml(): boolean {
    return this.getRenderType() === 'Html';
  }

  _isLayedOut(): boolean {
    return this._bIsLayedOut;
  }

  override _bindAggregation(name: string, info: AggregationBindingInfo): void {
    this._awaitedLists.listenTo(name, info, () => super._bindAggregation(name, info));
  }

  override _adopt(name: string, child: ManagedObject): void {
    super._adopt(name, child);
    this._bNeedNodeProcessing = true;
  }

  override _beforeRemoval(...args: Parameters<Control['_beforeRemoval']>): void {
    super._beforeRemoval(...args);
    this._bNeedNodeProcessing = true;
  }

  /** A new place counts only where the layout leaves nodes at the places that they are given. */
  _onNodeMoved(): void {
    if (this._bIsLayedOut && this._getAlgorithm() instanceof NoopLayout) {
      this.invalidate();
    }
  }

  /** What is selected or collapsed stays so, and its buttons are for it. */
  override _holdsUserState(): boolean {
    return true;
  }

  // rendering

  /** A layout that is under way does not know what has changed; the rendering starts the next one. */
  override invalidate(origin?: ManagedObject): void {
    this._layoutRuns.callOff();
    super.invalidate(origin);
  }

  override onBeforeRendering(): void {
    this._stopDrawing();
    this._viewport.remember();
    this._painter.keepPicture();
    this._bIsLayedOut = this._bIsInvalid = false;
    this._bIsRtl = Localization.getRTL();
    this.setBusy(false).setBusyIndicatorDelay(0);
    this._toolbar.setEnabled(this.getNoData());

    const nodes = this.getNodes();
    this._iNodeMaxWidth = Math.max(0, ...nodes.map((node) => node.getMaxWidth() ?? 0));
    for (const node of nodes) {
      node._resetDimensions();
    }
    for (const line of this.getLines()) {
      line._resetLayoutData();
    }
    this._search.update();
    const fault = this.getNoData() ? undefined : relations.join(this);
    this._isIncomplete = !!fault && this._awaitedLists.hasAny();
    if (fault && !this._isIncomplete) {
      this._bIsInvalid = true;
      this._fireFailure(FAILURE_TYPE.INCONSISTENT_MODEL, fault);
    }
  }

  override onAfterRendering(): void {
    if (this._isIncomplete) {
      this.setBusy(true, 'wrapper');
      return;
    }
    if (this._bIsInvalid || this.getNoData() || this.getNodes().length === 0) {
      this._painter.forgetPicture();
      if (this._bIsInvalid) {
        this._painter.drawFailure();
      }
      this.fireGraphReady();
      return;
    }
    this._painter.showFormerPicture();
    this.setBusy(true, 'wrapper');
    this._painter.whenMeasurable(() => {
      this._painter.measure();
      this.fireBeforeLayouting();
      this._layoutRuns.start(this._getAlgorithm());
    });
  }

  /** The first theme comes when the graph is waiting for it. */
  override onThemeChanged(): void {
    if (!this._painter.isAwaitingTheme()) {
      this.invalidate();
    }
  }

  /** Nothing comes any more of a rendering that is under way. */
  _stopDrawing(): void {
    this._painter.stop();
    this._layoutRuns.callOff();
  }

  /** All elements have their places. */
  _showLayout(): void {
    const missing = findMissing(this);
    if (missing) {
      this._failLayout(`Missing coordinates: ${missing}`);
      return;
    }
    this._painter.draw();
    this._legend.draw();
    this._processProperties();
    this._viewport.apply();
    this._viewport.restore();
    this._centerPicture();
    this._bIsLayedOut = true;
    this._gestures.listen();
    this._setupKeyboardNavigation();
    this._focus.restore();
    this._toolbar.setEnabled(true);
    this._painter.whenImageLoaded(() => {
      this.setBusy(false);
      this.fireGraphReady();
    });
  }

  _centerPicture(): void {
    this.getDomRef('innerscroller')?.classList.toggle(
      CENTERED_CLASS,
      !this._isSwimLane() && !this._isTwoColumnsLayout(),
    );
  }

  _failLayout(reason: unknown): void {
    this.setBusy(false);
    this._toolbar.setEnabled(true);
    this._painter.drawFailure();
    this._fireFailure(FAILURE_TYPE.LAYOUT_FAILURE, reason);
  }

  /** The message may be the record of a layout's engine. */
  _fireFailure(type: FailureType, message: unknown): void {
    const text = String((message as { text?: string } | null)?.text ?? message);
    const hint = type === FAILURE_TYPE.INCONSISTENT_MODEL ? SIZE_HINT : '';
    this.fireFailure({ type, message: text });
    Log.error(`Graph failure: ${type}: ${text}${hint}`, null, this.getMetadata().getName());
  }

  /** Writes the picture. */
  _renderSvg(nodes: Node[], lines: Line[], rm: RendererInterface): void {
    this._painter.writeSvg(nodes, lines, rm);
  }

  /** Takes over which of new elements are selected, and what collapsed ones hide. */
  _processProperties(): void {
    if (this._bNeedNodeProcessing) {
      this._selection.readAll();
      collapsing.update(this.getNodes());
      this._bNeedNodeProcessing = false;
    }
  }

  /** Names a status in the legend. */
  setCustomLegendLabel(label: LegendLabel): void {
    this._legend.setLabel(label);
  }

  // what is seen

  /** From a point in the window to the coordinates of the graph, in whole numbers. */
  getCorrectMousePosition(point: Point): Point {
    const { x, y } = this._viewport.toGraph(point);
    return { x: Math.trunc(x), y: Math.trunc(y) };
  }

  _zoom(settings: ZoomSettings): void {
    this._viewport.zoom(settings);
  }

  _fitToScreen(): void {
    this._viewport.fit();
  }

  _toggleFullScreen(): void {
    this._toolbar.toggleFullScreen();
  }

  _scrollToElement(element: GraphElement): void {
    this._viewport.scrollTo(element);
  }

  _ensureOnScreen(element: GraphElement | null | undefined): void {
    this._viewport.ensureOnScreen(element);
  }

  /** For listeners of "searchSuggest" who have prevented the default. */
  setSearchSuggestionItems(items: SuggestionItem[]): void {
    this._search.setItems(items);
  }

  // selection

  /** Answers the elements that were selected. */
  deselect(isSilent = false): (Node | Line)[] {
    return this._selection.deselectAll(isSilent);
  }

  _selectNode(settings: SelectionSettings<Node>): void {
    this._selection.selectNode(settings);
  }

  _selectLine(settings: SelectionSettings<Line>): void {
    this._selection.selectLine(settings);
  }

  _noteSelected(element: Node | Line): void {
    this._selection.note(element);
  }

  // focus

  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('wrapper');
  }

  getFocus(): FocusRecord | null {
    return this._oFocus;
  }

  setFocus(focus: FocusRecord | null, isForced?: boolean): void {
    this._focus.set(focus, isForced);
  }

  defocus(): void {
    this._focus.remove();
  }

  _setupKeyboardNavigation(): void {
    if (this._bIsLayedOut) {
      this._keyboard ??= new KeyboardNavigator(this);
      this._keyboard.update();
    }
  }

  _setAccessibilityTitle(text: string): void {
    this.getDomRef('accessibility')?.replaceChildren(text);
  }

  _setAriaLabelForWrapper(text = getText('NETWORK_GRAPH_ACCESSIBILITY_LABEL')): void {
    this.getFocusDomRef()?.setAttribute('aria-label', text);
  }
}
export default Graph;
