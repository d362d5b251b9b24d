import { declareClass } from '../ui/base/declareClass.ts';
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

  override init(): void {
    this.setDirection('Column');
    super.init();
  }
}

export default VBox;
