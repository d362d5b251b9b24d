/*
 * Draws charts that repeat one plot for the members of a dimension, and compares the SVG and the
 * module tree with small tables of known numbers. tableOf builds the data, drawTrellis makes a
 * chart from it and hands back its main module, and cellsOf and salesOf read the single charts out
 * of that module. Timers are faked for the whole file, so a test that updates or resizes a chart
 * has to run them before it looks at the result. The later tests turn pies by dragging and draw a
 * matrix of scatter plots.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import chartTypes from '../../../../src/kaw/viz/classic/manifests/Viz.ts';
import startEngine from '../../../../src/kaw/viz/classic/startEngine.ts';
import DataGraphics from '../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { click, useDevice } from '../../../support/chartInput.ts';
import { createClassicChart } from '../../../support/classicCharts.ts';
import { crosstable, valuesOf } from '../../../support/classicData.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';

beforeEach(() => {
  // Vitest calls the function returned from here after the test, which brings the real timers back
  // even when the test fails.
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const REGIONS = ['North', 'North', 'South'];
const YEARS = [2020, 2021, 2020];
const MONTHS = ['Jan', 'Feb'];
/**
 * In the default table the tens tell the member and the units the month, so a number found in a
 * chart shows where it came from: member 1 in month 0 gives (1 + 1) * 10 + 0 = 20.
 */
const valueAt = (month: number, member: number) => (member + 1) * 10 + month;
/**
 * Regions and years are paired by position into the members of the first axis, so both lists need
 * the same length. Values have a row for each month and a column for each member: Sales is [[10,
 * 20, 30], [11, 21, 31]] by default. The factor applies after the 100 for Cost is added, so 2
 * turns 110 into 220.
 */
const tableOf = (regions = REGIONS, years: (number | string)[] = YEARS, factor = 1) =>
  crosstable(
    [{ Region: regions, Year: years }, { Month: MONTHS }],
    ['Sales', 'Cost'].map((name, measure) => ({
      [name]: MONTHS.map((_, month) =>
        regions.map((_region, member) => factor * (valueAt(month, member) + 100 * measure)),
      ),
    })),
  );

function drawTrellis(type = 'multi_dual_column', options = {}, dataset = tableOf(), feeding?: any) {
  const { svg, chart } = createClassicChart({ type, dataset, options, feeding } as any);
  // The timers are faked, so work that the chart has put off would not happen by itself. The
  // module tree is read only after this.
  vi.runAllTimers();
  const component = chart.controller!.rootUIComponent!;
  return { svg, chart, main: component.modules()['root.main'] as ClassicModule };
}

/**
 * The plot of the main module is a list with a module for each chart, and such a module has a plot
 * of its own. That is why values and scales are read through a second modules().plot.
 */
const cellsOf = (main: ClassicModule): ClassicModule[] => main.modules().plot;
/** Of each chart the values of the first measure. */
const salesOf = (main: ClassicModule) =>
  cellsOf(main).map((cell) =>
    Object.values(valuesOf(cell.modules().plot._data)[0])[0].flat().join(' '),
  );

