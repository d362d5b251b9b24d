/*
 * Checks that older chart documents are brought up to date: properties move to new paths, settings
 * in plotArea become scales, and style sheets become properties. MigrationTool picks its steps by
 * the document's version; a document without one gets scales and no version. The scale and CSS
 * migrators are also tested alone, with the type deciding which names and models apply.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import CSSMigrator from '../../../../src/kaw/viz/migrate/CSSMigrator.ts';
import completeCSSModel from '../../../../src/kaw/viz/migrate/completeCSSModel.ts';
import MigrationTool from '../../../../src/kaw/viz/migrate/MigrationTool.ts';
import scaleMigrator from '../../../../src/kaw/viz/migrate/scaleMigrator.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';

beforeAll(startEngine);

describe('MigrationTool', () => {
  it.each([
    [
      'moves what a donut highlights',
      'donut',
      '4.0.12',
      { plotArea: { centerName: 'n', sliceRenderer: 'r' } },
      { plotArea: { highlight: { centerName: 'n' }, markerRenderer: 'r' } },
    ],
    [
      'keeps the paths of other types',
      'column',
      '4.0.12',
      { plotArea: { centerName: 'n' } },
      { plotArea: { centerName: 'n' } },
    ],
    [
      'renames in order, and drops emptied records',
      'column',
      '5.16',
      {
        general: { thumbnailMode: false },
        background: { direction: 'v' },
        categoryAxis: { axisline: { visible: true }, lineSize: 2 },
      },
      {
        interaction: { noninteractiveMode: false },
        plotArea: { background: { gradientDirection: 'v' } },
        categoryAxis: { axisLine: { visible: true, size: 2 } },
      },
    ],
    [
      'keeps what is at a new path',
      'column',
      '5.11.0',
      { dataLabel: { visible: true, type: 'value' }, plotArea: { dataLabel: { visible: false } } },
      { plotArea: { dataLabel: { visible: false, type: 'value' } } },
    ],
    [
      'leaves a value whose new path is blocked',
      'column',
      '5.11.0',
      { dataLabel: {}, plotArea: 1 },
      { dataLabel: {}, plotArea: 1 },
    ],
    [
      'begins with the step that leads past the version',
      'line',
      '5.20.3.1',
      {
        dataLabel: {},
        plotArea: {
          seriesStyle: { rules: [{ displayName: 'new' }] },
          lineStyle: { rules: [{ dataContext: { a: 1 }, properties: { width: 2 } }] },
          areaStyle: { others: { properties: { color: 'red' } } },
        },
      },
      {
        dataLabel: {},
        plotArea: {
          seriesStyle: {
            rules: [
              { displayName: 'new' },
              { dataContext: { a: 1 }, properties: { line: { width: 2 } } },
            ],
            others: { properties: { area: { color: 'red' } } },
          },
        },
      },
    ],
    [
      'only raises the version of an unknown type',
      'unknown',
      '5.9.0',
      { dataLabel: {} },
      { dataLabel: {} },
    ],
  ])('%s', (_, name, version, properties, migrated) => {
    const type = `info/${name}`;

    // toStrictEqual also fails on a key left behind with the value undefined, which toEqual would
    // let pass.
    expect(MigrationTool.migrate({ type, version, properties })).toStrictEqual({
      type,
      version: '6.10.0',
      properties: migrated,
    });
  });

  // Parts of a version compare as numbers: 4.0.1 lies before the 4.0.12 that is migrated above.
  // Versions from 6.10.0 on, and values that are not strings, are left as well.
  it.each(['4.0.1', '6.10.0', '7', '', null, 5])('leaves the version %j alone', (version) => {
    const document = {
      type: 'info/pie',
      version,
      properties: { plotArea: { sliceRenderer: 'r' } },
    };

    expect(MigrationTool.migrate(document)).toEqual(document);
  });

  it('gives options without a version their scales, and shares only live objects with them', () => {
    const options = {
      type: 'info/column',
      data: {},
      events: { ready: { scope: {} } },
      properties: { valueAxis: { scale: { fixedRange: true, minValue: 0 } } },
    };
    // Taken before the call, to show afterwards that the input was not modified.
    const before = JSON.stringify(options);
    const result = MigrationTool.migrate(options);

    // A minimum of 0 counts as given, and no max is added for the missing maxValue.
    expect(result).toHaveProperty('scales', [{ feed: 'valueAxis', type: 'linear', min: 0 }]);
    expect(result).not.toHaveProperty('version');
    // toBe compares identity: data and scope must be the caller's own objects, not copies.
    expect(result.data).toBe(options.data);
    expect(result.events.ready.scope).toBe(options.events.ready.scope);
    expect(JSON.stringify(options)).toBe(before);
  });
});

describe('scaleMigrator', () => {
  const palette = ['a', 'b', 'c'];

  // A scale that is already there is kept as it is, without the palette from plotArea. An axis
  // needs fixedRange for its ends to count: the secondary minValue of 1 turns into 'auto', and a
  // fixed range without ends gives no scale. On dual charts the second palette goes to the second
  // slot, while colorPalette does not fill the first. A bullet takes its additionalColor from the
  // second palette entry, 'b', and its valueAxis scales are renamed to actualValues, with
  // duplicates reduced to one.
  it.each([
    [
      'column',
      { colorPalette: palette, nullColor: 'n', shapePalette: ['star'] },
      [],
      [
        { feed: 'color', type: 'color', palette, nullColor: 'n' },
        { feed: 'shape', type: 'shape', palette: ['star'] },
      ],
    ],
    [
      'column',
      { colorPalette: palette, primaryScale: {} },
      [{ feed: 'color' }, { feed: 'valueAxis2' }],
      [{ feed: 'color' }, { feed: 'valueAxis2' }],
    ],
    [
      'dual_bar',
      { primaryScale: { fixedRange: true }, secondaryScale: { minValue: 1 } },
      [],
      [{ feed: 'valueAxis2', type: 'linear', min: 'auto', max: 'auto' }],
    ],
    [
      'dual_bar',
      { colorPalette: ['x'], secondaryValuesColorPalette: palette },
      [],
      [{ feed: 'color', type: 'color', palette: [undefined, palette] }],
    ],
    [
      'bullet',
      { colorPalette: palette, actualColor: 'x' },
      [],
      [{ feed: 'color', actualColor: 'x', additionalColor: 'b' }],
    ],
    ['bullet', {}, [{ feed: 'valueAxis', min: 1 }, null], [{ feed: 'actualValues', min: 1 }, null]],
    [
      'bullet',
      {},
      [{ feed: 'valueAxis' }, { feed: 'actualValues' }, { feed: 'valueAxis' }],
      [{ feed: 'actualValues' }],
    ],
  ])('gives a %s with %j and %j its scales', (type, plotArea, scales, expected) => {
    expect(
      scaleMigrator.migrate({ type: `info/${type}`, properties: { plotArea }, scales }).scales,
    ).toEqual(expected);
  });

  it('writes scales as properties', () => {
    const scales = [
      { feed: 'color', palette: [['a'], ['b']], endColor: 'e' },
      { feed: 'valueAxis2', min: 'auto', max: 5 },
    ];

    // The reverse direction. The two lists are split over the primary and secondary palette, and
    // the numeric maximum brings fixedRange with it, without which the ends would be ignored when
    // read back.
    expect(scaleMigrator.ScalesPropsToChartProps(null, scales, {}, 'info/dual_bar')).toEqual({
      'plotArea.primaryValuesColorPalette': ['a'],
      'plotArea.secondaryValuesColorPalette': ['b'],
      'plotArea.endColor': 'e',
      'plotArea.secondaryScale.minValue': 'auto',
      'plotArea.secondaryScale.maxValue': 5,
      'plotArea.secondaryScale.fixedRange': true,
    });
    // Callers have to tell null from the empty record that an empty list of scales yields below.
    expect(
      scaleMigrator.ScalesPropsToChartProps({}, scales.slice(0, 1), {}, 'info/combinationEx'),
    ).toBeNull();
    expect(
      scaleMigrator.ScalesPropsToChartProps(null, [], { level: 'user', replace: true }),
    ).toEqual({});
  });
});

describe('CSSMigrator', () => {
  // The model leads from a selector and a CSS property to a property path. The extra entry is a
  // pattern with its replacement, so '.viz-title' is read as '.v-title'. A trellis type uses the
  // default rules together with its own.
  const migrator = CSSMigrator.factory({
    ...completeCSSModel({
      default: { '.v-title': { fill: 'title.color' } },
      trellis_default: { '.v-row': { fill: 'row.color' } },
    }),
    _extra_viz_css: { '\\.viz-': '.v-' },
  });

  // The parser is literal: !important is cut off, but the blank before blue stays in the value. A
  // declaration without a closing semicolon is not read. A value with a second colon yields
  // nothing, nor does the fill that follows it, and a selector named constructor must not find an
  // inherited member.
  it.each([
    [
      ' .viz-title {fill:red!important;} .viz-row{fill: blue;}',
      { title: { color: 'red' }, row: { color: ' blue' } },
    ],
    ['.v-title{fill:red}', {}],
    ['.v-title{fill:url(a:b); fill:red;} constructor{name:x;}', {}],
  ])('reads %s', (css, properties) => {
    // Once read, the css key is gone from the result, even when it yielded no properties.
    expect(migrator.migrate({ type: 'info/trellis_area', css })).toStrictEqual({
      type: 'info/trellis_area',
      properties,
    });
  });

  it('leaves the style sheet of a type that its model lacks', () => {
    expect(migrator.migrate({ type: 'info/bar', css: '.v-title{fill:red;}' })).toEqual({
      type: 'info/bar',
      css: '.v-title{fill:red;}',
    });
  });
});
