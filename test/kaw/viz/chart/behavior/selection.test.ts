/*
 * Checks how clicks, hovers, lassos and calls of chart.selection change the set of selected
 * points, what listeners are told, and how the points are drawn afterwards. A test draws its chart
 * through selectable, acts on points named by their number n, and compares views that have to
 * agree: selected for the state, marked for the drawing and told for the events. After clicks on
 * single points the selection lists the newest first, while marks follow the document. Where one
 * click both selects and deselects, the select event comes first.
 */
import { describe, expect, it, vi } from 'vitest';
import SelectionUtil from '../../../../../src/kaw/viz/chart/behavior/config/SelectionUtil.ts';
import { click, drag, hover, middleOf } from '../../../../support/chartInput.ts';
import { dataOf } from '../../../../support/charts.ts';
import { CITIES, points, type Report, selectable } from './selectable.ts';

const DAY = 86_400_000;
/**
 * Three days, each at five seconds past midnight UTC and with two points: day 1 holds n = 2 and n
 * = 5. In general n and n + 3 share a time.
 */
const OVER_TIME = {
  rows: [0, 1, 2].flatMap((day) => [
    { t: new Date(day * DAY + 5000).toISOString(), kind: 'a', n: day + 1 },
    { t: new Date(day * DAY + 5000).toISOString(), kind: 'b', n: day + 4 },
  ]),
  bindings: { timeAxis: ['t'], color: ['kind'], valueAxis: ['n'] },
  fields: { t: { dataType: 'Date' } },
};

