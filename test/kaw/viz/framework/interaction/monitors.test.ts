/*
 * These tests feed raw mouse, touch, pointer, key and wheel input to a chart and compare the
 * logical events that come out. A chart is made with one row for every known event name, each of
 * which appends to a shared list; its names, joined by spaces, are the expected text of most
 * tests. The device and the browser have to be set before the chart is made, since they affect
 * which input is understood.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { LogicalEvent } from '../../../../../src/kaw/viz/framework/interaction/events.ts';
import inputEventTypes from '../../../../../src/kaw/viz/framework/interaction/inputEventTypes.ts';
import {
  chartKey,
  click,
  drag,
  Hand,
  hover,
  pointer,
  useDevice,
  wheel,
} from '../../../../support/chartInput.ts';
import { chartWith } from './listening.ts';

/**
 * Rows for desktop and mobile names are registered together, so an event that belongs to the other
 * kind of device would also show up in the list.
 */
function monitored(interaction?: object) {
  const events: LogicalEvent[] = [];
  const rows = [...inputEventTypes.desktop, ...inputEventTypes.mobile].map((name) => ({
    id: name,
    triggerEvent: { name },
    handler: (event: LogicalEvent) => events.push(event),
  }));
  const names = () => events.map(({ name }) => name).join(' ');

  return { ...chartWith(rows, interaction), events, names };
}

/**
 * Makes the browser appear under another name until the test ends.
 */
function useBrowser(agent: string): void {
  const spy = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent);
  onTestFinished(() => spy.mockRestore());
}

describe('the mouse', () => {
  beforeEach(() => useDevice('mouse'));

  // Each step is an event, how far right it happens, and its button.
  it.each([
    ['a click that trembles', 'down 0, move 3, up 3', '.v-datapoint', 'down up click'],
    [
      'a lasso',
      'down 0, move 9, move 20, up 20',
      '.v-datapoint',
      'down up lassostart lassomove lassomove lassoend',
    ],
    ['a drag', 'down 0, move 9, up 9', '.v-legend-item', 'down up dragstart dragmove dragend'],
    ['a press that leaves', 'down 0, leave 0, up 0', '.v-m-root', 'down hover'],
    [
      'a lasso that leaves',
      'down 0, move 9, leave 9, move 5',
      '.v-m-root',
      'down up lassostart lassomove lassoend hover',
    ],
    ['a move that stands', 'move 1, move 1, move 2', '.v-datapoint', 'hover hover'],
    ['the other button', 'down 0 2, up 0 2, move 30', '.v-datapoint', 'hover'],
  ])('tells %s', (_, steps, selector, expected) => {
    // A move of 3 pixels is still a click, one of 9 starts a lasso or a drag. The "up" is then
    // told before the start, and the same move gives both the start and the first step. After a
    // leave, a release or a move counts as hover. A move to the place of the last one tells
    // nothing.
    const { find, names } = monitored();

    // The third part of a step is optional: "down 0" uses button 0, and "down 0 2" uses button 2.
    for (const [type, x, button = 0] of steps.split(', ').map((step) => step.split(' '))) {
      pointer(
        `mouse${type}`,
        { on: find(selector), x: Number(x), y: 0 },
        { button: Number(button) },
      );
    }
    expect(names()).toBe(expected);
  });

  it('gives a click the place of its press, in the pixels of a chart that CSS has halved', () => {
    const { svg, find, events } = monitored();
    // The chart is 800 pixels wide but appears 400 wide, so distances count double: x is (110 -
    // 10) * 2 = 200 and y is (70 - 20) * 2 = 100.
    vi.spyOn(svg, 'getBoundingClientRect').mockReturnValue(new DOMRect(10, 20, 400, 250));

    pointer('mousedown', { on: find('.v-datapoint'), x: 110, y: 70 });
    // The release is elsewhere and holds the meta key. The click keeps the point and the target of
    // the press, while the meta key is reported as ctrlKey.
    pointer('mouseup', { on: svg, x: 112, y: 70 }, { metaKey: true });
    wheel(svg, -1);

    expect(events[2].data).toMatchObject({
      point: { x: 110, y: 70 },
      pointToChart: { x: 200, y: 100 },
      target: find('.v-datapoint'),
      ctrlKey: true,
    });
    expect(events[3]).toMatchObject({ name: 'wheelmove', data: { wheelDelta: -120 } });
  });

  it.each([
    [{ enableClick: false, enableLasso: false }, 'hover down up down up wheelmove'],
    [
      { enableHover: false, enableDown: false, enableUp: false, enableWheelmove: false },
      'click lassostart lassomove lassoend',
    ],
  ])('leaves out what %j switches off', (flags, expected) => {
    // The same four inputs run against both sets of flags. In the first case the click and the
    // drag shrink to a "down up" each; in the second just the events left out of the first remain.
    const { svg, names } = monitored(flags);

    hover(svg);
    click(svg);
    drag(svg, { on: svg, x: 0, y: 0 });
    wheel(svg, 1);
    expect(names()).toBe(expected);
  });

  it.each([
    ['Firefox/128.0', 'plus minus plus wheelmove', -360],
    ['Chrome/128.0', 'plus wheelmove', 120],
  ])('knows the keys and the wheel of %s', (agent, expected, wheelDelta) => {
    // Has to come before the chart is made, because the meaning of key codes and of the wheel
    // depends on the browser.
    useBrowser(agent);
    const { svg, names, events } = monitored({ enableKeyboard: true });

    // Firefox understands all three codes, as plus, minus and plus. Chrome understands one of
    // them.
    for (const keyCode of [61, 173, 187]) {
      svg.parentElement!.dispatchEvent(new KeyboardEvent('keydown', { keyCode }));
    }
    wheel(svg, 1);
    // Each browser listens to one of the two wheel events, hence the single wheelmove. In Firefox
    // this one counts, and 3 steps become 3 * -120 = -360; in Chrome it is the one before, with
    // 120.
    pointer('DOMMouseScroll', svg, { detail: 3 });
    expect([names(), events.at(-1)]).toMatchObject([expected, { data: { wheelDelta } }]);
  });

  it('follows the properties of each drawing, and ends with the chart', () => {
    const { chart, svg, names } = monitored();
    const tryInput = (x: number) => {
      chartKey(svg, 'ARROW_LEFT');
      pointer('mousemove', { on: svg, x, y: 0 });
    };

    tryInput(1);
    chart.properties({ interaction: { enableKeyboard: true } });
    tryInput(2);
    chart.properties({ interaction: { noninteractiveMode: true } });
    tryInput(3);
    // Input is switched on again before the chart ends, so the silence afterwards is due to the
    // end and not to the mode.
    chart.properties({ interaction: { noninteractiveMode: false } });
    chart.destroy();
    pointer('mousemove', { on: svg, x: 4, y: 0 });

    // The first try gives a hover, the second an arrow and a hover, the third and the last
    // nothing.
    expect(names()).toBe('hover leftarrow hover');
  });
});

