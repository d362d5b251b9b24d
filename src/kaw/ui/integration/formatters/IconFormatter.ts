/*
 * Turns a source into a loadable address by asking the card this formatter is associated with. The
 * association yields an id, looked up anew on each call, so the formatter keeps no reference to
 * the card itself.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import { Element } from '../../core/Element.ts';
import IconPool from '../../core/IconPool.ts';
import type { Card } from '../widgets/Card.ts';

/** Turns the icon and image sources of one card into addresses that can be loaded. */
export class IconFormatter extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.formatters.IconFormatter', {
      metadata: {
        library: 'kaw.ui.integration',
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
      },
    });
  }

  /**
   * Matched exactly in `formatSrc`, so this marker comes back as it is and is not resolved like a
   * relative path.
   */
  static readonly SRC_FOR_HIDDEN_ICON = 'SRC_FOR_HIDDEN_ICON';

  constructor(...args: Arguments<IconFormatter>) {
    super(...args);
  }

  formatSrc<Source extends string | null | undefined>(source: Source): Source | string {
    if (
      typeof source !== 'string' ||
      !source.trim() ||
      source === IconFormatter.SRC_FOR_HIDDEN_ICON ||
      source.startsWith('data:') ||
      IconPool.isIconURI(source)
    ) {
      return source;
    }
    // With no card under the id, or no address from it, the source is returned as written.
    const card: Card | undefined = Element.getElementById(this.getCard());
    return card?.getRuntimeUrl(source) ?? source;
  }
}

export default IconFormatter;
