/*
 * Turns a document's touches into an event for components. Each DOM list goes through
 * `TouchList.of`, which drops touches beside all components, so a list here may be shorter than
 * the document's, or empty.
 */
import Event from './Event.ts';
import TouchList, { type DomTouch } from './TouchList.ts';
import type UIComponent from './UIComponent.ts';

/** The touches of a document's event. */
export interface DomTouches {
  /** When it happened, which may be long before it is handled. */
  timeStamp?: number;
  touches: ArrayLike<DomTouch>;
  targetTouches: ArrayLike<DomTouch>;
  changedTouches: ArrayLike<DomTouch>;
}

/** A touch event with the touches that lie on components. */
export class TouchEvent extends Event {
  readonly touches: TouchList;
  readonly targetTouches: TouchList;
  readonly changedTouches: TouchList;
  /** In milliseconds from an unknown moment. */
  timeStamp = this.timestamp;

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
    { touches, targetTouches, changedTouches, timeStamp }: DomTouches,
    canBubble?: boolean,
  ): TouchEvent {
    const event = TouchEvent.buildFrom3TouchArray(
      type,
      target,
      touches,
      changedTouches,
      targetTouches,
      canBubble,
    );
    // Gesture detectors measure presses and rests by this time, so the document's own counts, not
    // that of a late handling. A time of 0 is kept; only a missing one leaves the event's
    // `timestamp`.
    event.timeStamp = timeStamp ?? event.timeStamp;
    return event;
  }

  static buildFrom3TouchArray(
    type: string,
    target: UIComponent,
    touches: ArrayLike<DomTouch>,
    changedTouches: ArrayLike<DomTouch>,
    targetTouches: ArrayLike<DomTouch>,
    canBubble?: boolean,
  ): TouchEvent {
    // The parameters name the changed touches before the target's, but the constructor takes them
    // the other way round; the lists are put in its order here.
    const lists = [touches, targetTouches, changedTouches].map(TouchList.of);
    return new TouchEvent(type, target, canBubble, lists[0], lists[1], lists[2]);
  }
}

export default TouchEvent;
