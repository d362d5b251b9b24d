/*
 * Sends raw mouse, touch and menu events to a box control and checks which control events come out
 * of them. Before each test a fresh page is made, and the box gets a handler per event type that
 * adds what it hears to the shared list `heard`. The table test compares that whole list in order.
 * The later tests count taps or calls, and cover input that follows closely on earlier input: late
 * menus, mouse events after a touch, and second fast presses.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { Popup } from '../../../../src/kaw/ui/core/Popup.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import type { ControlEvent } from '../../../../src/kaw/ui/events/ControlEvent.ts';
import { mouse, press, swipe, tap, touch } from '../../../support/gestures.ts';
import { Box, byId, create, show, startPage } from '../../../support/testControls.ts';

const TYPES = 'touchstart touchmove touchend touchcancel tap click swipeleft swiperight'.split(' ');
let heard: string[];
let box: any;

beforeEach(async () => {
  startPage();
  heard = [];
  box = create(Box, 'box');
  for (const type of TYPES) {
    // An entry is the type, then the number of touches if it is not zero, then '!' if the event
    // already bore the unnamed mark. One finger going down gives 'touchstart1', and its release
    // gives plain 'touchend'. The mark is read before the next line sets one, so '!' could come
    // only from somebody else.
    box[`on${type}`] = (event: ControlEvent) => {
      heard.push(`${type}${event.targetTouches?.length || ''}${event.isMarked() ? '!' : ''}`);
      // Only touchend gets the unnamed mark; the other events are marked under their own type,
      // which isMarked() without a name does not see.
      event.setMarked(type === 'touchend' ? undefined : type);
    };
  }
  await show(box, create(Box, 'other'));
});
// Two tests switch to fake timers. Left on, they would also rule the setup of the next test, where
// nobody advances the clock.
afterEach(() => vi.useRealTimers());

/**
 * Of the three moves only the one between press and release may be heard, hence a single
 * touchmove1 in the expected list.
 */
function drag(): void {
  mouse('mousemove', 'box');
  mouse('mousedown', 'box');
  mouse('mousemove', 'box', { clientX: 5 });
  mouse('mouseup', 'box');
  mouse('mousemove', 'box');
}

/**
 * Goes 40 to the right but 70 down, so the movement is mainly vertical and must not count as a
 * swipe.
 */
function scrollAslant(): void {
  touch('touchstart', 'box');
  touch('touchmove', 'box', { x: 20, y: 35 });
  touch('touchmove', 'box', { x: 40, y: 70 });
  touch('touchend', 'box');
}

function openMenuByFinger(): void {
  box.oncontextmenu = (event: ControlEvent) => event.setMarked();
  touch('touchstart', 'box');
  mouse('contextmenu', 'box');
  touch('touchend', 'box');
}

/** As by a message that comes when the press has ended the input into a field. */
function pressWhatMovesAway(): void {
  // The stubbed rectangle is all that sets this case apart from a plain release on the other
  // control, which expects no tap.
  byId('box').getBoundingClientRect = () => new DOMRect(0, 50, 100, 20);
  press('box', { releaseOn: 'other' });
}

/** Both places are less than a tap's tolerance apart. */
function slipOntoNeighbour(): void {
  // The box covers y from 0 to 20. The press at 18 is inside and the release at 22 outside, only 4
  // further, yet no tap may follow, as the box itself has not moved.
  byId('box').getBoundingClientRect = () => new DOMRect(0, 0, 100, 20);
  mouse('mousedown', 'box', { clientY: 18 });
  mouse('mouseup', 'other', { clientY: 22 });
}

it.each([
  ['a mouse press', () => press('box'), 'touchstart1 touchend tap click'],
  ['a finger, with the mouse events after it', () => tap('box'), 'touchstart1 touchend tap click'],
  ['another button', () => press('box', { button: 2 }), ''],
  ['a release elsewhere', () => press('box', { releaseOn: 'other' }), 'touchstart1 touchcancel'],
  ['a mouse that slips off', slipOntoNeighbour, 'touchstart1 touchcancel'],
  ['a press that moves it away', pressWhatMovesAway, 'touchstart1 touchcancel tap click'],
  ['a drag', drag, 'touchstart1 touchmove1 touchend'],
  ['scrolling', scrollAslant, 'touchstart1 touchmove1 touchmove1 touchend'],
  ['a finger that has rested for a menu', openMenuByFinger, 'touchstart1 touchend'],
  ['a swipe', () => swipe('box', 'left'), 'touchstart1 touchmove1 swipeleft1 touchend'],
])('tells a control of %s', (_, act, expected) => {
  act();
  expect(heard.join(' ')).toBe(expected);
});

