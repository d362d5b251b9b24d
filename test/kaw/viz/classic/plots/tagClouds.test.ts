/*
 * Checks the tag cloud by the words it really draws: where they stand, how large they are, which
 * are cut or left out, and how they look when selected. Small helpers turn a record of words and
 * weights into a table, draw it, and read texts, font sizes and boxes back from the marks. Text
 * measuring is installed before each drawing, because the layout and the boxes depend on the size
 * of the words. The last tests call the plot itself for legend ranges and highlighting.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import TagCloudBundle from '../../../../../src/kaw/viz/classic/modules/manifests/TagCloud.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { type DrawnPlot, drawPlot } from '../../../../support/classicPlots.ts';

beforeEach(() => {
  vi.useFakeTimers();
  installTextMeasuring();
  // A function returned from beforeEach runs after the test, so the real clock comes back even
  // when a check fails.
  return () => vi.useRealTimers();
});

type Values = (number | null)[];
type Words = Record<string, number | null>;

const SIZE = { width: 400, height: 300 };
/**
 * Spreads the weights without any randomness: 0, 37, 74, 10 and so on. As 101 is prime, they
 * repeat only from the 102nd word on.
 */
const many = (count: number): Words =>
  Object.fromEntries(
    Array.from({ length: count }, (_, index) => [`word ${index}`, (index * 37) % 101]),
  );

function tableOf(words: Words, colors?: Values) {
  // The colours are a measure group of their own and are left out altogether when there are none.
  const growth = colors ? [{ growth: [colors] }] : [];
  return crosstable(
    [{ word: Object.keys(words) }],
    [{ weight: [Object.values(words)] }, ...growth],
  );
}

function drawCloud(words: Words, properties = {}, size = SIZE, colors?: Values): DrawnPlot {
  return drawPlot(TagCloudBundle, { dataset: tableOf(words, colors), properties, size });
}

function marksIn({ root }: DrawnPlot): SVGTextElement[] {
  return root.selectAll<SVGTextElement>('.v-datapoint').nodes();
}

const textOf = (mark: Element) => mark.firstChild!.nodeValue;

function sizesOf(cloud: DrawnPlot): Record<string, number> {
  // Keyed by the drawn text, so two marks with the same text would fall into one entry.
  return Object.fromEntries(
    marksIn(cloud).map((mark) => [
      textOf(mark),
      Number.parseFloat(mark.getAttribute('font-size')!),
    ]),
  );
}

/** What each word covers, by its font and its place. */
function boxesOf(cloud: DrawnPlot) {
  return marksIn(cloud).map((mark) => {
    const [x, y] = mark
      .parentElement!.getAttribute('transform')!
      .match(/-?[\d.]+/g)!
      .map(Number);
    const box = mark.getBBox();
    // A word with a transform of its own is turned a quarter to the left: its height runs along x
    // and its width upwards. At (100, 100), a box from (-20, -10) with a size of 40 by 12 covers
    // 90 to 102 across and 80 to 120 down.
    return mark.hasAttribute('transform')
      ? {
          left: x + box.y,
          right: x + box.y + box.height,
          top: y - box.x - box.width,
          bottom: y - box.x,
        }
      : {
          left: x + box.x,
          right: x + box.x + box.width,
          top: y + box.y,
          bottom: y + box.y + box.height,
        };
  });
}

