/*
 * Checks which labels a category axis shows, how it lays them out and how much room it asks for. A
 * helper turns lists of members into the levels and bands that the axis reads, and the tests then
 * draw it into a detached drawing and look at its label elements. Labels of the innermost level
 * come first in that result and those of the outermost last. Text measuring has to be installed
 * beforehand, since nearly every decision here depends on the size of a text.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import type { FeedValueCell } from '../../../../../../src/kaw/viz/classic/data/types.ts';
import categoryAxisCore from '../../../../../../src/kaw/viz/classic/modules/axis/categoryAxisCore.ts';
import categoryLevels from '../../../../../../src/kaw/viz/classic/modules/axis/categoryLevels.ts';
import type {
  AxisPosition,
  AxisProperties,
  CategoryAxisCore,
} from '../../../../../../src/kaw/viz/classic/modules/axis/contract.ts';
import NodeSelection from '../../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import scale from '../../../../../../src/kaw/viz/classic/svg/scale.ts';
import installTextMeasuring from '../../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { createAxisStyle } from '../../../../../support/classicAxes.ts';

interface Wanted extends AxisProperties {
  /** The members of each dimension, outermost first. */
  members: readonly (readonly (string | null | Pick<FeedValueCell, 'val' | 'info'>)[])[];
  position?: AxisPosition;
  length?: number;
  /** Of bands that differ in width, in place of the length. */
  edges?: readonly number[];
}

/**
 * Whatever isn't named in the destructuring goes to the axis as its properties. The lists in
 * members need equal lengths, because the bands are counted on the first one alone.
 */
function createCategoryAxis(wanted: Wanted): CategoryAxisCore {
  const { members, position = 'left', length = 400, edges, ...properties } = wanted;
  // Each member keeps its row number as its context, and a member given as an object brings its
  // own value and info.
  const columns = members.map((list, index) => ({
    col: { val: String(index) },
    rows: list.map((member, dii) => ({
      ctx: { path: { dii_a1: dii } },
      ...(member !== null && typeof member === 'object' ? member : { val: member }),
    })),
  }));
  // The bands go by row number and not by name, so a repeated member such as China still has a
  // band for each row.
  const bands = scale.ordinal().domain([...members[0].keys()]);
  // With edges, neighbouring values enclose a band, so four bands need five edges. The flag
  // noEqual tells the axis that it can't count on one common width.
  const placed = edges ? bands.range(edges) : bands.rangeBands([0, length]);

  return categoryAxisCore()
    .properties(properties)
    .style(createAxisStyle())
    .position(position)
    .axScale(categoryLevels(columns, Object.assign(placed, { noEqual: Boolean(edges) })));
}

function labelsOf(core: CategoryAxisCore): SVGTextElement[] {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const group = NodeSelection.of(svg).append('g');
  core(group);
  return group.selectAll<SVGTextElement>('.v-label').nodes();
}

const textsOf = (core: CategoryAxisCore) =>
  labelsOf(core).map((label) => label.firstChild?.textContent);
const numbers = (count: number) => Array.from({ length: count }, (_, index) => String(index));

const cities = ['Beijing', 'Shanghai', 'Paris', 'Lyon'];
const countries = ['China', 'China', 'France', 'France'];
/** A line of text is as high as five of the bands. */
const dense: Wanted = { members: [numbers(30)], length: 90 };
/**
 * Three bands of 10 and one of 40. The label 1 lies only 10 from both neighbours, which is less
 * than a line of text needs, so it is the one that gives way.
 */
const uneven: Wanted = { members: [numbers(4)], edges: [0, 10, 20, 30, 70] };

beforeAll(installTextMeasuring);

