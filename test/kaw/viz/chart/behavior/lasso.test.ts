/*
 * Drags a pointer across drawn charts and checks what a lasso or a range of time selects, which
 * events it reports, and when the band of a range stays, moves or vanishes. open draws the chart
 * for a mouse and logs events in the order they arrive, while near turns a point's number and a
 * pixel offset into a place to press or release. withBand makes a first range, from which the
 * tests of later changes start. The last table tries the crossing of line segments without a
 * chart.
 */
import { describe, expect, it } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import Outlines from '../../../../../src/kaw/viz/chart/behavior/config/lasso/Outlines.ts';
import {
  click,
  drag,
  hover,
  middleOf,
  pointer,
  scalePage,
  useDevice,
} from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart } from '../../../../support/charts.ts';

const DAY = 86_400_000;
const FIRST_DAY = Date.UTC(2024, 0, 1);
/**
 * Sales identifies a row, and its position in this list serves as the data-id used by mark. Period
 * runs 2023010, 2023011, 2023012 and then, with 988 added from the fourth row on, 2024001 to
 * 2024003, so the fiscal year changes between the third and fourth rows.
 */
const rows = [50, 80, 60, 90, 70, 40].map((Sales, i) => ({
  Shop: `S${i}`,
  Day: FIRST_DAY + i * DAY,
  Period: String(2023010 + i + (i > 2 ? 988 : 0)),
  Sales,
  Cost: 5,
}));
const OVER_TIME: Partial<ChartRequest> = {
  type: 'timeseries_column',
  bindings: { timeAxis: ['Day'], valueAxis: ['Sales'] },
  fields: { Day: { dataType: 'Date' } },
};

/**
 * Properties are taken out of the request first, or spreading the rest would overwrite the merged
 * ones. An interaction inside them replaces the first argument entirely, so a caller who passes
 * one has to repeat the settings it still needs.
 */
function open(interaction: object = {}, { properties, ...more }: Partial<ChartRequest> = {}) {
  useDevice('mouse');
  const { chart, svg } = createChart({
    type: 'column',
    rows,
    bindings: { categoryAxis: ['Shop'], valueAxis: ['Sales'] },
    properties: { general: { showAsUTC: true }, interaction, ...properties },
    ...more,
  });
  // One shared list keeps the order across different event names, which separate lists would lose.
  const events: [string, any][] = [];
  for (const name of ['lassoStart', 'lassoEnd', 'selectData', 'deselectData']) {
    chart.on(name, (payload: unknown) => events.push([name, payload]));
  }
  const bound = () => svg.querySelector('.v-plot-bound')!;
  const mark = (id: number) => svg.querySelector(`.v-datapoint[data-id="${id}"]`)!;
  /** Near the foot of the plot, so many pixels right of a mark's middle. */
  const near = (id: number, dx = 0) => {
    // Boxes are measured on every call, so a place asked for after a resize or a zoom fits the new
    // layout.
    const { y, height } = Geometry.boxOf(bound());
    return { on: bound(), x: middleOf(mark(id)).x + dx, y: y + height - 10 };
  };

  return {
    chart,
    svg,
    events,
    bound,
    mark,
    near,
    // Without a comparator sort() compares as text, which orders the two-digit Sales and also puts
    // 5 before 90. It does not order numbers of differing length in general.
    selected: () =>
      chart
        .selection()
        .map(({ data }: any) => data.Sales ?? data.Cost)
        .sort(),
    band: () => svg.querySelector('.v-m-action-layerrange-content > rect'),
  };
}

