import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import './CalculationBuilderItem.ts';

/** A variable that expressions may use. It may have a definition, by which the user can replace it. */
export class CalculationBuilderVariable extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderVariable', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data' },
          label: { type: 'string', group: 'Appearance' },
          /** The key of a group. */
          group: { type: 'string', group: 'Data', defaultValue: '' },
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

  constructor(...args: Arguments<CalculationBuilderVariable>) {
    super(...args);
  }

  _getLabel(): string {
    return this.getLabel() || this.getKey() || '';
  }
}
export default CalculationBuilderVariable;
