/*
 * Feeds tap, pan and pinch detectors with made-up touches and checks their states and what their
 * actions hear. `watch` attaches a detector to a component and returns `feed` for single steps,
 * `press` for a whole press, and the list of states heard. Times are given by hand, so no test has
 * to wait.
 */
import { expect, it, vi } from 'vitest';
import type GestureDetector from '../../../../../src/kaw/viz/classic/mvc/GestureDetector.ts';
import PanGestureDetector from '../../../../../src/kaw/viz/classic/mvc/PanGestureDetector.ts';
import PinchGestureDetector from '../../../../../src/kaw/viz/classic/mvc/PinchGestureDetector.ts';
import TapGestureDetector from '../../../../../src/kaw/viz/classic/mvc/TapGestureDetector.ts';
import TouchEvent from '../../../../../src/kaw/viz/classic/mvc/TouchEvent.ts';
import TransitionState from '../../../../../src/kaw/viz/classic/mvc/TransitionState.ts';
import UIComponent from '../../../../../src/kaw/viz/classic/mvc/UIComponent.ts';

const TYPES = {
  ...{ touchBegin: 'touchstart', touchMove: 'touchmove' },
  ...{ touchEnd: 'touchend', touchCancel: 'touchcancel' },
} as const;
type Feed = keyof typeof TYPES;

const { Possible, Changed, Ended, Cancelled } = TransitionState;

/** Feeds the detector with a finger on a line, and notes the states of which its actions hear. */
function watch(detector: GestureDetector) {
  const component = new UIComponent();
  const down = new Set<number>();
  const states: number[] = [];

  component.addGestureDetector(detector);
  detector.addGestureAction(({ state }) => states.push(state));
  const feed = (step: Feed, timeStamp: number, pageX = 0, identifier = 0) => {
    // A finger that ends or is cancelled leaves the set before the lists are built, so it is among
    // the changed touches but no longer among the current ones, as in a browser.
    down[step === 'touchEnd' || step === 'touchCancel' ? 'delete' : 'add'](identifier);
    // All fingers that are down get the place of this step, so the changed touch is the one that
    // tells where a single finger is.
    const touch = (id: number) => ({
      identifier: id,
      target: component.container,
      pageX,
      pageY: 0,
    });
    const touches = [...down].map(touch);
    detector[step](
      TouchEvent.buildFromDomTouchEvent(TYPES[step], component, {
        ...{ touches, targetTouches: touches, timeStamp },
        changedTouches: [touch(identifier)],
      }),
    );
  };
  // The finger moves one millisecond after it comes down, and lifts at the place to which it
  // moved.
  const press = (from: number, to: number, at = 0, moved = 0) => {
    feed('touchBegin', from, at);
    feed('touchMove', from + 1, at + moved);
    feed('touchEnd', to, at + moved);
  };
  return { feed, press, states };
}

// A press is its start, its end, its place and how far it moves. Presses of 100 and 170 tap, 10 is
// too short and 600 too long; a move of 10 is allowed, one of 60 is not. For a double tap, a gap
// of 150 after the first release is soon enough and 250 is late. The late press still counts as a
// first one, so the third completes the pair.
it.each<[string, [from: number, to: number, at?: number, moved?: number][], number, number]>([
  ['short presses tap', [[0, 170, 0, 10]], 1, 1],
  [
    'too short and too long ones do not',
    [
      [0, 10],
      [300, 900],
    ],
    1,
    0,
  ],
  ['one that strays does not', [[0, 100, 0, 60]], 1, 0],
  [
    'two in a row are a double tap',
    [
      [0, 100],
      [250, 350, 40],
    ],
    2,
    1,
  ],
  [
    'a late second one begins anew',
    [
      [0, 100],
      [350, 450],
      [500, 600],
    ],
    2,
    1,
  ],
  [
    'a second one elsewhere does, too',
    [
      [0, 100],
      [250, 350, 200],
    ],
    2,
    0,
  ],
])('%s', (_name, presses, taps, expected) => {
  const detector = new TapGestureDetector(1, taps);
  const { press, states } = watch(detector);

  // One detector takes all presses, so what it remembers between them is tested as well.
  for (const one of presses) {
    press(...one);
  }
  expect(states).toHaveLength(expected);
  expect(detector.globalLocOfGesture()).toBeUndefined();
});

it('fingers that do not come down at once do not tap together', () => {
  const { feed, states } = watch(new TapGestureDetector(2));

  feed('touchBegin', 0);
  // The second finger comes 5 milliseconds later, which is already too late for a tap with two.
  feed('touchBegin', 5, 50, 1);
  feed('touchEnd', 60);
  feed('touchEnd', 65, 50, 1);
  expect(states).toEqual([]);
});

it('a finger pans as soon as it moves, and draws a lasso if it has rested', () => {
  const detector = new PanGestureDetector();
  const { feed, states } = watch(detector);
  const drag = (rest: number) => {
    feed('touchBegin', 0);
    feed('touchMove', rest, 5);
    // A move of 5 is not yet a pan; at 20 it is.
    expect(detector.state).toBe(Possible);
    feed('touchMove', rest, 20);
    const kind = [detector.state, detector._isLasso, detector.cancelTouches()];
    feed('touchEnd', rest + 50, 20);
    return kind;
  };

  // The third drag is like the first, so the lasso must not outlast its gesture. Its touches are
  // the ones that are taken away from others.
  expect([drag(20), drag(400), drag(20)]).toEqual([
    [Changed, false, false],
    [Changed, true, true],
    [Changed, false, false],
  ]);
  expect(states.filter((state) => state === Ended)).toHaveLength(3);

  feed('touchBegin', 0);
  feed('touchMove', 10, 50);
  // A second finger ends a pan that is under way, and the action hears of it.
  feed('touchBegin', 20, 90, 1);
  expect([detector.state, states.at(-1)]).toEqual([Cancelled, Cancelled]);
});

it('fingers count that are there, whatever the numbers of those before them', () => {
  const detector = new PinchGestureDetector();
  const { feed } = watch(detector);

  feed('touchBegin', 0, 500, 5);
  feed('touchEnd', 100, 500, 5);
  feed('touchBegin', 200, 100, 6);
  feed('touchBegin', 200, 150, 7);
  feed('touchMove', 300, 200, 7);
  // The distance grows from 50 to 100. Finger 5 is gone and must not be taken for one of the two.
  expect(detector.scale()).toBe(2);
});

it('a detector that is switched off tells only of a gesture that has begun', () => {
  const action = vi.fn();
  const [idle, busy] = [new PanGestureDetector(), new PanGestureDetector()];
  for (const detector of [idle, busy]) {
    detector.addGestureAction(action);
  }
  busy.state = TransitionState.Began;
  // Setting the state may already have called the action, so the count starts again here.
  action.mockClear();

  idle.enable(false);
  expect([idle.state, action.mock.calls.length]).toEqual([TransitionState.Failed, 0]);
  busy.enable(false);
  expect([busy.state, action.mock.calls.length]).toEqual([Cancelled, 1]);
});
