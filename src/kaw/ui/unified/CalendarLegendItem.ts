import './library.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';

/** Says what the days of one type or colour are. */
export class CalendarLegendItem extends Element {
  static {
    declareClass(this, 'kaw.ui.unified.CalendarLegendItem', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          text: { type: 'string', group: 'Misc', defaultValue: null },
          /** Without one, the legend gives it a type that no other entry has. */
          type: {
            type: 'kaw.ui.unified.CalendarDayType',
            group: 'Appearance',
            defaultValue: 'None',
          },
          color: { type: 'kaw.ui.core.CSSColor', group: 'Appearance', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<CalendarLegendItem>) {
    super(...args);
  }
}

export default CalendarLegendItem;
