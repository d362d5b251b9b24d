/** A tooltip that is more than a text. Subclasses show themselves; others are read as their text. */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from './Control.ts';

export class TooltipBase extends Control {
  static {
    declareClass(this, 'kaw.ui.core.TooltipBase', {
      metadata: {
        library: 'kaw.ui.core',
        properties: { text: { type: 'string', group: 'Misc', defaultValue: '' } },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<TooltipBase>) {
    super(...args);
  }
}
export default TooltipBase;
