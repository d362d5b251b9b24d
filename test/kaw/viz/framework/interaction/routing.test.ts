/*
 * These tests check which rows of a behaviour run for an event, in what order, and for how long.
 * Most of them register rows that note their ids in a log, make a chart with them, click, and
 * compare the log. Others cover how behaviours are loaded, merged and removed, the layers drawn
 * over a chart, and what the service hands to handlers. The registry outlives a single test, so
 * whatever a test adds to it has to be taken out again.
 */
import { beforeEach, describe, expect, it, onTestFinished } from 'vitest';
import Selection from '../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import EnvManager from '../../../../../src/kaw/viz/framework/env/EnvManager.ts';
import Behavior from '../../../../../src/kaw/viz/framework/interaction/Behavior.ts';
import BehaviorManager from '../../../../../src/kaw/viz/framework/interaction/BehaviorManager.ts';
import type { LogicalEvent } from '../../../../../src/kaw/viz/framework/interaction/events.ts';
import Interaction from '../../../../../src/kaw/viz/framework/interaction/Interaction.ts';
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
        // The id is logged after the general rows have been asked for. That is why "general"
        // stands before "a+" in the expected list.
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
  // The helper draws a column chart, so a row with this type is one of its own, and a row without
  // types is a general one.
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

    // The click lands on a rectangle deep inside the plot, so targets and exclusions have to be
    // looked up among its ancestors. Excluding "v-m-plot" therefore stops a row, even though the
    // clicked element does not have that class itself.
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

    // The text lies in the legend item and in the root, both of which the row asks for. The nearer
    // one is named, although the root comes first in the list.
    click(find('.v-legend-item text'));
    expect(found).toEqual([find('.v-legend-item')]);
  });

  it('stops when a handler has ended the chart', () => {
    const { log, rows } = noting({ late: general, end: { name: 'beforeBehaviorUnloaded' } });
    // The handler reads the chart when the click comes, by which time it has been assigned.
    // Destroying the chart runs "end" and must keep "late", which the same click would have
    // reached, from running.
    const { chart, svg } = chartWith([
      { id: 'first', triggerEvent: general, handler: () => chart.destroy() },
      ...rows,
    ]);

    click(svg);
    expect(log).toEqual(['end']);
  });

  it('loads nothing more for a chart that has ended during an update', () => {
    const { log, rows } = noting({ loaded: { name: 'afterBehaviorLoaded' } });
    const { chart } = chartWith([]);
    // Fetched while the chart is alive, so that it can be called directly after the end.
    const interaction = chart.app._runtime._interaction!;
    register('ending', [{ ...rows[0], id: 'end', handler: () => chart.destroy() }]);
    // Puts the noting row into the default behaviour. It would write "loaded" if anything were
    // loaded once the chart has ended.
    BehaviorManager.get('default').addActionByDef(rows[0]);
    // The default behaviour is shared, and the row would otherwise run in later tests too.
    onTestFinished(() => void BehaviorManager.get('default').removeActionById('loaded'));

    // Loading the new behaviour runs its row at once, and that destroys the chart in the middle of
    // this update.
    chart.properties({ interaction: { behaviorType: 'ending' } });
    interaction.initialize();
    expect(log).toEqual([]);
  });

  it('skips an action that has left the behaviour meanwhile', () => {
    const { log, rows } = noting({ late: general });
    const owners: Behavior[] = [];
    const triggerEvent: TriggerEntry = {
      ...general,
      // The hook is called with the behaviour as its "this". It is the way for the test to reach
      // the behaviour that the row has joined, and the handler uses the one joined last.
      onAfterRegistered() {
        owners.push(this);
      },
    };
    // The row "late" answers to the same click, but it is removed before its turn comes, so the
    // log stays empty.
    const handler = () => owners.at(-1)!.removeActionById('late');

    click(chartWith([{ id: 'first', triggerEvent, handler }, ...rows]).svg);
    expect(log).toEqual([]);
  });

  it('follows an event that a handler aims at another element', () => {
    const { log, rows } = noting({ point: { ...general, targets: 'v-datapoint' } });
    const aim: FunctionDefinition = {
      id: 'aim',
      triggerEvent: own,
      handler(event: LogicalEvent<'click'>, service) {
        // The click was made on the svg, which no data point encloses. With the target changed to
        // the first data point, the general row for data points finds its element and runs.
        [event.data.target] = service.getNodes(service.NodeType.DATA_POINT, false);
        service.fireEvent(event, true);
      },
    };

    click(chartWith([aim, ...rows]).svg);
    expect(log).toEqual(['point']);
  });

  it.each([
    [true, ['loaded', 'alone', 'drawn', 'general', 'unloaded']],
    [false, ['loaded']],
  ])('works without a runtime; enabled: %s', (enabled, expected) => {
    const { log, rows } = noting({
      general,
      loaded: { name: 'afterBehaviorLoaded' },
      alone: { name: 'standAloneInitialized' },
      drawn: { name: 'afterChartRendered' },
      unloaded: { name: 'beforeBehaviorUnloaded' },
    });
    // The view and the data model are borrowed from a finished chart, but no runtime is passed to
    // the interaction below.
    const { app } = chartWith([]).chart;
    const box = Selection.create('div');
    const rootNode = box.append('div');
    const envManager = new EnvManager();
    const interaction = new Interaction({
      enabled,
      envManager,
      rootNode,
      chartType: 'info/column',
      chartView: app._chartView!,
      dataModelManager: app._model.manager,
      rootContainer: box.node,
      toolTipContainer: box.node,
    });

    register('alone', rows);
    // The behaviour has to be registered and chosen before initialize, which is what loads it.
    interaction.service.getProperties().set!('interaction.behaviorType', 'alone');
    interaction.initialize();
    click(rootNode.node);
    interaction.destroy();
    // When enabled, loading, the start on its own, the drawing, the click and the unloading are
    // told in that order. When disabled, loading is told and nothing else, not even the unloading.
    expect(log).toEqual(expected);
    expect(interaction.service.getEnvManager()).toBe(envManager);
  });

  it('loads a behaviour once, also without input, and unloads it for another', () => {
    const { log, rows } = noting({
      loaded: { name: 'afterBehaviorLoaded' },
      drawn: { name: 'afterChartRendered', targets: 'ignored' },
      unloaded: { name: 'beforeBehaviorUnloaded' },
    });
    // The mode switches input off, yet the events of the chart's own life still arrive.
    const { chart } = chartWith(rows, { noninteractiveMode: true });
    // Keeps the trigger of the first row, the loading, but logs another word, so the log shows
    // when the second behaviour takes over.
    register('other', [{ ...rows[0], handler: () => log.push('other') }]);

    chart.properties({ title: { text: 'Again' } });
    chart.properties({ interaction: { behaviorType: 'other' } });
    // The change of title draws again without loading again. The row "drawn" runs in spite of its
    // targets, since a drawing has no element to compare them with. The old behaviour is unloaded
    // before the new one is loaded.
    expect(log).toEqual(['loaded', 'drawn', 'drawn', 'unloaded', 'other']);
  });

  it.each([
    ['single', 'single'],
    ['range', 'EXCLUSIVE'],
    [null, 'EXCLUSIVE'],
  ])('takes the selection mode %s as %s', (mode, stored) => {
    // A known mode is kept as it is; an unknown one or null is stored as "EXCLUSIVE".
    const { service } = chartWith([], { selectability: { mode } });
    expect(service.getProperties().get('interaction.selectability.mode')).toBe(stored);
  });
});

