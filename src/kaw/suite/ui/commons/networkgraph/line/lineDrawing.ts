/** Draws a line into the graph's picture. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import type { Line } from '../Line.ts';
import type { Point } from '../layout/Geometry.ts';
import markerClasses from '../markerClasses.ts';
import lineArrow from './lineArrow.ts';

/**
 * Writes one line of the graph as an SVG group: the visible path, an invisible copy that takes the
 * pointer, the arrow heads and the nipples. The caller hands in the finished path string, so no
 * route is computed here; heads come from `lineArrow` and colours from the line's status. The
 * group stays open until all parts are inside, and later parts are painted over earlier ones.
 */
const CLASS = 'kawSuiteUiCommonsNetworkLine';
/**
 * Degrees, clockwise as SVG turns them, from a nipple drawn pointing right.
 */
const TURNS: Record<string, number> = {
  LeftRight: 0,
  TopBottom: 90,
  RightLeft: 180,
  BottomTop: 270,
};

const lineDrawing = {
  render(line: Line, rm: RendererInterface, path: string): void {
    const id = line._getElementId();
    const border = line._getStatusStyle({ stroke: 'Border' });
    const element = (tag: string, attributes: Attributes) => draw.element(rm, tag, { attributes });

    draw.element(rm, 'g', {
      attributes: { id, 'data-kaw-ui': id, class: classOf(line) },
      close: false,
    });
    element('path', {
      id: line._getPartId('path'),
      class: `${line._getLineClass()} ${border.class}`,
      style: border.style,
      d: path,
    });
    drawHitArea(line, rm, path);
    drawArrow(line, rm);
    for (const { x, y, orientation } of line._aNipples) {
      // The turn applies before the shift, so the nipple turns about its own origin: with
      // TopBottom at (50,20), the middle of its outer edge goes from (3,0) to (0,3) and ends at
      // (50,23).
      const transform = `translate(${x},${y}) rotate(${TURNS[orientation]})`;
      const d = 'M0,-4 L3,-4 L3,4 L0,4 Z';
      element('path', { class: `${CLASS}Nipple`, style: paintOf(line).style, d, transform });
    }
    rm.close('g');
  },
};

function classOf(line: Line): string {
  const selected = line.getSelected() ? markerClasses.SELECT_CLASS : '';
  const custom = line.aCustomStyleClasses?.join(' ') ?? '';
  return `${CLASS} ${selected} ${line._getStatusClass()} ${custom}`;
}

/** Wider than the line, so that it is easily met. */
function drawHitArea(line: Line, rm: RendererInterface, path: string): void {
  const attributes = { class: `${CLASS}InvisibleWrapper`, d: path };
  // Left open so that the title becomes a child of this path; browsers then show it as a tooltip
  // there.
  draw.element(rm, 'path', { attributes, close: false });
  if (line.getTitle()) {
    draw.element(rm, 'title', { text: line.getTitle() });
  }
  rm.close('path');
}

function drawArrow(line: Line, rm: RendererInterface): void {
  const { class: classes, style } = paintOf(line);
  for (const head of headsOf(line)) {
    const points = head.map(({ x, y }) => `${x},${y}`).join(' ');
    const attributes = { class: `${CLASS}Arrow ${classes}`, style, points };
    draw.element(rm, 'polygon', { attributes });
  }
}

function headsOf(line: Line): Point[][] {
  if (line.getArrowOrientation() === 'None') {
    return [];
  }
  if (line._isBothMiddleArrow()) {
    // Both heads come in one list of six points; drawn as one polygon, they would be joined.
    const corners = lineArrow.corners(line);
    return [corners.slice(0, 3), corners.slice(3)];
  }
  return line._isBothArrow()
    ? [lineArrow.corners(line, 'ParentOf', 'End'), lineArrow.corners(line, 'ChildOf', 'Start')]
    : [lineArrow.corners(line)];
}

function paintOf(line: Line): { class: string; style: string } {
  return line._getStatusStyle({ fill: 'Background', stroke: 'Border' });
}

export default lineDrawing;
