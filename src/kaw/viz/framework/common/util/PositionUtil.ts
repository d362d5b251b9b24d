import type { Box } from '../../../../ui/dom/Geometry.ts';
import type Selection from '../svg/Selection.ts';

/** Puts laid-out parts in their places. */

const PositionUtil = {
  /** Places each selection at the bounds of its name; names without bounds are left alone. */
  positionElements(
    bounds: Readonly<Record<string, Box | null | undefined>>,
    selections: Readonly<Record<string, Selection | null | undefined>>,
  ): void {
    for (const [name, selection] of Object.entries(selections)) {
      const box = bounds[name];
      if (selection && box) {
        place(selection, box);
      }
    }
  },

  /** Whether a part at this edge stands upright. */
  isVertical(position: unknown): boolean {
    return position === 'left' || position === 'right';
  },

  isHorizontal(position: unknown): boolean {
    return position === 'top' || position === 'bottom';
  },
};

function place(selection: Selection, { x, y, width, height }: Box): void {
  const absolute = { position: 'absolute', 'box-sizing': 'border-box' };
  const corner = { left: `${x}px`, top: `${y}px` };

  switch (selection.node.localName) {
    case 'g':
      selection.translate(x, y);
      break;
    case 'svg':
      selection.attrs({ width, height }).styles({ ...absolute, ...corner });
      break;
    case 'div':
      selection
        .styles({ ...absolute, overflow: 'hidden', width: `${width}px`, height: `${height}px` })
        .styles(corner);
      break;
  }
}

export default PositionUtil;
