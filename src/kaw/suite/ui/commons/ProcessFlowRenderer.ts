/*
 * Writes a process flow as a table inside a scroll container, with counters and arrows at the
 * sides. The layout is computed first; if that fails, the flow handles the error and the container
 * stays empty. The head and the body must agree on the number of columns, five for each lane,
 * though they reach it through different spans. Nodes, connections, labels and symbols receive
 * their current settings from the flow just before they are rendered. Changes made to the flow on
 * the way must not invalidate it, or rendering would ask for another rendering.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import Device from '../../../ui/Device.ts';
import { AriaProperties } from './AriaProperties.ts';
import type { ProcessFlow } from './ProcessFlow.ts';
import { ProcessFlowConnection } from './ProcessFlowConnection.ts';
import { ProcessFlowLaneHeader } from './ProcessFlowLaneHeader.ts';
import type { ProcessFlowNode } from './ProcessFlowNode.ts';
import type { FlowCell } from './processflow/layout/computeMatrix.ts';
import type { ConnectionEntry } from './processflow/layout/connectionMap.ts';
import laneStates from './processflow/layout/laneStates.ts';
import zoomClass from './processflow/zoomClass.ts';

const CLASS = 'kawSuiteUiCommons';
/** A lane takes three columns, and what lies between two of them two. */
const PER_LANE = 5;
/**
 * A header and the gap after it make up the five columns of a lane, so these three numbers have to
 * change together.
 */
const PER_HEADER = 3;
const PER_GAP = 2;

interface Layout {
  matrix: FlowCell[][];
  lanes: ProcessFlowLaneHeader[];
  connections: ConnectionEntry[];
}

/** Writes a flow as a table that scrolls, between an arrow and a counter on each side. */
const ProcessFlowRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, flow: ProcessFlow): void {
    const label = flow._getAriaText();
    rm.openStart('div', flow).class('kawSuiteUiPFContainer');
    AriaProperties.writeAriaProperties(rm, { label }, flow.getAriaProperties());
    for (const name of flow._scrolling.classes()) {
      rm.class(name);
    }
    rm.openEnd();
    writeCounter(rm, flow, 'Left');
    rm.renderControl(flow._scrolling.arrow('left'));
    rm.openStart('div', flow.getId('scrollContainer')).attr('role', 'region');
    rm.attr('aria-roledescription', 'Process Flow');
    rm.class('kawSuiteUiScrollContainerPF').class('kawSuiteUiDefaultCursorPF').openEnd();
    rm.openStart('div', flow.getId('scroll-content')).attr('tabindex', '0').openEnd();

    // Without lanes nothing is computed, and the table, the right counter and the right arrow are
    // left out.
    const layout = flow.getLanes().length > 0 ? computeLayout(flow) : undefined;
    if (layout) {
      writeTable(rm, flow, layout, label);
    }
    rm.close('div').close('div');
    if (layout) {
      writeCounter(rm, flow, 'Right');
      rm.renderControl(flow._scrolling.arrow('right'));
    }
    rm.close('div');
  },
};

export default ProcessFlowRenderer;

/** Nothing while the definitions do not fit together. */
function computeLayout(flow: ProcessFlow): Layout | undefined {
  try {
    return {
      matrix: flow._getOrCreateProcessFlow(),
      lanes: flow._getOrCreateLaneMap(),
      connections: flow._getConnectionsMap(),
    };
  } catch (error) {
    // The error goes to the flow and not out of render, so the elements opened so far are still
    // closed.
    flow._handleException(error);
    return undefined;
  }
}

function writeCounter(rm: RendererInterface, flow: ProcessFlow, side: 'Left' | 'Right'): void {
  rm.openStart('span', flow.getId(`counter${side}`)).class('suiteUiPFHCounter');
  rm.class(`suiteUiPFHCounter${side}`).openEnd().text('0').close('span');
}

