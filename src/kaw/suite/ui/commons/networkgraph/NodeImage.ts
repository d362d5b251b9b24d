import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** The image that a node shows in place of an icon. Without a size, it gets that of the node's shape. */
export class NodeImage extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.NodeImage', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          src: { type: 'kaw.ui.core.URI', group: 'Appearance' },
          width: { type: 'int', group: 'Appearance' },
          height: { type: 'int', group: 'Appearance' },
        },
      },
    });
  }

  constructor(...args: Arguments<NodeImage>) {
    super(...args);
  }
}
export default NodeImage;
