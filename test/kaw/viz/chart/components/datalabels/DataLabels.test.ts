/*
 * Draws charts with data labels and checks where each label stands, what it says, which labels
 * give way when room is short, and how they are coloured. Charts come from labelled, or from pie
 * for slices; texts, sides and fills are then read from the SVG. A label is tied to its mark by a
 * shared id. Many cases rest on exact room: size, fixed range and empty categories are chosen so
 * that a label just fits or just does not, so changing one of these numbers can change what a case
 * proves.
 */
import { describe, expect, it } from 'vitest';
import Geometry from '../../../../../../src/kaw/ui/dom/Geometry.ts';
import BarDataLabels from '../../../../../../src/kaw/viz/chart/components/datalabels/BarDataLabels.ts';
import type { LabelConfig } from '../../../../../../src/kaw/viz/chart/components/datalabels/types.ts';
import Selection from '../../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import { type ChartRequest, drawChart, textsOf } from '../../../../../support/charts.ts';
import { drawnTexts, textFaults } from '../../../../../support/chartTexts.ts';
import { chartOf, type Values } from '../plots/marks.ts';

type Settings = Record<string, unknown>;

function labelled(
  type: string,
  measures: Record<string, Values>,
  dataLabel: Settings = {},
  { plotArea, ...request }: Partial<ChartRequest> & { plotArea?: Settings } = {},
) {
  // The given settings are spread after visible, so a case can switch plain labels off and ask
  // only for totals. plotArea is taken out of the request to be merged here, whereas properties in
  // the request would replace all of these.
  const properties = { plotArea: { ...plotArea, dataLabel: { visible: true, ...dataLabel } } };
  return chartOf(type, measures, { properties, ...request });
}

/**
 * Slices follow the order of the keys. The request comes last, so it can also replace the rows.
 */
function pie(values: Record<string, number>, dataLabel: Settings = {}, request = {}) {
  return drawChart({
    type: 'pie',
    rows: Object.entries(values).map(([region, sales]) => ({ region, sales })),
    bindings: { color: ['region'], size: ['sales'] },
    properties: { plotArea: { dataLabel: { visible: true, ...dataLabel } } },
    ...request,
  });
}

const labelsOf = (svg: Element) => textsOf(svg, '.v-datalabel');
const fillsOf = (svg: Element) =>
  Array.from(svg.querySelectorAll('.v-datalabel'), (label) => label.getAttribute('fill'));

/** On which side of its mark the middle of each label lies. */
function sidesOf(svg: Element): string[] {
  return Array.from(svg.querySelectorAll('.v-datalabel'), (label) => {
    const id = label.getAttribute('data-datapoint-id');
    // Each label needs a mark with the same id, so this does not work for totals, which carry
    // none.
    const mark = Geometry.boxOf(svg.querySelector(`.v-datapoint[data-datapoint-id="${id}"]`)!);
    const box = Geometry.boxOf(label);
    // The middle of the label is measured from the upper left corner of the mark. Height is looked
    // at first, so a label both above and to the left counts as above.
    const [x, y] = [box.x + box.width / 2 - mark.x, box.y + box.height / 2 - mark.y];

    if (y < 0 || y > mark.height) {
      return y < 0 ? 'above' : 'below';
    }
    return x < 0 ? 'left' : x > mark.width ? 'right' : 'on';
  });
}

/** Each label's text and side. */
function placesOf(svg: Element): string[] {
  // Both lists follow the order of the labels in the document, which lets the index join them.
  const sides = sidesOf(svg);
  return labelsOf(svg).map((text, index) => `${text} ${sides[index]}`);
}

/**
 * A fixed range takes away the spare room that a chosen scale might leave beyond the longest mark.
 */
const fixed = (minValue: number, maxValue: number) => ({
  plotArea: { primaryScale: { fixedRange: true, minValue, maxValue } },
});

/**
 * These are whole properties, meant for chartOf: passed to labelled they would push out the
 * settings built there.
 */
const turnedRound = (dataLabel: Settings) => ({
  properties: { plotArea: { dataLabel }, valueAxis: { layout: { direction: 'topDown' } } },
});

