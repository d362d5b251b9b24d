/*
 * Checks the scales that turn rows of dimension members into bands or colours. A colour scale also
 * leaves a record of the places it gave out, and a later scale that receives this record looks its
 * own rows up there before it takes new places. The last table covers how a depth setting is read.
 */
import { describe, expect, it } from 'vitest';
import { CategoryScale } from '../../../../../src/kaw/viz/chart/scales/CategoryScale.ts';
import {
  ColorScale,
  type RuntimeColorScale,
} from '../../../../../src/kaw/viz/chart/scales/ColorScale.ts';
import PropertyUtils from '../../../../../src/kaw/viz/chart/util/PropertyUtils.ts';
import type { DimensionValue } from '../../../../../src/kaw/viz/framework/chartmodel/types.ts';
import { PropertyManager } from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';

const rowsOf = (...members: DimensionValue[]) => members.map((member) => [member]);

it('gives every category a band, whatever it is called and also when it is repeated', () => {
  const scale = new CategoryScale([['a,b'], ['a', 'b'], ['__proto__'], ['__proto__']], [1, 0]);

  // Joined text cannot serve as the key, as 'a,b' and 'a' with 'b' would then be one row. The
  // repeated row is found at its first band, from 0.5, although its second one, 0.75 to 1, exists
  // too.
  expect(scale.getDomain().map((row) => scale.scale(row)[0])).toEqual([0, 0.25, 0.5, 0.5]);
  expect(scale.getRangeInterval()[3]).toEqual([0.75, 1]);
  expect(scale.setDomain(rowsOf('x', 'a,b')).scale(['a,b'])).toEqual([0.5, 1]);
});

describe('a colour scale', () => {
  const palette = Object.freeze(['c0', 'c1', 'c2', 'c3']);
  const metaData = [{ id: 'Country' }];
  const colorsOf = (scale: ColorScale) => scale.getDomain().map((row) => scale.scale(row));
  const slotsOf = (record: RuntimeColorScale | null) =>
    record?.results.map(({ dataContext, scaleResult }) => `${dataContext}${scaleResult.index}`);

  it('starts its palette over, and lets one row be given another colour', () => {
    const scale = new ColorScale(rowsOf(0, 1, 2, 3, 4), palette);
    // The range has an entry per row, not per colour: greying row 0 leaves row 4 at c0. The
    // palette is frozen, so writing through to it would throw.
    scale.getRange()[0] = 'grey';

    expect(colorsOf(scale)).toEqual(['grey', 'c1', 'c2', 'c3', 'c0']);
    expect([scale.hasDomain([4]), scale.hasDomain([5])]).toEqual([true, false]);
  });

  it("keeps an earlier chart's places, and gives out the unused ones first", () => {
    const earlier = new ColorScale(rowsOf('DE', 'FR', 'US'), ['a', 'b', 'c'], { metaData });
    const sharedRuntimeColorScale = { mappings: [earlier.mergedRuntimeColorScale()!] };
    const rows = rowsOf('FR', 'IT', 'DE', 'ES', 'PL');
    const scale = new ColorScale(rows, palette, { metaData, sharedRuntimeColorScale });

    // DE, FR and US held places 0, 1 and 2. FR and DE keep theirs, IT gets the unused place 3, ES
    // the 2 that US leaves free, and PL place 4, which wraps round to c0.
    expect(colorsOf(scale)).toEqual(['c1', 'c3', 'c0', 'c2', 'c0']);
    expect(slotsOf(scale.runtimeColorScale())).toEqual(['IT3', 'ES2', 'PL4']);
    expect(slotsOf(scale.mergedRuntimeColorScale())).toEqual(['FR1', 'DE0', 'IT3', 'ES2', 'PL4']);

    const other = new ColorScale(rows, palette, {
      metaData: [{ id: 'City' }],
      sharedRuntimeColorScale,
    });
    // Places recorded for Country do not count for City, so the palette starts at c0 again.
    expect(colorsOf(other)).toEqual(['c0', 'c1', 'c2', 'c3', 'c0']);
  });

  it('tells numbers apart, and finds rows again in any order, beside a lone measure or with a text', () => {
    const earlier = new ColorScale(
      [
        [2023, 'a'],
        [2024, 'a'],
      ],
      palette,
    );
    const scale = new ColorScale(
      [
        ['a', 'Sales', { v: 2024, d: 'Now' }],
        ['a', 'Sales', 2023],
      ],
      palette,
      {
        metaData: [
          { id: 'Kind' },
          { id: 'measureNames', values: [{ id: 'Sales' }] },
          { id: 'Year' },
        ],
        sharedRuntimeColorScale: earlier.runtimeColorScale(),
      },
    );

    // The lone measure Sales is left out of the comparison, and the object with v 2024 counts as
    // 2024, so the first row finds [2024, 'a'] at place 1.
    expect(colorsOf(scale)).toEqual(['c1', 'c0']);
  });

  it('drops the members of hidden fields when asked to', () => {
    const fields = [{ id: 'Id', hidden: true }, { id: 'Country' }];
    const scale = new ColorScale(rowsOf('DE', 'FR'), palette, {
      metaData: fields,
      respectHidden: true,
    });

    // The domain holds Country alone, while this row has the hidden Id in front; unless the 7 is
    // dropped, FR is not found.
    expect(scale.scale([7, 'FR'])).toBe('c1');
  });
});

it.each([
  ['all', 3],
  [5, 3],
  ['2', 2],
  ['-1', 1],
])('takes the depth %s of three levels for %d', (setting, depth) => {
  const properties = new PropertyManager();
  properties.add('depth', { defaultValue: 1, value: setting });

  // 'all' and 5 end at the three levels there are, and '-1' is raised to 1.
  expect(PropertyUtils.getBubbleDepth(properties, 'depth', [[], [], []])).toBe(depth);
});
