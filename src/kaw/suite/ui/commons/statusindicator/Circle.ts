/*
 * Describes a circle by its centre and radius, once as an SVG element to draw and once as the box
 * around it. Both are worked out from the current properties at each call.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { type ShapeElement, SimpleShape } from './SimpleShape.ts';
import type { Box } from './util/filling.ts';

const number = { type: 'float', group: 'Appearance', defaultValue: 0 } as const;

export class Circle extends SimpleShape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.Circle', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { cx: number, cy: number, r: number },
      },
    });
  }

  constructor(...args: Arguments<Circle>) {
    super(...args);
  }

  _getSimpleShapeElement(): ShapeElement {
    return { tag: 'circle', attributes: { cx: this.getCx(), cy: this.getCy(), r: this.getR() } };
  }

  _getBoundingBox(): Box {
    // A centre of (50, 40) with radius 10 gives a box at (40, 30) that is 20 wide and 20 high.
    const r = this.getR();
    return { x: this.getCx() - r, y: this.getCy() - r, width: 2 * r, height: 2 * r };
  }
}
export default Circle;