describe('a trellis', () => {
  it.each([
    [1, '2x2', ['10 11', '30 31', '20 21']],
    [0, '3x1', ['10 11', '20 21', '30 31']],
    [2, '1x3', ['10 11', '20 21', '30 31']],
  ])(
    'with %i dimensions in columns is a grid of %s charts',
    (numberOfDimensionsInColumn, grid, sales) => {
      const { main, svg } = drawTrellis('multi_dual_column', {
        multiLayout: { numberOfDimensionsInColumn },
      });
      const boxes = [...svg.querySelectorAll('.v-m-main > .v-m-plot > g')].map((cell) =>
        cell.querySelector('.v-m-plot > .v-bound')!.getBoundingClientRect(),
      );
      // Counts the different left or top edges in whole pixels. With one dimension in columns the
      // charts are North 2020, South 2020 and North 2021, which gives two tops and two lefts: 2x2,
      // although South 2021 has no chart.
      const places = (side: 'x' | 'y') => new Set(boxes.map((box) => Math.round(box[side]))).size;

      expect([`${places('y')}x${places('x')}`, salesOf(main)]).toEqual([grid, sales]);
      expect(
        new Set(boxes.map(({ width, height }) => `${Math.round(width)} ${Math.round(height)}`))
          .size,
      ).toBe(1);
      const scales = cellsOf(main).map((cell) => cell.modules().plot.primaryScale().domain());
      // One chart holds 10 and 11, another 30 and 31. Without a common domain, columns of equal
      // height would stand for different numbers.
      expect(scales).toEqual(scales.map(() => scales[0]));
    },
  );

  it.each([
    [2, 15],
    [12, 2],
  ])('of %i charts has %i pixels between them', (count, gap) => {
    // The same number serves as region and as year, so no pair repeats.
    const members = Array.from({ length: count }, (_, member) => member);
    const { main, svg } = drawTrellis('multi_pie', {}, tableOf(members.map(String), members));
    const { width } = svg.querySelector('.v-m-plot > .v-bound')!.getBoundingClientRect();

    for (const cell of cellsOf(main)) {
      // The gap comes off the share of each chart, not just off the spaces between them: two
      // charts give up 30 pixels together, not 15.
      expect(cell.width()).toBeCloseTo(width / count - gap, 5);
    }
  });

  it('keeps the legend of its bubbles while it grows with them', () => {
    const dataset = crosstable(
      [{ Region: ['a', 'b', 'c', 'd'] }],
      ['x', 'y', 'size'].map((name) => ({ [name]: [[10, 20, 30, 40]] })),
    );
    // The position in this list decides the measure group below: bubbleWidth stands at index 2 and
    // so is bound to group 3, the size.
    const feeding = ['primaryValues', 'secondaryValues', 'bubbleWidth'];
    const { svg, chart } = drawTrellis('multi_bubble', {}, dataset, [
      { feedId: 'multiplier', binding: [{ type: 'analysisAxis', index: 1 }] },
      ...feeding.map((feedId, index) => ({
        feedId,
        binding: [{ type: 'measureValuesGroup', index: index + 1 }],
      })),
    ]);

    // Goes through ten widths from 400 to 490, since a legend that fits at one width could drop
    // out at the next.
    for (let width = 400; width < 500; width += 10) {
      chart.size({ width, height: 300 });
      vi.runAllTimers();
      expect(svg.querySelector('.v-m-sizeLegend circle')).not.toBeNull();
    }
  });

  it('has as many charts as there are members, with the values of the present data', () => {
    const { chart, main, svg } = drawTrellis();
    // Kept to find out below whether new data reuses the module of the first chart or replaces it.
    const before = cellsOf(main);
    const draw = (table: ReturnType<typeof tableOf>) => {
      chart.update({ data: table._crosstableDataset });
      vi.runAllTimers();
    };

    draw(tableOf(REGIONS, YEARS, 2));
    expect([salesOf(main), cellsOf(main)[0] === before[0]]).toEqual([
      ['20 22', '60 62', '40 42'],
      true,
    ]);
    // One member with two months and two measures leaves 2 * 2 = 4 data points. The data range has
    // to shrink as well, because the largest Sales value is now 11 and no longer 62.
    draw(tableOf(['North'], [2020]));
    expect([salesOf(main), svg.querySelectorAll('.v-datapoint').length]).toEqual([['10 11'], 4]);
    expect(main.primaryDataRange().max).toBeLessThan(20);
    draw(tableOf());
    expect(salesOf(main)).toHaveLength(3);

    // A change of layout without new data must also regroup the charts: with no dimension in
    // columns they follow the order of the members again, 20 21 before 30 31.
    chart.update({ properties: { multiLayout: { numberOfDimensionsInColumn: 0 } } });
    vi.runAllTimers();
    expect(salesOf(main)).toEqual(['10 11', '20 21', '30 31']);
  });

  it('keeps one value scale for all charts, whatever the user fixes and releases', () => {
    const { chart, main } = drawTrellis();
    // Works on the same chart at each call, so the order of the calls below matters: releasing the
    // range has to undo the fixed one before it. A single string in the result means that the
    // charts agree on their domain.
    const scales = (scale: object) => {
      chart.update({ properties: { yAxis: { scale } } });
      vi.runAllTimers();
      const domains = cellsOf(main).map((cell) => cell.modules().plot.primaryScale().domain());
      return [...new Set(domains.map(String))];
    };

    // The released scale spans 0 to 40 for values from 10 to 31. An open end keeps that 40 while
    // the fixed end moves to 5, and neither -50 nor 100 from the first call comes back.
    expect([
      scales({ fixedRange: true, minValue: -50, maxValue: 100 }),
      scales({ fixedRange: false }),
      scales({ fixedRange: true, minValue: 5, maxValue: 'open' }),
    ]).toEqual([['-50,100'], ['0,40'], ['5,40']]);
  });

  it('has its numbers once, beside charts that are too narrow for them', () => {
    const members = [...'ABCD'];
    const options = { multiLayout: { numberOfDimensionsInColumn: 2 } };
    const { chart, svg } = drawTrellis('multi_dual_column', options, tableOf(members, members));
    // Gives the number of shared scales, left axes and right axes that show digits. The width goes
    // down, up and down again on one chart, so the third result proves that the charts get their
    // own numbers back.
    const numbersAt = (width: number) => {
      chart.size({ width, height: 200 });
      vi.runAllTimers();
      // Elements without a digit are passed over, so an empty group does not count. The members
      // are letters here, which leaves digits to the numbers of the scales.
      const labelled = (selector: string) =>
        [...svg.querySelectorAll(selector)].filter(({ textContent }) => /\d/.test(textContent!));
      return [
        labelled('.v-shared-scale').length,
        labelled('.v-m-plot .v-m-yAxis').length,
        labelled('.v-m-plot .v-m-yAxis2').length,
      ];
    };

    expect([numbersAt(1000), numbersAt(343), numbersAt(1000), numbersAt(200)]).toEqual([
      [0, 4, 4],
      [2, 0, 0],
      [0, 4, 4],
      // the names of the charts matter more
      [0, 0, 0],
    ]);
  });

  it('has its numbers also when it is opened again with the properties that it was saved with', () => {
    const members = [...'ABCDEF'];
    const table = tableOf(members, members);
    const numbersOf = (svg: Element) =>
      [...svg.querySelectorAll('.v-shared-scale text')].map((text) => text.textContent);
    const options = { multiLayout: { numberOfDimensionsInColumn: 2 } };
    const { chart, svg } = drawTrellis('multi_dual_column', options, table);
    // The properties are read after the first chart has been drawn, so whatever drawing has
    // written into them is fed back in here.
    const reopened = drawTrellis('multi_dual_column', chart.getProperties(), table);

    // Without this check two charts that both lack their numbers would pass as equal.
    expect(numbersOf(svg)).not.toEqual([]);
    expect(numbersOf(reopened.svg)).toEqual(numbersOf(svg));
  });

  it('turns the numbers of its shared scales before they cost the names of charts', () => {
    const members = Array.from({ length: 12 }, (_, member) => `R${member}`);
    // The values run up to 1e7 * 11 = 110000000, which makes the labels wide enough to compete
    // with the twelve names for room.
    const values = MONTHS.map(() => members.map((_, member) => 1e7 * member));
    const table = crosstable(
      [{ Region: members }, { Month: MONTHS }],
      [{ Sales: values }, { Cost: values }],
    );
    const { svg, chart } = drawTrellis('multi_dual_column', {}, table);
    chart.size({ width: 360, height: 300 });
    vi.runAllTimers();

    const numbers = [...svg.querySelectorAll('.v-shared-scale text')];
    expect(numbers.length).toBeGreaterThan(3);
    // The numbers stand upright on their side, and the twelve names in the next check are still
    // complete.
    expect(numbers.every((text) => text.getAttribute('transform')?.includes('-90'))).toBe(true);
    expect(svg.querySelectorAll('.v-m-main > .v-m-xAxis2 text')).toHaveLength(12);
  });

  it('keeps the numbers below its bars apart, which would read as one beside those of the next', () => {
    const members = [...'ABCD'];
    const options = { multiLayout: { numberOfDimensionsInColumn: 2 } };
    const { svg, chart } = drawTrellis('multi_dual_bar', options, tableOf(members, members));
    chart.size({ width: 360, height: 300 });
    vi.runAllTimers();
    const boxes = [...svg.querySelectorAll('.v-m-plot .v-m-xAxis text')]
      .filter(({ textContent }) => /\d/.test(textContent!))
      .map((text) => text.getBoundingClientRect())
      .sort((one, other) => one.x - other.x);
    // slice(1) shifts the index by one, so boxes[index] is the neighbour to the left. The sort by
    // x before it is needed because document order need not run from left to right across the
    // charts.
    const gaps = boxes.slice(1).map(({ x }, index) => x - boxes[index].right);

    // With more numbers than charts, at least one chart has two. It also keeps the next check from
    // passing on an empty list, whose minimum is Infinity.
    expect(boxes.length).toBeGreaterThan(members.length);
    expect(Math.min(...gaps)).toBeGreaterThan(6);
  });

  it('has the upright scale of its bubbles once, where each chart is too narrow for it', () => {
    const members = [...'ABCDEF'];
    const values = [[10, 20, 30, 40, 50, 60]];
    const columns = ['x', 'y', 'size'].map((name) => ({ [name]: values }));
    const { svg, chart } = drawTrellis(
      'multi_bubble',
      {},
      crosstable([{ Area: members }], columns),
    );
    chart.size({ width: 360, height: 300 });
    vi.runAllTimers();
    expect(svg.querySelector('.v-shared-scale')?.textContent).toMatch(/\d/);
  });

  it('has settled with its size legend at the first drawing', () => {
    const sizes = { Size: [[100, 20000, 3000]] };
    const table = crosstable(
      [{ Region: ['North', 'South', 'West'] }],
      [{ Sales: [[1, 2, 3]] }, { Cost: [[3, 1, 2]] }, sizes],
    );
    const { chart, main } = drawTrellis('multi_bubble', {}, table);
    const before = main.width();

    // An update that changes nothing lays the chart out once more. If the first drawing had not
    // yet allowed for the legend, the width would move here; less than half a pixel is tolerated.
    chart.update({ properties: {} });
    vi.runAllTimers();
    expect(main.width()).toBeCloseTo(before, 0);
  });

  it.each([
    [
      'members of the second axis',
      { axisLabels: ['1'], multiplier: ['2'] },
      ['10 20 30', '11 21 31'],
    ],
    [
      'measures',
      { axisLabels: ['1'], regionColor: ['2'], multiplier: ['*'] },
      ['10 20 30 11 21 31', '110 120 130 111 121 131'],
    ],
  ])('can repeat its chart for %s', (_, feeds, sales) => {
    // A star stands for the names of the measures, other items for the number of an axis: 1 has
    // the regions and years, 2 the months.
    const bind = (items: string[]) =>
      items.map((item) =>
        item === '*'
          ? { type: 'measureNamesDimension' }
          : { type: 'analysisAxis', index: Number(item) },
      );
    const feeding = [
      ...Object.entries(feeds).map(([feedId, items]) => ({ feedId, binding: bind(items) })),
      { feedId: 'primaryValues', binding: [{ type: 'measureValuesGroup', index: 1 }] },
      { feedId: 'secondaryValues', binding: [{ type: 'measureValuesGroup', index: 2 }] },
    ];
    const { main, svg } = drawTrellis('multi_dual_column', {}, tableOf(), feeding);

    // flatMap skips groups without a measure, so the first measure is found whichever group holds
    // it.
    expect(
      cellsOf(main).map(({ modules }) =>
        valuesOf(modules().plot._data).flatMap(Object.values)[0].flat().join(' '),
      ),
    ).toEqual(sales);
    // Both ways of repeating show the same 12 values: two months with 3 members and 2 measures, or
    // two measures with 3 members and 2 months.
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(12);
  });

  it('selects the charts below a header', () => {
    useDevice('mouse');
    const { svg } = drawTrellis();
    const header = [...svg.querySelectorAll('.v-m-main > .v-m-xAxis2 .v-axis-item')].find(
      ({ textContent }) => textContent === '2021',
    )!;

    click(header);
    vi.runAllTimers();
    const selected = [...svg.querySelectorAll('.v-datapoint-selected')];
    const shownBy = (node: Element) => DataGraphics.getContext<{ val: number }>(node)!.val;
    // North 2021 is the one member below this header, with 20 and 21 for Sales and 120 and 121 for
    // Cost. sort() without a comparer orders them as text, which puts 120 before 20.
    expect(selected.map(shownBy).sort()).toEqual([120, 121, 20, 21]);
  });
});