function writeTable(rm: RendererInterface, flow: ProcessFlow, layout: Layout, label: string): void {
  rm.openStart('table', flow.getId('table')).attr('aria-label', label).class(`${CLASS}PF`);
  rm.class(zoomClass(`${CLASS}PF`, flow.getZoomLevel())!).openEnd();
  writeHead(rm, flow, layout.lanes);
  writeBody(rm, flow, layout);
  rm.close('table');
}

// the lanes

function writeHead(rm: RendererInterface, flow: ProcessFlow, lanes: ProcessFlowLaneHeader[]): void {
  rm.openStart('thead', flow.getId('thead')).openEnd();
  rm.openStart('tr').class(`${CLASS}PFHeader`).class(`${CLASS}PFHeaderHidden`);
  if (flow.getShowLabels()) {
    rm.class('kawSuiteUiPFWithLabel');
  }
  rm.openEnd();
  // This hidden row sets out the columns one by one. Three lanes give 15, which the next row fills
  // with 1 for the start, 3 times 3 for headers, 2 times 2 for gaps and 1 for the end.
  for (let index = 0; index < PER_LANE * lanes.length; index++) {
    rm.openStart('th').attr('aria-hidden', 'true').openEnd().close('th');
  }
  rm.close('tr');

  rm.openStart('tr').class(`${CLASS}PFHeaderRow`).openEnd();
  const isHeaderMode = flow._isHeaderMode();
  writeEnd(rm, flow, 'colstart', ProcessFlowLaneHeader.createNewStartSymbol(isHeaderMode));
  // Holds the header ids given out in this rendering, shared by the groups so that none is used
  // twice.
  const used = new Set<string>();
  for (const group of groupsOf(lanes)) {
    writeGroup(rm, flow, group, group.at(-1) === lanes.at(-1), used);
  }
  writeEnd(rm, flow, 'colend', ProcessFlowLaneHeader.createNewEndSymbol(isHeaderMode));
  rm.close('tr').close('thead');
}

/** Lanes that were split off stand under one header with the lane before them. */
function groupsOf(lanes: readonly ProcessFlowLaneHeader[]): ProcessFlowLaneHeader[][] {
  const groups: ProcessFlowLaneHeader[][] = [];
  for (const lane of lanes) {
    const before = groups.at(-1)?.at(-1);
    // Each lane is compared with the one directly before it, so a chain stays together: 'a', 'a#',
    // 'a##', 'b' gives one group of three and one of a single lane. A split-off lane must follow
    // its origin immediately to be joined.
    if (before && lane.getLaneId() === before.getLaneId() + ProcessFlowLaneHeader.MERGED) {
      groups.at(-1)!.push(lane);
    } else {
      groups.push([lane]);
    }
  }
  return groups;
}

function writeGroup(
  rm: RendererInterface,
  flow: ProcessFlow,
  group: ProcessFlowLaneHeader[],
  isLast: boolean,
  used: Set<string>,
): void {
  const [first] = group;
  const position = first.getPosition();
  // The header also covers the gaps inside its group: two lanes take 3 * 2 + 2 * 1 = 8 columns.
  const span = PER_HEADER * group.length + PER_GAP * (group.length - 1);
  // A single lane is named by its position and a group by its span, so the two can meet. If a
  // group of two has taken colgroup8, a single lane at position 8 becomes colgroup8-8.
  const wanted = `colgroup${group.length === 1 ? position : span}`;
  const id = used.has(wanted) ? `${wanted}-${position}` : wanted;
  used.add(id);

  // Split-off lanes copy text and icon, so one of them can stand for the group. For 'a', 'a#',
  // 'a##' that is 'a##', or 'a#' if the group comes last.
  const header = group.length === 1 ? first : group.at(isLast ? -2 : -1)!;
  if (group.length > 1) {
    // One header speaks for the whole group, so it gets the states of its lanes taken together.
    header._setCountedState(laneStates.merge(group.map((lane) => lane.getState())));
  }
  rm.openStart('th', flow.getId(id)).attr('scope', 'colgroup').attr('colspan', span).openEnd();
  rm.renderControl(header).close('th');

  // After the last group comes the end symbol, so no gap is written there.
  if (!isLast) {
    rm.openStart('th', group.length === 1 ? flow.getId(`separator${position}`) : undefined);
    rm.attr('scope', 'colgroup').attr('colspan', PER_GAP).openEnd();
    const symbol = ProcessFlowLaneHeader.createNewProcessSymbol(flow._isHeaderMode());
    // Process symbols are made here and not by the application, so the flow has to start listening
    // to them before they appear. The start and end symbols are not registered this way.
    flow._listenToHeader(symbol);
    writeSymbol(rm, flow, symbol);
    rm.close('th');
  }
}