describe('a lasso', () => {
  it.each([1, 0.5])(
    'is drawn under the pointer and selects what it touches, at scale %d',
    (scale) => {
      const { svg, events, near, selected } = open();
      scalePage(scale);
      // Both places are measured after the page is scaled. The drag runs left and upwards, so the
      // release point becomes the top left corner of the box, 50 pixels above the start.
      const [from, to] = [near(3), { ...near(1), y: near(1).y - 50 }];

      pointer('mousedown', from);
      pointer('mousemove', to);
      const box = Geometry.boxOf(svg.querySelector('.v-m-action-layerlasso rect')!);
      expect([box.x, box.y, box.height]).toEqual([to.x, to.y, 50].map((n) => expect.closeTo(n)));
      pointer('mouseup', to);

      expect(svg.querySelector('.v-m-action-layerlasso')).toBeNull();
      // From the fourth point back to the second, the lasso also touches the one between them:
      // Sales 90, 60 and 80.
      expect(selected()).toEqual([60, 80, 90]);
      expect(events.map(([name]) => name)).toEqual(['lassoStart', 'selectData', 'lassoEnd']);
    },
  );

  // The first drag selects 50 and 80. The second covers 80 and 60: alone it replaces the
  // selection, while with ctrl or in mode MULTIPLE it adds to it. The third covers the same two
  // points again and must change nothing, where toggling would remove them.
  it.each([
    ['EXCLUSIVE', {}, [60, 80], []],
    ['EXCLUSIVE', { ctrlKey: true }, [50, 60, 80], [50, 60, 80]],
    ['MULTIPLE', {}, [50, 60, 80], [50, 60, 80]],
  ])('in mode %s with %o never toggles', (mode, init, afterSecond, afterEmpty) => {
    const { svg, near, selected } = open({ selectability: { mode } });

    drag(near(0), near(1));
    drag(near(1), near(2), init);
    drag(near(2), near(1), init);
    expect(selected()).toEqual(afterSecond);
    // This small drag in the corner touches no point. It clears the selection where a lasso
    // replaces, and leaves it where a lasso adds.
    drag({ on: svg, x: 2, y: 2 }, { on: svg, x: 12, y: 12 }, init);
    expect(selected()).toEqual(afterEmpty);
  });

  it.each([{ mode: 'single' }, { mode: 'NONE' }, { plotLassoSelection: false }])(
    'does not begin with %o',
    (selectability) => {
      const { events, near } = open({ selectability });

      drag(near(0), near(2));
      expect(events).toEqual([]);
    },
  );

  it('passes beneath a tooltip, and leaves no hover on the point where it began', () => {
    const { svg, mark } = open();
    const tooltips = svg.parentElement!.querySelector<HTMLElement>('.v-m-tooltip-container')!;

    // The first point is hovered before the press, so that a hover mark left over from the start
    // would show up at the end.
    hover(mark(0));
    pointer('mousedown', mark(0));
    pointer('mousemove', mark(2));
    // While the lasso is drawn the tooltip takes no pointer events, so it cannot come between the
    // pointer and the chart. Afterwards the inline style is empty again.
    expect(tooltips.style.pointerEvents).toBe('none');
    pointer('mouseup', mark(2));
    hover({ on: svg, x: 1, y: 1 });
    expect([tooltips.style.pointerEvents, svg.querySelector('.v-datapoint-hover')]).toEqual([
      '',
      null,
    ]);
  });

  it('leaves out the points that are scrolled out of sight', () => {
    const window = {
      start: { categoryAxis: { Shop: 'S2' } },
      end: { categoryAxis: { Shop: 'S3' } },
    };
    const { svg, selected } = open({}, { type: 'line', properties: { plotArea: { window } } });

    // The drag spans nearly the whole drawing, yet just the points of S2 and S3, inside the
    // window, may be selected.
    drag({ on: svg, x: 1, y: 1 }, { on: svg, x: 799, y: 499 });
    expect(selected()).toEqual([60, 90]);
  });

  // Near the foot of the plot the drag is well away from the points themselves, so what counts is
  // the part of the area belonging to a point. Starting 20 pixels right of the third point is
  // still in its part; 100 pixels right is in that of the fourth.
  it.each([
    ['within its part', 0, 10, [60]],
    ['across the border of two parts', 20, 100, [60, 90]],
  ])('selects the point of an area from %s', (_, from, to, expected) => {
    const { near, selected } = open({}, { type: 'area' });

    drag(near(2, from), { ...near(2, to), y: near(2).y - 20 });
    expect(selected()).toEqual(expected);
  });

  it('takes whole periods where the chart selects by periods', () => {
    const bindings = { timeAxis: ['Day'], color: ['measureNames'], valueAxis: ['Sales', 'Cost'] };
    const { mark, selected } = open(
      { selectByTimeAxisGroup: true },
      { ...OVER_TIME, type: 'timeseries_line', bindings },
    );
    const { x, y } = middleOf(mark(3));

    // A box of 18 by 18 pixels around a single mark is enough to select both measures of its day,
    // Sales 90 and Cost 5.
    drag({ on: mark(3), x: x - 9, y: y - 9 }, { on: mark(3), x: x + 9, y: y + 9 });
    expect(selected()).toEqual([5, 90]);
  });

  it('finds the points of a plot that draws no node for each', () => {
    const { svg, bound, selected } = open(
      {},
      {
        ...OVER_TIME,
        type: 'timeseries_line',
        rows: Array.from({ length: 1000 }, (_, i) => ({ Day: FIRST_DAY + i * DAY, Sales: i })),
        properties: {
          plotArea: {
            marker: { hoverOnlyMode: true },
            window: { start: 'firstDataPoint', end: 'lastDataPoint' },
          },
        },
      },
    );
    const { x, y, width, height } = Geometry.boxOf(bound());

    expect(svg.querySelector('.v-datapoint')).toBeNull();
    // Without nodes there is no mark to aim at, so the strip is placed by the plot itself: 16
    // pixels wide, over its full height, around the middle. Sales equals the row number, so the
    // points found there must lie near 500.
    drag({ on: svg, x: x + width / 2 - 8, y }, { on: svg, x: x + width / 2 + 8, y: y + height });
    expect(selected().length).toBeGreaterThan(15);
    expect(selected().filter((value) => Math.abs(value - 500) > 25)).toEqual([]);
  });
});

