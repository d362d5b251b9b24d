import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Definition } from './calculationbuilder/Definition.ts';

/** A variable that expressions may use. The user can replace it by its items, if it has any. */
export class CalculationBuilderVariable extends Definition {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderVariable', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** The key of a group. */
          group: { type: 'string', group: 'Data', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<CalculationBuilderVariable>) {
    super(...args);
  }
}
export default CalculationBuilderVariable;
