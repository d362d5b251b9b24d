import '../library.ts';
import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** When a part of a drawing is filled, and how much of the value it takes. */
export class FillingOption extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.FillingOption', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** As the drawing has it, in "data-shape-id". */
          shapeId: { type: 'string', defaultValue: null },
          weight: { type: 'int', defaultValue: 1 },
          order: { type: 'int', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<FillingOption>) {
    super(...args);
  }

  setWeight(weight: number): this {
    if (weight <= 0) {
      Log.fatal(
        `An invalid weight is passed. Weight should be a positive integer. Given: ${weight}`,
      );
    }
    return this.setProperty('weight', weight);
  }
}
export default FillingOption;
