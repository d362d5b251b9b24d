/*
 * Declares a deprecated control with four optional sides, each holding at most one item. The class
 * has no behaviour of its own: the declaration lists properties and aggregations, and the renderer
 * reads them.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import './HeaderCellItem.ts';
import HeaderCellRenderer from './HeaderCellRenderer.ts';
import './library.ts';

/** A part of a header with room for a control on each side. */
export class HeaderCell extends Control {
  static {
    // The four sides share this description. It names the item class by a string, so the bare
    // import of HeaderCellItem.ts is what makes sure that class is loaded.
    const side = { type: 'kaw.suite.ui.commons.HeaderCellItem', multiple: false };
    declareClass(this, 'kaw.suite.ui.commons.HeaderCell', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Without effect; pages still set it. */
          heigth: { type: 'kaw.ui.core.CSSSize', defaultValue: '100px', deprecated: true },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '106px' },
        },
        aggregations: { west: side, north: side, east: side, south: side },
      },
      renderer: HeaderCellRenderer,
    });
  }

  constructor(...args: Arguments<HeaderCell>) {
    super(...args);
  }
}
export default HeaderCell;
