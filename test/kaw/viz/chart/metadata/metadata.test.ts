/*
 * Asks the started engine for the descriptions of its chart types and checks what callers get:
 * names, feeds, default properties and scales, null for an unknown type, and results they may
 * change. The last case adds scale defaults through ScaleLoader, which keeps them for whatever
 * runs later in the same process.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import Viz from '../../../../../src/kaw/viz/api/metadata/Viz.ts';
import ScaleLoader from '../../../../../src/kaw/viz/chart/metadata/properties/ScaleLoader.ts';
import startEngine from '../../../../../src/kaw/viz/startEngine.ts';

beforeAll(startEngine);

describe('the metadata of chart types', () => {
  it('names a type with its feeds, properties and scales', () => {
    const bar = Viz.get('info/bar')!;

    expect(bar).toMatchObject({ type: 'info/bar', name: 'Bar Chart', isBuiltIn: true });
    expect(bar.bindings?.map(({ id }) => id)).toEqual([
      'dataFrame',
      'categoryAxis',
      'color',
      'valueAxis',
    ]);
    expect(bar.bindings?.some((feed) => 'name' in feed)).toBe(false);
    expect(bar.properties?.categoryAxis.children?.label.children?.angle).toEqual({
      defaultValue: 45,
    });
    expect(bar.scales).toContainEqual({
      feed: 'valueAxis',
      type: 'linear',
      min: 'auto',
      max: 'auto',
    });
  });

  it('lists all types, and knows no others', () => {
    expect(Viz.get().map(({ type }) => type)).toEqual(
      expect.arrayContaining(['info/line', 'info/donut']),
    );
    // Plain objects inherit a constructor key, so a bare lookup by name would find a function here
    // instead of null.
    expect([Viz.get('info/unknown'), Viz.get('constructor')]).toEqual([null, null]);
  });

  it('hands out feeds and scales that the caller may change', () => {
    const { bindings, scales } = Viz.get('info/pie')!;

    Object.assign(bindings![0], { id: 'changed' });
    scales[0].feed = 'changed';
    expect(JSON.stringify(Viz.get('info/pie'))).not.toContain('changed');
  });

  it('merges further scales position by position', () => {
    ScaleLoader.addScales({ line: [{ properties: { min: 0 } }] });
    // The added entry sets min alone; feed and max still come from the entry it is merged into.
    expect(ScaleLoader.getScale('line')[0]).toMatchObject({
      feed: 'valueAxis',
      min: 0,
      max: 'auto',
    });
    expect(ScaleLoader.getScale('column')[0].min).toBe('auto');
  });
});
