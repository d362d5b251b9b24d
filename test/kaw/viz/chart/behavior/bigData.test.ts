/*
 * Checks charts with so many points that these are drawn as shared paths instead of a node for
 * each. Pointer events therefore go to the plot's ground, and the chart has to find the point from
 * the position. Marks for hover and selection are looked up in layers of their own by shapesOf.
 * The denseLines and denseColumns helpers build the charts, and the last tests ask the plot
 * directly which points lie in a rectangle or in a range of time.
 */
import { describe, expect, it, vi } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import SelectionUtil from '../../../../../src/kaw/viz/chart/behavior/config/SelectionUtil.ts';
import type { PropertyTree } from '../../../../../src/kaw/viz/framework/core/options.ts';
import { click, hover, middleOf } from '../../../../support/chartInput.ts';
import { points, selectable } from './selectable.ts';

const DAY = 86_400_000;

/** Two lines of 400 days. The first rises from 1 with a spike of 2000 on day 100; the second from 1001. */
function denseLines(interaction?: PropertyTree) {
  // Apart from the spike, the first line has 1 to 400 and the second 1001 to 1400. Every value is
  // unique, so a point can be named by its value alone, as 2000 is here.
  const rows = Array.from({ length: 400 }, (_, day) => [
    { t: day * DAY, kind: 'a', n: day === 100 ? 2000 : day + 1 },
    { t: day * DAY, kind: 'b', n: day + 1001 },
  ]).flat();
  const chart = selectable(interaction, {
    type: 'timeseries_line',
    rows,
    bindings: { timeAxis: ['t'], color: ['kind'], valueAxis: ['n'] },
    fields: { t: { dataType: 'Date' } },
    properties: { general: { showAsUTC: true }, plotArea: { marker: { hoverOnlyMode: true } } },
  });
  const { service, ground } = chart;
  const [id] = SelectionUtil.getDataPointIds({ n: 2000 }, service);
  // The position is relative to the plot. Adding the corner of the ground turns it into page
  // coordinates for the pointer, and dy moves the pointer down from the point.
  const [x, y] = service.getPlot()!.mappingDataPointInfo(id)!.data.translate;
  const corner = Geometry.boxOf(ground());
  const near = (dy: number) => ({ on: ground(), x: corner.x + x, y: corner.y + y + dy });

  return { ...chart, near, drawn: (group: string) => shapesOf(chart.svg, group) };
}

/**
 * The group is Hover or Selection and becomes part of the class name. Only direct children count,
 * so a mark made of nested elements is still one shape.
 */
function shapesOf(svg: Element, group: string): Element[] {
  return [...svg.querySelectorAll(`.v-m-action-layerbigData${group}-content > *`)];
}

describe('lines whose points have no nodes', () => {
  it('mark the point near the pointer, and place its tooltip at its height', () => {
    const { near, drawn, service } = denseLines();
    const fired = vi.spyOn(service, 'fireEvent');

    // Three pixels away is still near enough to find the point, 20 pixels are not.
    hover(near(3));
    expect(drawn('Hover').map(middleOf)).toEqual([
      { x: expect.closeTo(near(0).x, 0), y: expect.closeTo(near(0).y, 0) },
    ]);
    // A precision of −0.3 allows a difference of just under 1 pixel. The pointer itself is 3
    // pixels lower, so this passes only if the tooltip takes the height of the point.
    expect(fired).toHaveBeenCalledWith(
      'showTooltipHoverOnPlot',
      expect.objectContaining({
        point: { x: expect.anything(), y: expect.closeTo(near(0).y, -0.3) },
      }),
    );
    hover(near(20));
    expect(drawn('Hover')).toEqual([]);
  });

  // A second click on the same point takes it out again, and one 20 pixels away hits nothing and
  // clears the selection, although Ctrl is held.
  it.each([
    [{ mode: 'MULTIPLE' }, [0], [2000]],
    [{ mode: 'MULTIPLE' }, [0, 0], []],
    [{ mode: 'MULTIPLE' }, [0, 20], []],
    [{ mode: 'NONE' }, [0], []],
    [{ plotStdSelection: false }, [0], []],
  ])('with %j and clicks %j pixels below a point select %j', (selectability, clicks, selection) => {
    const { near, selected, drawn } = denseLines({ selectability });
    for (const dy of clicks) {
      click(near(dy), { ctrlKey: true });
    }

    // Each case selects at most one point, so there must be as many shapes as selected values.
    expect([selected(), drawn('Selection').length]).toEqual([selection, selection.length]);
  });

  it('are found at the same place of a chart that is shown enlarged', () => {
    const { service } = denseLines();
    const plot = service.getPlot()!;
    const [id] = SelectionUtil.getDataPointIds({ n: 2000 }, service);
    const [left, top] = plot.mappingDataPointInfo(id)!.data.translate;
    const { width, height } = plot.getSize();

    // Replaced only now, because denseLines needs the real box to work out its positions. The box
    // is twice as wide as the plot's own size, which is how an enlarged chart appears.
    vi.spyOn(Geometry, 'boxOf').mockReturnValue({ x: 0, y: 0, width: 2 * width, height });
    expect(plot.hitTest({ left, top }).map(({ dataId }) => String(dataId))).toEqual([id]);
  });

  it('draw and report a selection in runs of neighbours', () => {
    const { chart, listener, drawn } = denseLines();
    // The values are out of order on purpose. 3, 4 and 5 of the first line are days 2 to 4 and
    // form one run, while 10, 400 and 1001 have no selected neighbour.
    chart.selection(points(1001, 10, 400, 4, 3, 5));

    // The offset leads from a day to its value: 1 for the first line, 1001 for the second. A
    // single point is a run whose ends are equal.
    const run = (kind: string, from: number, to: number, offset = 1) => ({
      kind,
      t: { min: from * DAY, max: to * DAY },
      n: { min: from + offset, max: to + offset },
    });
    expect(listener).toHaveBeenCalledExactlyOnceWith({
      name: 'selectData',
      type: 'range',
      data: [run('a', 2, 4), run('a', 9, 9), run('a', 399, 399), run('b', 0, 0, 1001)],
    });
    // The run of three is drawn as a line without a fill, the three single points as filled
    // shapes.
    expect(drawn('Selection').map((shape) => shape.getAttribute('fill') === 'none')).toEqual([
      true,
      false,
      false,
      false,
    ]);
  });

  it('fade around the one whose legend item is hovered', () => {
    const { svg, ground, drawn, isDimmed } = denseLines();

    // The whole line is marked by a single shape, although it has 400 points.
    hover(svg.querySelector('.v-legend-item')!);
    expect([drawn('Hover').length, isDimmed()]).toEqual([1, true]);
    hover(ground());
    expect([drawn('Hover').length, isDimmed()]).toEqual([0, false]);
  });
});

