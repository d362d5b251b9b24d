/*
 * Declares the abstract base for elements that carry a key, a label and items of the calculation
 * builder. The metadata names the item class only as a string, so that class is imported for its
 * side effect alone, to have it loaded.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';
import '../CalculationBuilderItem.ts';

/** A name that the application gives to expressions, and what it stands for. */
export class Definition extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.calculationbuilder.Definition', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        abstract: true,
        properties: {
          key: { type: 'string', group: 'Data' },
          label: { type: 'string', group: 'Appearance' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: {
            type: 'kaw.suite.ui.commons.CalculationBuilderItem',
            multiple: true,
            singularName: 'item',
          },
        },
      },
    });
  }

  constructor(...args: Arguments<Definition>) {
    super(...args);
  }

  /**
   * An empty label gives way to the key, and a missing key to an empty text, so the result is a
   * string in every case.
   */
  _getLabel(): string {
    return this.getLabel() || this.getKey() || '';
  }
}
export default Definition;
