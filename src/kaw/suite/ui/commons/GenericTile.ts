import { GenericTile as MobileClass } from '../../../m/GenericTile.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The tile of the mobile library, under the name that older applications know. */
export class GenericTile extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.GenericTile', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<GenericTile>) {
    super(...args);
  }
}
export default GenericTile;
