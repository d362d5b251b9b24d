import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { LayoutData } from '../core/LayoutData.ts';
import './library.ts';

const span = { type: 'int', defaultValue: null };
const linebreak = { type: 'boolean', defaultValue: false };

/** How many of a grid's twelve columns a control takes at each size, and whether it starts a row. */
export class GridData extends LayoutData {
  static {
    declareClass(this, 'kaw.ui.layout.GridData', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          spanS: span,
          spanM: span,
          spanL: span,
          /** Without it, as at L. */
          spanXL: span,
          /** At all sizes. */
          linebreak,
          linebreakM: linebreak,
          linebreakL: linebreak,
          linebreakXL: linebreak,
        },
      },
    });
  }

  constructor(...args: Arguments<GridData>) {
    super(...args);
  }
}
export default GridData;
