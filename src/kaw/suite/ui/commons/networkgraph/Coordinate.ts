import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** A point of a line. Layouts move it, so nothing is drawn again when it changes. */
export class Coordinate extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Coordinate', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          x: { type: 'float', defaultValue: null },
          y: { type: 'float', defaultValue: null },
        },
      },
    });
  }

  /** The point came with a layout, and goes before the next one. */
  declare _bIsOfLayout: boolean | undefined;

  constructor(...args: Arguments<Coordinate>) {
    super(...args);
  }

  setX(x: number): this {
    return this.setProperty('x', x, true);
  }

  setY(y: number): this {
    return this.setProperty('y', y, true);
  }
}
export default Coordinate;
