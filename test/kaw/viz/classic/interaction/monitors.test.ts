/*
 * Checks how raw pointer and touch events become the named inputs that behaviours of a chart hear.
 * createInput builds a bare frame with one mark and registers a behaviour that listens to each
 * name in NAMES and notes it with its x. The tests then send steps and compare the whole list, so
 * an unexpected input is caught as well as an absent one. take() empties that list, and the fake
 * clock decides whether a finger has rested long enough for a lasso. The last test registers
 * triggers of its own to see which element they find.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import BehaviorManager from '../../../../../src/kaw/viz/classic/behaviors/BehaviorManager.ts';
import type {
  InputEvent,
  InputName,
  Trigger,
} from '../../../../../src/kaw/viz/classic/behaviors/contract.ts';
import EventManager from '../../../../../src/kaw/viz/classic/modules/event/Manager.ts';
import UIComponent from '../../../../../src/kaw/viz/classic/mvc/UIComponent.ts';
import VizFrame from '../../../../../src/kaw/viz/classic/mvc/VizFrame.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { Hand, type Place, pointer, useDevice } from '../../../../support/chartInput.ts';

/**
 * An input whose name is not listed here gets no trigger and would go unnoticed in the
 * comparisons.
 */
const NAMES: InputName[] = [
  ...(['click', 'contextmenu', 'mousedown', 'mouseup', 'mouseleave'] as const),
  ...(['lassostart', 'lassomove', 'lassoend', 'panstart', 'panmove', 'panend'] as const),
  ...(['pinchstart', 'pinchmove', 'pinchend', 'hover'] as const),
];

/**
 * Kept outside the tests so that the cleanup can end it. Each test therefore has to call
 * createInput, or the cleanup meets no frame or an old one.
 */
let frame: VizFrame;

beforeEach(() => {
  vi.useFakeTimers();
  return () => {
    frame.destroy();
    vi.useRealTimers();
  };
});

/** A chart with one mark, and what its behaviours are told from now on: "name x target". */
function createInput(device: 'mouse' | 'touch', properties = {}) {
  useDevice(device);
  frame = new VizFrame(document.body, { width: 100, height: 100 });
  const component = new UIComponent();
  frame.place(component);
  const root = NodeSelection.of(component.container).append('svg', { class: 'v-m-root' });
  // What comes back is the title inside the rect, so a trigger for the rect has to be found by
  // going up from the element under the pointer.
  const mark = root.append('g').append('rect', { class: 'v-datapoint' }).append('title');
  const manager = new BehaviorManager();
  const told: string[] = [];

  manager.setProperties(properties);
  manager.initialize(root, EventManager().UIComponent(component));
  // One trigger for each name, with the name itself as its identifier, so each input arrives at
  // the same logic.
  manager.registerNewBehavior({
    name: 'all',
    rootNode: root,
    triggers: Object.fromEntries(NAMES.map((event) => [event, { event, target: '.', key: '' }])),
    // An input without a point is noted with a dash instead of its x.
    logic: ({ name, data }: InputEvent) => told.push(`${name} ${data.point?.x ?? '-'}`),
  });
  // The places differ in x alone, which is enough to tell the steps apart in the notes.
  const at = (x: number): Place => ({ on: root.node()!, x, y: 5 });
  return { root, mark, manager, at, take: () => told.splice(0) };
}