describe('places', () => {
  // A null has no label, and neither has a zero in a stack. Bars that reach the end of a fixed
  // range, or go beyond it like 30 in a range up to 10, carry their labels inside. A valley of a
  // line is labelled below its marker, but one at 0 above.
  it.each([
    ['column', [5, -3, 0, null], {}, {}, ['above', 'below', 'above']],
    ['column', [5, -3], { position: 'inside' }, {}, ['on', 'on']],
    ['column', [10, -10, 30], {}, fixed(-10, 10), ['on', 'on', 'on']],
    ['bar', [5, -3, 0, null], {}, {}, ['right', 'left', 'right']],
    ['bar', [5, -3], { position: 'inside' }, {}, ['on', 'on']],
    ['bar', [10, -10], {}, fixed(-10, 10), ['on', 'on']],
    ['stacked_column', [5, -3, 0], {}, {}, ['on', 'on']],
    ['line', [5, 2, 4, 4, 1, 3], {}, {}, ['above', 'below', 'above', 'above', 'below', 'above']],
    ['line', [5, 0, 5], {}, {}, ['above', 'above', 'above']],
    ['horizontal_line', [5, 2, 4], {}, {}, ['right', 'right', 'right']],
  ])('%s of %j with %j %j', (type, a, settings, request, sides) => {
    expect(sidesOf(labelled(type, { a }, settings, request).svg)).toEqual(sides);
  });

  it.each([
    ['column', ['below', 'above']],
    ['bar', ['left', 'right']],
  ])('follows the ends of a %s whose axis is turned round', (type, sides) => {
    expect(sidesOf(chartOf(type, { a: [65, -25] }, turnedRound({ visible: true })).svg)).toEqual(
      sides,
    );
  });

  // The range spans 450,000 over at most 420 pixels, so the first two bars are about 40 and 27
  // pixels long at most, too short for their digits. Their labels stand beside them, or are left
  // out when told to stay inside, while the long bar has no room beyond its end.
  it.each([
    [{}, ['43250 right', '-28550 right', '354120 on']],
    [{ position: 'inside' }, ['354120 on']],
  ])('puts no value across the end of its bar (%j)', (settings, places) => {
    const request = { ...fixed(-5e4, 4e5), size: [420, 240] as [number, number] };
    const { svg } = labelled('bar', { a: [43250, -28550, 354120] }, settings, request);

    expect(placesOf(svg)).toEqual(places);
  });

  it('puts each total at its own end of a stack whose axis is turned round', () => {
    const { svg } = chartOf(
      'stacked_column',
      { a: [6], b: [-3] },
      turnedRound({ showTotal: true }),
    );
    // Sorting by height makes the check independent of the order in which totals are drawn.
    const fromTop = drawnTexts(svg, '.v-datalabel').sort((a, b) => a.centre[1] - b.centre[1]);

    expect(fromTop.map(({ text }) => text)).toEqual(['-3', '6']);
  });

  it('moves a label off the steep line that runs through its marker', () => {
    // Seven empty categories squeeze the steps together and so make the line steep. Hiding is off
    // to keep all five labels, on which the destructuring below depends.
    const a = [1000, 2000, 3000, 2000, 1000, ...Array(7).fill(null)];
    const { svg } = labelled('line', { a }, { hideWhenOverlap: false });
    const [, rising, peak, falling] = drawnTexts(svg, '.v-datalabel').map(
      ({ centre }) => centre[0],
    );
    const markers = Array.from(
      svg.querySelectorAll('.v-datapoint'),
      (node) => Geometry.boxOf(node).x,
    );
    const step = markers[1] - markers[0];

    // Labels centred on their markers would lie one step apart; more than ten pixels beyond that
    // shows that the outer ones moved away from the peak.
    expect(peak - rising).toBeGreaterThan(step + 10);
    expect(falling - peak).toBeGreaterThan(step + 10);
  });

  const sets: Record<string, Values> = {
    long: [123456789.12, 98765432.1, -55555555.5, 3],
    gaps: [120, -340, null, 0, 480],
    single: [42],
    many: Array.from({ length: 200 }, (_, row) => 100 + ((row * 37) % 90)),
  };
  // The range ends at 80, so 78 has 2 / 80 of the height above it, at most 12.5 of the 500 pixels.
  // Its label goes below, unless the line falls away to 60 on both sides and takes that place too.
  it.each([
    ['below its marker', [69, 78, 74], ['69 below', '78 below', '74 below']],
    ['nowhere if its line is in the way there', [60, 78, 60], ['60 below', '60 below']],
  ])('puts the value of a peak where the plot ends above %s', (_, income, places) => {
    const budget = { staff: [41, 47, 49], income };
    const { svg } = labelled(
      'stacked_combination',
      budget,
      {},
      { ...fixed(0, 80), size: [400, 500] },
    );

    // The first three labels belong to the columns.
    expect(placesOf(svg).slice(3)).toEqual(places);
  });

  it.each(['column', 'bar', 'stacked_column', 'stacked_bar', 'line', 'horizontal_line'])(
    'keeps the labels of a small %s chart apart and whole',
    (type) => {
      for (const a of Object.values(sets)) {
        const { svg } = labelled(type, { a }, { showTotal: true }, { size: [320, 180] });

        // A chart that hid all its labels would have no faults, so at least one must be left.
        expect(labelsOf(svg)).not.toEqual([]);
        expect(textFaults(svg, [320, 180])).toEqual([]);
      }
    },
  );
});