it.each([
  ['presses nothing when its menu comes', true, 0],
  ['presses when none comes', false, 1],
])('a finger that was lifted after a rest on Windows %s', (_, hasMenu, taps) => {
  vi.useFakeTimers();
  const { os } = Device;
  // The os object is replaced by a copy and not changed in place, so putting the old reference
  // back restores it fully.
  Device.os = { ...os, windows: true };
  onTestFinished(() => void (Device.os = os));
  box.oncontextmenu = (event: ControlEvent) => event.setMarked();
  touch('touchstart', 'box');
  vi.advanceTimersByTime(700);
  touch('touchend', 'box');
  if (hasMenu) {
    mouse('contextmenu', 'box');
  }
  // Gives a tap that waits for a possible menu the time to arrive before taps are counted.
  vi.advanceTimersByTime(200);
  expect(heard.filter((type) => type === 'tap')).toHaveLength(taps);
});

// The tap helper also sends the mouse events that follow a touch, and these must add no tap of
// their own. The later press is a new one, so two taps are right and three would be wrong.
it('takes the mouse for itself again when the events of a touch are over', () => {
  tap('box');
  press('box');
  expect(heard.filter((type) => type === 'tap')).toHaveLength(2);
});

it('takes the mouse events after a tap for the tap, also when a control was slow to answer it', () => {
  vi.useFakeTimers();
  // The handler itself moves the clock on by five seconds, so the mouse events that follow the
  // touch arrive late by the clock. They must still be taken as part of the same tap.
  const taps = vi.fn(() => vi.advanceTimersByTime(5000));
  box.ontap = taps;
  tap('box');
  expect(taps).toHaveBeenCalledOnce();
});

it.each([
  ['a finger', touch, 'touchstart touchend', 100],
  ['a mouse', mouse, 'mousedown mouseup click', 200],
])('spares what has come under %s before its second fast press', (_, send, types, x) => {
  // The stub makes the page report the given control at the pressed point, and `detail` carries
  // the number of the press in a fast series.
  const pressOn = (id: string, detail: number, left = x) => {
    document.elementFromPoint = () => byId(id);
    for (const type of types.split(' ')) {
      send(type, id, { x: left, clientX: left, detail });
    }
  };
  pressOn('other', 1);
  pressOn('box', 2);
  pressOn('box', 3);
  expect(heard).not.toContain('tap');

  // The same two fast presses 50 further on both count, since the press on the other control was
  // not made there.
  pressOn('box', 1, x + 50);
  pressOn('box', 2, x + 50);
  expect(heard.filter((type) => type === 'tap')).toHaveLength(2);
});

it('gives no second fast press to a popup that the first one has closed, but one to its opener', () => {
  const save = create(Box, 'save');
  box.addDependent(save);
  const popup = new Popup(save).setExtraContent([box]);
  const close = vi.fn(() => popup.close());
  save.ontap = close;
  // a busy device has not come to hide it yet
  popup.setAnimations(
    (_root, _duration, done) => done(),
    () => {},
  );
  // Opening is finished at once, but the closing animation never reports that it is done, so the
  // popup is still closing when the second press arrives.
  popup.open();
  const pressTwice = (id: string, x: number) => {
    document.elementFromPoint = () => byId(id);
    for (const type of ['touchstart', 'touchend', 'touchstart', 'touchend']) {
      touch(type, id, { x });
    }
  };
  pressTwice('save', 100);
  expect(close).toHaveBeenCalledOnce();
  pressTwice('box', 200);
  expect(heard.filter((type) => type === 'tap')).toHaveLength(2);
  popup.destroy();
});