describe('columns over time that outnumber the pixels', () => {
  const RED = '#ff0000';

  /** On each of 300 days "n" is 300 and a bit, and "m" 100. A rule makes the first "n" red. */
  function denseColumns(type: string, interaction?: PropertyTree, plotArea?: PropertyTree) {
    const rules = [{ dataContext: { n: 300 }, properties: { color: RED } }];
    // 300 days with two measures are to share a chart 360 wide, with a window that spans all days.
    // The values of "n" differ by 0.0001 a day, so each can be addressed although they all read as
    // 300. The rule matches the exact 300 of day 0 only.
    const chart = selectable(interaction, {
      type: `timeseries_${type}`,
      size: [360, 300],
      rows: Array.from({ length: 300 }, (_, day) => ({ t: day * DAY, n: 300 + day / 1e4, m: 100 })),
      bindings: { timeAxis: ['t'], color: ['measureNames'], valueAxis: ['n', 'm'] },
      fields: { t: { dataType: 'Date' } },
      properties: {
        plotArea: {
          window: { start: 'firstDataPoint', end: 'lastDataPoint' },
          dataPointStyleMode: 'update',
          dataPointStyle: { rules },
          ...plotArea,
        },
      },
    });
    const all = (selector: string) => [...chart.svg.querySelectorAll(selector)];
    const strokes = (paths: Element[]) => paths.map((path) => path.getAttribute('stroke'));

    return { ...chart, all, strokes, onBar: middleOf(chart.ground()) };
  }

  // Three paths are the red "n" of day 0, the other values of "n", and "m". The two combinations
  // have only two paths of bars. The share in the stack of 100 % is 300 of 400, thus 75.00%.
  it.each([
    ['column', 3, 'range', /n:300/],
    ['stacked_column', 3, 'range', /n:300/],
    ['100_stacked_column', 3, 'range', /n:75.00%/],
    ['combination', 2, 'dataPoint', /n:300/],
    ['stacked_combination', 2, 'dataPoint', /n:300/],
  ])('are in a %s %d paths, whose points answer the pointer', (type, paths, told, detail) => {
    const { all, svg, ground, onBar, result, listener } = denseColumns(type);
    const place = { ...onBar, on: ground() };
    expect([all('.v-datapoint').length, all('.v-bar-series').length]).toEqual([0, paths]);

    hover(place);
    // A precision of −0.4 accepts about 1.26 pixels, since the bar found need not be centred
    // exactly under the pointer.
    expect(shapesOf(svg, 'Hover').map((bar) => middleOf(bar).x)).toEqual([
      expect.closeTo(place.x, -0.4),
    ]);
    click(place);
    expect([result().length, shapesOf(svg, 'Selection').length]).toEqual([1, 1]);
    expect(listener.mock.lastCall![0].type).toBe(told);
    expect(document.querySelector('.v-m-tooltip')!.textContent).toMatch(detail);
  });

  it('are outlined by one path for each series and colour, while all take the dimmed colour', () => {
    const { chart, all, svg, strokes } = denseColumns('column', { deselected: { color: '#ccc' } });
    // Read before anything is selected, because the selection replaces these colours by the dimmed
    // one.
    const own = strokes(all('.v-bar-series'));

    // Naming only the day selects both measures. Day 0 brings in the red bar, so the outlines need
    // all three colours in the order of the series paths.
    chart.selection([0, 7, 90].map((day) => ({ data: { t: day * DAY } })));
    expect([own[0], strokes(shapesOf(svg, 'Selection'))]).toEqual([RED, own]);
    expect(strokes(all('.v-bar-series'))).toEqual(['#ccc', '#ccc', '#ccc']);
    chart.selection([]);
    expect([strokes(all('.v-bar-series')), shapesOf(svg, 'Selection')]).toEqual([own, []]);
  });

  it('have nodes for their callouts, and all while they are zoomed in, with their selection', () => {
    // 300.01 is the value of day 100, the only one that gets a callout.
    const callout = { top: [{ dataContext: [{ n: 300.01 }] }] };
    const zoom = { enablement: 'enabled' };
    const { chart, all, svg, service } = denseColumns('column', { zoom }, { callout });
    const counts = () => [
      ...['.v-bar-series', '.v-datapoint-selected'].map((selector) => all(selector).length),
      shapesOf(svg, 'Selection').length,
    ];
    // As many steps out as in, so that the chart returns to its first scale.
    const zoomBy = (key: 'plus' | 'minus') => {
      for (let step = 0; step < 4; step++) {
        service.fireEvent({ name: key, data: {} });
      }
    };
    chart.selection([{ data: { measureNames: 'm' } }]);

    zoomBy('plus');
    // Zoomed in, nodes replace the paths. Each day has one for "n" and one for "m", and since all
    // of "m" is selected, that is half of them. Zoomed out again, one outline stands for the whole
    // selection, and the only node left belongs to the callout.
    expect(counts()).toEqual([0, all('.v-datapoint').length / 2, 0]);
    zoomBy('minus');
    expect(counts()).toEqual([3, 0, 1]);
    expect([all('.v-datapoint').length, all('.v-callout').length]).toEqual([1, 1]);
  });
});

