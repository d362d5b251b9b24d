/*
 * Runs small charts over one five-row table and checks their value domains, colours, legend items
 * and series groups. The build function turns feeds and settings into a data model, creates the
 * scales from it, and hands the colour scales to a merger. A legend exists only after a merge:
 * legend() and shapes() run one on each call, and the merger's getItem and getBindingFields are
 * read after that.
 */
import { describe, expect, it } from 'vitest';
import { FlatTableDataset } from '../../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import PieBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/PieBindings.ts';
import XYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import XYYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYYBindings.ts';
import YYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/YYBindings.ts';
import { ColorScale } from '../../../../../src/kaw/viz/chart/scales/ColorScale.ts';
import type { SourceItem } from '../../../../../src/kaw/viz/framework/binding/types.ts';
import DataModelManager from '../../../../../src/kaw/viz/framework/chartmodel/DataModelManager.ts';
import DataSelector from '../../../../../src/kaw/viz/framework/chartmodel/DataSelector.ts';
import ComboExShapeUtil from '../../../../../src/kaw/viz/framework/common/util/ComboExShapeUtil.ts';
import { Runtime } from '../../../../../src/kaw/viz/framework/core/Runtime.ts';
import { ColorShapeScaleMerger } from '../../../../../src/kaw/viz/framework/scale/ColorShapeScaleMerger.ts';
import type { DynamicScale } from '../../../../../src/kaw/viz/framework/scale/DynamicScaleProcessor.ts';
import DynamicScaleUtil from '../../../../../src/kaw/viz/framework/scale/DynamicScaleUtil.ts';
import ScaleManager from '../../../../../src/kaw/viz/framework/scale/ScaleManager.ts';
import startEngine from '../../../../../src/kaw/viz/startEngine.ts';

/**
 * The expected numbers below follow from these rows. Sales run from -10 to 45, IT has no value at
 * all, FR lacks a cost in 2024, and the countries first appear in the order DE, IT, FR, which is
 * the order in which they take colours.
 */
const table = {
  metadata: {
    fields: [
      { id: 'Year', name: 'Year', semanticType: 'Dimension' as const },
      { id: 'Country', name: 'Country', semanticType: 'Dimension' as const },
      { id: 'sales', name: 'Sales', semanticType: 'Measure' as const },
      { id: 'cost', name: 'Cost', semanticType: 'Measure' as const },
    ],
  },
  data: [
    ['2023', 'DE', 30, 4000],
    ['2023', 'IT', null, null],
    ['2023', 'FR', 20, 9000],
    ['2024', 'DE', -10, 2000],
    ['2024', 'FR', 45, null],
  ],
};

const families = { xy: XYBindings, xyy: XYYBindings, yy: YYBindings, pie: PieBindings };
const byCountry = { categoryAxis: ['Year'], color: ['Country'], valueAxis: ['sales'] };
/**
 * Naming measureNames in the colour feed gives one series per measure of the listed axes, here
 * Sales and Cost, instead of one per country.
 */
const byMeasure = {
  categoryAxis: ['Year', 'Country'],
  color: [{ measureNames: ['valueAxis'] }],
  valueAxis: ['sales', 'cost'],
};
const dual = {
  ...byMeasure,
  color: [{ measureNames: ['valueAxis', 'valueAxis2'] }],
  valueAxis: ['sales'],
  valueAxis2: ['cost'],
};

interface Settings {
  family?: keyof typeof families;
  /** The user's values by path, and the scale settings by layer and feed. */
  properties?: Record<string, unknown>;
  /**
   * For a feed, the outer key is the feed and the inner one the layer, as in { valueAxis: {
   * templateValue: { max: 70 } } }.
   */
  scales?: Record<string, object>;
}

/**
 * The order matters: the properties and scale settings are in the runtime before the model and the
 * scales are made, and the dynamic scale needs both of these. Each call creates its own runtime,
 * so settings do not leak from one chart into the next.
 */
