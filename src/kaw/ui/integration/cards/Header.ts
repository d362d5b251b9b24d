/*
 * Makes the header of a manifest card by joining the plain header control with the link that
 * `withHeaderLink` adds to it. `create` first constructs the control with no more than its id and
 * toolbar, then has the link configure it from the section. The renderer is that of the plain
 * header, so the class adds no markup of its own.
 */
import '../library.ts';
import { Header as HeaderControl } from '../../../f/cards/Header.ts';
import HeaderRenderer from '../../../f/cards/HeaderRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { HeaderSection } from '../manifest.ts';
import withHeaderLink from './header/withHeaderLink.ts';

/** The default header of a card that is made from a manifest. */
export class Header extends withHeaderLink(HeaderControl, ['_dataReady', '_actionHeaderReady']) {
  static {
    declareClass(this, 'kaw.ui.integration.cards.Header', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: {
          _loadingProvider: {
            type: 'kaw.ui.integration.util.LoadingProvider',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: HeaderRenderer,
    });
  }

  constructor(...args: Arguments<Header>) {
    super(...args);
  }

  /** The section holds binding infos, except for its data. */
  static create(
    id: string,
    section: HeaderSection = {},
    toolbar?: Control,
    iconFormatter?: IconFormatter,
  ): Header {
    // The section is not passed as settings; the link applies it, and without a section it gets an
    // empty object.
    const header = new Header(id, { toolbar });
    header._link.configure(section, iconFormatter);
    return header;
  }
}

export default Header;
