import { ActionSheet } from '../../../m/ActionSheet.ts';
import type { Button } from '../../../m/Button.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';
import LinkActionSheetRenderer from './LinkActionSheetRenderer.ts';

/** An action sheet that also holds links. */
export class LinkActionSheet extends ActionSheet {
  static {
    declareClass(this, 'kaw.suite.ui.commons.LinkActionSheet', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        defaultAggregation: 'items',
        aggregations: {
          /** Buttons and links; anything else is not shown. */
          items: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'item' },
        },
      },
      renderer: LinkActionSheetRenderer,
    });
  }

  constructor(...args: Arguments<LinkActionSheet>) {
    super(...args);
  }

  /** Links have what the sheet needs of a button. */
  override _getAllButtons(): Button[] {
    return this.getItems().filter((item) => item.isA(['kaw.m.Button', 'kaw.m.Link'])) as Button[];
  }
}
export default LinkActionSheet;
