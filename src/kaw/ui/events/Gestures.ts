/**
 * Makes mouse and finger the same to controls. The primary mouse button reaches them as a touch with
 * one point; a finger that is lifted where it went down reaches them as a click, and the mouse events
 * that a device sends after it are marked "delayedMouseEvent". So a press gives one tap either way.
 */
import { Element as ControlElement } from '../core/Element.ts';
import elementFocus from '../core/element/focus.ts';
import focusHandler from '../core/FocusHandler.ts';
import Device from '../Device.ts';
import Geometry from '../dom/Geometry.ts';
import stopsScrolling from '../dom/stopsScrolling.ts';
import createEvent, { type ControlEvent } from './ControlEvent.ts';
import { SidewaysFinger } from './SidewaysFinger.ts';
import secondPress from './secondPress.ts';

type Dispatch = (event: ControlEvent) => void;

interface Point {
  clientX: number;
  clientY: number;
}

interface Press extends Point {
  target: HTMLElement;
  time: number;
  byMouse: boolean;
  /** It has travelled, a second finger has joined it, or it stops a scroll: should the device click then, that counts. */
  isNoTap: boolean;
  isNoSwipe: boolean;
  dispatch: Dispatch;
}

const DELAYED = 'delayedMouseEvent';
const PRESS_EVENTS = new Set(['mousedown', 'mouseup', 'click', 'touchend']);
const MOUSE_EVENTS = new Set(['mouseover', 'mouseout', 'mousedown', 'mouseup', 'click']);

/** Distances are in pixels, times in milliseconds. */
const TAP_TOLERANCE = 10;
const SWIPE = { length: 30, time: 1000 };
const ECHO = { distance: 25, time: 800 };
/** From when on a finger rests, and how long its menu may take to come after it was lifted. */
const REST = { time: 500, wait: 100 };

let press: Press | undefined;
/**
 * Where the last finger tapped, and when the controls were done with that, until the device's own
 * click has come. A slow control holds the device's events back.
 */
let tapped: (Point & { target: Element; time: number; focused: Element | null }) | undefined;
/** The tap of a finger that has rested, until it is sure that no menu was meant. */
let lateTap: ReturnType<typeof setTimeout> | undefined;
/** The present press has lost its aim. */
let isAstray = false;
/** Events of the document that were seen; those in nested UI areas come more than once. */
const seen = new WeakSet<object>();

const Gestures = {
  /** Events of the document that gestures need, beside those that everybody can listen to. */
  events: ['touchstart', 'touchmove', 'touchend', 'touchcancel', 'mousemove'],

  /** Dispatches an event of the document, and after it the gestures that it completes. */
  handle(event: ControlEvent, dispatch: Dispatch): void {
    const { type, originalEvent = event } = event;
    if (type === 'mousemove' && !press?.byMouse) {
      return;
    }
    const isNew = !seen.has(originalEvent);
    seen.add(originalEvent);
    if (isNew && isEcho(event)) {
      event.setMarked(DELAYED);
      if (type === 'mousedown' && hasFocusedField()) {
        event.preventDefault();
      }
    }
    if (!event.isMarked(DELAYED) && goesAstray(event, isNew)) {
      event.preventDefault();
      if (type === 'touchend' || type === 'mouseup') {
        press = undefined;
        dispatch(createEvent('touchcancel', { target: event.target }));
      }
      return;
    }
    const step = isNew && !event.isMarked(DELAYED) ? steps[type] : undefined;
    const gestures = step?.(event, dispatch);
    dispatch(event);
    if (type === 'contextmenu' && event.isMarked()) {
      // the finger that rested has got its menu, and presses nothing
      press = undefined;
      clearTimeout(lateTap);
    }
    if (press && event.isDefaultPrevented()) {
      // a control follows the press itself, as a slider does
      press.isNoSwipe = true;
      return;
    }
    for (const gesture of gestures ?? []) {
      dispatch(gesture);
    }
    if (type === 'click' || (type === 'touchend' && tapped)) {
      secondPress.settle(now());
    } else if (type === 'touchend' || type === 'touchcancel') {
      secondPress.forget();
    }
    if (type === 'touchend' && tapped) {
      tapped.time = now();
    }
  },

  /** Whether a finger has just tapped, and the device has yet to send its mouse events for that. */
  awaitsMouseEvents(): boolean {
    return !!tapped && now() - tapped.time < ECHO.time;
  },
};