describe('a click', () => {
  // a negative number is a click with the control key
  it.each([
    ['single', [1, 2], [2], '+1 +2 -1'],
    ['SINGLE', [1, -1], [], '+1 -1'],
    ['EXCLUSIVE', [1, 1, 2], [2], '+1 +2 -1'],
    ['EXCLUSIVE', [1, -2, -3, -2], [3, 1], '+1 +2 +3 -2'],
    ['INCLUSIVE', [1, 2, 1], [2, 1], '+1 +2'],
    ['INCLUSIVE', [1, 2, -1], [2], '+1 +2 -1'],
    ['MULTIPLE', [1, 2, 1, 2], [], '+1 +2 -1 -2'],
    ['NONE', [1, -2], [], ''],
  ])('in the mode %s on %j leaves %j', (mode, clicks, selection, events) => {
    const { point, selected, marked, told, isDimmed } = selectable({ selectability: { mode } });
    for (const n of clicks) {
      // The sign is just a flag: -2 clicks point 2 with the control key. In the mode EXCLUSIVE,
      // the clicks 1, -2, -3, -2 give [1], [2, 1], [3, 2, 1] and then [3, 1], since the second -2
      // takes its point out again.
      click(point(Math.abs(n)), { ctrlKey: n < 0 });
    }

    expect([selected(), told.join(' ')]).toEqual([selection, events]);
    // Marks come in document order, here by ascending n, so the selection is sorted to match. The
    // other points are dimmed exactly while something is selected.
    expect([marked(), isDimmed()]).toEqual([selection.toSorted(), selection.length > 0]);
  });

  it.each([
    ['SINGLE', [1, 1, 2], [2], '+1 +1 +2 -1'],
    ['EXCLUSIVE', [1, -2, 1, 1], [1], '+1 +2 +1 -2 +1'],
    ['MULTIPLE', [1, 2, 1, -1], [2], '+1 +2 +1 -1'],
  ])('where each one counts, in the mode %s on %j leaves %j', (mode, clicks, selection, events) => {
    // With answersEachPress a plain click on a selected point reports it again instead of staying
    // silent or deselecting it. In the mode MULTIPLE the third click tells a second +1, and it
    // takes the control key to get the -1.
    const { point, selected, marked, told } = selectable({
      answersEachPress: true,
      selectability: { mode },
    });
    for (const n of clicks) {
      click(point(Math.abs(n)), { ctrlKey: n < 0 });
    }

    expect([selected(), marked(), told.join(' ')]).toEqual([selection, selection, events]);
  });

  it.each(['SINGLE', 'MULTIPLE'])('selects though its listener retitles the chart: %s', (mode) => {
    const { chart, point, selected, marked, told } = selectable({ selectability: { mode } });
    // Runs in the middle of the click, before the selection has changed, so the click has to
    // finish on a chart that was given new properties meanwhile.
    chart.on('selectData.title', ({ data }: Report) =>
      chart.properties({ title: { visible: true, text: `Number ${data[0].data.n}` } }),
    );
    click(point(1));
    click(point(2));

    const isSingle = mode === 'SINGLE';
    // In the mode MULTIPLE both lists hold the same points, newest first in one and in document
    // order in the other.
    expect([selected(), marked()]).toEqual(
      isSingle
        ? [[2], [2]]
        : [
            [2, 1],
            [1, 2],
          ],
    );
    expect(told.join(' ')).toBe(isSingle ? '+1 +2 -1' : '+1 +2');
  });

  it('reports the node and the row, before the selection has changed', () => {
    const { point, selected, listener } = selectable();
    const seen: unknown[] = [];
    // Reads the selection from inside the event. The [[]] expected below means one call, which
    // still saw nothing selected.
    listener.mockImplementation(() => seen.push(selected()));
    click(point(5));

    expect(listener).toHaveBeenCalledExactlyOnceWith({
      name: 'selectData',
      type: 'dataPoint',
      data: [{ target: point(5), data: { city: 'Rome', year: 2024, n: 5, measureNames: 'n' } }],
    });
    expect(seen).toEqual([[]]);
  });

  it.each([
    [{}, []],
    [{ enableDeselectAll: false }, [1]],
  ])('on the ground with %j leaves %j', (interaction, selection) => {
    const { point, ground, selected, marked } = selectable(interaction);
    click(point(1));
    click(ground());

    expect([selected(), marked()]).toEqual([selection, selection]);
  });

  it('on a label selects its point, unless clicks on the plot are off', () => {
    const properties = { plotArea: { dataLabel: { visible: true } } };
    const { chart, svg, selected } = selectable({}, { properties });
    // Finds the label of point 4 by its text, and anew for each click, since setting properties
    // may redraw the labels.
    const label = () =>
      [...svg.querySelectorAll('.v-datalabel')].find((one) => one.textContent === '4')!;

    click(label());
    expect(selected()).toEqual([4]);
    chart.properties({ interaction: { selectability: { plotStdSelection: false } } });
    click(label());
    expect(selected()).toEqual([]);
  });

  it.each(['timeseries_column', 'timeseries_line'])('in a %s takes all of its time', (type) => {
    const { point, selected, marked, service } = selectable(
      { selectByTimeAxisGroup: true, selectability: { mode: 'SINGLE' } },
      { ...OVER_TIME, type },
    );
    // Point 5 lies at the same time as point 2, so both are taken although the mode is SINGLE.
    click(point(2));

    expect([selected(), marked()]).toEqual([
      [2, 5],
      [2, 5],
    ]);
    // Two points of one time count as one period.
    expect(
      SelectionUtil.getSelectedPeriods(service, service.getStatus('selectedDataPoints')!),
    ).toHaveLength(1);
  });

  it.each([
    ['ends the chart', 'destroy', []],
    ['brings new data', 'update', []],
    ['selects another point', 'selection', [6]],
  ] as const)('gives way to a listener that %s', (_, call, selection) => {
    const { chart, point, selected, listener, marked } = selectable();
    const calls = {
      destroy: () => chart.destroy(),
      update: () => chart.update(dataOf(CITIES)),
      // Without events, so that this inner call does not reach the listener again.
      selection: () => chart.selection(points(6), { fireEvents: false }),
    };
    // Set for one call, so later events of the same click do not repeat it. The event precedes the
    // change, so the click has to notice what the listener did and give up selecting point 1.
    listener.mockImplementationOnce(calls[call]);
    click(point(1));

    expect([selected(), marked()]).toEqual([selection, selection]);
  });
});

