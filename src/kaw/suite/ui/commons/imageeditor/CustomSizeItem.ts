import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** A size or a ratio that the tools around an image editor offer beside their own. */
export class CustomSizeItem extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.CustomSizeItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** In pixels, or the share of a ratio. */
          width: { type: 'float', defaultValue: 0 },
          height: { type: 'float', defaultValue: 0 },
          label: { type: 'string', defaultValue: '' },
          /** Shown in place of a drawn shape. */
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** For a crop a ratio, for a new size factors of the present one. */
          relative: { type: 'boolean', defaultValue: false },
        },
      },
    });
  }

  constructor(...args: Arguments<CustomSizeItem>) {
    super(...args);
  }
}
export default CustomSizeItem;