it('a trellis has its charts turned one by one where its type wants that', () => {
  startEngine();
  // The new type takes everything from the pie trellis and adds a rotate controller to the plot,
  // the module that exists once for each chart.
  chartTypes.register({
    id: 'viz/turning_pies',
    base: 'viz/multi_pie',
    modules: {
      root: {
        modules: {
          main: {
            modules: {
              plot: { modules: { rotate: { id: 'kaw.viz.modules.controller.rotate' } } },
            },
          },
        },
      },
    },
  });
  const { main, svg } = drawTrellis('turning_pies');
  const point = (type: string, clientX: number) => new MouseEvent(type, { clientX, bubbles: true });
  const anglesOf = () => cellsOf(main).map((cell) => cell.properties().yAngle);

  // The drag starts on a slice, but its moves go to the window, so it continues outside the chart.
  // From 50 to 30 turns the pie by 20 / 2 = 10 degrees, and the pies beside it stay at 0.
  svg.querySelector('.v-datapoint')!.dispatchEvent(point('pointerdown', 50));
  window.dispatchEvent(point('pointermove', 30));
  expect(anglesOf()).toEqual([10, 0, 0]);
  // From 50 to 450 is -400 / 2 = -200 degrees, kept as 160 within the full circle. After pointerup
  // the move to 30 must change nothing.
  window.dispatchEvent(point('pointermove', 450));
  window.dispatchEvent(point('pointerup', 450));
  window.dispatchEvent(point('pointermove', 30));
  expect(anglesOf()).toEqual([160, 0, 0]);
});