function build(type: string, sources: Record<string, SourceItem[]>, settings: Settings = {}) {
  startEngine();
  const { family = 'xy' } = settings;
  const id = `info/${type}`;
  const runtime = Runtime._create();
  const properties = runtime.propertyManager();
  const semantics = runtime.semanticManager();
  // Added as a plain list, this palette is only a default, so a palette from a template or the
  // user can outrank it.
  properties.add('plotArea.colorPalette', ['c0', 'c1', 'c2']);
  for (const [path, value] of Object.entries(settings.properties ?? {})) {
    // A { value } record creates the leaf and fills the user's layer in one step; set would drop a
    // path that has no leaf yet.
    properties.add(path, { value });
  }
  runtime.scaleManager().add(settings.scales);
  semantics.bindDataPointProperty('plotArea.dataPointStyle', 'plotArea.dataPointStyleMode');

  const bindings = Object.entries(sources).map(([feed, source]) => ({ feed, source }));
  const manager = new DataModelManager();
  manager.init(
    id,
    type,
    new FlatTableDataset(table),
    bindings,
    {},
    { family, feeds: families[family] },
  );
  const model = manager.createDataModel();
  ComboExShapeUtil.handleComboExShape(id, model, properties, semantics);
  const scales = ScaleManager.create(
    model,
    manager.getRole(),
    family,
    id,
    runtime,
    null,
    false,
    bindings,
  );
  DynamicScaleUtil.setUpdynamicScale(id, properties, model, runtime, scales);
  model.buildContext();

  const merger = new ColorShapeScaleMerger(runtime.markManager());
  // Not every chart has both feeds, so a feed without a ColorScale is skipped and the model's
  // method is called optionally.
  for (const feed of ['color', 'color2'] as const) {
    const scale = scales[feed];
    if (scale instanceof ColorScale) {
      merger.addColorScale({ ...model[feed]?.(), scale });
    }
  }
  const data = {
    valueAxis: model.valueAxis?.(),
    valueAxis2: model.valueAxis2?.(),
    series: model.series(),
  };
  // Writes each item as name and colour, for example 'DE:c0'.
  const legend = () =>
    merger.merge('square', true, data).map((item) => `${item.data}:${item.color}`);
  return { runtime, model, scales, merger, data, legend };
}

describe('a value scale', () => {
  const fixedRange = {
    'plotArea.primaryScale.fixedRange': true,
    'plotArea.primaryScale.maxValue': 60,
  };
  const apart = [{ dataContext: { Country: 'DE' }, stack: 'own' }];

  // Stacking adds DE and FR of 2023 to 30 + 20 = 50, while the -10 of 2024 stays on the negative
  // side. With DE in a stack of its own, no sum exceeds the single 45. A fixed range whose minimum
  // is null takes that end from the data, giving -10 to 60. In the case with a scale minimum of
  // -50, the upper end is the data's 45 although maxValue is still 60. An 'auto' end also comes
  // from the data.
  it.each<[string, Settings, number[]]>([
    ['column', {}, [-10, 45]],
    ['stacked_column', {}, [-10, 50]],
    ['stacked_column', { properties: { 'plotArea.series': apart } }, [-10, 45]],
    ['100_stacked_bar', {}, [0, 1]],
    ['line', { properties: { ...fixedRange, 'plotArea.primaryScale.minValue': null } }, [-10, 60]],
    ['line', { properties: fixedRange, scales: { valueAxis: { value: { min: -50 } } } }, [-50, 45]],
    ['line', { scales: { valueAxis: { templateValue: { min: 'auto', max: 70 } } } }, [-10, 70]],
  ])('of a %s chart with %j runs over %j', (type, settings, domain) => {
    expect(build(type, byCountry, settings).scales.valueAxis.getDomain()).toEqual(domain);
  });

  it('stacks only the bars of a combination', () => {
    // Takes one shape per measure, in the order sales, cost, and returns the upper end of the
    // axis.
    const reach = (...shapes: string[]) =>
      build('stacked_combination', byMeasure, {
        properties: { 'plotArea.dataShape.primaryAxis': shapes },
      }).scales.valueAxis.getDomain()[1];

    // Each category is a year with a country, so the tallest stack is FR in 2023 with 20 + 9000 =
    // 9020. Drawn as a line, the cost is not stacked and reaches 9000 by itself.
    expect([reach('bar', 'bar'), reach('bar', 'line')]).toEqual([9020, 9000]);
  });

  it('gets a scaling factor where that is asked for and its values are long', () => {
    const statusWith = (isOn: boolean) => {
      const titled = { 'valueAxis.visible': true, 'valueAxis.title.visible': true };
      const properties = { ...titled, 'general.enableScalingFactor': isOn };
      const { runtime } = build('dual_column', dual, { family: 'xyy', properties });
      return runtime.statusManager().get<DynamicScale | undefined>('dynamicScale');
    };
    const status = statusWith(true)!;

    expect(status).toMatchObject({ onlyChartTitle: false, valueAxis2: { postfix: ' (K)' } });
    // Factors are looked up by the id of the measure, not by feed. Costs run into thousands, so
    // 2500 is written as 2.5 with (K) in the postfix; sales stay below 100 and get no factor.
    expect(status.getScaleFactor('cost')?.format(2500, '0.0')).toBe('2.5');
    expect(status.getScaleFactor('sales')).toBeUndefined();
    expect(statusWith(false)).toBeUndefined();
  });
});

