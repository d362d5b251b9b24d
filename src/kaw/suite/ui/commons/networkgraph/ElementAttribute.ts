import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** A fact about a node, a line or a group. A node shows the visible ones, tooltips list them all. */
export class ElementAttribute extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.ElementAttribute', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          label: { type: 'string', group: 'Data' },
          value: { type: 'string', group: 'Data' },
          visible: { type: 'boolean', group: 'Appearance', defaultValue: true },
        },
      },
    });
  }

  constructor(...args: Arguments<ElementAttribute>) {
    super(...args);
  }
}
export default ElementAttribute;
