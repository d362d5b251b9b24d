/*
 * Turns plain descriptions of rectangles, paths, lines and texts into SVG elements and writes
 * later descriptions onto the same elements. Creating a shape picks the element but leaves its
 * attributes to the update, so an update has to follow before a built-in shape shows. A line may
 * bring its own renderer; the elements that come from one are remembered in a module-wide set, and
 * the update reads that set to decide who draws.
 */
import type { Box } from '../../../ui/dom/Geometry.ts';
import type { DrawnElement, Value, Values } from '../common/svg/Selection.ts';
import Selection from '../common/svg/Selection.ts';
import type { PathPoint } from '../common/svg/simplifyPoints.ts';
import SVG from '../common/util/SVG.ts';
import type { Point } from './events.ts';

/** The shapes that handlers draw on a layer, and how each is written to its element. */

interface Placed {
  offset?: Point;
  pointerEvent?: string;
}

interface Painted extends Placed {
  fill?: Value;
  stroke?: Value;
  strokeWidth?: Value;
  opacity?: Value;
}

export interface RectShape extends Painted, Box {}

export interface PathShape extends Painted {
  d: string;
}

export interface PolyLineShape extends Placed {
  points: readonly PathPoint[];
  /** Where it is given, dense points are thinned. */
  isHorizontal?: boolean;
  color?: Value;
  width?: Value;
  strokeDashArray?: Value;
  linecap?: Value;
  /** Draws the line in place of the layer. */
  renderer?: LineRenderer;
  /** Handed on to the renderer. */
  defaultLineRenderer?: unknown;
}

/** A line as the plots describe it to their renderers. */
export interface LineArguments extends Pick<PolyLineShape, 'points' | 'isHorizontal'> {
  graphic: Record<'color' | 'width' | 'dash' | 'linecap', Value>;
}

/**
 * A function that draws the line, with an optional update hung on it as a property. Returning null
 * or undefined declines the line, which is then drawn as an ordinary path.
 */
export interface LineRenderer {
  (line: LineArguments, defaultRenderer: unknown): DrawnElement | null | undefined;
  update?(node: DrawnElement, line: LineArguments, defaultRenderer: unknown): void;
}

export interface TextShape extends Placed, Point {
  text: string;
  fontColor?: Value;
  fontSize?: Value;
  fontWeight?: Value;
  fontStyle?: Value;
  fontFamily?: Value;
  textAnchor?: Value;
}

export type Shape =
  | { kind: 'rect'; shape: RectShape }
  | { kind: 'path'; shape: PathShape }
  | { kind: 'polyLine'; shape: PolyLineShape }
  | { kind: 'text'; shape: TextShape };

/** The elements that a shape's own renderer has made. */
const rendered = new WeakSet<Element>();

const shapes = {
  create({ kind, shape }: Shape): Selection {
    // These kinds double as SVG tag names, so 'rect' makes a rect element. A polyLine has no tag
    // of its own and ends up as a path.
    if (kind !== 'polyLine') {
      return Selection.create(kind);
    }

    const node = shape.renderer?.(lineArgumentsOf(shape), shape.defaultLineRenderer);
    if (node) {
      // Marked by element, since the shape alone does not tell whether its renderer drew or
      // declined.
      rendered.add(node);
      return new Selection(node);
    }
    return Selection.create('path', { fill: 'none', 'stroke-linejoin': 'round' });
  },

  update(element: Selection, child: Shape): void {
    const { kind, shape } = child;

    // A line whose renderer declined is not in the set and gets its attributes here like other
    // shapes. One that a renderer made is left to that renderer, and stays as drawn if it has no
    // update.
    if (kind === 'polyLine' && rendered.has(element.node)) {
      shape.renderer?.update?.(element.node, lineArgumentsOf(shape), shape.defaultLineRenderer);
    } else {
      element.attrs(attributesOf(child));
    }
    if (kind === 'text') {
      element.text(shape.text);
    }
    if (shape.pointerEvent) {
      element.attr('pointer-events', shape.pointerEvent);
    }
    // An offset of 0, 0 is still an object and is written, so it can move a shape back; leaving
    // the offset out does not touch the translation.
    if (shape.offset) {
      element.translate(shape.offset.x, shape.offset.y);
    }
  },
};

/**
 * Switching on the kind narrows the shape along with it, because both are taken from one union in
 * the parameter.
 */
function attributesOf({ kind, shape }: Shape): Values {
  switch (kind) {
    case 'rect':
      return {
        x: shape.x,
        y: shape.y,
        width: shape.width,
        height: shape.height,
        ...paintOf(shape),
      };
    case 'path':
      return { d: shape.d, ...paintOf(shape) };
    case 'polyLine':
      return {
        d: SVG.generatePath(shape),
        'stroke-width': shape.width,
        stroke: shape.color,
        'stroke-dasharray': shape.strokeDashArray,
        'stroke-linecap': shape.linecap,
      };
    case 'text':
      return {
        x: shape.x,
        y: shape.y,
        fill: shape.fontColor,
        'font-size': shape.fontSize,
        'font-weight': shape.fontWeight,
        'font-style': shape.fontStyle,
        'font-family': shape.fontFamily,
        'text-anchor': shape.textAnchor,
      };
  }
}

function paintOf({ fill, stroke, strokeWidth, opacity }: Painted): Values {
  return { fill, stroke, 'stroke-width': strokeWidth, opacity };
}

/**
 * Offset and pointerEvent are not passed on, as update applies them itself to a renderer's element
 * too. A strokeDashArray of '4 2' arrives as graphic.dash '4 2'.
 */
function lineArgumentsOf(shape: PolyLineShape): LineArguments {
  const { points, isHorizontal, color, width, strokeDashArray: dash, linecap } = shape;
  return { points, isHorizontal, graphic: { color, width, dash, linecap } };
}

export default shapes;
