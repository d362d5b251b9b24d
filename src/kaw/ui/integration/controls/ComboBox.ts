import '../library.ts';
import { ComboBox as MobileComboBox } from '../../../m/ComboBox.ts';
import ComboBoxRenderer from '../../../m/ComboBoxRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { PropertyBinding } from '../../model/PropertyBinding.ts';
import ComboBoxHelper from '../util/ComboBoxHelper.ts';

/** What a key means where the data has no texts. */
const EMPTY_AND_TRUTHS = new Map([
  ['', null],
  ['true', true],
  ['false', false],
]);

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

  /** The key of an entry is a text: expressions take "false" for a yes, and "2" for another one than 2. */
  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    const binding = this.getBinding<PropertyBinding>(name);
    const isKey = name === 'selectedKey' && !binding?.getType();
    const written = isKey ? this._toDataKey(String(value ?? ''), binding?.getValue()) : value;
    super.updateModelProperty(name, written, oldValue);
  }

  /** A text from the data is that of another choice: the key of the former one must not go with it. */
  override setValue(value: string | null | undefined): this {
    const isOther = this.getSelectedItem()?.getText() !== String(value ?? '');
    if (isOther && this.isPropertyBeingUpdated('value') && !this._yieldsToUser()) {
      this.setSelection(null);
    }
    return super.setValue(value);
  }

  /** The data may hold the very entry that the typing had led to, and so have told of no change. */
  override _dropTyping(): void {
    const binding = this.getBinding<PropertyBinding>('selectedKey');
    super._dropTyping();
    const key = String(binding?.getExternalValue() ?? '');
    ComboBoxHelper.setValueAndKey(this, key, binding ? '' : this.getLastValue());
  }

  /** It is of the kind that the data holds or, where that has none yet, as the entry itself has it. */
  private _toDataKey(key: string, held: unknown): unknown {
    const entry = this.getItemByKey(key)?.getBinding<PropertyBinding>('key');
    const like = (held ?? '') === '' ? entry?.getValue() : held;
    if (typeof like === 'string') {
      return key;
    }
    if (typeof like === 'number' && String(Number(key)) === key) {
      return Number(key);
    }
    return EMPTY_AND_TRUTHS.has(key) ? EMPTY_AND_TRUTHS.get(key) : key;
  }
}

export default ComboBox;
