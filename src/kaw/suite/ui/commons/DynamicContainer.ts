import { SlideTile as MobileClass } from '../../../m/SlideTile.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The slide tile of the mobile library, under the name that older applications know. */
export class DynamicContainer extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.DynamicContainer', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<DynamicContainer>) {
    super(...args);
  }
}
export default DynamicContainer;
