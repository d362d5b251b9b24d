import { ComboBox } from '../../../../m/ComboBox.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import type { FilterSection, StaticConfiguration } from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import awaitedModels from '../../util/awaitedModels.ts';
import ComboBoxHelper from '../../util/ComboBoxHelper.ts';
import type { DataError } from '../../util/dataTypes.ts';
import { CardFilter } from './CardFilter.ts';
import type { ChoiceValue } from './CardSelectFilter.ts';
import filterEntries from './filterEntries.ts';

/** Filters by the text of an entry, or by one that the user types. Its `selectedItem` has the key. */
export class CardComboBoxFilter extends CardFilter {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.CardComboBoxFilter', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<CardComboBoxFilter>) {
    super(...args);
  }

  declare _field: ComboBox | undefined;
  /** The value from outside came before the entries, so that it may yet be the key of one. */
  declare _isUnread: boolean;

  override getValueForModel(): ChoiceValue {
    const box = this.getField();
    const [key, text] = [box.getSelectedKey(), box.getValue()];
    const item = box
      .getItems()
      .find((entry) => (key ? entry.getKey() === key : entry.getText() === text));
    return item
      ? { value: item.getText(), selectedItem: filterEntries.describe(item) }
      : { value: text, selectedItem: { key } };
  }

  /** Takes the key of an entry, else a text. */
  override setValueFromOutside(value: unknown): void {
    const box = this.getField();
    const text = String(value ?? '');
    this._isUnread = box.getItems().length === 0;
    ComboBoxHelper.setValueAndKey(box, this._isKey(text) ? text : '', text);
    this._syncValue();
  }

  /** Without its entries, the text stands for no key. Data that brings them with the rows must not wait for itself. */
  override findFailure(): DataError | undefined {
    const { value, selectedItem } = this.getValueForModel();
    const isUnknown = !!value && !selectedItem.key && !!this._feed?.provider;
    return isUnknown ? awaitedModels.getFailure(this._feed?.model) : undefined;
  }

  override writeValueToConfiguration(section: FilterSection): void {
    super.writeValueToConfiguration(section);
    section.selectedKey = this._toManifestText(this.getValueForModel().selectedItem.key);
  }

  override getStaticConfiguration(): StaticConfiguration {
    return {
      ...super.getStaticConfiguration(),
      ...filterEntries.describeAll(this.getField()),
      selectedKey: this.getValueForModel().selectedItem.key,
    };
  }

  /** The text may still be meant, as one that the user has typed. */
  override _followData(write: () => void): void {
    const box = this.getField();
    const text = box.getValue();
    if (filterEntries.loseSelected(box, write)) {
      ComboBoxHelper.setValueAndKey(box, '', text);
    }
    if (this._isUnread && this._isKey(text)) {
      this.setValueFromOutside(text);
    } else {
      this._updateModel();
    }
  }

  _isKey(text: string): boolean {
    return this.getField()
      .getItems()
      .some((item) => item.getKey() === text);
  }

  override _createField(): ComboBox {
    const { selectedKey, value }: FilterSection = this.getConfig();
    const box = new ComboBox({ change: () => this._syncValue() });
    filterEntries.fill(box, this);
    ComboBoxHelper.setValueAndKey(
      box,
      this._readInitialText(selectedKey),
      this._readInitialText(value),
    );
    return applyManifestValues(box, { placeholder: this.getParsedConfiguration().placeholder });
  }
}
export default CardComboBoxFilter;
