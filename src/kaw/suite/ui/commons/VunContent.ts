import { FeedContent as MobileClass } from '../../../m/FeedContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The feed content of the mobile library, under the name that older applications know. */
export class VunContent extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.VunContent', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<VunContent>) {
    super(...args);
  }
}
export default VunContent;
