/*
 * Runs whole classic charts against simulated mouse and finger input and checks what ends up
 * selected, which events an application hears, what the tooltip says and how a zoomed plot moves.
 * Most tests go through createChart, which draws a column chart over a small crosstable, notes
 * events in one list and returns small readers for marks, selection and tooltip. The clock is
 * faked, so delayed events and drawings come when a test runs the timers. Marks are looked up anew
 * at each use, because a drawing may replace them, and the device is set before a chart is
 * created.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import classicInteraction from '../../../../../src/kaw/viz/classic/api/interaction.ts';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import {
  click,
  drag,
  Hand,
  hover,
  middleOf,
  pointer,
  scalePage,
  useDevice,
} from '../../../../support/chartInput.ts';
import { type ClassicRequest, createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

const countries = ['China', 'France', 'Germany'];
/**
 * With the animations off, the checks do not meet marks that are still on their way to their final
 * place.
 */
const still = {
  plotArea: { animation: { dataLoading: false, dataUpdating: false, resizing: false } },
};
/**
 * One row for each year, one column for each country. The bars of the plain column chart come
 * country by country, so bars()[0] to bars()[5] hold 25, 58, 136, 128, 23 and 43; the indexes in
 * the tests rely on that order.
 */
const profits = [
  [25, 136, 23],
  [58, 128, 43],
];

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs a function that beforeEach returns as the cleanup of the test, so the real clock
  // comes back after a failure too.
  return () => vi.useRealTimers();
});

const tableOf = (values: number[][]) =>
  crosstable([{ Country: countries }, { Year: ['2001', '2002'] }], [{ Profit: values }]);

/** A chart with six columns that has been drawn. A click selects nothing but its target. */
function createChart(selectability: object | null = {}, request: Partial<ClassicRequest> = {}) {
  const dataset = tableOf(profits);
  // The options are taken out of the request because they are merged below. Left among the others,
  // they would replace the merged ones, and with them the settings for animation and selection.
  const { options, ...others } = request;
  // A selectability of null passes through the && as null, while an object is laid over the
  // exclusive mode. The interaction options of the request come last, so a selectability among
  // them would win over both.
  const { chart, svg, holder } = createClassicChart({
    ...{ type: 'column', dataset },
    options: {
      ...still,
      ...options,
      interaction: {
        selectability: selectability && { mode: 'exclusive', ...selectability },
        ...options?.interaction,
      },
    },
    ...others,
  });
  const heard: string[] = [];
  // Notes an event as its name and a detail. A list of values turns into text with commas, as in
  // "selectData 136,128", and trim removes the blank that an empty detail leaves behind.
  const listen = (name: string, note: (event: any) => unknown) =>
    chart.controller!.rootUIComponent!.attachEvent(name, (event: any) =>
      heard.push(`${name} ${note(event)}`.trim()),
    );
  const values = ({ data }: any) =>
    data.flatMap((point: any) => point.data.map(({ val }: any) => val));
  const find = (selector: string) => [...svg.querySelectorAll(selector)];

  // The first drawing is finished before anything listens, so the notes hold what the test itself
  // causes.
  vi.runAllTimers();
  listen('selectData', values);
  listen('deselectData', values);
  listen('contextualData', (event) => `${event.type} ${values(event)}`);
  listen('lassoStart', () => '');
  listen('lassoEnd', () => '');
  return {
    ...{ chart, svg, listen },
    bars: () => find('.v-datapoint'),
    labels: () => find('.v-axis-item'),
    items: () => find('.v-legend-item').filter((item) => item.matches('g')),
    // A place in the plot that no bar covers; the tests use it to click or point beside
    // everything.
    ground: () => ({ on: find('.v-m-plot .v-bound')[0], x: 65, y: 35 }),
    /** The values of the selected points, and those of the marks that look so. */
    selected() {
      // Compares what the marks show with what the chart answers, so each call of selected() also
      // checks that the two agree. Both lists are sorted, as their orders may differ; the caller
      // gets the order of the chart, in which newly selected points stand first.
      const marks = find('.v-datapoint-selected').map((mark: any) => mark.__data__.val);
      const told = chart.getSelectedObjects().map(({ data }: any) => data.Profit);
      expect(marks.toSorted()).toEqual(told.toSorted());
      return told;
    },
    heard() {
      // Events can still wait on a timer, so the clock runs before the notes are read.
      vi.runAllTimers();
      // Empties the list while answering it: the next call tells what has happened since this one.
      return heard.splice(0);
    },
    // The cells of the rows come first and the line with the number of selected values last. So
    // at(-1) is the value of the point, or that line where it is shown.
    tooltip: () =>
      [...holder.querySelectorAll('.v-m-tooltip td, .v-footer-label')].map(
        (cell) => cell.textContent,
      ),
  };
}

