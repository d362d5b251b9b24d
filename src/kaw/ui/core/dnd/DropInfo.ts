import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import Geometry from '../../dom/Geometry.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { Element } from '../Element.ts';
import type { DropPosition } from '../library.ts';
import { DragDropBase } from './DragDropBase.ts';
import type { DragSession } from './DragSession.ts';

/** The share of a target, at each of its ends, that means "beside it". */
const EDGES = { On: 0, Between: 0.5, OnOrBetween: 0.25 };

/** Lets the user drop on or between the children in one aggregation, or on their parent while it has none. */
export class DropInfo extends DragDropBase {
  static {
    declareClass(this, 'kaw.ui.core.dnd.DropInfo', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          targetAggregation: { type: 'string', defaultValue: null },
          dropPosition: { type: 'kaw.ui.core.dnd.DropArea', defaultValue: 'On' },
          /** How the children stand. */
          dropLayout: { type: 'kaw.ui.core.dnd.DropLayout', defaultValue: 'Vertical' },
        },
        events: {
          drop: {
            parameters: {
              draggedControl: 'kaw.ui.core.Element',
              droppedControl: 'kaw.ui.core.Element',
              /** "Before" is above or to the left, in either direction of writing. */
              dropPosition: 'kaw.ui.core.dnd.DropPosition',
            },
          },
        },
      },
    });
  }

  constructor(...args: Arguments<DropInfo>) {
    super(...args);
  }

  override isDroppable(element: Element, session: DragSession): boolean {
    return (
      session.groups.includes(this.getGroupName()) &&
      (this._isChildIn(this.getTargetAggregation(), element) || this._isEmptyParent(element))
    );
  }

  /** Whoever has dragged the last entry out of a list can bring it back. */
  _isEmptyParent(element: Element): boolean {
    const aggregation = this.getTargetAggregation();
    if (element !== this.getParent() || !aggregation) {
      return false;
    }
    const children = element.getAggregation(aggregation);
    return !children || children.length === 0;
  }

  /** In a target of unknown size, the pointer counts as being in the middle. */
  _getPositionIn(node: HTMLElement, { clientX = 0, clientY = 0 }: ControlEvent): DropPosition {
    if (Element.closestTo(node) === this.getParent()) {
      return 'On';
    }
    const { x, y, width, height } = Geometry.boxOf(node);
    const [offset, size] =
      this.getDropLayout() === 'Horizontal' ? [clientX - x, width] : [clientY - y, height];
    const share = size ? offset / size : 0.5;
    const edge = EDGES[this.getDropPosition()];

    if (!edge || (share >= edge && share < 1 - edge)) {
      return 'On';
    }
    return share < edge ? 'Before' : 'After';
  }
}

export default DropInfo;
