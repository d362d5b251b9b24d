import '../library.ts';
import { ComboBox as MobileComboBox } from '../../../m/ComboBox.ts';
import ComboBoxRenderer from '../../../m/ComboBoxRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';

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
}

export default ComboBox;
