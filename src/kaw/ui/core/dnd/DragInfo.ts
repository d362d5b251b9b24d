import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Element } from '../Element.ts';
import { DragDropBase } from './DragDropBase.ts';

/** Lets the user drag the children in one aggregation. */
export class DragInfo extends DragDropBase {
  static {
    declareClass(this, 'kaw.ui.core.dnd.DragInfo', {
      metadata: {
        library: 'kaw.ui.core',
        properties: { sourceAggregation: { type: 'string', defaultValue: null } },
      },
    });
  }

  constructor(...args: Arguments<DragInfo>) {
    super(...args);
  }

  override isDraggable(element: Element): boolean {
    return this._isChildIn(this.getSourceAggregation(), element);
  }
}

export default DragInfo;