describe('texts', () => {
  const fields = { a: { formatString: '0.0', unit: 'kg' } };

  // A format in the label settings beats that of the field, but the unit stays, and a format given
  // for b leaves a alone. In a pair of formats the first is for the value and the second for the
  // share, here 1 / 4 and 3 / 4.
  it.each([
    ['column', {}, ['1.0 kg', '3']],
    ['column', { formatString: '0.00' }, ['1.00 kg', '3.00']],
    ['column', { formatString: { b: '000' } }, ['003', '1.0 kg']],
    ['bar', { type: 'color' }, ['a', 'b']],
    ['bar', { type: 'valueAndColor' }, ['a 1.0 kg', 'b 3']],
    ['100_stacked_column', { type: 'percentage' }, ['25.0%', '75.0%']],
    ['100_stacked_bar', { type: 'valueAndPercentage' }, ['1.0 kg (25.0%)', '3 (75.0%)']],
    [
      '100_stacked_bar',
      { type: 'valueAndPercentage', formatString: [['0', '0%']] },
      ['1 kg (25%)', '3 (75%)'],
    ],
  ])('%s with %j', (type, settings, texts) => {
    const { svg } = labelled(type, { a: [1], b: [3] }, settings, { fields });
    // Sorting is by text, which puts '003' before '1.0 kg'.
    expect(labelsOf(svg).sort()).toEqual(texts);
  });

  // The bar fills the range from 0 to 10, so its label has to go inside. Only the name may lose
  // letters, since a shortened number would be a wrong one; the title element keeps the full text.
  it('shortens only the names in a label that had to move into its bar', () => {
    const name = 'Revenue of the northern and the eastern regions together with all the islands';
    const request = { ...fixed(0, 10), size: [320, 180] as [number, number] };
    const { svg } = labelled('bar', { [name]: [10] }, { type: 'valueAndColor' }, request);

    expect(labelsOf(svg)).toEqual([expect.stringMatching(/^Revenue .*\.\.\. 10$/)]);
    expect(svg.querySelector('.v-datalabel title')?.textContent).toBe(`${name} 10`);
    expect(sidesOf(svg)).toEqual(['on']);
  });

  it('tells the room that the label of a bar takes', () => {
    const { svg, plot } = labelled('bar', { Sales: [7], Costs: [2] }, { type: 'valueAndColor' });
    const sizeOf = (value: number) =>
      BarDataLabels.getLabelSize(plot().getData()!, value, plot()._properties.origin, null);
    const { width } = Geometry.boxOf(svg.querySelector('.v-datalabel')!);

    // The room is the drawn width plus the gap between bar and label. No bar has the value 6, so
    // no room is needed for it.
    expect(sizeOf(7).width).toBeCloseTo(width + BarDataLabels.labelOffset);
    expect(sizeOf(6)).toEqual({ width: 0, height: 0 });
  });

  it('draws what a custom renderer answers, and the text where it answers nothing', () => {
    const renderer = ({ val }: LabelConfig) =>
      val === 1 ? Selection.create('rect', { width: 30, height: 30 }).node : null;
    const { svg } = labelled('column', { a: [1, 2] }, { renderer });
    const rect = Geometry.boxOf(svg.querySelector('.v-datalabel rect')!);

    expect(labelsOf(svg)).toEqual(['2']);
    // The custom shape is 30 high and ends 2 pixels above its column, hence 32.
    expect(rect.y + 32).toBeCloseTo(Geometry.boxOf(svg.querySelector('.v-datapoint')!).y, 1);
  });
});