function writeEnd(
  rm: RendererInterface,
  flow: ProcessFlow,
  id: string,
  symbol: ProcessFlowLaneHeader,
): void {
  rm.openStart('th', flow.getId(id)).attr('scope', 'col').openEnd();
  writeSymbol(rm, flow, symbol);
  rm.close('th');
}

function writeSymbol(
  rm: RendererInterface,
  flow: ProcessFlow,
  symbol: ProcessFlowLaneHeader,
): void {
  // The flow becomes the parent before the symbol is rendered. The last argument keeps this from
  // invalidating the flow in the middle of its own rendering.
  flow.addAggregation('_symbols', symbol, true);
  rm.renderControl(symbol);
}

// nodes and lines

function writeBody(
  rm: RendererInterface,
  flow: ProcessFlow,
  { matrix, lanes, connections }: Layout,
): void {
  rm.openStart('tbody').openEnd();
  // A spacer row across the full width goes above the nodes, but not when there are no rows.
  if (matrix.length > 0) {
    rm.openStart('tr').openEnd();
    writeEmpty(rm, PER_LANE * lanes.length);
    rm.close('tr');
  }
  for (const [row, cells] of matrix.entries()) {
    rm.openStart('tr').openEnd();
    writeEmpty(rm);
    // The last cell of a row is not written; the empty cells around the loop fill up the width.
    // With two lanes and five cells in a row, the four written ones span 1 + 1 + 4 + 1, and three
    // empty ones bring that to 10, five for each lane.
    for (const [column, cell] of cells.slice(0, -1).entries()) {
      // Even columns after the first lie between lanes and span four columns. Column 0 is even
      // too, but stays one column wide.
      const isBetween = column > 0 && column % 2 === 0;
      // Passed as a function so that the connections are searched for connection cells alone. The
      // index still fits the full row, because the slice cuts off just its end.
      writeCell(rm, flow, cell, isBetween, () =>
        labelsOf(cells[column + 1], row, column, connections),
      );
    }
    writeEmpty(rm);
    writeEmpty(rm);
    rm.close('tr');
  }
  rm.close('tbody');
}

function writeEmpty(rm: RendererInterface, span = 1): void {
  rm.openStart('td').attr('aria-hidden', 'true');
  if (span > 1) {
    rm.attr('colspan', span);
  }
  rm.openEnd().close('td');
}

function writeCell(
  rm: RendererInterface,
  flow: ProcessFlow,
  cell: FlowCell,
  isBetween: boolean,
  findLabels: () => ConnectionEntry[],
): void {
  // A cell is a connection, a node or empty. Each case adds its own attributes and then ends the
  // start tag, so nothing may be written into the cell before that choice.
  const isConnection = cell instanceof ProcessFlowConnection;
  rm.openStart('td', cell && !isConnection ? cell.getId('node') : undefined);
  if (isBetween) {
    rm.attr('colspan', '4');
    if (Device.browser.chrome) {
      rm.class(`${CLASS}ProcessFlowZIndexForConnectors`);
    }
  }
  if (isConnection) {
    renderConnection(rm, flow, cell, findLabels());
  } else if (cell) {
    renderNode(rm, flow, cell);
  } else {
    rm.attr('aria-hidden', 'true').openEnd();
  }
  rm.close('td');
}