/** A finger may still scroll then, but nothing hears of a tap. */
function goesAstray(event: ControlEvent, isNew: boolean): boolean {
  const { type, originalEvent = event } = event;
  if (isNew && (type === 'touchstart' || type === 'mousedown')) {
    isAstray =
      (isOfLostFinger(event) && secondPress.hasLostEntry(event.target)) ||
      secondPress.isAstray(event, pointOf(event));
  } else if (type === 'touchend' && press) {
    if (!isAstray && isTap(press, event)) {
      // what was typed may search the list in which the finger is
      focusHandler.leaveByTap(event.target);
    }
    isAstray ||= secondPress.hasLostEntry();
  }
  // a key presses without a count
  const isByKey = type === 'click' && !(originalEvent as MouseEvent).detail;
  return isAstray && PRESS_EVENTS.has(type) && !isByKey && !(type === 'touchend' && press?.isNoTap);
}

/**
 * Whether a finger has been lifted from what was drawn anew below it. The document hears nothing of that, but the
 * device's mouse events come all the same, for what lies there by now.
 */
function isOfLostFinger(event: ControlEvent): boolean {
  return event.type === 'mousedown' && !!press && !press.byMouse && isTap(press, event);
}

function isTap(ended: Press, event: ControlEvent): boolean {
  return !ended.isNoTap && distance(ended, pointOf(event)) <= TAP_TOLERANCE;
}

/** What each event does to the press. Answers the gestures that follow the event. */
const steps: Record<string, (event: ControlEvent, dispatch: Dispatch) => ControlEvent[]> = {
  mousedown(event, dispatch) {
    if (!event.button) {
      addTouchPoint(event, true);
      begin(event, dispatch, true);
      document.addEventListener('mouseup', onMouseRelease, true);
    }
    return [];
  },

  mousemove(event) {
    addTouchPoint(event, true);
    return move(event);
  },

  mouseup(event) {
    addTouchPoint(event, false);
    return [];
  },

  touchstart(event, dispatch) {
    tapped = undefined;
    begin(event, dispatch, false);
    return [];
  },

  touchmove: move,

  touchend(event, dispatch) {
    const ended = press;
    press = undefined;
    if (!ended || !isTap(ended, event)) {
      return [];
    }
    tapped = {
      ...pointOf(event),
      target: event.target,
      time: now(),
      focused: document.activeElement,
    };
    const click = derive('click', event.target, event);
    if (Device.os.windows && Date.now() - ended.time >= REST.time) {
      // only there the device asks for a menu when the finger has been lifted
      lateTap = setTimeout(() => dispatch(click), REST.wait);
      return [];
    }
    return [click];
  },

  touchcancel() {
    press = undefined;
    return [];
  },
};

function isEcho(event: ControlEvent): boolean {
  if (!tapped || !MOUSE_EVENTS.has(event.type)) {
    return false;
  }
  // the tap may have put something else under the finger
  const isPlaceKnown = tapped.clientX > 0 || tapped.clientY > 0;
  const isNear = isPlaceKnown
    ? distance(tapped, pointOf(event)) <= ECHO.distance
    : event.target === tapped.target;
  const { timeStamp = now() } = event.originalEvent ?? event;
  const isSoon = timeStamp - tapped.time < ECHO.time;
  if (event.type === 'click') {
    tapped = undefined;
  }
  return isNear && isSoon;
}

/** The tap has put the focus into a field somewhere else. The device's own press would take it from there. */
function hasFocusedField(): boolean {
  const { activeElement } = document;
  const { focused, target } = tapped!;
  return (
    activeElement !== focused &&
    !!activeElement?.matches('input, textarea') &&
    !ControlElement.closestTo(activeElement)?.getDomRef()?.contains(target)
  );
}

/** On the clock by which the device dates its events. */
function now(): number {
  return new Event('now').timeStamp;
}

