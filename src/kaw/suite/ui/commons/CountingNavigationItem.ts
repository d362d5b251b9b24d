/*
 * Extends the navigation item with a quantity, which is kept as text and is null until set. It
 * declares no renderer or behaviour of its own, and its metadata marks the class as deprecated.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { NavigationItem } from '../../../ui/commons/NavigationItem.ts';
import './library.ts';

/** A place to go to, with how many things wait there. */
export class CountingNavigationItem extends NavigationItem {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CountingNavigationItem', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: { quantity: { type: 'string', defaultValue: null } },
      },
    });
  }

  constructor(...args: Arguments<CountingNavigationItem>) {
    super(...args);
  }
}
export default CountingNavigationItem;