describe('which labels are shown', () => {
  // The rule wins in both directions, and it may be given as a plain boolean or as an object. The
  // category c1 is the second column, whose value is 2.
  it.each([
    [false, true, ['2']],
    [true, { visible: false }, ['1', '3']],
  ])('with "visible" %j a rule that says %j decides for its point', (visible, dataLabel, texts) => {
    const rules = [{ dataContext: { category: 'c1' }, properties: { dataLabel } }];
    const plotArea = { dataPointStyle: { rules } };

    expect(labelsOf(labelled('column', { a: [1, 2, 3] }, { visible }, { plotArea }).svg)).toEqual(
      texts,
    );
  });

  // On a range up to 1000 the three columns are almost flat, so their labels stand at one height
  // and collide. Label 3 hides label 2, and label 1 must then come back, because a hidden label
  // takes no room.
  it.each([
    [true, ['wide label number 1', 'wide label number 3']],
    [false, ['wide label number 1', 'wide label number 2', 'wide label number 3']],
  ])(
    'with hiding %j the later label wins, and a hidden one hides no other',
    (hideWhenOverlap, texts) => {
      const settings = { hideWhenOverlap, formatString: '"wide label number "0' };
      const request = { ...fixed(0, 1000), size: [500, 300] as [number, number] };
      const { svg } = labelled('column', { a: [null, 1, 2, 3, null] }, settings, request);

      expect(labelsOf(svg)).toEqual(texts);
    },
  );

  it.each(['column', 'bar'])(
    'has the higher value of a category in a %s chart where only one finds room',
    (type) => {
      const others = Array(5).fill(null);
      // The higher value is in the first series, so the rule that later labels win would choose
      // the wrong one here.
      const votes = { now: [38_226_201, ...others], before: [36_375_663, ...others] };
      const request = { ...fixed(0, 6e7), size: [320, 180] as [number, number] };
      const { svg } = labelled(type, votes, {}, request);

      expect(labelsOf(svg)).toEqual(['38226201']);
    },
  );

  // On a range of 6e7 both columns measure far less than a pixel, so the choice must go by the
  // values and not by the drawn lengths.
  it.each(['column', 'bar'])('has the higher value of two %ss too small to differ', (type) => {
    const others = Array(5).fill(null);
    const sales = { now: [9100, ...others], before: [2100, ...others] };
    const request = { ...fixed(0, 6e7), size: [320, 180] as [number, number] };

    expect(labelsOf(labelled(type, sales, {}, request).svg)).toEqual(['9100']);
  });

  it('has the values of the bars whose names have room, and of the others where those leave some', () => {
    const a = [60, 237, 224, 211, 198, 185, 172, 159, 146, 133, 120, 107, 94, 81, 68, 245];
    const { svg } = labelled('bar', { a }, {}, { size: [340, 240] });

    expect(textsOf(svg, '.v-m-categoryAxis').slice(0, 4)).toEqual(['c0', 'c2', 'c4', 'c6']);
    // The names shown are those of the even rows, and their values come first, apart from 60
    // beside the much longer 237. From the odd rows only 245 is left: its bar ends far beyond the
    // label of 68.
    expect(labelsOf(svg)).toEqual(['224', '198', '172', '146', '120', '94', '68', '245']);
  });

  // Without a gap 631 and 626 would read as the one number 631626.
  it('has the higher value also where the two would stand side by side without a gap', () => {
    const counts = { medium: [631, 201], small: [626, 172] };
    const { svg } = labelled('column', counts, {}, { size: [195, 300] });

    expect(labelsOf(svg)).toEqual(['631', '201']);
  });

  it.each(['column', 'bar'])(
    'has no value of the shorter %s where that of the longer one beside it finds no room',
    (type) => {
      const others = Array(10).fill(null);
      // A lone 75.4 beside the unlabelled 80.9 could be taken for the value of either, so it is
      // left out as well.
      const harvest = { now: [256.7, 80.9, ...others], before: [249, 75.4, ...others] };
      const request = { ...fixed(0, 400), size: [300, 200] as [number, number] };
      const { svg } = labelled(type, harvest, {}, request);

      expect(labelsOf(svg)).toEqual(['256.7']);
    },
  );

  // Where two marks are close, the lower value goes to the far side: 25 below and 28 above. In the
  // combination 92 is missing, because the marker at 98 stands right over the end of its column.
  it.each([
    ['line', [25, 61], [28, 60], ['25 below', '61 above', '28 above', '60 below']],
    ['combination', [92, 69], [98, 61], ['69 above', '98 above', '61 below']],
    ['horizontal_combination', [34, 56], [29, 47], ['34 right', '56 right', '29 left', '47 right']],
  ])('writes no value of a %s chart nearer to another mark', (type, ships, plan, places) => {
    const { svg } = labelled(type, { ships, plan }, {}, { size: [320, 220] });

    expect(placesOf(svg)).toEqual(places);
  });

  it.each([
    [300, [900, 829, 746, 651, 580, 509, 153, 912, 841, 746, 663, 592, 485, 165, 924, 841]],
    // on Sundays nobody takes anything
    [
      200,
      [900, 829, 746, 651, 580, 509, 153, 912, 912, 841, 746, 663, 592, 485, 165, 924, 924, 841],
    ],
  ])('has the peaks of a line, and not in their place the values beside them', (width, stock) => {
    const { svg } = labelled('line', { stock }, {}, { size: [width, 300] });

    // Other values may be shown too; only the peaks, among them the first point 900, are required.
    // In the narrower chart 912 and 924 each stand twice in a row, so a peak can also be a level
    // stretch.
    expect(labelsOf(svg)).toEqual(expect.arrayContaining(['900', '912', '924']));
  });

  it.each([
    [true, ['12']],
    // it would hide digits of others
    [false, []],
  ])(
    'lays a plate beneath a value that lies on its own line (overlaps hidden: %s)',
    (hideWhenOverlap, plated) => {
      // The drop to 12 and the rise after it are so steep that the line runs through the label of
      // the low point.
      const visits = [912, 880, 12, 905];
      const { svg } = labelled('line', { visits }, { hideWhenOverlap }, { size: [300, 200] });

      expect(textsOf(svg, '.v-datalabel:has(rect)')).toEqual(plated);
    },
  );

  // The points at 9 and 10 visits lie almost above one another. The label of 1230 belongs above
  // its marker, where that of 1410 would also have to go, so 1410 is dropped.
  it('has no value of a scattered point where that of the one below it belongs', () => {
    const points = [
      [0, 500],
      [9, 1230],
      [10, 1410],
      [100, 1500],
    ];
    // This chart takes two measures as its axes and has no categories, so it is drawn without the
    // helper.
    const svg = drawChart({
      type: 'scatter',
      rows: points.map(([visits, loans]) => ({ visits, loans })),
      bindings: { valueAxis: ['visits'], valueAxis2: ['loans'] },
      properties: { plotArea: { dataLabel: { visible: true } } },
      size: [400, 260],
    });

    expect(labelsOf(svg)).toEqual(['500', '1230', '1500']);
  });

  it('leaves the place to a value of a line that stands on its usual side', () => {
    const visitors = {
      now: [1502, 1785, 1734, 1587, 1295],
      before: [1493, 1555, 1528, 1551, 1581],
    };
    const { svg } = labelled('line', visitors, {}, { size: [200, 200] });

    // Half of the ten values find room. In the first category 1493 is kept and 1502, only 9 above
    // it, gives way.
    expect(labelsOf(svg)).toEqual(['1785', '1295', '1493', '1528', '1581']);
  });

  it('writes no value of a line on the end of the column below its marker', () => {
    const counts = { now: [298, 172], before: [343, 201] };
    const { svg } = labelled('combination', counts, {}, fixed(0, 1000));

    // Markers at 343 and 201 stand closely above columns of 298 and 172. The line keeps both of
    // its values on the upper side, and those of the columns give way.
    expect(placesOf(svg)).toEqual(['343 above', '201 above']);
  });

  // A column of 0 has no height but still needs its label just above the base line. On a range up
  // to 200 the line at 42 is high enough to leave that place free.
  it('writes no value of a line where that of an empty column belongs', () => {
    const snow = { fresh: [0, 0, 14], depth: [42, 41, 55] };
    const { svg } = labelled('combination', snow, {}, { size: [300, 240], ...fixed(0, 200) });

    expect(labelsOf(svg)).toEqual(['0', '0', '14', '42', '41', '55']);
    expect(new Set(sidesOf(svg))).toEqual(new Set(['above']));
  });

  it.each(['stacked_combination', 'horizontal_stacked_combination'])(
    'keeps the value of a segment in a %s chart apart from the marker of a line on it',
    (type) => {
      // The first marker, 401, lies at exactly half of 802, in the middle of the segment where its
      // label would otherwise stand.
      const litres = { milk: [802, 593, 561], cheese: [401, 233, 310] };
      const { svg } = labelled(type, litres);
      const centresOf = (selector: string) =>
        Array.from(svg.querySelectorAll(selector), (node) => {
          const { x, y, width, height } = Geometry.boxOf(node);
          return [x + width / 2, y + height / 2];
        });
      // The first three marks are the segments, so what is left are the markers of the line.
      const markers = centresOf('.v-datapoint').slice(3);
      const distances = centresOf('.v-datalabel').map(([x, y]) =>
        Math.min(...markers.map((marker) => Math.hypot(marker[0] - x, marker[1] - y))),
      );

      expect(labelsOf(svg)).toEqual(['802', '593', '561']);
      expect(Math.min(...distances)).toBeGreaterThan(24);
    },
  );

  // Each column is crossed by two markers, yet 283 and 184 find a free stretch. Of the line values
  // only 279 is left, well above its column of 184.
  it('keeps the value of a column wherever the markers of two lines leave room on it', () => {
    const tickets = { sold: [283, 184], members: [97, 78], plan: [260, 279] };
    const { svg } = labelled('stacked_combination', tickets, {}, { size: [560, 300] });

    expect(labelsOf(svg)).toEqual(['283', '184', '279']);
  });

  // The stack has a single measure, so its total equals its value. The marker at 365 stands just
  // above the end of 336 and takes the place of that total, while 500 lies well below the end of
  // 700.
  it('has no total of a stack at the marker of a line', () => {
    const counts = { now: [700, 336], target: [500, 365] };
    const settings = { visible: false, showTotal: true };
    const { svg } = labelled('stacked_combination', counts, settings, fixed(0, 1000));

    expect(labelsOf(svg)).toEqual(['700']);
  });

  it('hides the label of a marker that another line strikes through', () => {
    const { svg } = labelled(
      'line',
      { a: [20, 80], b: [null, 10], c: [50, null] },
      {},
      fixed(0, 100),
    );
    // Level lines at 53 and 47 pass closely above and below the marker at 50, so its label has no
    // free side. In the chart before, the rising line passes 50 only between the two categories.
    const crossed = labelled(
      'line',
      { a: [53, 53], b: [50, null], c: [47, 47] },
      {},
      fixed(0, 100),
    );

    expect(labelsOf(svg).sort()).toEqual(['10', '20', '50', '80']);
    expect(labelsOf(crossed.svg)).toEqual(['53', '53', '47', '47']);
  });

  it('has no label below a marker that would stand like that of the next line', () => {
    const { svg } = labelled('line', { a: [56, 66], b: [50, 60] }, {}, fixed(0, 100));
    expect(placesOf(svg)).toEqual(['56 above', '66 above', '50 below', '60 above']);
  });

  // Twelve steps share at most 200 pixels, less than 17 for each, so 3970 is wider than its step
  // and is shown all the same.
  it('shows values of a waterfall also where they are wider than its steps', () => {
    const a = [5120, 90, 70, 60, 4380, 80, 50, 90, 3970, 60, 80, 70];
    const { svg } = labelled('waterfall', { a }, {}, { size: [200, 200] });

    expect(labelsOf(svg)).toEqual(['70', '50', '3970', '70']);
  });

  it('writes no value of a radar beside the marker of another series', () => {
    const litres = { huber: [14_200, 13_900, 15_100], lehner: [9800, 9100, 10_900] };
    const { svg } = labelled('radar', litres, {}, { size: [440, 260] });

    // The outer series keeps all its values; of the inner one only 9800 stands clear of the other
    // markers.
    expect(labelsOf(svg)).toEqual(['14200', '13900', '15100', '9800']);
  });

  // In the first category 0.1 + 0.2 must read 0.3 in spite of binary fractions. In the second 50 +
  // 30 and -20 are totalled apart. Totals carry no point id, so the second selector finds only the
  // labels of segments, and 0.1 and 0.2 are too small to have one.
  it('totals each sign of a stack, and drops the label of a segment that is too small', () => {
    const measures = { a: [0.1, 50], b: [0.2, -20], c: [0, 30] };
    const { svg } = labelled('stacked_column', measures, { showTotal: true });

    expect(textsOf(svg, '.v-datalabel-total')).toEqual(['0.3', '-20', '80']);
    expect(textsOf(svg, '[data-datapoint-id]').sort()).toEqual(['-20', '30', '50']);
  });

  // The range ends at 40, so the stack of 60 runs past it and its total lies on the dark segment
  // in white. The total 20 + 5 = 25 has room beyond its stack and keeps another colour. The -8
  // lies below the range and shows no total.
  it('keeps a total that is pushed onto its stack readable, unless the segment has the other sign', () => {
    const measures = { a: [60, 20], b: [-8, 5] };
    const { svg } = labelled(
      'stacked_column',
      measures,
      { visible: false, showTotal: true },
      { plotArea: { ...fixed(10, 40).plotArea, colorPalette: ['#000033', '#000066'] } },
    );

    expect(textsOf(svg, '.v-datalabel-total')).toEqual(['60', '25']);
    expect(fillsOf(svg).map((fill) => fill === '#ffffff')).toEqual([true, false]);
  });

  it('has one label for each mark after a scroll and after drawing anew', () => {
    // A hundred columns of fixed size do not fit, so only those in view are drawn and scrolling
    // exchanges them.
    const a = Array.from({ length: 100 }, () => 5);
    const { svg, plot } = labelled(
      'column',
      { a },
      {},
      { plotArea: { isFixedDataPointSize: true } },
    );
    const idsOf = (selector: string) =>
      Array.from(svg.querySelectorAll(selector), (node) =>
        node.getAttribute('data-datapoint-id'),
      ).sort();
    const before = idsOf('.v-datalabel');

    plot().setOffset({ x: -2000 });
    // The ids are compared as sorted lists and not as sets, so a label left over or drawn twice
    // would show.
    expect(idsOf('.v-datalabel')).toEqual(idsOf('.v-datapoint'));
    plot().update();
    expect(idsOf('.v-datalabel')).toEqual(idsOf('.v-datapoint'));
    expect(idsOf('.v-datalabel')).not.toEqual(before);
  });
});

