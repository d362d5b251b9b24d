/*
 * Checks how rows of dimension values become layers of axis labels and how those layers divide the
 * room they get. merge runs a domain through mergeLabels and then _filter, the order in which
 * hidden fields drop out after the cells are built. The layout cases need no cells, just the three
 * band sizes of two layers.
 */
import { describe, expect, it } from 'vitest';
import BuildLayerUtil from '../../../../../../src/kaw/viz/chart/components/util/BuildLayerUtil.ts';
import type { BandedLayer } from '../../../../../../src/kaw/viz/chart/components/util/labelLayers/types.ts';
import type { DimensionValue } from '../../../../../../src/kaw/viz/framework/chartmodel/types.ts';

/**
 * Each row of the domain is one position on the axis and each column one layer, outermost first.
 * The ids come from "abc", so three columns are the most it can take.
 */
function merge(domain: DimensionValue[][], hidden?: string) {
  const fields = domain[0].map((_, index) => ({
    id: 'abc'[index],
    invisible: 'abc'[index] === hidden,
  }));
  const host = { _bindingFields: fields, _cellDict: new Map() };
  const layers = BuildLayerUtil.mergeLabels(
    host,
    domain,
    fields.map(({ id }) => id),
  );
  return BuildLayerUtil._filter(layers, fields);
}

describe('BuildLayerUtil', () => {
  const domain = [
    ['A', 'p', 1],
    ['A', 'p', 1],
    ['A', 'q', 2],
    ['B', 'q', 3],
  ];

  it('merges equal values only under one parent, and never in the innermost layer', () => {
    const spans = merge(domain).map(({ cells }) =>
      cells.map(({ text, space }) => `${text}×${space}`),
    );

    // The two "q" cells are neighbours but stand under A and B, so they stay apart. The two equal
    // 1s stay apart as well, being innermost.
    expect(spans).toEqual([
      ['A×3', 'B×1'],
      ['p×2', 'q×1', 'q×1'],
      ['1×1', '1×1', '2×1', '3×1'],
    ]);
  });

  it('tells members apart by their values, not by their texts', () => {
    const [outer] = merge([
      [{ v: 1, d: 'Springfield' }, 'x'],
      [{ v: 2, d: 'Springfield' }, 'x'],
    ]);
    expect(outer.cells.map(({ ctx }) => ctx.a)).toEqual([1, 2]);
  });

  it('links the layers around a hidden field', () => {
    const [outer] = merge(domain, 'b');
    // With the middle layer hidden, the children of A and B are the cells of the innermost layer.
    expect(outer.cells.map(({ children }) => children?.map(({ text }) => text))).toEqual([
      ['1', '1', '2'],
      ['3'],
    ]);
  });

  // Bands are given as minimum, nice and maximum. Without a limit both get their maximum. A room
  // of 15 cannot hold two minimums of 10, so the first layer takes it all, and 5 holds neither. Of
  // 80, a layer with a maximum of 20 takes 20 and leaves 60 to the other.
  it.each([
    [
      [
        [10, 20, 30],
        [10, 20, 30],
      ],
      null,
      [30, 30],
    ],
    [
      [
        [10, 20, 30],
        [10, 20, 30],
      ],
      50,
      [25, 25],
    ],
    [
      [
        [10, 20, 30],
        [10, 20, 30],
      ],
      15,
      [15, 0],
    ],
    [
      [
        [10, 20, 30],
        [10, 20, 30],
      ],
      5,
      [0, 0],
    ],
    [
      [
        [20, 20, 40],
        [5, 60, 80],
      ],
      40,
      [20, 20],
    ],
    [
      [
        [10, 20, 20],
        [10, 20, 90],
      ],
      80,
      [20, 60],
    ],
    [
      [
        [10, 20, 90],
        [10, 20, 20],
      ],
      80,
      [60, 20],
    ],
  ])('shares the room: %j in %s', (bands, room, expected) => {
    const layers = bands.map(
      ([minLayerBand, niceLayerBand, maxLayerBand]): BandedLayer => ({
        minLayerBand,
        niceLayerBand,
        maxLayerBand,
      }),
    );

    // The call returns the total and writes layerBand into the layers themselves, which the next
    // line reads.
    expect(BuildLayerUtil.flexibleLayoutLayers(layers, true, room)).toBe(expected[0] + expected[1]);
    expect(layers.map(({ layerBand }) => layerBand)).toEqual(expected);
  });
});
