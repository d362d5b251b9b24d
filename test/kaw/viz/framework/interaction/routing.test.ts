import { beforeEach, describe, expect, it, onTestFinished } from 'vitest';
import Behavior from '../../../../../src/kaw/viz/framework/interaction/Behavior.ts';
import BehaviorManager from '../../../../../src/kaw/viz/framework/interaction/BehaviorManager.ts';
import classDefinition from '../../../../../src/kaw/viz/framework/interaction/classDefinition.ts';
import type { LogicalEvent } from '../../../../../src/kaw/viz/framework/interaction/events.ts';
import type {
  ClassDefinition,
  FunctionDefinition,
  TriggerEntry,
} from '../../../../../src/kaw/viz/framework/interaction/types.ts';
import { click, useDevice } from '../../../../support/chartInput.ts';
import { chartWith, register } from './listening.ts';

/** Rows that note their ids when they run. One whose id ends in "+" asks for the general rows. */
function noting(triggers: Record<string, TriggerEntry>) {
  const log: string[] = [];
  const rows = Object.entries(triggers).map(
    ([id, triggerEvent]): FunctionDefinition => ({
      id,
      triggerEvent,
      handler(event, service) {
        if (id.endsWith('+')) {
          service.fireEvent(event, true);
        }
        log.push(id);
      },
    }),
  );
  return { log, rows };
}

beforeEach(() => useDevice('mouse'));

describe('routing', () => {
  const general: TriggerEntry = { name: 'click' };
  const own: TriggerEntry = { name: 'click', supportedChartTypes: 'info/column' };

  it.each<[string, Record<string, TriggerEntry>, string[]]>([
    ['own rows in place of general ones', { general, own }, ['own']],
    [
      'general rows once, however often they are asked for',
      { general, 'a+': own, 'b+': own },
      ['general', 'a+', 'b+'],
    ],
    [
      'general rows when no own one takes the input',
      { general, own: { ...own, targets: 'v-title' } },
      ['general'],
    ],
    [
      'no rows of other types',
      { general, pie: { ...own, supportedChartTypes: ['info/pie'] } },
      ['general'],
    ],
    [
      'no row that excludes what is above the target',
      { a: { ...general, excludeTargets: 'v-m-plot' } },
      [],
    ],
  ])('runs %s', (_, triggers, expected) => {
    const { log, rows } = noting(triggers);

    click(chartWith(rows).find('.v-datapoint rect'));
    expect(log).toEqual(expected);
  });

  it('names the innermost element that a row has asked for', () => {
    const found: unknown[] = [];
    const { find } = chartWith([
      {
        id: 'legend',
        triggerEvent: { name: 'click', targets: ['v-m-root', 'v-legend-item'] },
        handler: ({ data }: LogicalEvent<'click'>) => found.push(data.currentTarget),
      },
    ]);

    click(find('.v-legend-item text'));
    expect(found).toEqual([find('.v-legend-item')]);
  });

  it('stops when a handler has ended the chart', () => {
    const { log, rows } = noting({ late: general, end: { name: 'beforeBehaviorUnloaded' } });
    const { chart, svg } = chartWith([
      { id: 'first', triggerEvent: general, handler: () => chart.destroy() },
      ...rows,
    ]);

    click(svg);
    expect(log).toEqual(['end']);
  });

  it('loads a behaviour once, also without input, and unloads it for another', () => {
    const { log, rows } = noting({
      loaded: { name: 'afterBehaviorLoaded' },
      drawn: { name: 'afterChartRendered', targets: 'ignored' },
      unloaded: { name: 'beforeBehaviorUnloaded' },
    });
    const { chart } = chartWith(rows, { noninteractiveMode: true });
    register('other', [{ ...rows[0], handler: () => log.push('other') }]);

    chart.properties({ title: { text: 'Again' } });
    chart.properties({ interaction: { behaviorType: 'other' } });
    expect(log).toEqual(['loaded', 'drawn', 'drawn', 'unloaded', 'other']);
  });

  it.each([
    ['single', 'single'],
    ['range', 'EXCLUSIVE'],
    [null, 'EXCLUSIVE'],
  ])('takes the selection mode %s as %s', (mode, stored) => {
    const { service } = chartWith([], { selectability: { mode } });
    expect(service.getProperties().get('interaction.selectability.mode')).toBe(stored);
  });
});

