/*
 * Declares a deprecated element that pairs one optional control with a height. It has no renderer:
 * the header cell's renderer reads both values and writes the markup around the control. The
 * height is null unless set.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import './library.ts';

/** What one side of a header cell holds. */
export class HeaderCellItem extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.HeaderCellItem', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: { height: { type: 'kaw.ui.core.CSSSize', defaultValue: null } },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', multiple: false } },
      },
    });
  }

  constructor(...args: Arguments<HeaderCellItem>) {
    super(...args);
  }
}
export default HeaderCellItem;