describe('category axis', () => {
  // Two details are easy to miss. Bands of equal width show an inner level completely or not at
  // all, whereas uneven bands may show part of it. A custom label replaces the value only when it
  // is of type string, so the one with a url falls back to its value.
  it.each<[string, Wanted, string[]]>([
    ['every fifth label of a dense axis', dense, ['5', '10', '15', '20', '25']],
    ['the labels of bands that differ from the first on', uneven, ['0', '2', '3']],
    [
      'all that fit from the last one back',
      { ...uneven, label: { hideStrategy: 'greedy' } },
      ['2', '3'],
    ],
    [
      'an inner level only with all of its labels',
      { members: [countries, cities], length: 40 },
      ['China', 'France'],
    ],
    [
      'what fits of an inner level whose bands differ',
      { members: [countries, cities], edges: [0, 10, 20, 30, 70] },
      ['Beijing', 'Paris', 'Lyon', 'China', 'France'],
    ],
    [
      'the outermost level where others are hidden',
      { members: [countries, cities], label: { hideSubLevels: true } },
      ['China', 'France'],
    ],
    [
      'what members say of themselves',
      {
        members: [
          [
            '',
            null,
            { val: 'DE', info: { customlabel: { type: 'string', val: 'Germany' } } },
            { val: 'IT', info: { customlabel: { type: 'url', val: 'flag.png' } } },
          ],
        ],
      },
      [' ', 'No value', 'Germany', 'IT'],
    ],
  ])('shows %s', (_, wanted, expected) => {
    expect(textsOf(createCategoryAxis(wanted))).toEqual(expected);
  });

  it('shows the first and the last label in place of their neighbours, where that is asked for', () => {
    const core = createCategoryAxis(dense).firstAndLast(true);
    // Bands are 3 high here, so 25 and 29 lie 12 apart, less than the 15 a line takes, and 25
    // makes room for the last label. Between 0 and 5 there are exactly 15.
    expect(textsOf(core)).toEqual(['0', '5', '10', '15', '20', '29']);

    const tiny = createCategoryAxis({ members: [cities], length: 10 }).firstAndLast(true);
    // Four bands share a length of 10, so even the first and the last label would overlap. Then
    // neither is shown.
    expect(textsOf(tiny)).toEqual([]);
  });

  it('turns the labels that are wider than their bands, and is as thick as they are long', () => {
    // Two members share the length, which gives bands of 200 or 30. Shanghai fits only into the
    // wider one, and one label that doesn't fit turns them all.
    const heightOf = (length: number) => {
      const core = createCategoryAxis({ members: [['Shanghai', 'Rome']], position: 'top', length });
      const isTurned = labelsOf(core).every((label) => label.hasAttribute('transform'));
      return [isTurned, Math.round(core.getPreferredSize().height)];
    };
    expect([heightOf(400), heightOf(60)]).toEqual([
      [false, 36],
      [true, 74],
    ]);
  });

  it('does with less room by leaving out inner levels, then by cutting labels', () => {
    const members = [countries, cities];
    const drawn = (sizeLimit: number, properties?: AxisProperties) =>
      textsOf(createCategoryAxis({ members, ...properties }).sizeLimit(sizeLimit));

    // The limits go down step by step. At 200 both levels fit, at 70 only the countries do, and at
    // 46 France is cut while China still fits. Without permission to cut, or at 20, nothing is
    // drawn.
    expect(drawn(200)).toEqual([...cities, 'China', 'France']);
    expect(drawn(70)).toEqual(['China', 'France']);
    expect(drawn(46)).toEqual(['China', 'Fra...']);
    expect(drawn(46, { isTruncateAvailable: false })).toEqual([]);
    expect(drawn(20)).toEqual([]);
  });

  it('has the labels of groups at the left beside the first of their members', () => {
    const places = (position: AxisPosition) =>
      labelsOf(createCategoryAxis({ members: [countries, cities], position })).map((label) =>
        Math.round(Number(label.getAttribute('y')) / 50),
      );
    // The last two numbers belong to the countries. China covers the bands from 0 to 200: at the
    // left it sits at 50, beside Beijing, and at the right in the middle, at 100.
    expect(places('left')).toEqual([1, 3, 5, 7, 1, 5]);
    expect(places('right')).toEqual([1, 3, 5, 7, 2, 6]);
  });

  it('tells by a label which data points it stands for', () => {
    const labels = labelsOf(createCategoryAxis({ members: [countries, cities] }));
    // The last label is France, which spans the rows 2 and 3 and so has to carry the contexts of
    // both.
    expect(labels.at(-1)).toHaveProperty('labelContexts', [
      { path: { dii_a1: 2 } },
      { path: { dii_a1: 3 } },
    ]);
  });
});