describe('behaviours', () => {
  it('give each chart a handler of its own', () => {
    const counts: number[] = [];
    class Counter {
      private _count = 0;
      count(): void {
        counts.push(++this._count);
      }
    }
    const table = [
      classDefinition({
        id: 'count',
        handler: Counter,
        triggerEvent: [{ name: 'click', method: 'count' }],
      }),
    ];
    const [first, second] = [chartWith(table), chartWith(table)];

    for (const { svg } of [first, first, second]) {
      click(svg);
    }
    expect(counts).toEqual([1, 2, 1]);
  });

  it.each([
    [{}, 'id must be defined.'],
    [{ id: 'a', handler: {}, triggerEvent: { name: 'click' } }, 'triggerEvent must be an array.'],
    [{ id: 'a', handler: {}, triggerEvent: [{ name: 'click' }] }, 'method must be defined.'],
  ])('refuse %j', (members, message) => {
    const definition = { handlerType: 'class', ...members } as ClassDefinition;
    expect(() => new Behavior().addActionByDef(definition)).toThrow(message);
  });

  it('tell their actions when they come and go, but not when the registry merges them', () => {
    const log: string[] = [];
    const row = (id: string, name: string): FunctionDefinition => ({
      id,
      triggerEvent: { name: 'click', onAfterRegistered: () => log.push(`+${name}`) },
      destroy: () => log.push(`-${name}`),
    });
    const first = new Behavior().addActionByDef(row('a', 'old')).addActionByDef(row('a', 'new'));
    const second = new Behavior().addActionByDef(row('b', 'more'));
    onTestFinished(() => void BehaviorManager.unregister('merged'));

    BehaviorManager.register('merged', first).register('merged', second);
    expect(BehaviorManager.get('merged')).toBe(first);
    BehaviorManager.unregister('merged');

    expect(log).toEqual(['+old', '-old', '+new', '+more', '-new', '-more']);
    expect(BehaviorManager.get('merged', null)).toBeNull();
    expect(BehaviorManager.get('merged').getAllActions().size).toBe(0);
  });
});

describe('layers', () => {
  it('change the element of a shape that is drawn again, and stay on top of a new drawing', () => {
    const { chart, svg, service, find } = chartWith([]);
    expect(find('.v-m-action-layer-group')).toBeNull();

    const layer = service._getDecorationLayer();
    const band = { x: 10, y: 0, width: 20, height: 30 };
    const clip = { x: 0, y: 0, width: 100, height: 100 };
    const draw = () => layer.drawLayer(layer.createLayer('range', { x: 5 }).addRect(band), clip)!;

    draw();
    band.width = 50;
    expect(draw().querySelectorAll('clipPath, g > rect')).toHaveLength(2);
    expect(service.getBBox(service.BoxType.RANGE_SELECTION)).toMatchObject({ left: 15, right: 65 });

    chart.properties({ title: { text: 'Again' } });
    expect(svg.lastElementChild).toBe(find('.v-m-decoration-layer-group'));
    layer.clear('range');
    expect(service.getBBox(service.BoxType.RANGE_SELECTION)).toBeNull();
  });

  it('know where the plot begins', () => {
    const { service } = chartWith([]);
    const { e, f } = service.getOffsetMatrix(service.OffsetType.PLOT_NODE);

    expect(e).toBeGreaterThan(0);
    expect(service.getBBox(service.BoxType.PLOT_BOUND_NODE)).toMatchObject({ x: e, y: f });
  });
});