describe('a hover', () => {
  it('moves from point to point, and stays on one that is highlighted', () => {
    const { point, ground, marked, service } = selectable();
    hover(point(1));
    hover(point(2));
    expect([marked('hover'), marked('default')]).toEqual([[2], [1, 3, 4, 5, 6]]);
    hover(ground());
    expect(marked('hover')).toEqual([]);

    hover(point(1));
    // Oslo matches the points 1 and 4. While this highlight lasts, moving to the ground does not
    // clear the hover state; the unhighlight event does.
    const targets = SelectionUtil.getDataPointIds({ city: 'Oslo' }, service);
    service.fireEvent('processHighlight', { targets });
    hover(ground());
    expect(marked('hover')).toEqual([1, 4]);
    service.fireEvent('processUnhighlight');
    expect(marked('hover')).toEqual([]);
  });

  it('asks for no tooltip on a point that was just deselected, until the pointer has left', () => {
    const { point, ground, service } = selectable({ selectability: { mode: 'SINGLE' } });
    const fired = vi.spyOn(service, 'fireEvent');
    const { x, y } = middleOf(point(1));

    hover(point(1));
    // The first round selects the point and moves on it, which shows details in actionMode twice.
    // The second deselects it, which hides them, and the move after that asks for nothing. The y
    // differs in each round so that every hover is a real move.
    for (const step of [1, 2]) {
      click(point(1));
      hover({ on: point(1), x, y: y + step });
    }
    // Leaving the point ends the silence: the next hover shows details in infoMode again.
    hover(ground());
    hover(point(1));

    // The spy still runs the real fireEvent and sees every event of the service, so the list is
    // cut down to those about details.
    const details = (fired.mock.calls as unknown as [string, Record<string, string>][])
      .filter(([name]) => name === 'showDetail' || name === 'hideDetail')
      .map(([name, { mode, action }]) => `${name} ${mode} ${action}`);
    expect(details).toEqual([
      'showDetail infoMode hover',
      'showDetail actionMode select',
      'showDetail actionMode hover',
      'hideDetail actionMode deselect',
      'hideDetail infoMode interrupt',
      'showDetail infoMode hover',
    ]);
  });
});

describe('a selection', () => {
  it.each([
    ['MULTIPLE', [1]],
    ['SINGLE', []],
  ])('in the mode %s is %j at a new size, and never survives new data', (mode, kept) => {
    const { chart, point, selected, marked, told, isDimmed } = selectable({
      selectability: { mode },
    });
    click(point(1));
    chart.size({ width: 600, height: 400 });
    expect([selected(), marked(), isDimmed()]).toEqual([kept, kept, kept.length > 0]);

    chart.update(dataOf(CITIES));
    // New data clears the selection in either mode. The record still holds just the +1 of the
    // click, so neither the resize nor the update reports a deselection.
    expect([selected(), marked(), isDimmed(), told]).toEqual([[], [], false, ['+1']]);
  });

  it('reaches the points that are scrolled into view, as does its end', () => {
    const rows = Array.from({ length: 80 }, (_, n) => ({ city: `C${n}`, year: 1, n: n + 1 }));
    const properties = { plotArea: { isFixedDataPointSize: true } };
    const { chart, point, marked, service, listener } = selectable({}, { rows, properties });
    const scrollTo = (x: number) =>
      service.getStatusManager().set('plot.transform.translate', { x });
    const drawn = point(1).innerHTML;

    chart.selection(points(1, 80));
    // Point 80 is selected before it has been drawn, so its target is null and its mark has to be
    // added once scrolling draws it.
    expect(listener.mock.lastCall![0].data.map(({ target }) => target)).toEqual([point(1), null]);
    scrollTo(-9999);
    expect(marked()).toEqual([80]);

    // Cleared while point 1 is out of view. On return it must have its original markup and no
    // leftover mark.
    chart.selection([]);
    scrollTo(0);
    expect([marked(), point(1).innerHTML]).toEqual([[], drawn]);
  });
});

