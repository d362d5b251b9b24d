import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { DateRangeItem } from './DateRangeItem.ts';

/** Days that a calendar marks with a type or a colour. */
export class SpecialDateItem extends DateRangeItem {
  static {
    declareClass(this, 'kaw.ui.unified.SpecialDateItem', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          type: { type: 'kaw.ui.unified.CalendarDayType', defaultValue: 'Type01' },
          /** "NonWorking" marks the days as that too. */
          secondaryType: { type: 'kaw.ui.unified.CalendarDayType', defaultValue: 'None' },
          color: { type: 'kaw.ui.core.CSSColor', defaultValue: null },
        },
      },
    });
  }

  declare _nonWorkingTwin: SpecialDateItem | undefined;

  constructor(...args: Arguments<SpecialDateItem>) {
    super(...args);
  }

  /**
   * The items, and after them one of the type "NonWorking" for each that has this as its secondary
   * type only. Those go with their originals: callers don't destroy them.
   */
  static withNonWorkingDays(items: SpecialDateItem[]): SpecialDateItem[] {
    const twins = items
      .filter((item) => item.getSecondaryType() === 'NonWorking' && item.getType() !== 'NonWorking')
      .map((item) => item._getNonWorkingTwin());
    return [...items, ...twins];
  }

  override exit(): void {
    this._nonWorkingTwin?.destroy();
  }

  _getNonWorkingTwin(): SpecialDateItem {
    this._nonWorkingTwin ??= new SpecialDateItem({ type: 'NonWorking' });
    return this._nonWorkingTwin
      .setProperty('startDate', this.getStartDate())
      .setProperty('endDate', this.getEndDate());
  }
}

export default SpecialDateItem;
