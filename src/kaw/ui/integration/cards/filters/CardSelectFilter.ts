import { Select } from '../../../../m/Select.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import type { StaticConfiguration } from '../../manifest.ts';
import { CardFilter, type FilterValue } from './CardFilter.ts';
import filterEntries, { type ShownEntry } from './filterEntries.ts';

export interface ChoiceValue extends FilterValue {
  value: string;
  selectedItem: ShownEntry;
}

/**
 * Filters by the key of one entry. It selects none by itself: a key that no entry has yet stays its value.
 * Only one whose entry has gone goes with it, and comes back with it unless another was chosen.
 */
export class CardSelectFilter extends CardFilter {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.CardSelectFilter', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<CardSelectFilter>) {
    super(...args);
  }

  declare _field: Select | undefined;
  /** The key that has gone with its entry. */
  declare _lostKey: string | undefined;

  override getValueForModel(): ChoiceValue {
    const key = this.getField().getSelectedKey();
    const item = this.getField().getItemByKey(key);
    return { value: key, selectedItem: item ? filterEntries.describe(item) : { key } };
  }

  override setValueFromOutside(value: unknown): void {
    this.getField().setSelectedKey(String(value ?? ''));
    this._selectEntryWithoutKey();
    this._syncValue();
  }

  override getStaticConfiguration(): StaticConfiguration {
    return { ...super.getStaticConfiguration(), ...filterEntries.describeAll(this.getField()) };
  }

  override onBeforeRendering(): void {
    this._selectEntryWithoutKey();
  }

  override _followData(write: () => void): void {
    const select = this.getField();
    const key = this._lostKey ?? select.getSelectedKey();
    const isLost = filterEntries.loseSelected(select, write);
    if (this._lostKey && select.getItemByKey(this._lostKey)) {
      this.setValueFromOutside(this._lostKey);
    } else if (isLost) {
      this.setValueFromOutside('');
      this._lostKey = key;
    } else {
      this._updateModel();
    }
  }

  override _syncValue(): void {
    this._lostKey = undefined;
    super._syncValue();
  }

  override _createField(): Select {
    const select = new Select({ forceSelection: false, change: () => this._syncValue() });
    // who presses the selected entry once more wants its data, if that has failed to come
    select.getList().attachEvent('itemPress', () => {
      this.getCardInstance().getDataProviderFactory()?.retryForFilters();
    });
    filterEntries.fill(select, this);
    return select.setSelectedKey(this._readInitialText(this.getConfig().value));
  }

  /** To a select the empty key means no entry; to a filter it is that of an entry such as "All". */
  _selectEntryWithoutKey(): void {
    const select = this.getField();
    if (!select.getSelectedKey()) {
      select.setSelectedItem(select.getItems().find((item) => !item.getKey()) ?? null);
    }
  }
}
export default CardSelectFilter;
