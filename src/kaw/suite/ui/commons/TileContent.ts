import { TileContent as MobileClass } from '../../../m/TileContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The tile content of the mobile library, under the name that older applications know. */
export class TileContent extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TileContent', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<TileContent>) {
    super(...args);
  }
}
export default TileContent;
