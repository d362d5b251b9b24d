import type { Box, Edge, Margins, Size } from '../components/contracts.ts';

/** The names of sizes for something that lies at an edge, so that one rule serves all four edges. */
export interface Orientation {
  /** Across the edge. */
  thickness: 'width' | 'height';
  minThickness: 'minWidth' | 'minHeight';
  maxThickness: 'maxWidth' | 'maxHeight';
  /** Along the edge. */
  length: 'width' | 'height';
  minLength: 'minWidth' | 'minHeight';
  maxLength: 'maxWidth' | 'maxHeight';
  along: 'x' | 'y';
  across: 'x' | 'y';
  /** The edges at which it begins and ends. */
  start: Edge;
  end: Edge;
}

const UPRIGHT: Orientation = {
  thickness: 'width',
  minThickness: 'minWidth',
  maxThickness: 'maxWidth',
  length: 'height',
  minLength: 'minHeight',
  maxLength: 'maxHeight',
  along: 'y',
  across: 'x',
  start: 'top',
  end: 'bottom',
};

const LYING: Orientation = {
  thickness: 'height',
  minThickness: 'minHeight',
  maxThickness: 'maxHeight',
  length: 'width',
  minLength: 'minWidth',
  maxLength: 'maxWidth',
  along: 'x',
  across: 'y',
  start: 'left',
  end: 'right',
};

const OPPOSITES = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' } as const;

const Edges = {
  ALL: ['left', 'right', 'bottom', 'top'] as readonly Edge[],

  isEdge(position: unknown): position is Edge {
    return Edges.ALL.includes(position as Edge);
  },

  orientation(edge: Edge | null): Orientation {
    return edge === 'left' || edge === 'right' ? UPRIGHT : LYING;
  },

  opposite(edge: Edge): Edge {
    return OPPOSITES[edge];
  },

  /** Whether the edge is the one at which its coordinate is 0. */
  isLeading(edge: Edge | null): boolean {
    return edge === 'left' || edge === 'top';
  },

  size(edge: Edge | null, length: number, thickness: number): Size {
    return Edges.orientation(edge) === UPRIGHT
      ? { width: thickness, height: length }
      : { width: length, height: thickness };
  },

  /** Takes a strip off an edge of the box, which shrinks, and answers the strip. */
  cut(box: Box, edge: Edge, wanted: number): Box {
    const { thickness, across } = Edges.orientation(edge);
    const taken = Math.min(wanted, box[thickness]);
    const strip = { ...box, [thickness]: taken };

    box[thickness] -= taken;
    if (Edges.isLeading(edge)) {
      box[across] += taken;
    } else {
      strip[across] += box[thickness];
    }
    return strip;
  },

  /** What is left of a size inside the margins. */
  inset(size: Size, margins: Margins): Box {
    const box = { x: 0, y: 0, ...size };
    for (const edge of Edges.ALL) {
      Edges.cut(box, edge, margins[edge]);
    }
    return box;
  },
};

export default Edges;