describe('with a mouse', () => {
  beforeEach(() => useDevice('mouse'));

  it('a click selects, and a click beside everything ends that', () => {
    const { bars, ground, selected, heard, tooltip } = createChart();

    click(bars()[1]);
    expect([selected(), heard()]).toEqual([[58], ['selectData 58']]);
    // In exclusive mode a plain click replaces the selection. The new point is told before the old
    // one is given up.
    click(bars()[2]);
    expect([selected(), heard()]).toEqual([[136], ['selectData 136', 'deselectData 58']]);
    // The control key adds the point instead, in front of the one already there: 23, then 136.
    click(bars()[4], { ctrlKey: true });
    expect(selected()).toEqual([23, 136]);
    // Bars 2 and 4 are the selected ones and stay opaque; the others fade. Without a selection all
    // are opaque again, as the end of the test checks.
    expect(bars().map((bar) => bar.getAttribute('fill-opacity'))).toEqual([
      ...['0.4', '0.4', '1', '0.4', '1', '0.4'],
    ]);
    expect(tooltip()).toEqual([
      ...['Country:', 'Germany', 'Year:', '2001', 'Profit:', '23', '2 values selected'],
    ]);
    click(ground());
    expect([selected(), tooltip()]).toEqual([[], []]);
    expect(bars().every((bar) => bar.getAttribute('fill-opacity') === '1')).toBe(true);
  });

  it('the point under the pointer is told of, until the pointer leaves it', () => {
    const { bars, ground, tooltip, listen, heard, svg } = createChart();
    const look = () => [bars()[2].getAttribute('stroke-width'), tooltip().at(-1)];
    // Picks the value of the first entry out of the event, so that the note reads "showTooltip
    // 136".
    listen('showTooltip', ({ data }) => data.body[0].val[0].value);
    listen('hideTooltip', () => '');

    hover(bars()[2]);
    expect(look()).toEqual(['2', '136']);
    hover(ground());
    expect([bars()[2].getAttribute('stroke'), tooltip()]).toEqual(['none', []]);
    hover(bars()[2]);
    // Leaving the whole chart is a way out of its own: no other element of the chart gets the
    // pointer, yet the tooltip has to go.
    pointer('mouseleave', svg);
    expect(tooltip()).toEqual([]);
    expect(heard()).toEqual([
      ...['showTooltip 136', 'hideTooltip', 'showTooltip 136', 'hideTooltip'],
    ]);
  });

  it('the tooltip of a percentage chart writes a share as one, whatever the format of the values', () => {
    const { bars, tooltip } = createChart(
      {},
      { type: '100_stacked_column', options: { tooltip: { formatString: [['0.00']] } } },
    );

    hover(bars()[0]);
    vi.runAllTimers();
    // The first mark of this chart is the 58 of China, not the 25: 58 / (25 + 58) = 0.6988,
    // written as 69.9%. The pattern of the options would have given a number with two decimals.
    expect(tooltip().at(-1)).toBe('69.9%');
  });

  it('the tooltip keeps to its point on a page that is shown at half its size', () => {
    const { bars, ground } = createChart();
    const place = () => {
      // Pointing at the ground first takes the tooltip away, so the second hover places it afresh
      // instead of finding it where it was.
      hover(ground());
      hover(bars()[2]);
      const { left, top } = document.querySelector<HTMLElement>('.v-m-tooltip')!.style;
      return [left, top];
    };

    const before = place();
    scalePage(0.5);
    // The style is in the units of the chart, so halving the page must leave left and top as they
    // were.
    expect(place()).toEqual(before);
  });

  it('a point in time is told as such', () => {
    // Three measures with one value each, of which the first is a time in milliseconds. Months
    // count from 0, so this is the ninth of January.
    const values = [Date.UTC(2027, 0, 9, 8, 5), 1, 3].map((value) => ({ Value: [[value]] }));
    const { svg, holder } = createClassicChart({
      ...{ type: 'time_bubble', options: still },
      dataset: crosstable([{ Country: ['China'] }], values),
    });

    hover(svg.querySelector('.v-datapoint')!);
    expect(holder.querySelector('.v-m-tooltip')!.textContent).toContain('1/9/2027, 8:05\u202fAM');
  });

  it('nothing more is told of a node that is dragged away', () => {
    const { svg, holder } = createClassicChart({
      ...{ type: 'network', options: still },
      dataset: crosstable([{ From: ['a', 'b'], To: ['b', 'c'] }], []),
    });
    const [node] = svg.querySelectorAll('.v-draggable circle');
    const tooltip = () => holder.querySelector('.v-m-tooltip')!.textContent;

    hover(node);
    expect(tooltip()).toContain('a');
    // The box itself remains in the document after the drag, so its text is compared with an empty
    // one rather than the box being looked for.
    drag(node, { on: node, x: 200, y: 100 });
    expect(tooltip()).toBe('');
  });

  it('items of the legend and labels of axes select what they stand for', () => {
    const { items, labels, selected } = createChart();

    // The second legend item stands for 2002, which means the three values of the second row.
    click(items()[1]);
    expect(selected()).toEqual([58, 128, 43]);
    // All three points are selected already, so the control key takes them away instead of adding
    // them.
    click(items()[1], { ctrlKey: true });
    expect(selected()).toEqual([]);
    click(labels()[1]);
    expect(selected()).toEqual([136, 128]);
    // The label of Germany adds its two points in front of those of France.
    click(labels()[2], { ctrlKey: true });
    expect(selected()).toEqual([23, 43, 136, 128]);
  });

  it('a lasso selects what it touches, wherever it begins and ends', () => {
    const { bars, items, selected, heard, svg } = createChart();
    const foot = { ...middleOf(bars()[4]), on: bars()[4] };

    drag(bars()[2], foot);
    // The lasso goes from bar 2 to bar 4 and touches bar 3 between them. The selection is told
    // once, after the end of the lasso.
    expect(heard()).toEqual(['lassoStart', 'lassoEnd', 'selectData 136,128,23']);
    expect(svg.querySelector('.v-m-action-layer-group rect')).toBeNull();
    // The drag ends on the legend, outside the plot, and still selects all six bars.
    drag(bars()[0], items()[0]);
    expect(selected()).toHaveLength(6);
  });

  it('a lasso follows the mouse on a page that is shown at half its size', () => {
    const { bars, selected } = createChart();
    scalePage(0.5);

    drag(bars()[4], bars()[5]);
    // If distances on the page were taken for distances in the chart, the rectangle would lie
    // elsewhere and touch other bars.
    expect(selected()).toEqual([23, 43]);
  });

  // The last column is what remains after a click on the label of Germany. That label means two
  // points, which single mode refuses, so the 25 of the first click stays. The last two rows are
  // in exclusive mode, where 23 and 43 replace it.
  it.each<[string, object | null, number[]]>([
    ['single', { mode: 'single' }, [25]],
    ['none', { mode: 'none' }, []],
    ['nothing at all', null, []],
    ['no lasso', { plotLassoSelection: false }, [23, 43]],
    ['the control key for the lasso', { lassoWithCtrlKey: true }, [23, 43]],
  ])(
    'a drag that may not select does not, nor disturb what follows: %s',
    (_name, settings, last) => {
      const { bars, labels, items, selected } = createChart(settings);

      click(bars()[0]);
      // Read rather than written out, because it depends on the mode: [25] where a click selects,
      // [] where it does not.
      const before = selected();
      drag(bars()[2], items()[1]);
      expect(selected()).toEqual(before);
      click(labels()[2]);
      expect(selected()).toEqual(last);
    },
  );

  it('a zoomed plot is moved where a drag draws no lasso', () => {
    const { chart, svg, bars } = createChart({ plotLassoSelection: false });
    const plot: ClassicModule = chart.controller!.rootUIComponent!.modules()['root.main.plot'];
    const left = () => svg.querySelector('.v-datashapesgroup')!.getAttribute('transform');
    const start = { ...middleOf(bars()[2]), on: bars()[2] };

    // A mouse cannot pinch, so the plot module is called directly, in the order of a real gesture:
    // begin, scale, end. Doubling about x = 200 puts the left edge at 200 - 2 * 200 = -200.
    plot.pinchBegan({ point: { x: 200, y: 100 }, pinchProperties: { orientation: 'horizontal' } });
    plot.pinch({ scale: 2 });
    plot.pinchEnd();
    expect(left()).toBe('translate(-200, 0)');
    // The plot follows the drag by the same distance: -200 - 50 = -250.
    drag(start, { ...start, x: start.x - 50 });
    expect(left()).toBe('translate(-250, 0)');

    // under the mouse, whatever the size in which the page shows the chart
    scalePage(0.5);
    // The middle is taken again, since the bar has moved with the plot and the page has another
    // scale.
    const place = { ...middleOf(bars()[2]), on: bars()[2] };
    // At half size, 25 pixels of the page are 50 units of the chart, so -250 becomes -300.
    drag(place, { ...place, x: place.x - 25 });
    expect(left()).toBe('translate(-300, 0)');
  });

  it('the right button tells where it was pressed', () => {
    const { labels, ground, heard, svg } = createChart();
    const right = { button: 2 };

    click(labels()[1], right);
    // The browser's own event follows the click here but must not be told a second time; the list
    // below has one entry for the label. The other two presses show that it is not needed either.
    pointer('contextmenu', labels()[1], right);
    click(ground(), right);
    click(svg.querySelector('.v-m-yAxis .v-bound')!, right);
    expect(heard()).toEqual([
      ...['contextualData axisLabel 136,128', 'contextualData plot', 'contextualData yAxis'],
    ]);
  });

  it('the selection outlives drawings, and new data as long as that has its points', () => {
    const { chart, bars, selected, heard } = createChart();

    click(bars()[3]);
    // Three ways to a new drawing follow: another size, other properties and a plain render. The
    // list read after them shows that none is told as a change of the selection.
    chart.size({ width: 400, height: 300 });
    expect(selected()).toEqual([128]);
    chart.updateProperties({ legend: { visible: false } });
    expect(selected()).toEqual([128]);
    chart.controller!.render();
    expect(selected()).toEqual([128]);
    // The bar is a newly drawn one. That the control key takes it away shows that it is still
    // known as selected.
    click(bars()[3], { ctrlKey: true });
    expect([selected(), heard()]).toEqual([[], ['selectData 128', 'deselectData 128']]);

    click(bars()[2]);
    const others = (names: string[], values: number[]) =>
      crosstable([{ Country: names }, { Year: ['2001'] }], [{ Profit: [values] }]);
    // France in 2001 exists in the new data with the value 2, so the point stays selected and no
    // event is raised for its new value.
    chart.update({ data: others(['Peru', 'France'], [1, 2])._crosstableDataset });
    expect([selected(), heard()]).toEqual([[2], ['selectData 136']]);
    chart.update({ data: others(['Peru', 'Chile'], [1, 2])._crosstableDataset });
    // France is gone now, so its point is given up. The event carries 136, the value from the time
    // of the selection, not the 2 that came later.
    expect([selected(), heard()]).toEqual([[], ['deselectData 136']]);
  });

  it('a bar stays selected by new data where its colour shows the dimension of the axis', () => {
    // Both dimensions have the same members, so only the pairs on the diagonal have a value and
    // the others are null. That leaves one bar for each country.
    const dataOf = (...[first, second]: number[]) =>
      crosstable(
        [{ Country: ['Peru', 'Chile'] }, { Country: ['Peru', 'Chile'] }],
        [
          {
            Profit: [
              [first, null],
              [null, second],
            ] as number[][],
          },
        ],
      );
    const { chart, bars, selected, tooltip } = createChart({}, { dataset: dataOf(1, 2) });

    click(bars()[0]);
    chart.update({ data: dataOf(3, 4)._crosstableDataset });
    vi.runAllTimers();
    expect([selected(), tooltip().at(-1)]).toEqual([[3], '3']);
  });

  it('the tooltip goes on with new data, as long as that has its point', () => {
    const { chart, bars, ground, tooltip } = createChart();
    // Each value goes to one country in order, so the number of values decides which countries
    // remain. The calls build on each other, each starting from the data of the one before.
    const change = (...values: number[]) => {
      const measures = [{ Profit: [values] }];
      const dataset = crosstable(
        [{ Country: countries.slice(0, values.length) }, { Year: ['2001'] }],
        measures,
      );
      chart.update({ data: dataset._crosstableDataset });
      vi.runAllTimers();
      return tooltip().at(-1);
    };

    hover(bars()[2]);
    // The pointer rests on France. It has 2 and then 5; with the single value 7 only China is left
    // and the tooltip ends.
    expect([change(1, 2, 3), change(4, 5, 6), change(7)]).toEqual(['2', '5', undefined]);
    hover(bars()[0]);
    hover(ground());
    // Once the pointer has left, new data must not bring the tooltip back, although China is still
    // there.
    expect(change(1, 2)).toBeUndefined();
  });

  it('a finger turns a box in space, and scrolls the page from beside it', () => {
    // Replaces the mouse that the group has set, and has to come before the chart is created.
    useDevice('touch');
    const { bars, items } = createChart({}, { type: '3d_column' });
    // A move whose default is prevented does not scroll the page, so the answer tells whether the
    // chart keeps the finger to itself.
    const isKept = (place: Element) => {
      const hand = new Hand();
      const { x, y } = middleOf(place);
      hand.down(place);
      const move = hand.move({ x, y: y - 9 });
      hand.up();
      return move.defaultPrevented;
    };

    expect([isKept(bars()[0]), isKept(items()[0])]).toEqual([true, false]);
  });

  it('an application selects by members and values', () => {
    const { chart, selected, heard } = createChart({ mode: 'inclusive' });
    const select = (selection: object[], options?: object) => [
      chart.setSelectedObjects(selection, options),
      selected(),
    ];

    expect(select([{ data: { Country: 'China' } }])).toEqual([true, [25, 58]]);
    // 136 is the one value from 130 up, as 128 lies just below. Inclusive mode puts it in front of
    // the points already selected.
    expect(select([{ data: { Profit: { min: 130 } } }])).toEqual([true, [136, 25, 58]]);
    // Nothing matches Peru: the answer is false and the selection stays as it was. An empty
    // request, in contrast, succeeds and changes nothing in this mode.
    expect(select([{ data: { Country: 'Peru' } }])).toEqual([false, [136, 25, 58]]);
    expect(select([])).toEqual([true, [136, 25, 58]]);
    expect(select([{ data: { Profit: 43 } }], { clearSelection: true })).toEqual([true, [43]]);
    // The mode given with the call goes before that of the chart: an empty exclusive request
    // clears the selection.
    expect(select([], { selectionMode: 'exclusive' })).toEqual([true, []]);
    expect(heard().at(-1)).toBe('deselectData 43');
  });

  it('an application selects one point where only one can be', () => {
    // Replaces the logger's method, so the message can be counted and is not printed.
    const error = vi.spyOn(Logger, 'error').mockImplementation(() => {});
    const { chart, selected } = createChart({ mode: 'single' });
    const one = [{ data: { Country: 'China', Year: '2001' } }];

    // Asking twice for the same point succeeds both times and leaves it selected, whereas a second
    // click in single mode would take it away.
    expect([1, 2].map(() => chart.setSelectedObjects(one))).toEqual([true, true]);
    // The year alone means three points, which is refused as a whole: not even one of them
    // replaces the 25.
    expect([chart.setSelectedObjects([{ data: { Year: '2001' } }]), selected()]).toEqual([
      false,
      [25],
    ]);
    expect(error.mock.calls).toEqual([['Invalid selection in current selectionMode.']]);
  });

  it('functions of the application take the place of steps, and add to them', () => {
    const handled = vi.fn();
    const interaction = {
      extensionPoints: {
        // Cuts the targets of a click down to the first, so the legend item that would select 25,
        // 136 and 23 selects only 25.
        processTarget: (nodes: Element[]) => nodes.slice(0, 1),
        isEqual: () => true,
      },
      triggers: { mine: { event: 'click', target: 'v-datapoint', key: 'mine' } },
      handlers: { mine: handled },
    };
    const { bars, items, selected } = createChart({}, { options: { interaction } });

    click(items()[0]);
    expect(selected()).toEqual([25]);
    click(bars()[1]);
    expect(handled).toHaveBeenCalledOnce();
    // `contexts` holds the `this` of each call. The handler runs on an object whose _lastSelected
    // has the clicked bar.
    expect(handled.mock.contexts).toMatchObject([{ _lastSelected: [bars()[1]] }]);
  });

  it('actions that are registered for all charts run in each', () => {
    const run = vi.fn();
    const behavior = new classicInteraction.Behavior({ id: 'default' });
    behavior.add({ id: 'mine', trigger: { name: 'click', targets: 'v-datapoint' }, handler: run });
    // Registered before the charts are created, for both of them at once.
    classicInteraction.add(behavior);

    for (const { bars } of [createChart(), createChart()]) {
      click(bars()[0]);
    }
    // The registry outlives the test, so the behaviour has to be taken out again. The chart
    // created afterwards no longer runs it, which keeps the count at 2.
    classicInteraction.remove('default');
    click(createChart().bars()[0]);
    expect(run).toHaveBeenCalledTimes(2);
  });

  it('nothing is heard of a chart that has ended', () => {
    const { chart, bars, heard } = createChart();

    click(bars()[0]);
    // The order matters: selectData still waits on its timer when the chart ends, and heard() runs
    // the clock only then. The event must be dropped.
    chart.destroy();
    expect(heard()).toEqual([]);
  });
});

