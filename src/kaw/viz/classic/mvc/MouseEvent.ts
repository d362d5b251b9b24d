import type { Point } from './componentSpace.ts';
import Event from './Event.ts';
import type UIComponent from './UIComponent.ts';

/** A mouse event with its point in the page and in the components that hear of it. */
export class MouseEvent extends Event {
  relatedTarget?: UIComponent;
  readonly targetLocalXY: Point;
  /** In the space of the current target. */
  currentLocalXY: Point;
  readonly pageXY: Point;

  constructor(
    type: string,
    target: UIComponent,
    canBubble: boolean | undefined,
    localXY: Point,
    pageXY: Point,
  ) {
    super(type, target, canBubble);
    this.targetLocalXY = localXY;
    this.currentLocalXY = localXY;
    this.pageXY = pageXY;
  }
}

export default MouseEvent;
