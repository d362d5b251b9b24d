import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Element } from '../Element.ts';
import type { DragSession } from './DragSession.ts';
import installDragAndDrop from './installDragAndDrop.ts';

/** A rule of drag and drop for the element that has it as its `dragDropConfig`, or for its children. */
export class DragDropBase extends Element {
  static {
    declareClass(this, 'kaw.ui.core.dnd.DragDropBase', {
      metadata: {
        abstract: true,
        library: 'kaw.ui.core',
        properties: {
          /** Drags go only between configurations of the same name. */
          groupName: { type: 'string', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<DragDropBase>) {
    super(...args);
  }

  override init(): void {
    installDragAndDrop();
  }

  isDraggable(_element: Element): boolean {
    return false;
  }

  isDroppable(_element: Element, _session: DragSession): boolean {
    return false;
  }

  _isChildIn(aggregation: string | null, element: Element): boolean {
    return (
      element.getParent() === this.getParent() && element.sParentAggregationName === aggregation
    );
  }
}

export default DragDropBase;