describe('behaviours', () => {
  class Counter {
    private readonly _clicks: unknown[] = [];

    count({ data }: LogicalEvent<'click'>): void {
      // Adding to the list returns its new length, so the attribute holds the number of clicks
      // that this handler has seen.
      data.target.setAttribute('clicks', String(this._clicks.push(data)));
    }
  }

  it.each([
    ['a class', Counter],
    ['a record', { _clicks: [], count: Counter.prototype.count }],
  ])('give each chart a handler of its own from %s', (_, handler) => {
    const triggerEvent = [{ name: 'click', method: 'count' }] as const;
    const table: ClassDefinition[] = [{ id: 'count', handlerType: 'class', handler, triggerEvent }];
    // Both charts use the same table. If they shared a handler or the list in the record, the one
    // click on the second chart would be counted as the third.
    const [first, second] = [chartWith(table), chartWith(table)];

    for (const { svg } of [first, first, second]) {
      click(svg);
    }
    expect([first, second].map(({ svg }) => svg.getAttribute('clicks'))).toEqual(['2', '1']);
  });

  it.each([
    [{}, 'id must be defined.'],
    [{ id: 'a', handler: {}, triggerEvent: { name: 'click' } }, 'triggerEvent must be an array.'],
    [{ id: 'a', handler: {}, triggerEvent: [{ name: 'click' }] }, 'method must be defined.'],
  ])('refuse %j', (members, message) => {
    // The cast lets incomplete definitions past the types. Each of them has one more part than the
    // one before, so each reaches the next check.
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
    // The second row has the same id and replaces the first, which is told to go before the new
    // one is told that it has come.
    const first = new Behavior().addActionByDef(row('a', 'old')).addActionByDef(row('a', 'new'));
    const second = new Behavior().addActionByDef(row('b', 'more'));
    onTestFinished(() => void BehaviorManager.unregister('merged'));

    // The second registration adds its rows to the behaviour that is already there. The rows have
    // joined a behaviour before, so the merge logs nothing.
    BehaviorManager.register('merged', first).register('merged', second);
    expect(BehaviorManager.get('merged')).toBe(first);
    BehaviorManager.unregister('merged');

    expect(log).toEqual(['+old', '-old', '+new', '+more', '-new', '-more']);
    // With null as a fallback the caller learns that nothing is registered; without one it gets a
    // behaviour that has no actions.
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
    // Draws the same rectangle object each time. That object stands for one shape, so a change to
    // it has to change the element on the page and not add another.
    const draw = () => layer.drawLayer(layer.createLayer('range', { x: 5 }).addRect(band), clip)!;

    draw();
    band.width = 50;
    // One clip path and one rectangle are left after two drawings.
    expect(draw().querySelectorAll('clipPath, g > rect')).toHaveLength(2);
    // The layer is moved by 5 and the band starts at 10, so the left edge is 15. With the new
    // width of 50, the right edge is 65.
    expect([
      service.getBBox(service.BoxType.RANGE_SELECTION),
      layer.getBoundingClientRect(band),
    ]).toMatchObject(Array(2).fill({ left: 15, right: 65 }));

    chart.properties({ title: { text: 'Again' } });
    // In an svg, later elements are painted over earlier ones. The group must be last again after
    // the chart has drawn itself anew.
    expect(svg.lastElementChild).toBe(find('.v-m-decoration-layer-group'));
    layer.clear('range');
    expect(service.getBBox(service.BoxType.RANGE_SELECTION)).toBeNull();
  });

  it('know where the plot begins', () => {
    const { service } = chartWith([]);
    // The members e and f of a matrix are its shift in x and y. They have to agree with the corner
    // of the box of the plot.
    const { e, f } = service.getOffsetMatrix(service.OffsetType.PLOT_NODE);

    expect(e).toBeGreaterThan(0);
    expect(service.getBBox(service.BoxType.PLOT_BOUND_NODE)).toMatchObject({ x: e, y: f });
  });
});

it('the service gives outside handlers a selection, and a list where they want that', () => {
  const { service } = chartWith([]);
  const points = service.getNodes(service.NodeType.DATA_POINT, false);

  expect(points.length).toBeGreaterThan(1);
  // Without the second argument the nodes come as a selection that can be changed in one call;
  // with false they come as a plain array. Both must hold the same elements in the same order.
  expect(service.getNodes(service.NodeType.DATA_POINT)?.attr('x', 1).nodes()).toEqual(points);
});

it('the service answers null for what is no kind of node or box', () => {
  const { service } = chartWith([]);
  // A list with a shape name is neither a kind of node nor a kind of box. The answer is null and
  // not an exception, so handlers can simply test for it.
  expect([service.getNodes(['rect']), service.getBBox(['rect'])]).toEqual([null, null]);
});