describe('a scatter matrix', () => {
  const matrix = crosstable(
    [{ Land: ['A', 'B'] }],
    [{ Sales: [[1, 2]], Cost: [[30, 40]], Profit: [[500, 600]] }],
  );
  const titlesOf = (svg: Element) =>
    [...svg.querySelectorAll('.v-subtitle')].map(({ textContent }) => textContent);

  it('has each measure against each other, and names them all', () => {
    const { main, svg } = drawTrellis('scatter_matrix', {}, matrix);
    // The titles come as one flat list, cut here into rows of three.
    const rows = Array.from({ length: 3 }, (_, row) => titlesOf(svg).slice(3 * row, 3 * row + 3));
    const cell = cellsOf(main)[1].modules().plot;

    expect(rows).toEqual([
      ['Sales', 'Cost - Sales', 'Profit - Sales'],
      ['Sales - Cost', 'Cost', 'Profit - Cost'],
      ['Sales - Profit', 'Cost - Profit', 'Profit'],
    ]);
    // The second chart is titled Cost - Sales: the measure of the column comes first and lies on
    // the first value axis, up to 40, and that of the row on the second, up to 2.
    expect([cell.valueAxis1DataRange().max, cell.valueAxis2DataRange().max]).toEqual([40, 2]);
    // Nine charts with two points would give 18. The three that would set a measure against itself
    // draw none, which leaves 6 * 2 = 12, though the property zone still counts nine bounds.
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(12);
    expect(main.getPropertyZone()[0].bound).toHaveLength(9);
  });

  it('names its measures where the charts are too narrow for their titles', () => {
    const { chart, svg } = drawTrellis('scatter_matrix', {}, matrix);
    chart.size({ width: 280, height: 400 });
    vi.runAllTimers();
    // Of nine titles, the three that are plain measure names remain, so each measure can still be
    // identified.
    expect(titlesOf(svg)).toEqual(['Sales', 'Cost', 'Profit']);
  });

  it('writes each measure in its own format, and gives the room of titles to the plots', () => {
    const options = {
      multiLayout: { plotTitle: { visible: false } },
      xAxis: { label: { formatString: [['0.0', '0.00', '0%']] } },
    };
    const { chart, main, svg } = drawTrellis('scatter_matrix', options, matrix);
    // The formats are listed by measure and a chart takes that of its column: charts 1 and 2 show
    // Cost and Profit, and chart 3 begins the second row with Sales again.
    const formatOf = (cell: number) =>
      cellsOf(main)[cell].modules().xAxis.properties().label.formatString;
    // A function, because the height is needed before and after the titles are switched on.
    const height = () => cellsOf(main)[1].height();
    const withoutTitles = height();

    expect([formatOf(1), formatOf(2), formatOf(3), titlesOf(svg)]).toEqual([
      '0.00',
      '0%',
      '0.0',
      [],
    ]);
    chart.update({ properties: { multiLayout: { plotTitle: { visible: true } } } });
    vi.runAllTimers();
    expect([height() < withoutTitles, formatOf(2)]).toEqual([true, '0%']);
  });
});
