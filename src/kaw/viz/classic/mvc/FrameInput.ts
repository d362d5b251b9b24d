import pointerInUse from '../../framework/common/util/pointerInUse.ts';
import UADetector from '../../framework/common/util/UADetector.ts';
import MouseEvent from './MouseEvent.ts';
import TouchEvent, { type DomTouches } from './TouchEvent.ts';
import TransitionState, { type GestureState } from './TransitionState.ts';
import UIComponent from './UIComponent.ts';

/** What hears of all touches on its component and within. */
export interface TouchListener {
  state: GestureState;
  touchBegin(event: TouchEvent): void;
  touchMove(event: TouchEvent): void;
  touchEnd(event: TouchEvent): void;
  touchCancel(event: TouchEvent): void;
  /** Whether the touches are the gesture's alone once that has begun. */
  cancelTouches(): boolean;
}

const MOUSE = ['click', 'dblclick', 'mousedown', 'mouseup', 'mousemove'];
/** These are told for each element by itself, and matter where that is a component's. */
const CROSSINGS = ['mouseenter', 'mouseleave'];
const FEEDS: Record<string, 'touchBegin' | 'touchMove' | 'touchEnd' | 'touchCancel'> = {
  touchstart: 'touchBegin',
  pointerdown: 'touchBegin',
  touchmove: 'touchMove',
  pointermove: 'touchMove',
  touchend: 'touchEnd',
  pointerup: 'touchEnd',
  touchcancel: 'touchCancel',
  pointercancel: 'touchCancel',
};
const { Began, Changed, Recognized } = TransitionState;
const ENGAGED: readonly GestureState[] = [Began, Changed, Recognized];

/** Brings the input on an element to the components in it, and to those who watch them for gestures. */
export class FrameInput {
  /** Drops the mouse events that mobile devices make up of touches. */
  suppressesMouse = false;
  /** The touches that belong to a gesture. */
  private readonly _touchSeqTracking = new Set<number>();
  private readonly _container: HTMLElement;
  private readonly _types: readonly string[];
  private readonly _listener = (event: Event) => this._handle(event);

  constructor(container: HTMLElement) {
    const device = UADetector.isWindowsSurface() ? 'pointer' : 'touch';

    this._container = container;
    this._types = [
      ...[...MOUSE, ...CROSSINGS],
      ...Object.keys(FEEDS).filter((type) => type.startsWith(device)),
    ];
    for (const type of this._types) {
      const capture = CROSSINGS.includes(type);
      container.addEventListener(type, this._listener, { capture, passive: false });
    }
  }

  destroy(): void {
    for (const type of this._types) {
      this._container.removeEventListener(type, this._listener, CROSSINGS.includes(type));
    }
  }

  private _handle(event: Event): void {
    const component = UIComponent.of(event.target);
    const isCrossing = CROSSINGS.includes(event.type);

    if (!component || (isCrossing && event.target !== component.container)) {
      return;
    }
    if (FEEDS[event.type]) {
      this._handleTouch(component, event);
    } else if (!(this.suppressesMouse && pointerInUse.isFinger())) {
      component.fireMouseEvent(
        toMouseEvent(component, event as globalThis.MouseEvent, !isCrossing),
      );
    }
  }

  /** What belongs to a gesture does not scroll the page, and brings no mouse events after it. */
  private _handleTouch(component: UIComponent, native: Event): void {
    const event = TouchEvent.buildFromDomTouchEvent(native.type, component, touchesOf(native));
    const changed = event.changedTouches.identifiers();

    if (this._feedDetectors(component, event)) {
      for (const identifier of changed) {
        this._touchSeqTracking.add(identifier);
      }
    }
    if (native.cancelable && changed.some((identifier) => this._touchSeqTracking.has(identifier))) {
      native.preventDefault();
    }
    if (['touchEnd', 'touchCancel'].includes(FEEDS[native.type])) {
      for (const identifier of changed) {
        this._touchSeqTracking.delete(identifier);
      }
    }
  }

  /** The innermost component's detectors come first. Answers whether one of them takes the touches. */
  private _feedDetectors(target: UIComponent, event: TouchEvent): boolean {
    const detectors: TouchListener[] = [];
    for (let component: UIComponent | undefined = target; component; component = component.parent) {
      detectors.push(...component.gestureDetectors);
    }

    let isTaken = false;
    for (const detector of detectors) {
      detector[FEEDS[event.type]](event);
      isTaken ||= ENGAGED.includes(detector.state) && detector.cancelTouches();
    }
    return isTaken;
  }
}

/** A pointer stands for one touch, which is in all three lists. */
function touchesOf(event: Event): DomTouches {
  if (!event.type.startsWith('pointer')) {
    return event as unknown as DomTouches;
  }
  const { pageX, pageY, pointerId: identifier, target, timeStamp } = event as PointerEvent;
  const touches = [{ identifier, target, pageX, pageY }];
  return { touches, changedTouches: touches, targetTouches: touches, timeStamp };
}

function toMouseEvent(
  target: UIComponent,
  { type, pageX: x, pageY: y }: globalThis.MouseEvent,
  canBubble: boolean,
): MouseEvent {
  const origin = target.pagePosition();
  return new MouseEvent(type, target, canBubble, { x: x - origin.x, y: y - origin.y }, { x, y });
}

export default FrameInput;
