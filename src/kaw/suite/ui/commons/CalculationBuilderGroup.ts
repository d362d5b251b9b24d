import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import './library.ts';

/** Variables that are offered on a page of their own, in a list or in a view of the application. */
export class CalculationBuilderGroup extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderGroup', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data' },
          title: { type: 'string', group: 'Appearance' },
          description: { type: 'string', group: 'Appearance' },
          icon: { type: 'string', group: 'Appearance' },
        },
        defaultAggregation: 'customView',
        aggregations: { customView: { type: 'kaw.ui.core.Control', multiple: false } },
        events: {
          /** The view shall show the variable with this key as the chosen one. */
          setSelection: { parameters: { key: { type: 'string' } } },
        },
      },
    });
  }

  constructor(...args: Arguments<CalculationBuilderGroup>) {
    super(...args);
  }

  _getTitle(): string {
    return this.getTitle() || this.getKey() || '';
  }
}
export default CalculationBuilderGroup;
