/*
 * Declares a card header that adds no properties or methods to BaseHeader and differs only in its
 * class name and in being drawn by HeaderRenderer.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseHeader } from './BaseHeader.ts';
import HeaderRenderer from './HeaderRenderer.ts';

/** The default header of a card. */
export class Header extends BaseHeader {
  static {
    declareClass(this, 'kaw.f.cards.Header', {
      metadata: { library: 'kaw.f' },
      renderer: HeaderRenderer,
    });
  }

  constructor(...args: Arguments<Header>) {
    super(...args);
  }
}

export default Header;
