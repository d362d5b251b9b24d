/*
 * Draws charts of several types from small cross tables and reads the resulting svg back: bar ends
 * against the axis scale, label texts, colours and gridlines. The first group covers axes and plot
 * at different sizes, with the animations for loading and updating switched off so that the svg
 * can be read at once. The last group runs on fake timers and follows one chart over time: how
 * often it reports a drawing, and what it shows after new data arrive during an animation or after
 * an empty start.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type ChartApplication from '../../../../src/kaw/viz/classic/mvc/ChartApplication.ts';
import {
  barsOf,
  type ClassicRequest,
  createClassicChart,
  scaleOf,
} from '../../../support/classicCharts.ts';
import { crosstable } from '../../../support/classicData.ts';

const countries = ['China', 'France', 'Germany', 'Italy'];
const still = { plotArea: { animation: { dataLoading: false, dataUpdating: false } } };

/**
 * Options in the request replace still as a whole, so a test that passes its own has to spread
 * still into them to keep the animations off.
 */
const draw = (request: ClassicRequest) => createClassicChart({ options: still, ...request });

describe('axes and plot', () => {
  it.each([
    ['positive', [25, 136, 23, 80], {}],
    ['negative', [-25, 36, -230, 8], {}],
    ['small', [0.001, 0.004, 0.002, 0.003], {}],
  ])('draw %s values where the labels have them', (_name, values, options) => {
    const dataset = crosstable([{ Country: countries }], [{ Profit: [values] }]);
    const { svg } = draw({ type: 'bar', dataset, options: { ...still, ...options } });
    const scale = scaleOf(svg, 'xAxis');

    for (const [index, [start, end]] of barsOf(svg).entries()) {
      // A negative bar runs from its value to zero: for -25 the ends are scale(-25) and scale(0),
      // in that order. Sorting puts the expected ends in the order in which barsOf gives them,
      // whatever the sign.
      const ends = [scale(0), scale(values[index])].sort((a, b) => a - b);
      expect(start).toBeCloseTo(ends[0], 3);
      expect(end).toBeCloseTo(ends[1], 3);
    }
  });

  it('give each of two axes its own values, with one zero line', () => {
    const dataset = crosstable(
      [{ Country: countries }],
      [{ Profit: [[25, -36, 23, 80]] }, { Revenue: [[2500, 3600, 2300, 8000]] }],
    );
    const { svg } = draw({ type: 'dual_bar', dataset });
    const [profit, revenue] = [scaleOf(svg, 'xAxis'), scaleOf(svg, 'xAxis2')];
    const ends = barsOf(svg).map(([, end]) => end);

    // Only Profit has a negative value, yet both scales must put 0 at the same place, or bars of
    // the two measures would start from different lines.
    expect(profit(0)).toBeCloseTo(revenue(0), 3);
    // The bars come country by country, so the first two are China's Profit and China's Revenue,
    // each measured on its own axis.
    expect(ends[0]).toBeCloseTo(profit(25), 3);
    expect(ends[1]).toBeCloseTo(revenue(2500), 3);
  });

  it.each(['dual_column', 'dual_horizontal_combination'])(
    'show by the colours of a %s whose numbers an axis bears',
    (type) => {
      const dataset = crosstable(
        [{ Country: countries }],
        [{ Profit: [[25, 36, 23, 80]], Cost: [[20, 30, 20, 70]] }, { Share: [[1, 3, 2, 8]] }],
      );
      const { svg } = draw({ type, dataset });
      const fills = [...svg.querySelectorAll('.v-legend-marker')].map((one) =>
        one.getAttribute('fill'),
      );
      const lines = [...svg.querySelectorAll('.v-valueaxisline')];

      // The legend lists Profit, Cost and Share. The first axis bears two measures and takes the
      // colour of the first, while the second axis bears Share alone, which is marker 2.
      expect(lines.map((line) => line.getAttribute('stroke'))).toEqual([fills[0], fills[2]]);
    },
  );

  it('show nested names whole where the chart has room for them', () => {
    const dataset = crosstable(
      [
        {
          Continent: ['Americas', 'Americas', 'Europe'],
          Country: ['United States', 'Peru', 'Italy'],
        },
      ],
      [{ Profit: [[25, 136, 23]] }],
    );
    const { svg } = draw({ type: 'bar', dataset, size: [500, 300] });
    const texts = [...svg.querySelectorAll('.v-axis-item')].map(({ textContent }) => textContent);

    // The inner names come first, then the outer ones. Americas appears once, since its two
    // neighbouring countries share one label.
    expect(texts).toEqual(['United States', 'Peru', 'Italy', 'Americas', 'Europe']);
  });

  it('write tiny values in short where room is short', () => {
    const dataset = crosstable(
      [{ Country: countries }],
      [{ Dose: [[1e-6, 3e-6, 2e-6, 4e-6]] }, { Cost: [[1e7, 3e7, 2e7, 4e7]] }],
    );
    const { svg } = draw({ type: 'dual_column', dataset, size: [240, 240] });
    const texts = ['yAxis', 'yAxis2'].map(
      (axis) => svg.querySelector(`.v-m-${axis} .v-label`)?.textContent,
    );

    // The first label of each axis is read, and here it stands for the largest value of its
    // measure: 4e-6 stays in exponent form and 4e7 becomes 40M.
    expect(texts).toEqual(['4e-6', '40M']);
  });

  it.each([
    [600, 'shows both scales', true],
    [200, 'shows neither scale', false],
  ])('in %i pixels a chart with one long and one short scale %s', (width, _name, isShown) => {
    const dataset = crosstable(
      [{ Country: countries }],
      [{ Profit: [[-2.5e8, 3e8, 1e8, -8e8]] }, { Share: [[1, 3, 2, 8]] }],
    );
    const { svg } = draw({ type: 'dual_column', dataset, size: [width, 300] });
    const counts = ['yAxis', 'yAxis2'].map(
      (axis) => svg.querySelectorAll(`.v-m-${axis} .v-label`).length,
    );

    // A scale counts as shown when it has more than one label. At 200 pixels the short labels of
    // Share would need little room, but its scale goes together with the long one of Profit.
    expect(counts.map((count) => count > 1)).toEqual([isShown, isShown]);
  });

  it('cut a long name before it costs those below it their room', () => {
    const regions = ['North', 'North', 'The southern and eastern territories', 'East'];
    const dataset = crosstable(
      [{ Region: regions, Country: countries }],
      [{ Profit: [[25, 136, 23, 80]] }],
    );
    const { svg } = draw({ type: 'column', dataset, size: [340, 420] });
    const names = [...svg.querySelectorAll('.v-m-xAxis text.v-axis-item')].map(
      (text) => text.firstChild!.textContent,
    );

    // Four countries are followed by three regions, North spanning two columns. The countries keep
    // their full names, and of the last two regions just the long one is cut.
    expect(names.slice(0, 2)).toEqual(['China', 'France']);
    expect(names.slice(-2)).toEqual([expect.stringMatching(/^The.*\.\.\.$/), 'East']);
  });

  it('name the wide columns of a mekko, and write their long widths in short', () => {
    const dataset = crosstable(
      [{ Country: [...countries, 'Spain', 'Poland', 'Malta'] }],
      [{ Profit: [[5, 6, 7, 8, 9, 4, 3]] }, { People: [[9e7, 1e6, 1e6, 8e7, 1e6, 1e6, 1e6]] }],
    );
    const { svg } = draw({ type: 'mekko', dataset, size: [360, 300] });
    const textsOf = (axis: string) =>
      [...svg.querySelectorAll(`.v-m-${axis} text.v-axis-item`)].map(
        (text) => text.firstChild!.textContent,
      );

    // Other labels may appear too, since the check asks for no more than that the two wide columns
    // are named.
    expect(textsOf('xAxis')).toEqual(expect.arrayContaining(['China', 'Italy']));
    expect(textsOf('xAxis2')).toEqual(expect.arrayContaining(['90M', '80M']));
  });

  it('have gridlines for values, and none for categories', () => {
    const dataset = crosstable([{ Country: countries }], [{ Profit: [[25, 136, 23, 80]] }]);
    const gridline = { visible: true };
    const options = { ...still, xAxis: { gridline }, yAxis: { gridline } };
    const { svg } = draw({ type: 'bar', dataset, options });
    const countOf = (axis: string) =>
      svg.querySelectorAll(`.v-m-${axis} .v-gridline-mainline`).length;

    // Both axes ask for gridlines, but in a bar chart the y axis holds the categories and must
    // ignore the wish.
    expect([countOf('xAxis') > 0, countOf('yAxis')]).toEqual([true, 0]);
  });

  it('keep to a range that the user fixes, until it is given up', () => {
    const dataset = crosstable([{ Country: countries }], [{ Profit: [[25, 136, 23, 80]] }]);
    const scale = { fixedRange: true, minValue: 20, maxValue: 100 };
    const { chart, svg } = draw({ type: 'bar', dataset, options: { ...still, xAxis: { scale } } });
    const labels = () =>
      [...svg.querySelectorAll('.v-m-xAxis .v-label')].map((label) => Number(label.textContent));

    // The range holds although the data run from 23 to 136, beyond its upper end.
    expect([labels()[0], labels().at(-1)]).toEqual([20, 100]);
    chart.update({ properties: { xAxis: { scale: { fixedRange: false } } } });
    // Once the range is given up, the scale is worked out from the data again: it starts at zero,
    // and 136 is rounded up to 140.
    expect([labels()[0], labels().at(-1)]).toEqual([0, 140]);
  });
});

