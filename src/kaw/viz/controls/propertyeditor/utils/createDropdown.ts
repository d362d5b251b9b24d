import { Select } from '../../../../m/Select.ts';
import { ListItem } from '../../../../ui/core/ListItem.ts';

export interface Option {
  key: string;
  text: string;
}

interface Settings {
  options?: readonly Option[];
  selectedKey?: string | null;
  width?: string;
  tooltip?: string;
  change(key: string): void;
}

/** Offers options, of which none needs to be selected. */
function createDropdown({ options = [], selectedKey, change, ...settings }: Settings): Select {
  return new Select({
    width: '100%',
    ...settings,
    forceSelection: false,
    items: options.map((option) => new ListItem(option)),
    selectedKey: selectedKey ?? '',
    change: (event) => change(event.getSource().getSelectedKey()),
  });
}

export default createDropdown;