describe('fingers', () => {
  function touched(interaction?: object) {
    useDevice('touch');
    const chart = monitored(interaction);
    // Looks the data point up on each call. Once the first has been removed, the next call returns
    // another element.
    const at = (x: number) => ({ on: chart.find('.v-datapoint'), x, y: 0 });
    // Drops the touchchange events, which come between the others. The leading space belongs to
    // the search, so one at the very start would stay.
    const names = () => chart.names().replaceAll(' touchchange', '');
    return { ...chart, at, names, hand: new Hand() };
  }

  it('tap, drag an element that goes meanwhile, and a cancelled touch is no click', () => {
    const { hand, at, names, events } = touched();
    // Kept now, because the element is taken out of the page further down and could not be looked
    // up again.
    const first = at(0).on;

    hand.down(at(0));
    hand.move(at(2));
    hand.up();
    hand.down(at(0));
    hand.move(at(30));
    // Touch events keep going to the element that was touched first, even when it has left the
    // page, and then no longer rise to the chart. The drag must still be told to its end.
    at(0).on.remove();
    hand.up();
    hand.down(at(0));
    hand.up(0, 'touchcancel');

    expect(names()).toBe('down up click down up dragstart dragmove dragend down up');
    expect(events.find(({ name }) => name === 'click')!.data).toMatchObject({
      target: first,
    });
  });

  it('hover where the chart asks for it, and are let go when it stops listening', () => {
    const { hand, at, names, chart } = touched({ enableHover: true });
    const { on } = at(0);
    // The spies sit on the touched element itself, since listeners are added there for the time of
    // a touch. As many must be removed as were added, although the finger is never lifted.
    const [added, removed] = [
      vi.spyOn(on, 'addEventListener'),
      vi.spyOn(on, 'removeEventListener'),
    ];

    hand.down(at(0));
    chart.properties({ interaction: { noninteractiveMode: true } });
    expect(names()).toBe('hover down');
    expect(removed).toHaveBeenCalledTimes(added.mock.calls.length);
  });

  it.each([
    ['a drag', 0, 'down up dragstart dragmove dragend down up click'],
    ['a pinch', 1, 'down up pinchstart pinchmove down up click'],
  ])('tap after %s whose end a phone has not told', (_, finger, expected) => {
    useBrowser('iPhone');
    const { hand, at, names } = touched();
    // A second hand with a new finger touches the chart while the first has never reported its
    // end. The open drag is closed with dragend, the pinch without a pinchend, and the tap is then
    // understood as usual.
    const next = new Hand();

    for (let down = 0; down <= finger; down++) {
      hand.down(at(50 * down), down);
    }
    hand.move(at(100), finger);
    next.down(at(0), 7);
    next.up(7);
    expect(names()).toBe(expected);
  });

  // Each step is an event, its pointer, and how far right it happens.
  it.each([
    ['a tap', 'move 1 9, down 1 0, up 1 0, leave 1 0', 'down up click'],
    ['nothing of one that is not down', 'down 1 0, leave 2 0, cancel 2 0', 'down'],
    [
      'a pinch',
      'down 1 0, down 2 50, move 2 100, up 2 150, up 1 0',
      'down up pinchstart pinchmove pinchend',
    ],
  ])('that come as pointers tell %s', (_, steps, expected) => {
    useBrowser('Windows NT 10.0; Touch');
    const { svg, names } = touched();

    for (const [type, pointerId, x] of steps.split(', ').map((step) => step.split(' '))) {
      // A MouseEvent carries the position but has no pointerId, so that is added to the object
      // before it is sent.
      const event = new MouseEvent(`pointer${type}`, { clientX: Number(x) });
      svg.dispatchEvent(Object.assign(event, { pointerId: Number(pointerId) }));
    }
    // Moves and leaves of a pointer that is not down tell nothing. In the pinch, the distance
    // grows from 50 to 100, which gives one step, and lifting either pointer ends it just once.
    expect(names()).toBe(expected);
  });

  it('pinch in steps that can be seen, keep the page still, and tap again afterwards', () => {
    const { hand, at, names, events } = touched();
    const dataOf = (wanted: string) =>
      events.filter(({ name }) => name === wanted).map(({ data }) => data);

    expect(hand.down(at(0)).defaultPrevented).toBe(false);
    // The first finger leaves the browser its default action; the second one stops it, as two
    // fingers would otherwise zoom or move the page.
    expect(hand.down(at(100), 1).defaultPrevented).toBe(true);
    // Going from 100 to 101 is too small a step and is not reported. The move to 150 is, with a
    // scale of 150 / 100 = 1.5 and the middle between 0 and 150, which is 75.
    hand.move(at(101), 1);
    hand.move(at(150), 1);
    hand.up(1);
    hand.up(0);
    expect(dataOf('pinchmove')).toMatchObject([{ scale: 1.5, point: { x: 75, y: 0 } }]);
    // Lifting the first of two fingers is not told by itself. Both are reported together when the
    // last one goes, as a change of -2.
    expect(dataOf('touchchange')).toMatchObject([
      { totalTouchesNumber: 1, changedTouchesNumber: 1 },
      { totalTouchesNumber: 2, changedTouchesNumber: 1 },
      { totalTouchesNumber: 0, changedTouchesNumber: -2 },
    ]);

    hand.down(at(0));
    hand.up();
    expect(names()).toBe('down up pinchstart pinchmove down up click');
  });
});

it.each(['mouse', 'touch'] as const)(
  'press a legend item whose text is drawn anew meanwhile: %s',
  (device) => {
    useDevice(device);
    const pressed: unknown[] = [];
    const { find } = chartWith([
      {
        id: 'tried',
        triggerEvent: { name: 'click', targets: 'v-legend-item' },
        handler: ({ data }: LogicalEvent<'click'>) => pressed.push(data.currentTarget),
      },
    ]);
    const item = find('.v-legend-item');
    const text = { on: item.querySelector('text')!, x: 0, y: 0 };
    const hand = new Hand();

    device === 'touch' ? hand.down(text) : pointer('mousedown', text);
    // The text goes between press and release, as it does when a legend is drawn again. The mouse
    // is then released on the item, the finger still on the removed text. In both cases the click
    // must name the legend item.
    text.on.remove();
    device === 'touch' ? hand.up() : pointer('mouseup', { ...text, on: item });
    expect(pressed).toEqual([item]);
  },
);