describe('colours', () => {
  it('lays the plain colour beneath a label on a hatched mark', () => {
    const properties = { color: '#bb0000', pattern: 'diagonalLightStripe' };
    const dataPointStyle = { rules: [{ dataContext: { category: 'c0' }, properties }] };
    const { svg } = labelled('stacked_column', { a: [5, 5] }, {}, { plotArea: { dataPointStyle } });
    const plates = svg.querySelectorAll('.v-datalabel rect');

    // Only the first column is hatched, and the second gets no plate.
    expect(Array.from(plates, (plate) => plate.getAttribute('fill'))).toEqual(['#bb0000']);
  });

  // The value 5 stands beside its column and 10 on it. A set colour applies beside the columns
  // only, unless colorRange is 'all'; on them, white is chosen over the dark one and black over
  // the light one. Without a colour, labels beside columns turn white against the dark background.
  it.each([
    [{ color: '#ff0000' }, 'transparent', ['#ff0000', '#ffffff', '#ff0000', '#000000']],
    [{ color: '#ff0000', colorRange: 'all' }, 'transparent', Array(4).fill('#ff0000')],
    [{ color: '' }, '#101010', ['#ffffff', '#ffffff', '#ffffff', '#000000']],
  ])('beside and on a dark and a light column with %j over %s', (style, color, fills) => {
    const plotArea = {
      ...fixed(0, 10).plotArea,
      colorPalette: ['#001040', '#ffe080'],
      background: { color },
    };
    const { svg } = labelled('column', { a: [5, 10], b: [5, 10] }, { style }, { plotArea });

    expect(fillsOf(svg)).toEqual(fills);
    // A fill on the text itself would override the one read from the label, and the check above
    // would prove nothing.
    expect(svg.querySelector('.v-datalabel text[fill]')).toBeNull();
  });
});

