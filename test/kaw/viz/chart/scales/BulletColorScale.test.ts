/*
 * Builds a bullet chart's colour scale from one dimension and two kinds of measure, each kind with
 * its own palette, and checks which place in the palette a series gets.
 */
import { expect, test } from 'vitest';
import BulletColorScale, {
  type BulletColorOptions,
} from '../../../../../src/kaw/viz/chart/scales/BulletColorScale.ts';
import PropertyManager from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';

function scaleOf(members: string[], options: BulletColorOptions = {}) {
  const properties = new PropertyManager();
  properties.add({
    'plotArea.actualColor': { defaultValue: ['a0', 'a1', 'a2'] },
    'plotArea.additionalColor': { defaultValue: ['b0', 'b1', 'b2'] },
  });
  const feed = { metaData: [{ id: 'team' }], rowArray: members.map((member) => [member]) };
  return new BulletColorScale(feed, properties, {
    mnds: { actualValues: ['sold'], additionalValues: ['more'] },
    ...options,
  });
}

test('a series has the same place in the colours of each kind, also after one that lacks a kind', () => {
  const scale = scaleOf(['x', 'y'], { noValueIndex: [1] });

  // The excluded index 1 takes out x with more, so y is alone in this domain. It still gets b1,
  // not b0, because its place counts among both series.
  expect(scale.getDomain('additionalValues')).toEqual([['y', 'more']]);
  expect([scale.scale(['y', 'sold']), scale.scale(['y', 'more'], 'additionalValues')]).toEqual([
    'a1',
    'b1',
  ]);
});

test('series that an earlier chart has coloured keep their colours, and new ones take the next', () => {
  // x and y take places 0 and 1 here. The later scale therefore keeps a1 and b1 for y, and z gets
  // the next free place, a2 and b2.
  const sharedRuntimeColorScale = scaleOf(['x', 'y']).mergedRuntimeColorScale();

  expect(scaleOf(['z', 'y'], { sharedRuntimeColorScale }).getRange()).toEqual([
    'a2',
    'a1',
    'b2',
    'b1',
  ]);
});
