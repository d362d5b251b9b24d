/*
 * Lays out nodes and lanes as a matrix of cells, and handles scrolling, zoom, keys and focus
 * around it. Before each rendering, whatever the last one made is dropped; the layout then merges
 * lanes, describes and links the nodes and computes the matrix, from which the connection map is
 * read. After rendering, scroll position and focus are put back and a first zoom level may be
 * chosen. Scrolling and navigation are helper objects that live as long as the flow. With lanes
 * but no nodes the flow is in header mode, where presses count for the flow as a whole.
 */
import './AriaProperties.ts';
import Log from '../../../base/Log.ts';
import mobileLibrary from '../../../m/library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import Keys from '../../../ui/events/KeyCodeTable.ts';
import library, { type ProcessFlowZoomLevel } from './library.ts';
import type { ProcessFlowConnection } from './ProcessFlowConnection.ts';
import { ProcessFlowConnectionLabel } from './ProcessFlowConnectionLabel.ts';
import type { ProcessFlowLaneHeader } from './ProcessFlowLaneHeader.ts';
import { ProcessFlowNode } from './ProcessFlowNode.ts';
import ProcessFlowRenderer from './ProcessFlowRenderer.ts';
import FlowNavigation, { type Stop } from './processflow/FlowNavigation.ts';
import FlowScrolling from './processflow/FlowScrolling.ts';
import flowMetadata from './processflow/flowMetadata.ts';
import computeMatrix, { type FlowCell } from './processflow/layout/computeMatrix.ts';
import connectionMap, { type ConnectionEntry } from './processflow/layout/connectionMap.ts';
import describeNodes from './processflow/layout/describeNodes.ts';
import laneStates from './processflow/layout/laneStates.ts';
import linkParents from './processflow/layout/linkParents.ts';
import mergeLanes from './processflow/layout/mergeLanes.ts';
import getText from './util/getText.ts';

/**
 * Ordered from the closest view to the widest, so a higher index means zooming out.
 */
const ZOOM_LEVELS: ProcessFlowZoomLevel[] = ['One', 'Two', 'Three', 'Four'];
const PRESS_KEYS: readonly unknown[] = [Keys.ENTER, Keys.SPACE];
const ZERO_KEYS: readonly unknown[] = [Keys.DIGIT_0, Keys.NUMPAD_0];