it('a small chart still has labels that can be read', () => {
  const dataset = crosstable([{ Country: countries.slice(0, 3) }], [{ Profit: [[25, 136, 23]] }]);
  const { svg } = draw({ type: 'bar', dataset, size: [150, 100] });
  const textsOf = (axis: string) => svg.querySelector(`.v-m-${axis}`)!.textContent;

  // The largest value is 136, as in the test of the fixed range, but in so small a chart the scale
  // bears a label at 150.
  expect(textsOf('yAxis')).toContain('China');
  expect(textsOf('xAxis')).toContain('150');
});

describe('a chart', () => {
  const dataset = (values = [25, 136, 23, 80]) =>
    crosstable([{ Country: countries }], [{ Profit: [values] }]);
  /** What stands in for a table without members while it is drawn. */
  const emptyDataset = () => {
    const table = crosstable([{ Country: [] }], [{ Profit: [] }]);
    // The filled-in data give the table something to draw, and the flag still marks it as empty.
    table.data(table.fillEmptyDataset()!);
    table.emptyDataset(true);
    return table;
  };

  beforeEach(() => {
    // The fake timers must be there before a chart is drawn, or its animation would run on real
    // ones. The returned function is run by Vitest after each test.
    vi.useFakeTimers();
    return () => vi.useRealTimers();
  });

  /** Counts how often the chart has told that it is drawn. */
  function listen(chart: ChartApplication) {
    // Attached after draw has returned, yet it hears the first drawing, because that is reported
    // from a timer and the timers are still held.
    const initialized = vi.fn();
    chart.controller!.rootUIComponent!.attachEvent('initialized', initialized);
    return initialized;
  }

  // Each request is spread over the defaults of the test. An undefined dataset therefore really
  // removes the data, and empty options bring the animations back.
  it.each<[string, Partial<ClassicRequest>]>([
    ['that moves', { options: {} }],
    [
      'without axes',
      { options: { ...still, xAxis: { visible: false }, yAxis: { visible: false } } },
    ],
    ['without data', { dataset: undefined }],
    ['without members', { dataset: emptyDataset() }],
    ['without size', { size: [0, 0] }],
  ])('%s tells once for each drawing that it is drawn', (_name, request) => {
    const { chart } = draw({ type: 'bar', dataset: dataset(), ...request });
    const initialized = listen(chart);

    vi.runAllTimers();
    expect(initialized).toHaveBeenCalledTimes(1);
    chart.update({ properties: { title: { visible: true, text: 'Profit' } } });
    vi.runAllTimers();
    expect(initialized).toHaveBeenCalledTimes(2);
  });

  it('has the latest values when it is updated while it moves', () => {
    const { chart, svg } = draw({ type: 'bar', dataset: dataset(), options: {} });
    const initialized = listen(chart);
    const values = [70, -10, 40, 55];

    // Stops partway through the loading animation, so that the update meets bars that are still
    // moving.
    vi.advanceTimersByTime(300);
    chart.update({ data: dataset(values)._crosstableDataset });
    vi.runAllTimers();

    const scale = scaleOf(svg, 'xAxis');
    const lengths = barsOf(svg).map(([start, end]) => end - start);
    for (const [index, length] of lengths.entries()) {
      // Lengths are compared, not ends, so -10 needs its absolute distance from zero. Bars left
      // over from the first animation would still have the lengths of the old values.
      expect(length).toBeCloseTo(Math.abs(scale(values[index]) - scale(0)), 3);
    }
    // The drawing that was cut off must not report itself: one call for two drawings begun.
    expect(initialized).toHaveBeenCalledTimes(1);
  });

  it('shows real data after it had none', () => {
    const { chart, svg } = draw({ type: 'bar', dataset: emptyDataset() });
    expect(svg.getAttribute('display')).toBe('none');

    chart.update({ data: dataset()._crosstableDataset });
    // No timers are run here: with the animations off, the new bars must be there as soon as
    // update returns.
    expect(svg.getAttribute('display')).toBeNull();
    expect(barsOf(svg)).toHaveLength(4);
    expect(svg.querySelector('.v-m-yAxis')!.textContent).toContain('France');
  });
});