describe("the chart's user", () => {
  // Each case starts from point 1 selected by a click. Items may match several points, as Rome
  // does with 2 and 5; the mode SINGLE keeps the first of 2 and 3; a mode in the options overrides
  // that of the chart, in any letter case.
  it.each([
    ['EXCLUSIVE', [{ data: { city: 'Rome' } }], {}, true, [2, 5], '+2 +5 -1'],
    ['EXCLUSIVE', points(2), { mode: 'inclusive' }, true, [2, 1], '+2'],
    ['EXCLUSIVE', points(2), { fireEvents: false }, true, [2], ''],
    ['EXCLUSIVE', points(1, 2), { deselection: true }, true, [], '-1'],
    ['EXCLUSIVE', [...points(99), { data: {} }, { data: null }], {}, false, [1], ''],
    ['EXCLUSIVE', points(2), { mode: 'NONE' }, false, [1], ''],
    ['SINGLE', points(2, 3), {}, true, [2], '+2 -1'],
    ['SINGLE', points(1), {}, true, [1], ''],
    ['INCLUSIVE', [], {}, true, [], '-1'],
  ])('in the mode %s sets %j with %j', (mode, items, options, answer, selection, events) => {
    const { chart, point, selected, told } = selectable({ selectability: { mode } });
    click(point(1));

    // The answer is false where no item matches or the mode is NONE, and the old selection then
    // stays. True does not imply a change: selecting point 1 again answers true and tells nothing.
    expect(chart.selection(items, options)).toBe(answer);
    // The first entry belongs to the preparing click, not to the call under test.
    expect([selected(), told.slice(1).join(' ')]).toEqual([selection, events]);
  });

  it('reads copies, with numbers, units and the names that rules give', () => {
    const rule = {
      dataContext: { city: 'Oslo' },
      properties: { color: '#f00' },
      dataName: { n: 'North' },
    };
    const { chart, result } = selectable(
      { noninteractiveMode: true },
      {
        rows: [{ city: 'Oslo', year: '2023', n: '12345678901234567890' }],
        fields: { n: { unit: 'kg' } },
        properties: { plotArea: { dataPointStyle: { rules: [rule] } } },
      },
    );
    chart.selection([{ data: { city: 'Oslo' } }]);
    // Changes the returned object. The next read must still say Oslo, which shows that callers get
    // copies.
    result()[0].data.city = 'Changed';

    // The text has more digits than a number can hold exactly, so the expected value goes through
    // the same conversion.
    const data = { city: 'Oslo', year: '2023', n: Number('12345678901234567890') };
    expect(result()).toEqual([{ data, unit: { n: 'kg' }, dataName: { n: 'North' } }]);
    // What was read can be handed back as a selection, although it now holds a number where the
    // row held text.
    expect(chart.selection(result())).toBe(true);
  });

  it.each(['timeseries_column', 'timeseries_line'])('names a day of a %s in any form', (type) => {
    const properties = { general: { showAsUTC: true } };
    const { chart, result } = selectable({}, { ...OVER_TIME, type, properties });
    // Noon of day 1, while the row lies at five seconds past midnight: in UTC both fall on the
    // same day, and kind b makes it n = 5. The object is frozen, so a write to the caller's data
    // would throw.
    const items = [{ data: Object.freeze({ t: new Date(1.5 * DAY), kind: 'b' }) }];

    chart.selection(items);
    expect(result()).toEqual([{ data: { t: OVER_TIME.rows[2].t, kind: 'b', n: 5 } }]);
  });

  it('ends a range of time by a call, after which the other points fade', () => {
    const { chart, ground, point, result } = selectable(
      { selectability: { plotLassoMode: 'range' } },
      { ...OVER_TIME, type: 'timeseries_column' },
    );
    // Takes its coordinates from two points but starts and ends on the ground, so that it is a
    // lasso and not a press on a point.
    drag({ ...middleOf(point(2)), on: ground() }, { ...middleOf(point(6)), on: ground() });
    expect(result().dateTimeRange).not.toBeNull();

    chart.selection(points(1));
    const opacities = [1, 3, 4].map((n) =>
      point(n).firstElementChild!.getAttribute('fill-opacity'),
    );
    // The range hangs on the result array as an extra property and becomes null again. Point 1 is
    // opaque while the others have faded to 0.4.
    expect([result().dateTimeRange, opacities]).toEqual([null, ['1', '0.4', '0.4']]);
  });

  it('hears all that is selected, where internal events are on', () => {
    const { chart, point, ground } = selectable({ enableInternalEvents: true });
    const counts: number[] = [];
    // This event carries the whole selection each time, so the counts are totals: 1, then 2, then
    // 0 after the ground is clicked.
    chart.on('_selectionDetails', ({ data }) => counts.push(data.length));
    click(point(1));
    click(point(2), { ctrlKey: true });
    click(ground());

    expect(counts).toEqual([1, 2, 0]);
  });
});

