import Event from './Event.ts';
import TouchList, { type DomTouch } from './TouchList.ts';
import type UIComponent from './UIComponent.ts';

/** The touches of a document's event. */
export interface DomTouches {
  touches: ArrayLike<DomTouch>;
  targetTouches: ArrayLike<DomTouch>;
  changedTouches: ArrayLike<DomTouch>;
}

/** A touch event with the touches that lie on components. */
export class TouchEvent extends Event {
  readonly touches: TouchList;
  readonly targetTouches: TouchList;
  readonly changedTouches: TouchList;

  constructor(
    type: string,
    target: UIComponent,
    canBubble: boolean | undefined,
    touches: TouchList,
    targetTouches: TouchList,
    changedTouches: TouchList,
  ) {
    super(type, target, canBubble);
    this.touches = touches;
    this.targetTouches = targetTouches;
    this.changedTouches = changedTouches;
  }

  static buildFromDomTouchEvent(
    type: string,
    target: UIComponent,
    { touches, targetTouches, changedTouches }: DomTouches,
    canBubble?: boolean,
  ): TouchEvent {
    return TouchEvent.buildFrom3TouchArray(
      type,
      target,
      touches,
      changedTouches,
      targetTouches,
      canBubble,
    );
  }

  static buildFrom3TouchArray(
    type: string,
    target: UIComponent,
    touches: ArrayLike<DomTouch>,
    changedTouches: ArrayLike<DomTouch>,
    targetTouches: ArrayLike<DomTouch>,
    canBubble?: boolean,
  ): TouchEvent {
    const lists = [touches, targetTouches, changedTouches].map(TouchList.of);
    return new TouchEvent(type, target, canBubble, lists[0], lists[1], lists[2]);
  }
}

export default TouchEvent;
