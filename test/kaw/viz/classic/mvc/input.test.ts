/*
 * Sends DOM events through a frame and checks which components and detectors they reach. Each test
 * starts with a chart that contains a part, and events are dispatched on the innermost container.
 * The stub detectors write what they are fed into a common list, and the tests set their state by
 * hand to play a gesture in progress.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { TouchListener } from '../../../../../src/kaw/viz/classic/mvc/FrameInput.ts';
import type TouchEvent from '../../../../../src/kaw/viz/classic/mvc/TouchEvent.ts';
import TransitionState from '../../../../../src/kaw/viz/classic/mvc/TransitionState.ts';
import UIComponent from '../../../../../src/kaw/viz/classic/mvc/UIComponent.ts';
import VizFrame from '../../../../../src/kaw/viz/classic/mvc/VizFrame.ts';
import { scalePage } from '../../../../support/chartInput.ts';

const { Possible, Began, Recognized } = TransitionState;

let frame: VizFrame;
let chart: UIComponent;
let part: UIComponent;
let fed: string[];

beforeEach(() => {
  fed = [];
  frame = new VizFrame(document.body, { width: 100, height: 100 });
  chart = new UIComponent();
  part = new UIComponent();
  chart.append(part);
  frame.place(chart);
  // Vitest runs a returned function after the test. One test has destroyed the frame itself by
  // then, so a second call must be harmless.
  return () => frame.destroy();
});

/** Notes what it is fed; it is in the state that the test says. */
function watch(component: UIComponent, name: string, cancelsTouches: boolean) {
  const note = (feed: string) => (event: TouchEvent) =>
    fed.push(`${name} ${feed} ${event.changedTouches.identifiers()}`);
  // The state can be written from outside, which lets a test decide when this gesture counts as
  // active.
  const detector = {
    state: Possible as TouchListener['state'],
    touchBegin: note('begin'),
    touchMove: note('move'),
    touchEnd: note('end'),
    touchCancel: note('cancel'),
    cancelTouches: () => cancelsTouches,
  };
  component.addGestureDetector(detector);
  return detector;
}

/** Answers whether the page may go on with the event itself. */
function touch(type: string, identifier: number): boolean {
  const target = part.container;
  const touches = [{ identifier, target, pageX: 5, pageY: 5 }];
  const event = new Event(type, { bubbles: true, cancelable: true });
  return target.dispatchEvent(
    Object.assign(event, { touches, changedTouches: touches, targetTouches: touches }),
  );
}

it('brings touches to the gestures from the inside out, which take them over', () => {
  const outer = watch(chart, 'chart', true);
  const inner = watch(part, 'part', false);

  inner.state = Began;
  // The inner gesture has begun but claims no touches, and the outer one would claim them but has
  // not begun, so the page keeps the event.
  expect(touch('touchstart', 0)).toBe(true);
  outer.state = Began;
  // Now the outer gesture is active and claims touches, so both fingers are withheld from the
  // page.
  expect([touch('touchmove', 0), touch('touchmove', 1)]).toEqual([false, false]);
  outer.state = Recognized;
  expect(touch('touchend', 0)).toBe(false);
  outer.state = Possible;
  // Finger 1 has not ended since it was taken over, so it stays withheld though no claiming
  // gesture is active. Finger 0 has ended, and its new start is free again.
  expect([touch('touchmove', 1), touch('touchstart', 0)]).toEqual([false, true]);
  expect(fed.slice(0, 4)).toEqual(['part begin 0', 'chart begin 0', 'part move 0', 'chart move 0']);
});

it('takes a pointer for a touch, where the device has those', () => {
  // The user agent is replaced before the new frame is made; the frame from the setup was made
  // without it.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Windows NT 10.0; Touch');
  const surface = new VizFrame(document.body, { width: 100, height: 100 });
  const component = new UIComponent();
  surface.place(component);
  watch(component, 'chart', true);

  const event = new Event('pointerdown', { bubbles: true });
  component.container.dispatchEvent(Object.assign(event, { pointerId: 7, pageX: 1, pageY: 1 }));
  // The id of the pointer serves as the id of the touch.
  expect(fed).toEqual(['chart begin 7']);
  surface.destroy();
});

it('brings the mouse to the component below it, until the frame ends', () => {
  const heard = vi.fn();
  const click = () =>
    part.container.dispatchEvent(
      new MouseEvent('click', { bubbles: true, clientX: 3, clientY: 4 }),
    );

  chart.on('click', heard);
  click();
  // The click starts at the part and goes up to the chart, where the listener is.
  expect(heard.mock.calls[0][0]).toMatchObject({
    type: 'click',
    target: part,
    currentTarget: chart,
  });

  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android');
  frame.suppressMouseOnMobile(true);
  click();
  frame.suppressMouseOnMobile(false);
  click();
  frame.destroy();
  click();
  // The first click is heard, and so is the one after the suppression is lifted. The suppressed
  // one and the one after the end are not.
  expect(heard).toHaveBeenCalledTimes(2);
});

it('a chart fills its holder, also while a dialog around it still grows', () => {
  frame.container.style.width = '400px';
  frame.container.style.height = '300px';
  scalePage(0.5);

  const inner = new VizFrame(frame.container);
  // With the page scaled to 0.5, a frame without a size of its own still takes the full 400 by 300
  // and not 200 by 150.
  expect(inner.size()).toEqual({ width: 400, height: 300 });
  inner.destroy();
});
