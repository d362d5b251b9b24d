import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Definition } from './calculationbuilder/Definition.ts';

/** A function of the application. Its items say how its parameters are written: those without a key are open. */
export class CalculationBuilderFunction extends Definition {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderFunction', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          description: { type: 'string', group: 'Appearance' },
          /** The parameters are checked like those of other functions. Else the application does that. */
          useDefaultValidation: { type: 'boolean', group: 'Behavior', defaultValue: false },
        },
      },
    });
  }

  constructor(...args: Arguments<CalculationBuilderFunction>) {
    super(...args);
  }
}
export default CalculationBuilderFunction;
