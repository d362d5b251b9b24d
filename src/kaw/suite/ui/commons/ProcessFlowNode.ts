/*
 * Models one step of a process flow and keeps what the flow tells it about how to show itself.
 * Before rendering, the flow's renderer hands over the flow, the zoom level and the folded corner,
 * and the node's own renderer reads them back. The display state is cached: it follows the
 * selected, highlighted and focused properties until the node is dimmed, and then stays put until
 * it is set to regular. Presses are reported to the flow that was handed over, so they have no
 * effect before that.
 */
import './library.ts';
import Log from '../../../base/Log.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { ProcessFlowDisplayState, ProcessFlowZoomLevel } from './library.ts';
import type { ProcessFlow } from './ProcessFlow.ts';
import type { ProcessFlowLaneHeader } from './ProcessFlowLaneHeader.ts';
import ProcessFlowNodeRenderer from './ProcessFlowNodeRenderer.ts';
import children, { type ChildEntry } from './processflow/layout/children.ts';
import NodeContent from './processflow/NodeContent.ts';
import getText from './util/getText.ts';

const customControl = { type: 'kaw.ui.core.Control', multiple: false } as const;

/** A step of a process. */
export class ProcessFlowNode extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ProcessFlowNode', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          nodeId: { type: 'string', group: 'Misc', defaultValue: '' },
          /** The lane in which it stands, unless its parent stands there, too. */
          laneId: { type: 'string', group: 'Misc', defaultValue: '' },
          title: { type: 'string', group: 'Appearance', defaultValue: '' },
          /** Where there is little room. */
          titleAbbreviation: { type: 'string', group: 'Appearance', defaultValue: '' },
          state: {
            type: 'kaw.suite.ui.commons.ProcessFlowNodeState',
            group: 'Appearance',
            defaultValue: 'Neutral',
          },
          stateText: { type: 'string', group: 'Appearance', defaultValue: '' },
          /** Two of them show. */
          texts: { type: 'string[]', group: 'Misc', defaultValue: [] },
          /** Ids, or records with `nodeId` and the `connectionLabel` of the line that leads there. */
          children: { type: 'any[]', group: 'Misc', defaultValue: null },
          type: {
            type: 'kaw.suite.ui.commons.ProcessFlowNodeType',
            group: 'Appearance',
            defaultValue: 'Single',
          },
          highlighted: { type: 'boolean', group: 'Appearance', defaultValue: false },
          selected: { type: 'boolean', group: 'Appearance', defaultValue: false },
          focused: { type: 'boolean', group: 'Appearance', defaultValue: false },
        },
        aggregations: {
          ariaProperties: { type: 'kaw.suite.ui.commons.AriaProperties', multiple: false },
          /** What it shows at each zoom level, in place of its texts. */
          zoomLevelOneContent: customControl,
          zoomLevelTwoContent: customControl,
          zoomLevelThreeContent: customControl,
          zoomLevelFourContent: customControl,
        },
        associations: {
          parents: { type: 'kaw.suite.ui.commons.ProcessFlowNode', multiple: true },
        },
      },
      renderer: ProcessFlowNodeRenderer,
    });
  }

  /**
   * Declared for the types alone, so that no field initialiser runs after super() and overwrites
   * what init has set by then.
   */
  declare _displayState: ProcessFlowDisplayState;
  declare _parent: ProcessFlow | undefined;
  declare _content: NodeContent;
  declare _mergedLaneId: string | false;
  declare _zoomLevel: ProcessFlowZoomLevel | undefined;
  declare _hasFoldedCorner: boolean;
  declare _hasNavigationFocus: boolean;

  constructor(...args: Arguments<ProcessFlowNode>) {
    super(...args);
  }

  override init(): void {
    this._displayState = 'Regular';
    this._mergedLaneId = false;
    this._hasFoldedCorner = false;
    this._hasNavigationFocus = false;
    // Lives as long as the node, though the renderer calls destroy on it at the start of each
    // rendering. It therefore has to be able to supply its controls again after that.
    this._content = new NodeContent(this);
  }

  override exit(): void {
    this._content.destroy();
  }

  /** Its place, the lines to it and what its lane counts are drawn by the flow. */
  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    // A change that began in the node itself also goes to the parent, with the node as origin; a
    // call that already has an origin is not passed on here.
    if (!origin) {
      this.getParent()?.invalidate(this);
    }
  }

  /** That of the lane into which the layout has moved it, if any. */
  getLaneId(): string {
    // The property keeps the lane the application gave, so setting the merged id to false brings
    // that lane back. An empty merged id falls back in the same way.
    return this._mergedLaneId || this.getProperty('laneId');
  }

  // what the flow hands over before each rendering

  _setParentFlow(flow: ProcessFlow): void {
    this._parent = flow;
  }

  _setZoomLevel(level: ProcessFlowZoomLevel): void {
    this._zoomLevel = level;
  }

  _getZoomLevel(): ProcessFlowZoomLevel | undefined {
    return this._zoomLevel;
  }

  _setFoldedCorner(hasFoldedCorner: boolean): void {
    this._hasFoldedCorner = hasFoldedCorner;
  }

  _getFoldedCorner(): boolean {
    return this._hasFoldedCorner;
  }

  _setNavigationFocus(hasFocus: boolean): void {
    this._hasNavigationFocus = hasFocus;
  }

  _getNavigationFocus(): boolean {
    return this._hasNavigationFocus;
  }

  _setMergedLaneId(laneId: string | false): void {
    this._mergedLaneId = laneId;
  }

  _getCurrentZoomLevelContent(): Control | null {
    // The level is part of the aggregation name: 'Two' reads zoomLevelTwoContent. Before a level
    // has been handed over the result is null, and the node counts as having no content of its
    // own.
    return this._zoomLevel ? this.getAggregation(`zoomLevel${this._zoomLevel}Content`) : null;
  }

  // how it looks beside the other nodes

  _getDisplayState(): ProcessFlowDisplayState {
    // While the node is dimmed the stored state is returned untouched, even if it has been
    // selected or highlighted since. _setRegularState has to be called first for the properties to
    // count again.
    if (!this._getDimmed()) {
      const parts = [
        this.getSelected() && 'Selected',
        this.getHighlighted() && 'Highlighted',
        this.getFocused() && 'Focused',
      ].filter(Boolean);
      const state = parts.join('');
      // Selected and focused gives 'SelectedFocused', focused alone 'RegularFocused', and none of
      // the three 'Regular'. The order of the parts matters, because the result becomes part of a
      // class name.
      this._displayState = (
        state === '' || state === 'Focused' ? `Regular${state}` : state
      ) as ProcessFlowDisplayState;
    }
    return this._displayState;
  }

  /**
   * Ends the dimming; the next _getDisplayState works the state out from the properties again.
   */
  _setRegularState(): void {
    this._displayState = 'Regular';
  }

  _setDimmedState(): void {
    // Callers must leave out highlighted and selected nodes, or this throws and the state stays as
    // it was.
    if (this.getHighlighted() || this.getSelected()) {
      throw new Error(`Cannot set highlighed or selected node to dimmed state${this.getNodeId()}`);
    }
    // Focus is read at this moment; a later change of the property does not alter the stored state
    // while the node stays dimmed.
    this._displayState = this.getFocused() ? 'DimmedFocused' : 'Dimmed';
  }

  _getDimmed(): boolean {
    return this._displayState.startsWith('Dimmed');
  }

  // children and lane

  _hasChildren(): boolean {
    return (this.getChildren() ?? []).length > 0;
  }

  _hasChildrenWithNodeId(nodeId: string): boolean {
    // Entries may be plain ids or records, so both are brought down to an id before comparing.
    return ((this.getChildren() ?? []) as ChildEntry[]).some(
      (entry) => children.idOf(entry) === nodeId,
    );
  }

  _getLane(): ProcessFlowLaneHeader | undefined {
    // Compares with the effective lane id, so a node that was moved finds the split-off lane.
    // Gives undefined while no flow has been handed over or when no lane matches.
    return this._parent?._internalLanes.find((lane) => lane.getLaneId() === this.getLaneId());
  }

  _getAriaText(): string {
    const unknown = getText('PF_VALUE_UNDEFINED');
    const lane = this._getLane();
    // Each text brings its own comma and space, and the later slice removes just the last space:
    // 'a' and 'b' end up as 'a, b,'.
    const texts = (this.getTexts() ?? []).filter(Boolean).map((text) => `${text}, `);
    // Values are passed by position, so one that does not apply is sent as an empty string and not
    // left out. A missing title is called undefined unless custom content stands in for it, and a
    // planned node does not read its state text.
    return getText('PF_ARIA_NODE', [
      this.getTitle() || (this._getCurrentZoomLevelContent() ? '' : unknown),
      this.getState() || unknown,
      this.getState() === 'Planned' ? '' : (this.getStateText() ?? ''),
      lane ? lane.getText() || unknown : '',
      texts.join('').slice(0, -1),
      String(this.getParents().length),
      String((this.getChildren() ?? []).length),
      getText('PF_DEFAULT_NODE_ACTIVATE'),
      this.getType() === 'Aggregated' ? getText('PF_ARIA_TYPE') : '',
    ]);
  }

  // presses

  override ontap(event: ControlEvent): void {
    this._handleClick(event);
  }

  /** While other nodes are highlighted, a dimmed one cannot be pressed. */
  _handleClick(event: ControlEvent): void {
    // Reads the stored state directly. A dimmed node with focus is locked in either mode, one
    // without focus only while the flow is in highlighted mode.
    const isLocked =
      this._displayState === 'DimmedFocused' ||
      (this._displayState === 'Dimmed' && this._parent?._bHighlightedMode);
    if (isLocked) {
      Log.info('Event ignored, node in dimmed state.');
    } else if (this._parent) {
      // The navigation focus moves first, so whoever handles the press already finds it on this
      // node.
      this._parent._changeNavigationFocus(this._parent._getLastNavigationFocusElement(), this);
      this._parent._fireNodePress(this);
    }
    // Stopped for ignored presses too, so that a tap on a locked node does not reach the controls
    // around it.
    event.stopPropagation();
    event.stopImmediatePropagation();
  }
}
export default ProcessFlowNode;