describe('pies', () => {
  // The values add up to 100, so each value and its share have the same digits.
  const shares = { North: 50, South: 30, West: 20 };

  // A number format without a percent sign is not used for shares, so '#,##0.00' still gives
  // 50.0%, whereas '0%' is obeyed.
  it.each([
    [{}, ['50.0%', '30.0%', '20.0%']],
    [{ formatString: '#,##0.00' }, ['50.0%', '30.0%', '20.0%']],
    [{ type: 'value' }, ['50', '30', '20']],
    [{ type: 'color' }, ['North', 'South', 'West']],
    [{ type: 'colorAndPercentage', formatString: '0%' }, ['North 50%', 'South 30%', 'West 20%']],
  ])('words slices by %j', (settings, texts) => {
    expect(labelsOf(pie(shares, settings))).toEqual(texts);
  });

  it('calls a slice without a member as the legend does', () => {
    // The empty record alone would give no slice, so the rows are replaced to bring in a null.
    const svg = pie({}, { type: 'color' }, { rows: [{ region: null, sales: 1 }] });
    expect([...labelsOf(svg), ...textsOf(svg, '.v-legend-item')]).toEqual(['No value', 'No value']);
  });

  it.each([
    ['pie', {}, 0.5],
    ['donut', {}, 0.8],
  ])('centres the label of a %s on its slice', (type, settings, share) => {
    const svg = pie({ North: 1, South: 1 }, settings, { type });
    const [right, left] = drawnTexts(svg, '.v-datalabel').map(({ centre }) => centre[0]);
    const { width } = Geometry.boxOf(svg.querySelector('.v-datapoint-group')!);

    // Two equal slices have their labels straight to the right and left, so the distance over the
    // diameter equals the share of the radius at which a label sits.
    expect((right - left) / width).toBeCloseTo(share);
  });

  // The format is set, so the text cannot be rounded to fit, and a plate in the colour of its
  // slice carries what hangs over the ring.
  it('lays the colour of the slice beneath a label that is wider than the ring', () => {
    const settings = { formatString: '0.0%' };
    const svg = pie({ North: 1, South: 1 }, settings, { type: 'donut', size: [320, 180] });
    const fills = (selector: string) =>
      Array.from(svg.querySelectorAll(selector), (shape) => shape.getAttribute('fill'));

    expect(labelsOf(svg)).toEqual(['50.0%', '50.0%']);
    expect(fills('.v-datalabel rect')).toEqual(fills('.v-datapoint path'));
  });

  // No format is set here, so 33.3% may become 33%. Both labels are rounded alike, and once they
  // fit no plate is needed.
  it('rounds all shares where that makes them fit', () => {
    const svg = pie({ North: 1, South: 2 }, {}, { type: 'donut', size: [320, 240] });

    expect([labelsOf(svg), svg.querySelector('.v-datalabel rect')]).toEqual([['33%', '67%'], null]);
  });

  it('leads a line from the rim to each label outside, but to none that is hidden', () => {
    const settings = { distance: '20px', line: { visible: true } };
    const svg = pie({ North: 100, South: 100, tiny: 0.1, last: 0.2 }, settings);
    const disc = Geometry.boxOf(svg.querySelector('.v-datapoint-group')!);
    const line = Geometry.boxOf(svg.querySelector('.v-datalabel path')!);
    const text = Geometry.boxOf(svg.querySelector('.v-datalabel text')!);

    // The sum is 200.3, so the 0.1% is the share of the last slice; that of the third is below
    // 0.05%. It is the one whose label is hidden, and no line may point to nothing.
    expect(labelsOf(svg)).toEqual(['49.9%', '49.9%', '0.1%']);
    expect(svg.querySelectorAll('.v-datalabel path')).toHaveLength(3);
    // The first slice covers almost half of the disc, so its middle points nearly straight to the
    // right and its line starts at the right end of the rim. The text follows 3 pixels after the
    // line.
    expect(line.x).toBeCloseTo(disc.x + disc.width, 1);
    expect(text.x - (line.x + line.width)).toBeCloseTo(3);
    expect(textFaults(svg, [800, 500])).toEqual([]);
  });

  // At 15% the name gives up letters but the share stays whole. At 5% not even a shortened name
  // fits, and the label disappears instead of losing its number. One part in a thousand has no
  // room for a bare share either.
  it('shortens the name on a narrow slice, and hides the label of a sliver', () => {
    const long = 'Northwesternterritoriesandislands';

    expect(labelsOf(pie({ [long]: 15, rest: 85 }, { type: 'colorAndPercentage' }))).toEqual([
      expect.stringMatching(/^Nor\w*\.\.\. 15\.0%$/),
      'rest 85.0%',
    ]);
    // it would lie across the neighbour
    expect(labelsOf(pie({ [long]: 5, rest: 95 }, { type: 'colorAndPercentage' }))).toEqual([
      'rest 95.0%',
    ]);
    expect(labelsOf(pie({ most: 999, sliver: 1 }))).toEqual(['99.9%']);
  });
});
