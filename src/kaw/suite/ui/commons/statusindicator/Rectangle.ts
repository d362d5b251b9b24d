/*
 * Describes a rectangle to the base class twice from the same properties: as the element to write
 * and as the box against which the filling is computed.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { type ShapeElement, SimpleShape } from './SimpleShape.ts';
import type { Box } from './util/filling.ts';

/**
 * Shared by six properties, so a change here reaches them all.
 */
const number = { type: 'float', group: 'Appearance', defaultValue: 0 } as const;

export class Rectangle extends SimpleShape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.Rectangle', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { x: number, y: number, rx: number, ry: number, width: number, height: number },
      },
    });
  }

  constructor(...args: Arguments<Rectangle>) {
    super(...args);
  }

  _getSimpleShapeElement(): ShapeElement {
    return {
      tag: 'rect',
      attributes: {
        x: this.getX(),
        y: this.getY(),
        rx: this.getRx(),
        ry: this.getRy(),
        width: this.getWidth(),
        height: this.getHeight(),
      },
    };
  }

  /**
   * Needs no rendered element, unlike the box of a path. Rounded corners do not count: the filling
   * runs over the full rectangle.
   */
  _getBoundingBox(): Box {
    return {
      x: this.getX(),
      y: this.getY(),
      width: this.getWidth(),
      height: this.getHeight(),
    };
  }
}
export default Rectangle;