describe('colours', () => {
  const template = { color: { templateValue: { palette: ['t0', 't1'] } } };

  // IT keeps an item and a colour although its values are null. With ignoreNoValue it is dropped
  // before colours are dealt, so FR moves up from c2 to c1. A palette that is too short starts
  // again, hence t0 for FR, and a user's palette outranks the template's.
  it.each<[Settings, string[]]>([
    [{}, ['DE:c0', 'IT:c1', 'FR:c2']],
    [{ properties: { 'legend.ignoreNoValue': true } }, ['DE:c0', 'FR:c1']],
    [{ scales: template }, ['DE:t0', 'IT:t1', 'FR:t0']],
    [
      { scales: template, properties: { 'plotArea.colorPalette': ['u'] } },
      ['DE:u', 'IT:u', 'FR:u'],
    ],
  ])('of series with %j are %j', (settings, items) => {
    expect(build('column', byCountry, settings).legend()).toEqual(items);
  });

  it('of a pie leave out slices without a size', () => {
    const settings = { family: 'pie', properties: { 'legend.ignoreNoValue': true } } as const;
    expect(build('pie', { color: ['Country'], size: ['sales'] }, settings).legend()).toEqual([
      'DE:c0',
      'FR:c1',
    ]);
  });

  it('of two axes come from a palette each, or in turn from one', () => {
    // A nested palette holds one list per axis. Without it both axes draw on the flat default
    // palette, and the second goes on where the first stopped.
    const scales = { color: { value: { palette: [['a'], ['b']] } } };

    expect(build('dual_column', dual, { family: 'xyy', scales }).legend()).toEqual([
      'Sales:a',
      'Cost:b',
    ]);
    expect(build('dual_column', dual, { family: 'xyy' }).legend()).toEqual(['Sales:c0', 'Cost:c1']);
  });

  it('follow those that an earlier chart has reported', () => {
    // Only the order of the values is taken over: FR was reported first and so gets the first
    // colour of this chart's own palette, not the earlier 'x'.
    const earlier = new ColorScale([['FR']], ['x'], { metaData: [{ id: 'Country' }] });
    const scales = { sharedRuntime: { value: [earlier.mergedRuntimeColorScale()] } };

    expect(build('column', byCountry, { scales }).legend()).toEqual(['DE:c1', 'IT:c2', 'FR:c0']);
  });
});