function begin(event: ControlEvent, dispatch: Dispatch, byMouse: boolean): void {
  const isSeveral = (event.touches?.length ?? 1) > 1;
  press = {
    ...pointOf(event),
    target: event.target,
    time: Date.now(),
    byMouse,
    isNoTap: isSeveral || stopsScrolling(event.originalEvent),
    isNoSwipe: isSeveral,
    dispatch,
  };
}

function move(event: ControlEvent): ControlEvent[] {
  if (!press) {
    return [];
  }
  const point = pointOf(event);
  const sideways = point.clientX - press.clientX;
  press.isNoTap ||= distance(press, point) > TAP_TOLERANCE;
  press.isNoSwipe ||=
    SidewaysFinger.isScrolling(press, point) || Date.now() - press.time > SWIPE.time;
  if (press.isNoSwipe || Math.abs(sideways) <= SWIPE.length) {
    return [];
  }
  press.isNoSwipe = true;
  const { target } = press;
  return ['swipe', sideways < 0 ? 'swipeleft' : 'swiperight'].map((type) =>
    derive(type, target, event),
  );
}

/** A control that the mouse has left before the release gets no end, so it is told to give up. */
function onMouseRelease(event: MouseEvent): void {
  if (event.button) {
    return;
  }
  document.removeEventListener('mouseup', onMouseRelease, true);
  const ended = press;
  press = undefined;
  isAstray ||= secondPress.hasLostEntry();
  const pressed = ended && ControlElement.closestTo(ended.target)?.getDomRef();
  if (!pressed || pressed.contains(event.target as Node)) {
    return;
  }
  ended.dispatch(createEvent('touchcancel', { target: ended.target }));
  const isTap = !isAstray && !ended.isNoTap && distance(ended, event) <= TAP_TOLERANCE;
  if (isTap && hasMovedAway(pressed, ended) && elementFocus.isWithinReach(pressed)) {
    // the browser's click would be for whatever both places lie in; this one follows links, too
    isAstray = true;
    const { clientX, clientY, ctrlKey, metaKey, shiftKey } = event;
    const init = { clientX, clientY, ctrlKey, metaKey, shiftKey, bubbles: true, cancelable: true };
    ended.target.dispatchEvent(new MouseEvent('click', init));
  }
}

/**
 * Whether it has left the place where the press began: that has ended the input into a field, and what came
 * of it, such as a message, has moved the page. A mouse that has slipped off it is another matter.
 */
function hasMovedAway(pressed: Element, { clientX, clientY }: Point): boolean {
  const { x, y, width, height } = Geometry.boxOf(pressed);
  const isInside = clientX >= x && clientX <= x + width && clientY >= y && clientY <= y + height;
  return width > 0 && !isInside;
}

function addTouchPoint(event: ControlEvent, isDown: boolean): void {
  const { target, pageX = 0, pageY = 0 } = event;
  const changedTouches = [{ identifier: 0, target, pageX, pageY, ...pointOf(event) }];
  const touches = isDown ? changedTouches : [];
  Object.assign(event, { touches, targetTouches: touches, changedTouches });
}

/** A gesture has the default of the event that completes it, but marks of its own. */
function derive(type: string, target: HTMLElement, cause: ControlEvent): ControlEvent {
  const { originalEvent, shiftKey, altKey, ctrlKey, metaKey } = cause;
  const marks = new Map<string, unknown>();
  return Object.assign(createEvent(type), pointOf(cause), {
    target,
    originalEvent,
    shiftKey,
    altKey,
    ctrlKey,
    metaKey,
    button: 0,
    setMark: (name: string, value: unknown) => void marks.set(name, value),
    getMark: (name: string) => marks.get(name),
  });
}

function pointOf(event: ControlEvent): Point {
  const { clientX = 0, clientY = 0 } = event.changedTouches?.[0] ?? event.touches?.[0] ?? event;
  return { clientX, clientY };
}

function distance(from: Point, to: Point): number {
  return Math.hypot(to.clientX - from.clientX, to.clientY - from.clientY);
}

export default Gestures;
