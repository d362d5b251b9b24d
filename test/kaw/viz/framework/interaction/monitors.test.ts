import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { LogicalEvent } from '../../../../../src/kaw/viz/framework/interaction/events.ts';
import inputEventTypes from '../../../../../src/kaw/viz/framework/interaction/inputEventTypes.ts';
import { chartKey, Hand, pointer, useDevice, wheel } from '../../../../support/chartInput.ts';
import { chartWith } from './listening.ts';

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
    const { find, names } = monitored();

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
    vi.spyOn(svg, 'getBoundingClientRect').mockReturnValue(new DOMRect(10, 20, 400, 250));

    pointer('mousedown', { on: find('.v-datapoint'), x: 110, y: 70 });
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
    chart.properties({ interaction: { noninteractiveMode: false } });
    chart.destroy();
    pointer('mousemove', { on: svg, x: 4, y: 0 });

    expect(names()).toBe('hover leftarrow hover');
  });
});

describe('fingers', () => {
  function touched() {
    useDevice('touch');
    const chart = monitored();
    const at = (x: number) => ({ on: chart.find('.v-datapoint'), x, y: 0 });
    const names = () => chart.names().replaceAll(' touchchange', '');
    return { ...chart, at, names, hand: new Hand() };
  }

  it('tap, drag an element that goes meanwhile, and a cancelled touch is no click', () => {
    const { hand, at, names, events } = touched();
    const first = at(0).on;

    hand.down(at(0));
    hand.move(at(2));
    hand.up();
    hand.down(at(0));
    hand.move(at(30));
    at(0).on.remove();
    hand.up();
    hand.down(at(0));
    hand.up(0, 'touchcancel');

    expect(names()).toBe('down up click down up dragstart dragmove dragend down up');
    expect(events.find(({ name }) => name === 'click')!.data).toMatchObject({
      target: first,
    });
  });

  it('pinch in steps that can be seen, keep the page still, and tap again afterwards', () => {
    const { hand, at, names, events } = touched();
    const dataOf = (wanted: string) =>
      events.filter(({ name }) => name === wanted).map(({ data }) => data);

    expect(hand.down(at(0)).defaultPrevented).toBe(false);
    expect(hand.down(at(100), 1).defaultPrevented).toBe(true);
    hand.move(at(101), 1);
    hand.move(at(150), 1);
    hand.up(1);
    hand.up(0);
    expect(dataOf('pinchmove')).toMatchObject([{ scale: 1.5, point: { x: 75, y: 0 } }]);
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