describe('legend items', () => {
  const lone = { ...byCountry, color: ['Country', { measureNames: ['valueAxis'] }] };

  it('select the data points of their series, and do not name a measure that all share', () => {
    const { legend, merger, model } = build('column', lone);

    // This call does the merge that the item and field lookups below depend on.
    expect(legend()).toEqual(['DE:c0', 'IT:c1', 'FR:c2']);
    expect(merger.getBindingFields().map(({ id }) => id)).toEqual(['Country']);
    // Item 2 is FR; its context matches a point in each year, with sales of 20 and 45.
    const points = new DataSelector(merger.getItem(2).context).getDataPoints(model);
    expect(points.map((point) => point.context().sales)).toEqual([20, 45]);
  });

  it('name the only series by its measure', () => {
    const settings = { properties: { 'legend.ignoreNoValue': true } };
    expect(
      build('column', { categoryAxis: ['Year'], valueAxis: ['sales'] }, settings).legend(),
    ).toEqual(['Sales:c0']);
  });

  it('show the markers of the plot, after the rules in the marker that all have', () => {
    // Of the sales, just the -10 falls under a maximum of 0.
    const rules = [
      { dataContext: { sales: { max: 0 } }, properties: { color: 'red' }, displayName: 'Loss' },
    ];
    const { runtime, merger, data } = build('combination', byMeasure, {
      properties: { 'plotArea.dataPointStyle': { rules } },
    });
    const marks = runtime.markManager();
    // Merges anew on each call, so a change to the marks shows in the next result.
    const shapes = () =>
      merger.merge('square', false, data).map(({ shape, seriesShape }) => [shape, seriesShape]);
    // From here on, a merge puts the items of the rules before those of the series.
    merger.setSemanticColorScale(runtime.semanticManager().getDataPointColorScale());

    marks.setShape('circle');
    expect(shapes()[0][0]).toBe('circle');
    expect(merger.getItem(0)).toMatchObject({ data: 'Loss', color: 'red', isSemanticItem: true });

    // Once the series differ in their markers, the rule has none to share and falls back to the
    // 'square' passed to merge, without a series shape.
    marks.setMode('combination');
    marks.setShape([['diamond', 'circle']]);
    marks.setSeriesShape([['bar', 'line']]);
    expect(shapes()).toEqual([
      ['square', undefined],
      ['diamond', 'bar'],
      ['circle', 'line'],
    ]);
  });

  it('of a scatter chart are the combinations of colour and shape that have a mark', () => {
    const sources = {
      valueAxis: ['sales'],
      valueAxis2: ['cost'],
      color: ['Country'],
      shape: ['Year'],
    };
    const { merger, model, legend } = build('scatter', sources, {
      family: 'yy',
      properties: { 'legend.ignoreNoValue': true },
    });
    const shape = model.shape!();
    // The build function registers colour scales only, so the shape scale is added here; a
    // ColorScale serves, with shape names as its palette.
    merger.setShapeScale({ ...shape, scale: new ColorScale(shape.rowArray, ['circle', 'cross']) });

    // Three of the six pairs remain: IT has no values, and FR in 2024 lacks the cost that its
    // position needs. Without IT, FR takes c1.
    expect(legend()).toEqual(['DE,2023:c0', 'DE,2024:c0', 'FR,2023:c1']);
    expect(merger.getItem(1)).toMatchObject({
      shape: 'cross',
      context: { Country: 'DE', Year: '2024' },
    });
  });
});

// The shape list names one shape for two measures. It goes to sales and leaves cost a line, but
// once sales has its own type, 'Area', the bar passes to cost. The type 'pie' given to all is not
// taken up. Bars that are stacked share a group named after the stack instead of an index.
it.each([
  [{}, ['valueAxis_bar_0', 'valueAxis_line_1']],
  [{ 'plotArea.dataShape.stacked': ['bar'] }, ['valueAxis_bar_s:valueAxisbar', 'valueAxis_line_1']],
  [
    {
      'plotArea.series': [
        { dataContext: { measureNames: 'sales' }, type: 'Area' },
        { dataContext: '*', type: 'pie' },
      ],
    },
    ['valueAxis_area_0', 'valueAxis_bar_1'],
  ],
])('groups the series of a flexible combination with %j', (more, groups) => {
  const properties = { 'plotArea.dataShape.primaryAxis': ['bar'], ...more };
  const { model } = build('combinationEx', byMeasure, { properties });

  expect(model.series().map(({ settings }) => settings?.group)).toEqual(groups);
});
