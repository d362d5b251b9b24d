import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from './Element.ts';

/** An entry of a list from which the user chooses. The control that owns it renders it. */
export class Item extends Element {
  static {
    declareClass(this, 'kaw.ui.core.Item', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '' },
          /** An entry that isn't enabled is shown, but can't be chosen. */
          enabled: { type: 'boolean', group: 'Misc', defaultValue: true },
          textDirection: {
            type: 'kaw.ui.core.TextDirection',
            group: 'Misc',
            defaultValue: 'Inherit',
          },
          /** Names the entry, whatever its text is. */
          key: { type: 'string', group: 'Data', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<Item>) {
    super(...args);
  }
}
export default Item;
