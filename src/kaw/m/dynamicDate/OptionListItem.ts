import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import { StandardListItem } from '../StandardListItem.ts';

const ICONS: [keys: string[], src: string][] = [
  [['SPECIFICMONTH', 'DATE', 'DATERANGE', 'FROM', 'TO'], 'kaw-icon://appointment-2'],
  [['DATETIME', 'DATETIMERANGE', 'FROMDATETIME', 'TODATETIME'], 'kaw-icon://date-time'],
];

/** The row of an option in the popover of a dynamic date range. */
export class OptionListItem extends StandardListItem {
  static {
    declareClass(this, 'kaw.m.dynamicDate.OptionListItem', {
      metadata: {
        library: 'kaw.m',
        properties: { optionKey: { type: 'string', defaultValue: '' } },
      },
    });
  }

  constructor(...args: Arguments<OptionListItem>) {
    super(...args);
  }

  /** The selection marks the option of the value; a press is a press, also on that row. */
  override isIncludedIntoSelection(): boolean {
    return false;
  }

  /** An option that leads to a calendar shows that in place of the arrow. */
  override getNavigationControl(create?: boolean): Icon | undefined {
    const icon = super.getNavigationControl(create);
    const src = ICONS.find(([keys]) => keys.includes(this.getOptionKey()))?.[1];
    return src ? icon?.setProperty('src', src, true).addStyleClass('kawMDDRDateOption') : icon;
  }
}
export default OptionListItem;
