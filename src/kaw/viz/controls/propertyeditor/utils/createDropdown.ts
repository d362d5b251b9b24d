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

/**
 * Offers options, of which none needs to be selected. They can be names from data, and go through setters:
 * as settings, those with braces would be read as bindings.
 */
function createDropdown({ options = [], selectedKey, change, ...settings }: Settings): Select {
  return new Select({
    width: '100%',
    ...settings,
    forceSelection: false,
    items: options.map(({ key, text }) => new ListItem().setKey(key).setText(text)),
    change: (event) => change(event.getSource().getSelectedKey()),
  }).setSelectedKey(selectedKey ?? '');
}

export default createDropdown;
