/*
 * Decides which element a drag may start from: `DragSession.start` asks `isDraggable` of each one
 * from the event's source outwards, and the first to get a yes is dragged.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Element } from '../Element.ts';
import { DragDropBase } from './DragDropBase.ts';

/** Lets the user drag the children in one aggregation; without one, the element that has this. */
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
    const aggregation = this.getSourceAggregation();
    // With "items" set, a child in "items" also needs metadata that allows dragging, and the
    // parent itself is refused; with none set, the parent's metadata isn't asked.
    return aggregation
      ? this._isChildIn(aggregation, element) && element.getMetadata().isDraggable()
      : element === this.getParent();
  }
}

export default DragInfo;