describe('the line between selected neighbours', () => {
  it('is drawn once, in the style of its rule, and goes with either end', () => {
    const rule = { dataContext: { n: 3 }, properties: { lineColor: '#ff0000', lineType: 'dot' } };
    const { point, svg } = selectable(
      { selectability: { mode: 'MULTIPLE' } },
      {
        type: 'line',
        properties: {
          plotArea: { dataPointStyleMode: 'update', dataPointStyle: { rules: [rule] } },
        },
      },
    );
    const pieces = () =>
      [...svg.querySelectorAll('.v-lightLine path')].map((path) => [
        path.getAttribute('stroke') === '#ff0000',
        path.getAttribute('stroke-dasharray'),
      ]);

    // None of these are neighbours: point 2 lies between 1 and 3, and point 4 belongs to the other
    // year, hence to another line.
    for (const n of [1, 3, 4]) {
      click(point(n));
    }
    expect(pieces()).toEqual([]);
    click(point(2));
    // Point 2 joins 1 to 2 and 2 to 3. The second piece ends at point 3 and takes its rule, red
    // and dotted; the first has no dashes.
    expect(pieces().sort()).toEqual([
      [false, null],
      [true, '0,4'],
    ]);
    click(point(1));
    // Clicking point 1 deselects it and removes its piece, while the one between 2 and 3 stays.
    expect(pieces()).toEqual([[true, '0,4']]);
  });

  it.each(['line', 'horizontal_line'])('lies on the curve of a smoothed %s', (type) => {
    const { chart, svg, service } = selectable(
      {},
      {
        type,
        rows: [1, 2, 8, 9].map((n) => ({ city: `C${n}`, year: 1, n })),
        properties: { plotArea: { line: { isSmoothed: true } } },
      },
    );
    // Cuts a path at its C commands: entry 0 is the starting move, and each later entry is one
    // curve between neighbouring points.
    const curves = (selector: string) =>
      svg.querySelector(`${selector} path`)!.getAttribute('d')!.split('C');
    const numbers = (curve: string) => curve.split(/[ ,]/).map((text) => Math.round(Number(text)));

    chart.selection(points(2, 8));
    // The whole line has the curves 1 to 2, 2 to 8 and 8 to 9, so its entry 2 must match the
    // single curve of the selection. Coordinates are rounded to ignore tiny differences.
    expect(numbers(curves('.v-lightLine')[1])).toEqual(numbers(curves('.v-lines')[2]));
    // Setting the offset must not shift the selected piece away from its curve.
    service.getPlot()!.setOffset({ x: 0, y: 0 });
    expect(numbers(curves('.v-lightLine')[1])).toEqual(numbers(curves('.v-lines')[2]));
  });
});

it('colours the outline of a bar without fill, and leaves it hollow', () => {
  const rule = { dataContext: { n: 1 }, properties: { color: '#0000ff', pattern: 'noFill' } };
  const { point, ground } = selectable(
    { selected: { color: '#ff0000', stroke: { color: '#000000' } } },
    { properties: { plotArea: { dataPointStyle: { rules: [rule] } } } },
  );
  // The bar is drawn as two elements. They are kept from before the click, so the colours have to
  // be set on these very nodes.
  const [outline, twin] = point(1).children;
  const drawn = point(1).innerHTML;

  click(point(1));
  // Without a fill to colour, the selection colour goes to the outline, and the colour for the
  // selection's stroke goes to the second element.
  expect([outline.getAttribute('stroke'), twin.getAttribute('stroke')]).toEqual([
    '#ff0000',
    '#000000',
  ]);
  expect(twin.getAttribute('fill')).toBe('transparent');
  click(ground());
  expect(point(1).innerHTML).toBe(drawn);
});