describe('the mouse', () => {
  it('clicks, draws or moves', () => {
    const { at, take } = createInput('mouse');
    const send = (...steps: [string, number, MouseEventInit?][]) => {
      for (const [type, x, init] of steps) {
        pointer(type, at(x), init);
      }
      return take();
    };

    // A move to the very place of the press begins no lasso, so this is still a click. No hover is
    // told while the button is down.
    expect(send(['mousemove', 1], ['mousedown', 2], ['mousemove', 2], ['mouseup', 2])).toEqual([
      ...['hover 1', 'mousedown 2', 'mouseup 2', 'click 2'],
    ]);
    // The lasso starts at 2, where the button went down, although it is noticed only with the move
    // to 3. The release is told before the end of the lasso, and no click follows.
    expect(send(['mousedown', 2], ['mousemove', 3], ['mouseup', 4], ['mousemove', 5])).toEqual([
      ...['mousedown 2', 'lassostart 2', 'lassomove 3', 'mouseup 4', 'lassoend 4', 'hover 5'],
    ]);
    // The right button gives neither mousedown nor click, just its release.
    expect(send(['mousedown', 2, { button: 2 }], ['mouseup', 2, { button: 2 }])).toEqual([
      'mouseup 2',
    ]);
    // the release never came
    expect(send(['mousedown', 2], ['mousemove', 3], ['mousedown', 4], ['mouseup', 4])).toEqual([
      ...['mousedown 2', 'lassostart 2', 'lassomove 3', 'lassoend 4'],
      ...['mousedown 4', 'mouseup 4', 'click 4'],
    ]);
    // the button is lifted outside
    expect(send(['mousedown', 2], ['mousemove', 3], ['mouseleave', 9], ['mouseup', 2])).toEqual([
      ...['mousedown 2', 'lassostart 2', 'lassomove 3', 'lassoend 9', 'mouseleave 9', 'mouseup 2'],
    ]);
  });

  it('is heard as far as the properties allow, until the chart ends', () => {
    const { at, take, manager } = createInput('mouse', { enableHover: false });

    pointer('mousemove', at(1));
    pointer('mousedown', at(1));
    // The chart ends between press and release, so the release goes unheard. The hover before it
    // is absent because of the property.
    manager.destroy();
    pointer('mouseup', at(1));
    expect(take()).toEqual(['mousedown 1']);
  });
});

describe('fingers', () => {
  function createHand(properties?: object) {
    const input = createInput('touch', properties);
    const hand = new Hand();
    return {
      ...input,
      hand,
      /** Answers which of the steps the page does not get. */
      drag(rest: number, ...places: number[]) {
        // The first place is pressed and the others are moved to, after the rest. The answers have
        // the same order, beginning with the press.
        const [first, ...others] = places;
        const events = [hand.down(input.at(first))];
        vi.advanceTimersByTime(rest);
        events.push(...others.map((x) => hand.move({ x, y: 5 })));
        return events.map(({ defaultPrevented }) => defaultPrevented);
      },
    };
  }

  it('tap, although they tremble', () => {
    const { hand, at, take } = createHand();

    hand.down(at(5));
    vi.advanceTimersByTime(80);
    // Two units sideways and one down still count as a tap. The release and the click are told at
    // 7, where the finger was lifted, not where it came down.
    hand.move({ x: 7, y: 6 });
    const end = hand.up();
    expect(take()).toEqual(['hover 5', 'mousedown 5', 'mouseup 7', 'click 7']);
    expect(end.defaultPrevented).toBe(false);
  });

  it('leave the page what is no gesture on the chart', () => {
    const { hand, drag, take } = createHand();

    // Without a rest the moves belong to the page, so none is prevented, even though the chart
    // hears of a pan.
    expect(drag(0, 5, 30, 50)).toEqual([false, false, false]);
    vi.advanceTimersByTime(80);
    hand.up();
    // slice(2) drops the two inputs of the press itself. The move to 30 brings panstart with the
    // place of the press; the move to 50 is the first panmove.
    expect(take().slice(2)).toEqual(['panstart 5', 'panmove 50', 'panend 50']);
    // After 400 ms the same finger draws a lasso, and its moves are kept from the page so that it
    // does not scroll meanwhile.
    expect(drag(400, 5, 40, 60)).toEqual([false, true, true]);
    hand.up();
    expect(take().slice(2)).toEqual(['lassostart 5', 'lassomove 60', 'lassoend 60']);
  });

  it('move what is zoomed, in place of the page', () => {
    const { drag } = createHand({ enablePan: true });
    // With enablePan the press itself is already kept from the page, unlike the same steps without
    // it. The move that begins the pan is the one exception.
    expect(drag(0, 5, 40, 60)).toEqual([true, false, true]);
  });

  it('end a drag when a second one joins in, and pinch', () => {
    const { hand, at, drag, take } = createHand();

    drag(400, 5, 40);
    // The lasso has to end before the second finger's own inputs are told, so that drag and pinch
    // do not overlap. A single lassoend is expected.
    hand.down(at(60), 1);
    hand.move({ x: 80, y: 5 }, 1);
    hand.up();
    hand.move({ x: 90, y: 5 }, 1);
    hand.up(1);
    expect(
      take()
        .slice(2)
        .map((event) => event.split(' ')[0]),
    ).toEqual([
      ...['lassostart', 'lassoend', 'hover', 'mousedown', 'pinchstart', 'pinchmove', 'pinchend'],
    ]);
  });

  it('are not missed when a drawing takes away what they have pressed', () => {
    const { root, mark, manager, hand, at, take } = createHand();

    hand.down({ on: mark.node()!, x: 5, y: 5 });
    vi.advanceTimersByTime(400);
    hand.move({ x: 40, y: 5 });
    hand.move({ x: 60, y: 5 });
    // A touch keeps sending its events to the element it began on, and from a removed one they no
    // longer rise to the root. The manager has to hear the release nevertheless.
    mark.remove();
    manager.initialize(root, EventManager());
    hand.up();
    // The lasso ends at 60, the last place to which the finger moved.
    expect(take().at(-1)).toBe('lassoend 60');

    // A complete tap afterwards shows that nothing of the broken gesture is left over.
    hand.down(at(70));
    vi.advanceTimersByTime(80);
    hand.up();
    expect(take()).toEqual(['hover 70', 'mousedown 70', 'mouseup 70', 'click 70']);
  });

  it('do nothing to the chart on what lies over it, such as its tooltip', () => {
    const { root, hand, drag, take } = createHand();
    // The element lies beside the root in the same parent, as something drawn over the chart
    // would.
    const on = root.node()!.parentElement!.appendChild(document.createElement('div'));
    const press = (time: number) => {
      hand.down({ on, x: 5, y: 5 });
      vi.advanceTimersByTime(time);
    };
    // A tap on the chart itself comes first, and its notes are thrown away, so the presses that
    // follow meet a manager that has already handled a finger.
    drag(80, 5);
    hand.up();
    take();

    // Each question for the element under the finger is now answered with the one that lies over
    // the chart.
    Object.assign(document, { elementFromPoint: () => on });
    press(80);
    hand.up();
    press(400);
    hand.move({ x: 60, y: 5 });
    hand.up();
    expect(take()).toEqual([]);
    // Deleting the document's own property gives back whatever was there before, so later tests do
    // not meet this answer.
    Reflect.deleteProperty(document, 'elementFromPoint');
  });

  it('end a lasso once when they leave the chart', () => {
    const { drag, take } = createHand();
    const find = vi.fn(() => document.body);
    Object.assign(document, { elementFromPoint: find });

    drag(400, 5, 40, 200, 300);
    // The lasso ends at 200, the first place found to be outside. The move to 300 lies outside as
    // well and must not end it again.
    expect(take().slice(2)).toEqual(['lassostart 5', 'lassoend 200']);
    Reflect.deleteProperty(document, 'elementFromPoint');
  });
});

