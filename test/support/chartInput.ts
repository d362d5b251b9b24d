/** What a user does to a drawn chart, as events with the places at which its elements are drawn. */
import { onTestFinished, vi } from 'vitest';
import Geometry from '../../src/kaw/ui/dom/Geometry.ts';
import globalSettings from '../../src/kaw/viz/framework/core/globalSettings.ts';
import type { Point } from '../../src/kaw/viz/framework/interaction/events.ts';
import { type KeyName, key, mouse } from './gestures.ts';

/** An element stands for its middle. */
export type Place = Element | (Point & { on: Element });

export function middleOf(element: Element): Point {
  const { x, y, width, height } = Geometry.boxOf(element);
  return { x: x + width / 2, y: y + height / 2 };
}

/** One mouse event. */
export function pointer(type: string, place: Place, init?: MouseEventInit): MouseEvent {
  const { on, x, y } = resolve(place);
  return mouse(type, on, { clientX: x, clientY: y, ...init });
}

export function hover(place: Place): void {
  pointer('mousemove', place);
}

/** Press and release, without the move that brings the pointer there. */
export function click(place: Place, init?: MouseEventInit): void {
  const fixed = resolve(place);

  pointer('mousedown', fixed, init);
  pointer('mouseup', fixed, init);
}

export function drag(from: Place, to: Place, init?: MouseEventInit): void {
  const end = resolve(to);

  pointer('mousedown', from, init);
  pointer('mousemove', end, init);
  pointer('mouseup', end, init);
}

/** Positive notches turn the wheel away from the user. */
export function wheel(place: Place, notches: number, init?: MouseEventInit): Event {
  const { on, x, y } = resolve(place);
  const where = { bubbles: true, cancelable: true, clientX: x, clientY: y, ...init };
  const event = Object.assign(new MouseEvent('mousewheel', where), { wheelDelta: notches * 120 });

  on.dispatchEvent(event);
  return event;
}

/** Keys go to the element around the chart's root. */
export function chartKey(svg: Element, name: KeyName, init?: KeyboardEventInit): KeyboardEvent {
  return key(name, svg.parentElement, init);
}

/** What the charts take that this test draws from now on. The app's stand-in is a phone by itself. */
export function useDevice(device: 'mouse' | 'touch'): void {
  const before = globalSettings.get('treatAsMobile');

  globalSettings.set('treatAsMobile', device === 'touch' ? 'on' : 'off');
  onTestFinished(() => void globalSettings.set('treatAsMobile', before));
}

/** For the rest of this test the page is shown as a CSS transform would show it: larger or smaller. */
export function scalePage(factor: number): void {
  const measure = Element.prototype.getBoundingClientRect;
  const scaled = vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (
    this: Element,
  ) {
    const { x, y, width, height } = measure.call(this);
    return new DOMRect(x * factor, y * factor, width * factor, height * factor);
  });
  onTestFinished(() => scaled.mockRestore());
}

/** Fingers by number. As on a device, the events of each go to the element on which it came down. */
export class Hand {
  private readonly _fingers = new Map<number, object & { target: Element }>();

  down(place: Place, finger = 0): Event {
    return this._send('touchstart', finger, resolve(place));
  }

  move(point: Point, finger = 0): Event {
    return this._send('touchmove', finger, { ...point, on: this._fingers.get(finger)!.target });
  }

  up(finger = 0, type: 'touchend' | 'touchcancel' = 'touchend'): Event {
    return this._send(type, finger);
  }

  private _send(type: string, identifier: number, place?: Point & { on: Element }): Event {
    const { on: target, x, y } = place ?? {};
    const touch = place
      ? { identifier, target: target!, clientX: x, clientY: y, pageX: x, pageY: y }
      : this._fingers.get(identifier)!;
    if (place) {
      this._fingers.set(identifier, touch);
    } else {
      this._fingers.delete(identifier);
    }

    const touches = [...this._fingers.values()];
    const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), {
      ...{ touches, targetTouches: touches },
      changedTouches: [touch],
    });
    // fake timers do not reach the event's own clock
    Object.defineProperty(event, 'timeStamp', { value: Date.now() });
    touch.target.dispatchEvent(event);
    return event;
  }
}

function resolve(place: Place): Point & { on: Element } {
  return 'on' in place ? place : { ...middleOf(place), on: place };
}
