/** Stands in for a calendar with its legend and its appointments, shaped after their templates. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import CalendarPlaceholderRenderer from './CalendarPlaceholderRenderer.ts';
import { ListPlaceholder } from './ListPlaceholder.ts';

/**
 * Takes minItems and itemHeight from the list placeholder and adds a count for the legend. The
 * renderer never draws the two templates: it asks whether legendItem is set, and whether item has
 * a title and a text.
 */
export class CalendarPlaceholder extends ListPlaceholder {
  static {
    declareClass(this, 'kaw.f.cards.loading.CalendarPlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: {
          maxLegendItems: { type: 'int', defaultValue: 0 },
          item: { type: 'any' },
          legendItem: { type: 'any' },
        },
      },
      renderer: CalendarPlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<CalendarPlaceholder>) {
    super(...args);
  }
}

export default CalendarPlaceholder;
