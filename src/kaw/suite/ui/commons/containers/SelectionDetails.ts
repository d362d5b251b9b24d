import { Button } from '../../../../m/Button.ts';
import { List } from '../../../../m/List.ts';
import { ResponsivePopover } from '../../../../m/ResponsivePopover.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';

interface Selected {
  data?: Record<string, unknown>;
}

/** Lists what is selected in a chart. */
export class SelectionDetails extends Button {
  static {
    declareClass(this, 'kaw.suite.ui.commons.containers.SelectionDetails', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        aggregations: {
          _popover: { type: 'kaw.m.ResponsivePopover', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: 'kaw.m.ButtonRenderer',
    });
  }

  /** Asks for the selection whenever it is about to show. */
  declare _readSelection: () => unknown;

  constructor(...args: Arguments<SelectionDetails>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._readSelection = () => [];
    withTexts(this, { text: 'CHARTCONTAINER_SELECTION_DETAILS' });
    this.attachPress(() => this._open());
  }

  private _open(): void {
    const selected = this._readSelection();
    const points: Selected[] = Array.isArray(selected) ? selected : [];
    const list = withTexts(new List(), { noDataText: 'CHARTCONTAINER_NOTHING_SELECTED' });

    for (const { data = {} } of points) {
      const [[, title] = ['', ''], ...others] = Object.entries(data).filter(
        ([name]) => !name.startsWith('_') && name !== 'measureNames',
      );
      const item = new StandardListItem();
      item.setTitle(String(title));
      item.setDescription(others.map(([name, value]) => `${name}: ${value}`).join(', '));
      list.addItem(item);
    }
    this.destroyAggregation('_popover', true);
    const popover = new ResponsivePopover({ placement: 'Bottom', content: list });
    popover.setTitle(getText('CHARTCONTAINER_SELECTION_DETAILS'));
    this.setAggregation('_popover', popover, true);
    popover.openBy(this);
  }
}
export default SelectionDetails;