describe('with fingers', () => {
  beforeEach(() => useDevice('touch'));

  it('taps select, and the number is told where there are several', () => {
    const { bars, items, selected, tooltip } = createChart({ mode: 'multiple' });
    // The finger rests for 80 ms, long enough for a tap and far below the 400 ms with which a
    // lasso begins further down.
    const tap = (place: Element) => {
      const hand = new Hand();
      hand.down(place);
      vi.advanceTimersByTime(80);
      hand.up();
    };

    tap(bars()[0]);
    expect([selected(), tooltip().at(-1)]).toEqual([[25], '25']);
    tap(bars()[2]);
    // With several points selected by taps, the tooltip has the number alone, without the rows
    // that a mouse gets.
    expect([selected(), tooltip()]).toEqual([[136, 25], ['2 values selected']]);
    // In multiple mode each tap switches its point, so the same two taps again empty the
    // selection.
    tap(bars()[0]);
    tap(bars()[2]);
    expect([selected(), tooltip()]).toEqual([[], []]);
    tap(items()[0]);
    expect(selected()).toEqual([25, 136, 23]);
  });

  it('a second one breaks a lasso off, which then selects nothing', () => {
    const { svg, ground, bars, selected, heard } = createChart();
    const hand = new Hand();

    hand.down(ground());
    // The long rest before the first move makes this a lasso; an immediate move would not.
    vi.advanceTimersByTime(400);
    hand.move(middleOf(bars()[3]));
    hand.move(middleOf(bars()[5]));
    expect(svg.querySelectorAll('.v-m-action-layer-group rect')).toHaveLength(1);
    // The second finger ends the lasso. The moves and releases after it must not bring the
    // rectangle back or select anything, so lassoEnd comes without a selectData.
    hand.down(ground(), 1);
    hand.move(middleOf(bars()[3]), 1);
    hand.up(0);
    hand.up(1);
    expect(svg.querySelectorAll('.v-m-action-layer-group rect')).toHaveLength(0);
    expect([selected(), heard()]).toEqual([[], ['lassoStart', 'lassoEnd']]);
  });
});