describe('bars', () => {
  it('are found in a rectangle only as far as they are in view, at any scale', () => {
    const rows = Array.from({ length: 80 }, (_, n) => ({ city: `C${n}`, year: 1, n: n + 1 }));
    const properties = { plotArea: { isFixedDataPointSize: true } };
    const { service } = selectable({}, { rows, properties });
    const plot = service.getPlot()!;
    const { width, height } = plot.getSize();
    // The rectangle is 999 wide and so reaches past the right edge of the plot. Left and height
    // are multiplied by the ratio to cover the same bars on an enlarged chart.
    const within = (left: number, ratio = 1) =>
      plot
        .hitTest({ left: left * ratio, top: 0, width: 999, height: height * ratio })
        .map(({ rawData }) => rawData?.valueAxis);

    // Scrolls to the far end, so that the bar with 80 is at the right edge. A strip of 30 pixels
    // then holds one or two bars, and one that starts beyond the plot finds none, even though it
    // has a size.
    service.getStatusManager().set('plot.transform.translate', { x: -9999 });
    const last = within(width - 30);
    expect([last.at(-1), last.length < 3, within(width + 1)]).toEqual([80, true, []]);

    vi.spyOn(Geometry, 'boxOf').mockReturnValue({ x: 0, y: 0, width: 2 * width, height });
    expect(within(width - 30, 2)).toEqual(last);
  });
});

// The axis ends at 10, so the 50 on day 2 is passed over between 2 and 4. Both ends of the range
// belong to it: from 0 to 0 finds day 0. A missing end gives an empty list, and no range at all
// gives undefined.
it('finds the points of a range of time whose values are on the axis', () => {
  const { service } = selectable(
    {},
    {
      type: 'timeseries_column',
      rows: [1, 2, 50, 4].map((n, day) => ({ t: day * DAY, n })),
      bindings: { timeAxis: ['t'], valueAxis: ['n'] },
      fields: { t: { dataType: 'Date' } },
      properties: { general: { showAsUTC: true } },
      scales: [{ feed: 'valueAxis', min: 0, max: 10 }],
    },
  );
  const between = (start?: number, end?: number) =>
    service
      .getPlot()
      ?.hitTestForRangeSelection?.({ start, end })
      ?.map((id) => service.getDataModel()?.getDataPoint(id)?.context().n);

  expect([between(DAY, 3 * DAY), between(0, 0), between(0), between()]).toEqual([
    [2, 4],
    [1],
    [],
    undefined,
  ]);
});
