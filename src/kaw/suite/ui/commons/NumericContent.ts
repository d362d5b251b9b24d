import { NumericContent as MobileClass } from '../../../m/NumericContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The numeric content of the mobile library, under the name that older applications know. */
export class NumericContent extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.NumericContent', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<NumericContent>) {
    super(...args);
  }
}
export default NumericContent;
