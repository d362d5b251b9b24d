/*
 * Gives the base class what it needs of a path: the element to write and the box against which a
 * filling polygon is computed.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { type ShapeElement, SimpleShape } from './SimpleShape.ts';
import type { Box } from './util/filling.ts';

export class Path extends SimpleShape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.Path', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { d: { type: 'string', group: 'Appearance', defaultValue: null } },
      },
    });
  }

  constructor(...args: Arguments<Path>) {
    super(...args);
  }

  _getSimpleShapeElement(): ShapeElement {
    return { tag: 'path', attributes: { d: this.getD() } };
  }

  /**
   * The browser measures the rendered element, so the box is all zeros before the first rendering;
   * onAfterRendering then computes the polygon again.
   */
  _getBoundingBox(): Box {
    const element = this.getDomRef('shape') as SVGGraphicsElement | null;
    return element?.getBBox() ?? { x: 0, y: 0, width: 0, height: 0 };
  }
}
export default Path;
