/*
 * Makes the numeric header of a card out of its manifest section. The class joins the plain
 * numeric header with the link handling of withHeaderLink, and create is the way in: it constructs
 * the control, lets the link configure it from the section, and then applies the numbers. The same
 * section object goes to both steps.
 */
import '../library.ts';
import { NumericHeader as NumericHeaderControl } from '../../../f/cards/NumericHeader.ts';
import NumericHeaderRenderer from '../../../f/cards/NumericHeaderRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { NumericHeaderSection } from '../manifest.ts';
import applyNumbers from './header/applyNumbers.ts';
import withHeaderLink from './header/withHeaderLink.ts';

/** The numeric header of a card that is made from a manifest. It doesn't wait for its action. */
export class NumericHeader extends withHeaderLink(NumericHeaderControl, ['_dataReady']) {
  static {
    declareClass(this, 'kaw.ui.integration.cards.NumericHeader', {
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
      renderer: NumericHeaderRenderer,
    });
  }

  constructor(...args: Arguments<NumericHeader>) {
    super(...args);
  }

  /** The section holds binding infos, except for its data. */
  static create(
    id: string,
    section: NumericHeaderSection = {},
    toolbar?: Control,
    iconFormatter?: IconFormatter,
  ): NumericHeader {
    // Only the toolbar goes in as a setting; the values of the section follow through the two
    // calls below. A missing section counts as an empty one, so both calls get an object.
    const header = new NumericHeader(id, { toolbar });
    header._link.configure(section, iconFormatter);
    applyNumbers(header, section);
    return header;
  }
}

export default NumericHeader;