/** Follows a process through its lanes: the steps as nodes, each joined to those that come after it. */
export class ProcessFlow extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ProcessFlow', {
      metadata: flowMetadata,
      renderer: ProcessFlowRenderer,
    });
  }

  /** The lanes with those that the layout has split off. */
  declare _internalLanes: ProcessFlowLaneHeader[];
  /**
   * Null from the start of a rendering until the layout has run.
   */
  declare _internalCalcMatrix: FlowCell[][] | null;
  /**
   * Kept after drawing, so that a press on a label can be traced to its connections.
   */
  declare _internalConnectionMap: ConnectionEntry[];
  /** Whether a node is highlighted. */
  declare _bHighlightedMode: boolean;
  declare _scrolling: FlowScrolling;
  declare _navigation: FlowNavigation;
  /**
   * Once true, the flow no longer picks a level by itself. Any valid call of setZoomLevel makes it
   * true.
   */
  declare _isZoomSet: boolean;
  /**
   * The middle of the view before a change of zoom, used up by the next rendering.
   */
  declare _shownMiddle: { x: number; y: number } | undefined;
  declare _resizeRegId: string | undefined;
  /** Whether the focus was elsewhere; when it comes back, it goes to where it was. */
  declare _isLeft: boolean;

  constructor(...args: Arguments<ProcessFlow>) {
    super(...args);
  }

  override init(): void {
    this._internalLanes = [];
    this._internalCalcMatrix = null;
    this._internalConnectionMap = [];
    this._bHighlightedMode = false;
    this._scrolling = new FlowScrolling(this);
    this._navigation = new FlowNavigation(this);
    this._isZoomSet = false;
    this._isLeft = true;
  }

  override exit(): void {
    // The registration is made anew after each rendering, so the last one is still in place here.
    ResizeHandler.deregister(this._resizeRegId);
    this._scrolling.destroy();
    this._internalLanes = [];
    this._internalCalcMatrix = null;
  }

  override onBeforeRendering(): void {
    ResizeHandler.deregister(this._resizeRegId);
    this._scrolling.detach();
    // Has to run while the old elements are still in the page, because the rendering replaces
    // them.
    this._navigation.noteFocus();
    this._dropDrawn();
  }

  override onAfterRendering(): void {
    // Scrolling is attached first, since showing the middle relies on the new elements. The first
    // zoom comes last, as it may change the level and so call for another rendering.
    this._scrolling.attach();
    if (this._shownMiddle) {
      this._scrolling.showMiddle(this._shownMiddle);
      this._shownMiddle = undefined;
    }
    this._navigation.restoreFocus();
    this._zoomAtFirst();
    // A flow that was drawn without a width, in a hidden area for instance, gets its first zoom
    // here once it has one.
    this._resizeRegId = ResizeHandler.register(this, () => {
      this._scrolling.update();
      this._zoomAtFirst();
    });
  }

  // nodes

  /** The focus is in the cell around a node. */
  override _findFocusedChild(aggregationName: string): ManagedObject | undefined {
    const stop = this._navigation.find(document.activeElement);
    return aggregationName === 'nodes' && stop?.getParent() === this
      ? stop
      : super._findFocusedChild(aggregationName);
  }

  /** Reads the model anew, and draws what it holds. */
  updateModel(): void {
    // With lanes and no nodes, the binding of the lanes names the model to refresh; in all other
    // cases that of the nodes does.
    const name = this._isHeaderMode() ? 'lanes' : 'nodes';
    const { model } = (this.getBindingInfo(name) ?? {}) as { model?: string };
    // The refresh may replace the nodes, so the remembered place of the focus is given up.
    this._navigation.last = null;
    if (this.isBound(name)) {
      this.getModel(model)?.refresh();
    }
    this.invalidate();
  }

  /** Selects the two nodes with these ids, or none. */
  setSelectedPath(sourceId?: string | null, targetId?: string | null): void {
    // Exactly one id is no path: for "a" and undefined the comparison is false against true, and
    // nothing changes. With both missing the loop runs and takes the selection off all nodes.
    if (!sourceId !== !targetId) {
      return;
    }
    for (const node of this.getNodes()) {
      node.setSelected(!!sourceId && [sourceId, targetId].includes(node.getNodeId()));
    }
    this.invalidate();
  }

  /** Beside highlighted and selected nodes, the others are dimmed. */
  applyNodeDisplayState(): void {
    const nodes = this.getNodes();
    const standsOut = (node: ProcessFlowNode) => node.getHighlighted() || node.getSelected();
    const hasAny = nodes.some(standsOut);
    for (const node of nodes) {
      // Each node is reset first, so one that was dimmed earlier recovers as soon as no node
      // stands out any more.
      node._setRegularState();
      if (hasAny && !standsOut(node)) {
        node._setDimmedState();
      }
    }
  }

  _isHeaderMode(): boolean {
    // Two lanes and no nodes give true; a flow that has neither gives false.
    return this.getLanes().length > 0 && this.getNodes().length === 0;
  }

  _getAriaText(): string {
    // The lanes are counted before the nodes, and lanes split off by the layout are not included.
    return getText(
      'PF_ARIA_FLOW',
      [this.getLanes(), this.getNodes()].map(({ length }) => String(length)),
    );
  }

  _handleException(error: unknown): void {
    // The error is reported by event and log but not thrown, so the caller goes on and has to
    // return by itself.
    this.fireOnError({ text: getText('PF_ERROR_INPUT_DATA') });
    Log.error(`Error loading data for the process flow with id : ${this.getId()}`);
    if (Array.isArray(error)) {
      for (const [index, text] of error.entries()) {
        Log.error(`Detailed description (${index}) :${text}`);
      }
    } else {
      Log.error(`Detailed description  :${error}`);
    }
  }

  // layout

  /** What the last rendering has made. The labels belong to the application. */
  _dropDrawn(): void {
    this._internalCalcMatrix = null;
    for (const connection of (this.getAggregation('_connections') ??
      []) as ProcessFlowConnection[]) {
      // Taken out before the connections are destroyed, since the labels would otherwise be
      // destroyed along with them.
      connection.removeAllAggregation('_labels', true);
    }
    for (const name of ['_connections', '_symbols', '_mergedLanes']) {
      this.destroyAggregation(name, true);
    }
  }

  /**
   * Runs the whole layout and returns the matrix, empty when there are no nodes. It must come
   * before _getConnectionsMap and _getOrCreateLaneMap, which read what it leaves behind.
   */
  _getOrCreateProcessFlow(): FlowCell[][] {
    const nodes = this.getNodes();
    const lanes = this.getLanes();
    for (const node of nodes) {
      // Marks of the last layout are cleared before lanes are merged again, so that they do not
      // flow into the new result.
      node._setMergedLaneId(false);
    }
    for (const lane of lanes) {
      lane._setMergedPosition(false);
      lane._setCountedState(null);
      lane._setHeaderMode(this._isHeaderMode());
      this._listenToHeader(lane);
    }
    this._internalLanes = mergeLanes(lanes, nodes);
    // Only lanes that the merge has made go into the hidden aggregation, from which the next
    // rendering destroys them. The lanes of the application stay where they are.
    for (const lane of this._internalLanes.filter((one) => !lanes.includes(one))) {
      this.addAggregation('_mergedLanes', lane, true);
    }
    this.applyNodeDisplayState();
    // Works on the merged lanes, so it cannot run before the merge.
    const elements = describeNodes(nodes, this._internalLanes);
    linkParents(nodes);
    this._internalCalcMatrix =
      nodes.length > 0 ? computeMatrix(elements, this.getLayoutOptimized()) : [];

    this._bHighlightedMode = nodes.some((node) => node.getHighlighted());
    // Without nodes the counted states stay null, as set above.
    if (nodes.length > 0) {
      laneStates.count(elements, this._internalLanes, this._bHighlightedMode);
    }
    return this._internalCalcMatrix;
  }

  _getOrCreateLaneMap(): ProcessFlowLaneHeader[] {
    // Sorts a copy, so the order in _internalLanes is untouched. Positions 2, 0, 1 come out as 0,
    // 1, 2.
    return this._internalLanes.toSorted((a, b) => a.getPosition() - b.getPosition());
  }

  _getConnectionsMap(): ConnectionEntry[] {
    // Before a layout the matrix is null, and the map is then worked out from an empty one.
    this._internalConnectionMap = connectionMap(this.getNodes(), this._internalCalcMatrix ?? []);
    return this._internalConnectionMap;
  }

  // presses

  _fireNodePress(node: ProcessFlowNode): void {
    // The node itself takes the place of the parameter object.
    this.fireEvent('nodePress', node as object);
  }

  _fireHeaderPress(): void {
    this.fireEvent('headerPress', this as object);
  }

  /** Without nodes, a press on a lane is one on the flow. */
  _listenToHeader(header: ProcessFlowLaneHeader): void {
    // Detaching first keeps repeated layouts from adding the listener twice, and frees the lanes
    // of it once the flow has nodes.
    header.detachPress(this._fireHeaderPress, this);
    if (this._isHeaderMode()) {
      header.attachPress(this._fireHeaderPress, this);
    }
  }

  _handleLabelClick(event: { getSource(): object }): void {
    const label = event.getSource();
    if (label instanceof ProcessFlowConnectionLabel) {
      const all = this._internalConnectionMap;
      // The label leads to its target node, and all connections into that node are reported, not
      // just the one pressed. If n1 and n2 both lead to n3 and the label belongs to n1, the event
      // still carries both.
      const target = all.find((entry) => entry.label === label)?.targetNode;
      this.fireLabelPress({
        selectedLabel: label,
        connections: all
          .filter(({ targetNode }) => targetNode === target)
          .map(({ sourceNode, targetNode, label: own }) => ({
            sourceNode,
            targetNode,
            label: own,
          })),
      });
    }
  }

  override ontap(event: ControlEvent): void {
    // of a finger it comes before the focus, and no "mousedown" does
    this._isLeft = false;
    // The default action is stopped only if the scrolling reports that the press was meant for it.
    if (this._scrolling.scrollBy(event.target)) {
      event.preventDefault();
    }
  }

  // zoom

  setZoomLevel(level: ProcessFlowZoomLevel): this {
    // An unknown level is reported and the current one stays.
    if (!Object.hasOwn(library.ProcessFlowZoomLevel, level)) {
      this._handleException(
        `"${level}" is not a valid entry of the enumeration for property zoom level of ProcessFlow`,
      );
      return this;
    }
    // Set even if the level is the same, so that asking for the current level also ends the
    // automatic choice.
    this._isZoomSet = true;
    if (level !== this.getZoomLevel()) {
      // Read before the property changes, as the cells have another size after the next rendering.
      this._shownMiddle = this._scrolling.readMiddle();
      this.setProperty('zoomLevel', level);
    }
    return this;
  }

  zoomIn(): ProcessFlowZoomLevel {
    return this._zoomBy(-1);
  }

  zoomOut(): ProcessFlowZoomLevel {
    return this._zoomBy(1);
  }

  private _zoomBy(steps: number): ProcessFlowZoomLevel {
    const index = ZOOM_LEVELS.indexOf(this.getZoomLevel()) + steps;
    // Past either end the index finds nothing and the level stays: zooming in at "One" looks up
    // index -1, zooming out at "Four" index 4.
    return this.setZoomLevel(ZOOM_LEVELS[index] ?? this.getZoomLevel()).getZoomLevel();
  }

  /** Once it has steps and a width to go by. Where all of them have room, their size stays. */
  private _zoomAtFirst(): void {
    // A width of zero means that the flow is not laid out on the page yet; the next rendering or
    // resize tries again.
    if (this._isZoomSet || !(this.getDomRef() as HTMLElement | null)?.offsetWidth) {
      return;
    }
    if (this._scrolling.isScrollable) {
      this._initZoomLevel();
      // nobody has been anywhere yet: the middle of an empty flow is no place to begin at
      this._shownMiddle = undefined;
    } else {
      // An empty flow leaves the choice open, so that nodes which arrive later can still bring
      // about the first zoom.
      this._isZoomSet = this.getNodes().length > 0;
    }
  }

  /** As large as the width allows. */
  _initZoomLevel(): void {
    const { tablet, desktop } = mobileLibrary.ScreenSizes;
    const width = (this.getDomRef() as HTMLElement | null)?.offsetWidth;
    if (width) {
      // The narrower the flow, the smaller the steps. If the limits were 600 and 1024, a width of
      // 800 would give "Three". "One" is not chosen here.
      this.setZoomLevel(width < tablet ? 'Four' : width < desktop ? 'Three' : 'Two');
    }
  }

  _getScrollContainer(): HTMLElement | null {
    return this.getDomRef('scrollContainer') as HTMLElement | null;
  }

  // keys and focus

  override onkeydown(event: ControlEvent): void {
    const key = event.which;
    // Keys pressed inside the content of a node are left to that content.
    if (this._navigation.isInContent(event)) {
      return;
    }
    // With Ctrl or the meta key, zero belongs to the browser, which resets its own zoom.
    if (ZERO_KEYS.includes(key) && !event.ctrlKey && !event.metaKey) {
      this._initZoomLevel();
      event.preventDefault();
    } else if (PRESS_KEYS.includes(key)) {
      // The press itself follows when the key comes up. A label is a button and handles its keys
      // alone, so its default action is kept.
      if (!this._navigation.isOnLabel(event)) {
        event.preventDefault();
      }
    } else if (this._navigation.go(event)) {
      event.preventDefault();
    }
  }

  override onkeyup(event: ControlEvent): void {
    // Left out are presses already dealt with elsewhere, those on a label and those within a
    // node's content; without this they would count for the node as well.
    const isForOthers =
      event.isMarked('pressedElsewhere') ||
      this._navigation.isOnLabel(event) ||
      this._navigation.isInContent(event);
    if (!PRESS_KEYS.includes(event.which) || isForOthers) {
      return;
    }
    const node = this._navigation.find(event.target);
    if (this._isHeaderMode()) {
      this._fireHeaderPress();
    } else if (node instanceof ProcessFlowNode) {
      node._handleClick(event);
    }
  }

  /** A press leads the focus to what it meets, not back to where it was. */
  override onmousedown(): void {
    this._isLeft = false;
  }

  override onfocusin(event: ControlEvent): void {
    // Read before it is cleared, since the choice below depends on whether the focus has just come
    // back.
    const isBack = this._isLeft;
    this._isLeft = false;
    if (this._isHeaderMode()) {
      return;
    }
    const target = this._navigation.find(event.target);
    const { last } = this._navigation;
    // The remembered stop may have been destroyed or be no longer drawn, and cannot take the focus
    // then.
    const isKnown = last && !last.bIsDestroyed && last.getDomRef();
    if (target instanceof ProcessFlowConnectionLabel) {
      this._changeNavigationFocus(last, target);
    } else if (isBack) {
      // A focus that returns goes to the last stop if that is still drawn, else to the stop it has
      // met, else to the first one.
      this._changeNavigationFocus(last, isKnown ? last : (target ?? this._navigation.first()));
    }
  }

  override onfocusout(event: ControlEvent): void {
    // There is no related target when the focus leaves the document, and this counts as leaving
    // the flow too. Moves between elements inside it do not.
    const next = (event.originalEvent as FocusEvent | undefined)?.relatedTarget as Node | null;
    if (!next || !this.getDomRef()?.contains(next)) {
      this._isLeft = true;
      this._navigation.release();
    }
  }

  override onkawtabnext(): void {
    // The flag gives the direction: true onwards, false back.
    this._navigation.leave(true);
  }

  override onkawtabprevious(): void {
    this._navigation.leave(false);
  }

  override getFocusDomRef(): HTMLElement | null {
    // Stands in when the navigation has no element to offer, as in a flow without nodes.
    const withoutNodes = this.getDomRef('scroll-content') as HTMLElement | null;
    return this._navigation.getFocusElement() ?? withoutNodes;
  }

  _changeNavigationFocus(previous: Stop | null, next: Stop | null): void {
    this._navigation.change(previous, next);
  }

  _getLastNavigationFocusElement(): Stop | null {
    return this._navigation.last;
  }
}
export default ProcessFlow;