it('finds the element that a trigger means, or that there is none', () => {
  const { root, mark, manager } = createInput('mouse');
  const found: (string | null)[] = [];
  // All triggers listen to the same input below the same g; the key carries the name of the
  // behaviour into the notes.
  const listen = (name: string, trigger: Omit<Trigger, 'event' | 'key'>) =>
    manager.registerNewBehavior({
      name,
      triggers: { one: { event: 'hover', key: name, ...trigger } },
      rootNode: root.select('g'),
      logic: ({ data }, { key }) => found.push(`${key} ${data.currentTarget.nodeName}`),
    });

  // Part of the class name is enough, and upper or lower case does not matter: this finds the rect
  // of class v-datapoint.
  listen('mark', { target: 'v-DATA' });
  listen('off', { target: 'v-datapoint', matchMode: 'negative' });
  listen('beyond', { target: 'v-m-root' });
  listen('nothing', {});
  pointer('mousemove', { on: mark.node()!, x: 1, y: 1 });
  pointer('mousemove', { on: root.node()!, x: 2, y: 1 });
  manager.removeBehavior('off');
  pointer('mousemove', { on: root.node()!, x: 3, y: 1 });
  // The first move, on the mark, reaches the rect alone; the search does not climb past the g to
  // the svg. The second, on the svg, fits both "off" and "beyond", and the third just "beyond", as
  // "off" has been removed. A trigger without a target finds nothing.
  expect(found).toEqual(['mark rect', 'off svg', 'beyond svg', 'beyond svg']);
});
