/*
 * Draws the merged line of a cell out of floating boxes whose borders form the strokes. A vertical
 * line takes one row of full height; any other takes an upper, a middle and a lower row, each
 * ended by a box that clears the float. The middle row also holds the arrow and the label. The
 * class names carry the zoom size, the type and the state, so the look is left to the style sheet.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ProcessFlowConnection } from './ProcessFlowConnection.ts';
import lineRecord, { type LinePart, type LineRecord } from './processflow/lineRecord.ts';

const CLASS = 'kawSuiteUiCommons';
const FLOAT = `${CLASS}FloatLeft`;
/**
 * "Two" is missing because sizeOf falls back to 2.
 */
const SIZES: Readonly<Record<string, number>> = { One: 1, Three: 3, Four: 4 };

type Height = 'Wide' | 'Top' | 'Middle' | 'Bottom';

/** Draws a cell with the borders of boxes: straight, or in three rows where lines bend or meet. */
const ProcessFlowConnectionRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, connection: ProcessFlowConnection): void {
    const line = connection._traverseConnectionData();
    rm.openStart('div', connection).attr('role', 'presentation');
    rm.attr('aria-label', connection._getAriaText(line)).class(`${CLASS}ProcessFlowConnection`);
    rm.openEnd();

    if (lineRecord.isVertical(line)) {
      // One part speaks for the whole height, so the bottom part is not looked at here.
      writeUpright(rm, connection, 'Wide', line.top);
      resetFloat(rm);
    } else {
      writeUpright(rm, connection, 'Top', line.top);
      resetFloat(rm);
      writeAcross(rm, connection, line);
      resetFloat(rm);
      writeUpright(rm, connection, 'Bottom', line.bottom);
      resetFloat(rm);
    }
    rm.close('div');
  },
};

export default ProcessFlowConnectionRenderer;

/** Two boxes, the second with the line as its left border. */
function writeUpright(
  rm: RendererInterface,
  connection: ProcessFlowConnection,
  height: Height,
  part: LinePart,
): void {
  const size = sizeOf(connection);
  // An empty box that moves the line away from the left edge.
  openBox(rm, connection, height).class(`${CLASS}BoxZoom${size}Width`).openEnd().close('div');
  openBox(rm, connection, height);
  if (part.draw) {
    // Adds its classes to the tag that openBox has left open, so it must come before openEnd.
    writeSegment(rm, part, 'Left').class(`${CLASS}BoxMiddleBorderWidth`);
    if (height !== 'Wide') {
      rm.class(`${CLASS}Line${height === 'Top' ? 'Up' : 'Down'}`);
    }
  } else {
    // Without a line the box still gets a width, so that the row keeps its shape.
    rm.class(`${CLASS}BoxMiddleWidth`);
  }
  rm.openEnd().close('div');
}

/** The line from the left edge to the middle, the label, and the line on to the right edge. */
function writeAcross(
  rm: RendererInterface,
  connection: ProcessFlowConnection,
  { left, right, arrow }: LineRecord,
): void {
  for (const [part, side] of [
    [left, 'Start'],
    [right, 'End'],
  ] as const) {
    rm.openStart('div').class(FLOAT).class(`${CLASS}BoxMiddle${side}`);
    rm.class(`${CLASS}BoxMiddleZoom${sizeOf(connection)}`);
    if (part.draw) {
      writeSegment(rm, part, 'Top');
    }
    rm.openEnd();
    // An arrow stands only in the right half, at the end of the line, and takes its state from
    // that half.
    if (side === 'End' && arrow) {
      writeArrow(rm, part);
    }
    rm.close('div');
  }
  if (connection._getShowLabels()) {
    renderLabel(rm, connection);
  }
}

function writeArrow(rm: RendererInterface, { state }: LinePart): void {
  rm.openStart('span')
    .class(`${CLASS}ProcessFlowArrow`)
    .class(`${CLASS}State${state || 'Regular'}`);
  rm.openEnd().close('span');
}

/** A selected label that is hidden by another hands its selection on. */
function renderLabel(rm: RendererInterface, connection: ProcessFlowConnection): void {
  const visible = connection._getVisibleLabel();
  const selected = connection._getLabels().find((label) => label._getSelected());
  if (!visible) {
    return;
  }
  // The selected label may be the visible one itself. Since the selection is taken off first and
  // set afterwards, it stays selected in that case; the other order would lose it.
  if (selected) {
    visible._setDimmed(false);
    selected._setSelected(false);
    visible._setSelected(true);
  }
  rm.openStart('div').class(`${CLASS}ProcessFlowLabelHolder`).openEnd();
  rm.renderControl(visible).close('div');
}

function openBox(
  rm: RendererInterface,
  connection: ProcessFlowConnection,
  height: Height,
): RendererInterface {
  // The tag stays open on return, so the caller can add classes and has to end and close it.
  rm.openStart('div').class(FLOAT);
  if (connection._getShowLabels()) {
    rm.class(`${CLASS}PFWithLabel`);
  }
  return rm.class(`${CLASS}Box${height}Zoom${sizeOf(connection)}Height`);
}

function writeSegment(
  rm: RendererInterface,
  { type, state }: LinePart,
  border: 'Left' | 'Top',
): RendererInterface {
  const name = `${CLASS}Border${border}`;
  // Every type but "Planned" is drawn as normal.
  rm.class(name).class(`${name}Type${type === 'Planned' ? type : 'Normal'}`);
  rm.class(`${name}State${state || 'Regular'}`);
  // A dimmed line gets the state on its border class only. "Positive" gives both the border class
  // and the general state class, and an empty state counts as "Regular".
  return state === 'Dimmed' ? rm : rm.class(`${CLASS}State${state || 'Regular'}`);
}

function sizeOf(connection: ProcessFlowConnection): number {
  return SIZES[connection.getZoomLevel()] ?? 2;
}

function resetFloat(rm: RendererInterface): void {
  // Ends the row of floating boxes; without it the next row would go on beside them.
  rm.openStart('div').class(`${CLASS}FloatClear`).openEnd().close('div');
}
