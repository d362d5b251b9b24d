import '../library.ts';
import { ComboBox as MobileComboBox } from '../../../m/ComboBox.ts';
import ComboBoxRenderer from '../../../m/ComboBoxRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { PropertyBinding } from '../../model/PropertyBinding.ts';
import ComboBoxHelper from '../util/ComboBoxHelper.ts';

/** The combo box of a card's form. */
export class ComboBox extends MobileComboBox {
  static {
    declareClass(this, 'kaw.ui.integration.controls.ComboBox', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: { customSelectedIndex: { type: 'int', defaultValue: -1 } },
      },
      renderer: ComboBoxRenderer,
    });
  }

  constructor(...args: Arguments<ComboBox>) {
    super(...args);
  }

  override bindProperty(...args: Parameters<MobileComboBox['bindProperty']>): this {
    this._bPreferUserInteraction ||= args[0] === 'selectedKey';
    return super.bindProperty(...args);
  }

  /**
   * Who is typing goes on, with the entry that the text has led to; Escape leads to the one from the data.
   * Where that is another record's, the form takes the text back.
   */
  override setSelectedKey(key: string | null | undefined): this {
    const typedKey = this._isOvertyped() ? this.getSelectedKey() : undefined;
    super.setSelectedKey(key);
    if (typedKey !== undefined) {
      this.setSelection(typedKey ? this.getItemByKey(typedKey) : null);
    }
    return this;
  }

  override handleInputValueConcurrency(value: string): void {
    if (!this._isOvertyped()) {
      super.handleInputValueConcurrency(value);
    }
  }

  /** The data may hold the very entry that the typing had led to, and so have told of no change. */
  override _dropTyping(): void {
    const binding = this.getBinding<PropertyBinding>('selectedKey');
    super._dropTyping();
    const key = String(binding?.getExternalValue() ?? '');
    ComboBoxHelper.setValueAndKey(this, key, binding ? '' : this.getLastValue());
  }

  /** Whether data brings an entry while the user is typing something else. */
  _isOvertyped(): boolean {
    return (
      this.isPropertyBeingUpdated('selectedKey') &&
      this._hasFocus() &&
      !!this.getDOMValue() &&
      this._isEdited()
    );
  }
}

export default ComboBox;