function renderNode(rm: RendererInterface, flow: ProcessFlow, node: ProcessFlowNode): void {
  // The flow and the zoom level must be set before the lines below: the spoken text finds its lane
  // through the flow, and the custom content depends on the level.
  node._setParentFlow(flow);
  node._setZoomLevel(flow.getZoomLevel());
  node._setFoldedCorner(flow.getFoldedCorners());
  const custom = node._getCurrentZoomLevelContent();
  // Names the cell itself first and then the custom content, so the cell's own label is read along
  // with it. The id must stay the same as the one given in writeCell.
  const labelledBy = custom && `${node.getId('node')} ${custom.getId()}`;
  rm.attr('tabindex', '0').class(`${CLASS}ProcessFlowNodeCell`);
  AriaProperties.writeAriaProperties(
    rm,
    { label: node._getAriaText(), labelledBy },
    node.getAriaProperties(),
  );
  rm.openEnd().renderControl(node);
}

function renderConnection(
  rm: RendererInterface,
  flow: ProcessFlow,
  connection: ProcessFlowConnection,
  entries: ConnectionEntry[],
): void {
  connection._setShowLabels(flow.getShowLabels());
  for (const entry of entries) {
    prepareLabel(flow, entry);
    // labelsOf lets through only entries with a label, which is what the assertion relies on.
    connection.addAggregation('_labels', entry.label!, true);
  }
  // Asked after the labels have been added, since it is about them. The cell becomes a tab stop
  // only if one can be reached.
  if (connection._getReachableLabel()) {
    rm.attr('tabindex', '0');
  }
  // Set without invalidating, as is the aggregation below, because rendering is already under way.
  connection.setProperty('zoomLevel', flow.getZoomLevel(), true);
  flow.addAggregation('_connections', connection, true);
  rm.class(`${CLASS}ProcessFlowConnectionCell`).openEnd().renderControl(connection);
}

/** Labels stand directly before the node to which they belong. */
function labelsOf(
  next: FlowCell,
  row: number,
  column: number,
  connections: readonly ConnectionEntry[],
): ConnectionEntry[] {
  // The target has to be the very next cell and the line has to pass through this one. For a
  // target in row 1, column 3, the label goes into row 1, column 2. Several connections to the
  // same target can be returned together.
  return connections.filter(
    ({ label, targetNode, connectionParts }) =>
      label && targetNode === next && connectionParts.some(({ x, y }) => x === column && y === row),
  );
}

function prepareLabel(flow: ProcessFlow, { sourceNode, targetNode, label }: ConnectionEntry): void {
  const isSelected = sourceNode.getSelected() && targetNode.getSelected();
  // Parents are held as ids, so the nodes are looked up by id.
  const parents = flow.getNodes().filter((node) => targetNode.getParents().includes(node.getId()));
  // It is enough that one parent of the target is highlighted, which need not be the source of
  // this connection; selection above looks at the two ends.
  const isHighlighted =
    targetNode.getHighlighted() && parents.some((parent) => parent.getHighlighted());
  const standsOut = (entry: ConnectionEntry) => {
    const ends = [entry.sourceNode, entry.targetNode];
    return ends.every((node) => node.getSelected()) || ends.every((node) => node.getHighlighted());
  };
  // Labels are dimmed as soon as one labelled connection has both ends selected or both
  // highlighted. With three labels and one such selected pair, that pair's label is selected and
  // the other two are dimmed, unless highlighted themselves.
  const isDimmed = flow._internalConnectionMap.some((entry) => entry.label && standsOut(entry));
  label!._setSelected(isSelected);
  label!._setHighlighted(isHighlighted);
  label!._setDimmed(isDimmed && !isSelected && !isHighlighted);
  label!._setLocked(flow._bHighlightedMode && !isHighlighted);
  // Detached first, because labels are prepared anew at each rendering and the handler would
  // otherwise be attached again and run more than once per press. A disabled label is left without
  // it.
  label!.detachPress(flow._handleLabelClick, flow);
  if (label!.getEnabled()) {
    label!.attachPress(flow._handleLabelClick, flow);
  }
}