describe('a range of time', () => {
  const RANGE = { selectability: { plotLassoMode: 'range' } };

  function withBand(more?: Partial<ChartRequest>) {
    const drawn = open(RANGE, { ...OVER_TIME, ...more });

    // The band reaches 20 pixels beyond the second and third points and so holds Sales 80 and 60.
    // Its edges, at (1, -20) and (2, 20), are what the offsets in the later tests refer to.
    drag(drawn.near(1, -20), drawn.near(2, 20));
    return drawn;
  }

  it.each([1, 1.5])('stays as a band, and is reported with its points, at scale %d', (scale) => {
    scalePage(scale);
    const { events, band, near, selected } = withBand();
    const { start, end } = events.find(([name]) => name === 'selectData')![1].dateTimeRange;

    expect(selected()).toEqual([60, 80]);
    expect(Geometry.boxOf(band()!).x).toBeCloseTo(near(1, -20).x);
    // The edges are reported as the times under the pointer, not moved to a point: the start falls
    // within day 0, before the second point, and the end within day 2, after the third.
    expect([start, end].map(({ Day }) => Math.floor((Day - FIRST_DAY) / DAY))).toEqual([0, 2]);
    // The offsets are symmetrical, so the middle must be 1.5 days after the first. A precision of
    // -6 allows an error below 500,000 milliseconds, a little over eight minutes.
    expect((start.Day + end.Day) / 2 - FIRST_DAY).toBeCloseTo(1.5 * DAY, -6);
  });

  // A press 3 pixels outside an edge still takes hold of it, while one 6 pixels outside starts a
  // new band. When the left edge passes the right one, the old right edge becomes the left: the
  // band then runs from (2, 20) to (4, 20) and holds 90 and 70 in place of 80 and 60.
  it.each([
    ['its left edge, from just outside', [1, -23], [0, -23], [50, 60, 80], []],
    ['its right edge', [2, 23], [1, 23], [80], [60]],
    ['its left edge past the right one', [1, -20], [4, 20], [70, 90], [60, 80]],
    ['its body', [1, 0], [2, 0], [60, 90], [80]],
    ['its body up to the end of the plot', [1, 0], [5, 50], [40], [60, 80]],
    ['a new band beside it', [2, 26], [3, 20], [90], [60, 80]],
    ['a new band over nothing', [4, 20], [4, 40], [], [60, 80]],
  ])('changes by dragging %s', (_, [a, da], [b, db], inside, dropped) => {
    const { svg, events, near, selected } = withBand();

    drag(near(a, da), near(b, db));
    const deselected = events.flatMap(([name, event]) =>
      name === 'deselectData' ? event.data : [],
    );
    expect(selected()).toEqual(inside);
    expect(deselected.map(({ data }) => data.Sales).sort()).toEqual(dropped);
    // A new band replaces the old one, and it stays even when it holds no point.
    expect(svg.querySelectorAll('.v-m-action-layerrange-content > rect')).toHaveLength(1);
    expect(svg.querySelectorAll('.v-datapoint-selected')).toHaveLength(inside.length);
  });

  it('follows its times through a resize and a zoom, and ends with new settings', () => {
    // RANGE is repeated here because this interaction object replaces the one that withBand passes
    // to open.
    const properties = { interaction: { ...RANGE, zoom: { enablement: 'enabled' } } };
    const { chart, band, near } = withBand({ properties });
    // Compares the middle of the band with the middle between the two points it was drawn around.
    // Both are measured afresh, so the difference stays near zero as long as the band keeps to its
    // times.
    const offCentre = () => middleOf(band()!).x - (near(1).x + near(2).x) / 2;

    chart.size({ width: 500, height: 400 });
    expect(offCentre()).toBeCloseTo(0, 0);
    chart.zoom({ direction: 'in' });
    expect(offCentre()).toBeCloseTo(0, 0);
    chart.update({ properties: { title: { text: 'Other' } } });
    expect(band()).toBeNull();
  });

  it('leaves no band behind when the chart changes under the pointer', () => {
    const { chart, svg, band, near } = open(RANGE, OVER_TIME);

    pointer('mousedown', near(1));
    pointer('mousemove', near(2));
    // The button is still down at this moment. The move and release that follow go to the SVG and
    // must not draw the band again.
    chart.update({ properties: { title: { text: 'Other' } } });
    pointer('mousemove', { ...near(3), on: svg });
    pointer('mouseup', { ...near(3), on: svg });
    expect(band()).toBeNull();
  });

  it.each([
    ['categories', {}, 6],
    ['no data', { ...OVER_TIME, rows: [] }, 0],
  ])('vanishes when it is let go over %s', (_, request, count) => {
    const { bound, band, selected } = open(RANGE, request);
    const { x, y, width } = Geometry.boxOf(bound());

    // The drag runs along the top edge without any height and still selects all six shops, as a
    // range takes no account of the vertical position.
    drag({ on: bound(), x, y }, { on: bound(), x: x + width, y });
    expect([band(), selected().length]).toEqual([null, count]);
  });

  it('vanishes with its behaviour', () => {
    const { chart, band } = withBand();

    chart.update({ properties: { interaction: { behaviorType: 'noHoverBehavior' } } });
    expect(band()).toBeNull();
  });

  it('does not begin outside the plot', () => {
    const { svg, events, near } = open(RANGE, OVER_TIME);

    // The press decides: it falls outside the plot, so nothing starts, even though the release is
    // over a point.
    drag({ on: svg, x: 2, y: 2 }, near(3));
    expect(events).toEqual([]);
  });

  it('gives way to a click on a time label', () => {
    const { svg, band, selected } = withBand();

    // The last label is that of the sixth day, so its point, Sales 40, replaces the two that the
    // band had selected.
    click([...svg.querySelectorAll('.v-timeaxis-item')].at(-1)!);
    expect([band(), selected()]).toEqual([null, [40]]);
  });

  it('is one of whole periods in fiscal time', () => {
    const { chart, events, band, near, selected } = open(RANGE, {
      type: 'timeseries_column',
      bindings: { timeAxis: ['Period'], valueAxis: ['Sales'] },
      fields: { Period: { dataType: 'Date', timeUnitType: 'fiscalyearperiod' } },
      properties: {
        timeAxis: {
          levels: ['fiscal_period', 'fiscal_year'],
          fiscal: { periodNumbers: { regular: 12 } },
        },
      },
    });

    drag(near(2, -20), near(3, 20));
    expect(selected()).toEqual([60, 90]);
    // The band is widened or cut to periods, which are reported as numbers although the rows hold
    // strings. Index 1 is the selectData event, which follows lassoStart.
    expect(events[1][1].dateTimeRange).toEqual({
      start: { Period: 2023012 },
      end: { Period: 2024001 },
    });
    chart.size({ width: 500, height: 400 });
    // The left edge now sits at the middle of the third point's mark, no longer 20 pixels before
    // it where the drag began.
    expect(Geometry.boxOf(band()!).x).toBeCloseTo(near(2).x, 0);
  });
});

// Each list holds x and y of one end, then of the other. Shared end points and overlaps count as
// crossing. In the last row the lines would meet at (2, 2), but the second segment already stops
// at (3, 1).
it.each([
  ['cross', [0, 0, 4, 4], [0, 4, 4, 0], true],
  ['touch', [0, 0, 4, 0], [2, 0, 2, 4], true],
  ['overlap on one line', [0, 0, 4, 0], [3, 0, 9, 0], true],
  ['lie apart on one line', [0, 0, 4, 0], [5, 0, 9, 0], false],
  ['would cross if they were longer', [0, 0, 4, 4], [4, 0, 3, 1], false],
])('segments that %s', (_, first, second, expected) => {
  const [a, b] = [first, second].map(([x, y, x2, y2]) => [
    { x, y },
    { x: x2, y: y2 },
  ]);
  expect(Outlines.cross(a, b)).toBe(expected);
});
