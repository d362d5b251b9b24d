/** The entries of a filter that offers a choice: those that its section lists, or one for each in its data. */
import type { ComboBox } from '../../../../m/ComboBox.ts';
import type { Select } from '../../../../m/Select.ts';
import type { Item } from '../../../core/Item.ts';
import { ListItem } from '../../../core/ListItem.ts';
import type { FilterEntry, StaticConfiguration } from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import type { CardFilter } from './CardFilter.ts';

export interface ShownEntry {
  key: string;
  title?: string;
  icon?: string | null;
  additionalText?: string | null;
}

const filterEntries = {
  /** What the model says about the selected entry follows the entries from then on. */
  fill(field: Select | ComboBox, filter: CardFilter): void {
    const { item, items } = filter.getParsedConfiguration();
    const update = () => {
      filter._updateModel();
      filter.getCardInstance().getBaseContent()?._message.tellOfCut();
    };
    if (item) {
      field.bindAggregation('items', {
        path: filter.getConfig().item.path ?? (filter.getConfig().data?.path ? '' : '/'),
        template: createItem(item.template ?? {}),
        templateShareable: false,
        events: { change: update },
      });
    } else {
      for (const entry of items ?? []) {
        field.addItem(createItem(entry));
      }
    }
    filter.attachModelContextChange(() => filter.getModel('filters') && update());
  },

  /** Writes new entries. Answers whether the selected one is no longer among them. */
  loseSelected(field: Select | ComboBox, write: () => void): boolean {
    const hasEntry = () => !!field.getItemByKey(field.getSelectedKey());
    const hadEntry = hasEntry();
    write();
    return hadEntry && !hasEntry();
  },

  describe(item: Item): ShownEntry {
    const entry: ShownEntry = { key: item.getKey() ?? '', title: item.getText() };
    if (item instanceof ListItem && item.getIcon()) {
      entry.icon = item.getIcon();
    }
    if (item instanceof ListItem && item.getAdditionalText()) {
      entry.additionalText = item.getAdditionalText();
    }
    return entry;
  },

  /** The members of a static configuration: the entries stand in place of their template. */
  describeAll(field: Select | ComboBox): StaticConfiguration {
    return { item: undefined, items: field.getItems().map(filterEntries.describe) };
  },
};

export default filterEntries;

function createItem({ key, title, icon, additionalText }: FilterEntry): ListItem {
  const keyText = typeof key === 'number' ? String(key) : key;
  return applyManifestValues(new ListItem(), { key: keyText, text: title, icon, additionalText });
}