describe('the words', () => {
  it.each([
    ['Wordle', 'Mixed', 40],
    ['Wordle', 'Vertical', 40],
    ['Wordle', 'Horizontal', 400],
    ['Row', 'Mixed', 40],
    ['Row', 'Mixed', 400],
    ['Column', 'Mixed', 40],
  ])('neither overlap nor leave the plot: %s, %s, %i', (mode, textDirection, count) => {
    const boxes = boxesOf(drawCloud(many(count), { layout: { mode, textDirection } }));

    // Words without room are left out, so a lower bound keeps the checks below from passing on a
    // nearly empty plot. The column layout places fewer.
    expect(boxes.length).toBeGreaterThan(mode === 'Column' ? 8 : 35);
    for (const [index, box] of boxes.entries()) {
      expect(Math.min(box.left, box.top, SIZE.width - box.right)).toBeGreaterThan(-0.5);
      // Comparing just with the boxes that follow takes each pair once.
      const others = boxes.slice(index + 1);
      const hit = others.find((other) => {
        const overlapX = Math.min(box.right, other.right) - Math.max(box.left, other.left);
        const overlapY = Math.min(box.bottom, other.bottom) - Math.max(box.top, other.top);
        // Two boxes collide when they overlap in both directions, so the smaller overlap decides;
        // it is negative when they are apart. Half a unit is forgiven for rounding.
        return Math.min(overlapX, overlapY) > 0.5;
      });
      expect(hit).toBeUndefined();
    }
  });

  it('are as large as their weight says, and the plot allows', () => {
    const { a, b, c } = sizesOf(drawCloud({ a: 100, b: 50, c: 0 }));
    // 50 lies halfway between 0 and 100, so both steps in size should match; a precision of -1
    // allows a difference of less than 5.
    expect(a - b - (b - c)).toBeCloseTo(0, -1);
    // a weight of 0 is a step below the smallest, where that can be seen
    expect(c).toBeLessThan(a / 4);
    const two = sizesOf(drawCloud({ a: 1, b: 0 }));
    expect(two.b / two.a).toBeCloseTo(1 / 4);

    const equal = sizesOf(drawCloud({ a: 3, b: 3 }));
    // Each size is compared with that of the other word, so this holds only if both are equal,
    // whatever the number.
    expect(equal).toEqual({ a: equal.b, b: equal.a });
    const small = drawCloud(many(60), {}, { width: 150, height: 300 });
    expect(Math.max(...Object.values(sizesOf(small)))).toBe(15);
  });

  it('need a text and a weight, and are cut only where they may be', () => {
    const long = 'Telecommunication infrastructure maintenance';
    const words = { [long]: 9, b: 5, '': 4, c: null };
    // The type is unknown because the setting is also tried with values that make no sense for it.
    const draw = (numOfTruncation: unknown) =>
      marksIn(
        drawCloud(words, { layout: 'Column', numOfTruncation }, { width: 120, height: 300 }),
      ).map(textOf);

    // Nothing may be cut here, so the long name has no room in a width of 120 and is missing,
    // although it is the heaviest. The word whose weight is null is missing too.
    expect(draw(0)).toEqual(['b']);
    expect(draw(2)).toEqual([expect.stringMatching(/^Tele.*\.\.\.$/), 'b']);
    // A negative or broken number acts like 10 instead of switching the cutting off.
    expect(draw(-1)).toEqual(draw(10));
    expect(draw(2.5)).toEqual(draw(10));
  });

  it('find room beside each other, also where two are as long as the plot', () => {
    const names = [
      'Alliance for Democratic Renewal and Social Justice',
      'National Conservative Union of Farmers and Craftsmen',
    ];
    const votes = { [names[0]]: 49, [names[1]]: 38, Greens: 21, Liberals: 16, Pirates: 4 };
    // Two names nearly fill a line each, and still none of the five may be given up.
    expect(marksIn(drawCloud(votes))).toHaveLength(5);
  });

  it('begin with the heaviest, also where it just has room', () => {
    const cloud = drawCloud({ China: 9, b: 5 }, { layout: 'Column' }, { width: 90, height: 300 });
    expect(marksIn(cloud).map(textOf)).toEqual(['China', 'b']);
  });

  it('are found by the ranges of the legend', () => {
    const cloud = drawCloud(
      many(6),
      { colorPalette: ['#111111', '#222222'], legendValues: [0, 50, 100] },
      SIZE,
      [0, 50, 100, null, 20, 70],
    );
    const { colorScale } = cloud.plot.mbcLegendInfo();
    // Sorted, because the marks need not come in the order of the table.
    const pick = (val: string | undefined, ranges: object) =>
      cloud.plot.getDatapointsByRange({ val, ctx: { ranges } }).map(textOf).sort();

    expect(colorScale.domain().length).toBeGreaterThan(1);
    expect(
      pick(undefined, { startValue: 0, endValue: 50, isLeftOpen: false, isRightOpen: true }),
    ).toEqual(['word 0', 'word 4']);
    // The word without a colour value is reached by the legend's N/A entry, which needs no range.
    expect(pick('N/A', {})).toEqual(['word 3']);
  });
});

it('shows which words are selected, also after the pointer has left', () => {
  const cloud = drawCloud({ a: 3, b: 2, c: 1 });
  const [a, b] = marksIn(cloud);
  const { plot } = cloud;
  const lookOf = (mark: Element) => ['fill', 'fill-opacity'].map((name) => mark.getAttribute(name));
  const plain = lookOf(a);
  // Counts the visible rects behind the words, one for each word that is marked.
  const grounds = () => cloud.root.selectAll('rect[visibility="visible"]').size();

  plot.clear(true);
  plot.highlight([a]);
  const selected = lookOf(a);
  // The pointer comes and goes over a selected word, which must then have its selected look again
  // and not the plain one.
  plot.highlight(a, true);
  plot.unhighlight(a, true, false);
  expect([lookOf(a), selected[0] !== plain[0], grounds()]).toEqual([selected, true, 1]);

  plot.highlight(b, true);
  plot.unhighlight(b, false, false);
  // The other word gets its own colour back but stays faint at 0.4 as long as something is
  // selected, and the one ground left is that of the selected word.
  expect([lookOf(b), grounds()]).toEqual([[plain[0], '0.4'], 1]);
  plot.unhighlight([a], false, true);
  plot.clear();
  expect([lookOf(a), lookOf(b), grounds()]).toEqual([plain, plain, 0]);
});
