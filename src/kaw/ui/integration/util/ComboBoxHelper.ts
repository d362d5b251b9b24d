import type { ComboBox } from '../../../m/ComboBox.ts';

const ComboBoxHelper = {
  /**
   * Selects the entry with the key, else the one with exactly that text. A key that no entry has stays
   * selected, with no text; a text that no entry has stays as free text.
   */
  setValueAndKey(box: ComboBox, key?: string | null, value?: string | null): void {
    const items = box.getItems();
    if (key) {
      const text = items.find((item) => item.getKey() === key)?.getText();
      box.setSelectedKey(key).setValue(text ?? '');
      return;
    }
    const item = value ? items.find((entry) => entry.getText() === value) : undefined;
    if (item) {
      box.setSelectedItem(item);
    } else {
      box.setSelectedKey('').setValue(value ?? '');
    }
  },
};

export default ComboBoxHelper;
