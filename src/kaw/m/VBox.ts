/*
 * Defines a flex box whose direction has the default `Column` and is also set to it on creation.
 * Layout and rendering remain those of the flex box.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { FlexBox } from './FlexBox.ts';
import VBoxRenderer from './VBoxRenderer.ts';

/** Lays out its items in a column. */
export class VBox extends FlexBox {
  static {
    declareClass(this, 'kaw.m.VBox', {
      metadata: {
        library: 'kaw.m',
        properties: {
          direction: {
            type: 'kaw.m.FlexDirection',
            group: 'Appearance',
            defaultValue: 'Column',
          },
        },
        designtime: 'kaw/m/designtime/VBox.designtime',
      },
      renderer: VBoxRenderer,
    });
  }

  constructor(...args: Arguments<VBox>) {
    super(...args);
  }

  override init(): void {
    // Comes before the base class's `init`, so that code run there already finds the column
    // direction.
    this.setDirection('Column');
    super.init();
  }
}

export default VBox;
