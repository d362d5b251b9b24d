/** Stands in for the items of a list. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import ListPlaceholderRenderer from './ListPlaceholderRenderer.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';

/**
 * Describes the items to imitate and holds none itself. The flags and attributesLength choose the
 * rows within an item, and minItems says how many items are wanted. With the defaults no item is
 * drawn, since minItems is 0. CalendarPlaceholder inherits all of this, but its renderer reads
 * only minItems and itemHeight.
 */
export class ListPlaceholder extends PlaceholderBase {
  static {
    declareClass(this, 'kaw.f.cards.loading.ListPlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: {
          minItems: { type: 'int', defaultValue: 0 },
          hasIcon: { type: 'boolean', defaultValue: false },
          hasDescription: { type: 'boolean', defaultValue: false },
          attributesLength: { type: 'int', defaultValue: 0 },
          hasChart: { type: 'boolean', defaultValue: false },
          hasActionsStrip: { type: 'boolean', defaultValue: false },
          itemHeight: { type: 'kaw.ui.core.CSSSize' },
        },
      },
      renderer: ListPlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<ListPlaceholder>) {
    super(...args);
  }
}

export default ListPlaceholder;
