import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import './CalculationBuilderItem.ts';

/** A function of the application. Its items say how its parameters are written: those without a key are open. */
export class CalculationBuilderFunction extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderFunction', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data' },
          label: { type: 'string', group: 'Appearance' },
          description: { type: 'string', group: 'Appearance' },
          /** The parameters are checked like those of other functions. Else the application does that. */
          useDefaultValidation: { type: 'boolean', group: 'Behavior', defaultValue: false },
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

  constructor(...args: Arguments<CalculationBuilderFunction>) {
    super(...args);
  }

  _getLabel(): string {
    return this.getLabel() || this.getKey() || '';
  }
}
export default CalculationBuilderFunction;
