/*
 * Takes the semantic manager of a fresh runtime, gives it rules through bound properties, and
 * checks which style it finds for a data point or a series. A point is compared with the rules in
 * their order, and the dataset tells whether a field is a measure, a date or a text. The mode, the
 * chart type and the style for the others then decide what is left of the result. Properties have
 * to be bound before they are analysed; later changes reach the manager through the same
 * properties.
 */
import { describe, expect, it, vi } from 'vitest';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import type { RuleStyle } from '../../../../../src/kaw/viz/framework/common/semantic/styles.ts';
import { Runtime } from '../../../../../src/kaw/viz/framework/core/Runtime.ts';

/**
 * Returns the managers of one runtime, so a test can still change properties and statuses after
 * the binding. The grey is what 'Others' get when a style does not define them.
 */
function chartWith(style: RuleStyle | null, mode = 'override', chartType = 'info/column') {
  const runtime = Runtime._create();
  const properties = runtime.propertyManager();
  const semantics = runtime.semanticManager();
  properties.add('plotArea', {
    dataPointStyle: { defaultValue: style },
    dataPointStyleMode: mode,
    defaultOthersStyle: { color: 'grey' },
  });
  semantics.setChartType(chartType);
  // Sales is the only measure and Day the only date. Any other field counts as text.
  semantics.setDataset({
    measures: () => ['Sales'],
    metadata: (id) => [{ id, dataType: id === 'Day' ? 'Date' : 'string' }],
  });
  semantics.bindDataPointProperty('plotArea.dataPointStyle', 'plotArea.dataPointStyleMode');
  return { semantics, properties, statuses: runtime.statusManager() };
}

/**
 * The first rule sets no colour, the second has a name for the legend, and the third has none but
 * renames the value. A point with Sales 12 meets both the second and the third.
 */
const rules = [
  { dataContext: { Country: 'DE' }, properties: { stroke: 'black', dataLabel: false } },
  { dataContext: { Sales: 12 }, properties: { color: 'green' }, displayName: 'Twelve' },
  {
    dataContext: { Sales: { min: 5 } },
    properties: { color: 'blue' },
    dataName: { Sales: 'High' },
  },
];

describe('data points', () => {
  it('take each property from the first matching rule that sets it, comparing measures as numbers', () => {
    const { semantics } = chartWith({ rules });

    // This point matches all three rules. The stroke comes from the first, the colour from the
    // second, which precedes the blue of the third, and '12.0' equals 12 because Sales is a
    // measure.
    expect(
      semantics.analyzeDataPoint('color', { Country: 'DE', Sales: '12.0' }, true),
    ).toMatchObject({
      properties: { color: 'green', stroke: 'black' },
      displayName: 'Twelve',
      isOthers: false,
    });
    expect(semantics.analyzeDataPoint('color', { Sales: 6 }, true)?.dataName).toEqual({
      Sales: 'High',
    });
    // A dataLabel of false is a setting of its own, different from the null for a point that no
    // rule selects.
    expect(semantics.analyzeDataPointDataLabel({ Country: 'DE' })).toEqual({ dataLabel: false });
    expect(semantics.analyzeDataPointDataLabel({ Country: 'FR' })).toBeNull();
  });

  // The others take effect only in override mode and only beside a rule that sets a colour. Then
  // their own colour wins over the default grey. A rule with just a stroke, or others without any
  // rules, leave the point without a colour.
  it.each<[string, RuleStyle, string | undefined]>([
    ['override', { rules, others: { properties: { color: 'pink' } } }, 'pink'],
    ['override', { rules }, 'grey'],
    ['override', { rules: [rules[0]] }, undefined],
    ['override', { others: { properties: { color: 'pink' } } }, undefined],
    ['update', { rules, others: { properties: { color: 'pink' } } }, undefined],
  ])('that no rule selects, in the mode %s (case %#)', (mode, style, color) => {
    const { semantics } = chartWith(style, mode);
    const analysis = semantics.analyzeDataPoint('color', { Sales: 1 }, true);

    expect(analysis?.properties.color).toBe(color);
    // For a case without a colour this expects undefined, not false.
    expect(analysis?.isOthers).toBe(color && true);
    // The colour by value comes from matching rules alone, so the others have no part in it.
    expect(semantics.analyzeValueBasedColor({ Sales: 1 })).toBeUndefined();
  });

  it.each([
    ['info/line', undefined],
    ['info/timeseries_combination', 'diagonalStripe'],
    ['info/radar', 'diagonalStripe'],
  ])(
    'of %s keep only the patterns that it can draw, and the stored rules stay',
    (type, pattern) => {
      const style = {
        rules: [{ dataContext: { A: 1 }, properties: { color: 'red', pattern: 'diagonalStripe' } }],
      };
      // The pattern that a chart type cannot draw has to be left out of the answer without being
      // deleted from the rule, which belongs to the caller. The copy makes such a change visible.
      const before = structuredClone(style);
      const { semantics } = chartWith(style, 'override', type);
      semantics.setUseSemanticPattern(true);

      // Without the third argument the properties are returned directly, not wrapped together with
      // displayName and isOthers.
      expect(semantics.analyzeDataPoint('color,pattern', { A: 1 })).toEqual({
        color: 'red',
        pattern,
      });
      // The colour scale reads the same rules, so it is built before the comparison as well.
      semantics.getDataPointColorScale();
      expect(style).toEqual(before);
    },
  );

  it('are selected by dates as times, cut to the level of the chart', () => {
    // The limit is nested in an 'or' list, where it has to be turned into a time as well.
    const dataContext = { or: [{ Day: { min: '2024-03-15T10:00:00Z' } }] };
    const style = { rules: [{ dataContext, properties: { color: 'red' } }] };
    const { semantics, properties, statuses } = chartWith(
      style,
      'update',
      'info/timeseries_column',
    );
    // Both the limit and the point are cut to months. The limit of 15 March becomes 1 March, so a
    // point at 1 March is selected although it lies before the 15th.
    statuses.add('timeLevels', ['month']);
    // Cutting in UTC keeps the result independent of the time zone in which the test runs.
    properties.add('general.showAsUTC', true);
    // The time is taken from the parsed value, since the text under Day cannot be read as a date.
    // Months count from 0, so 1 is February and 2 is March.
    const colorIn = (month: number) =>
      semantics.analyzeValueBasedColor({ Day: 'a text', 'Day.parsedValue': Date.UTC(2024, month) });

    expect([colorIn(1), colorIn(2)]).toEqual([undefined, 'red']);
  });

  it('give a piece of a line the style of the point that it leads to', () => {
    const forecast = { dataContext: { Kind: 'forecast' }, properties: { lineType: 'dash' } };
    const { semantics } = chartWith({ rules: [forecast] }, 'override', 'info/line');
    // A piece is a pair of points, start and end. The rule for forecast applies here because the
    // forecast is the end.
    const piece = [{ Kind: 'actual' }, { Kind: 'forecast' }];
    semantics.setUseSemanticDPLineStyle(true);

    expect(semantics.parseSemanticLineType(piece, 'line')).toBe('dash');
    // Reversed, the piece ends at the actual value, no rule matches, and the given default comes
    // back.
    expect(semantics.parseSemanticLineType(piece.toReversed(), 'line')).toBe('line');
    // The rule sets only a line type, so the colour stays at its default and shouldChangeColor is
    // false.
    expect(semantics.parseSemanticLineColor(piece, 'teal')).toBe('teal');
    expect([semantics.hasDataPointLineStyle(), semantics.shouldChangeColor()]).toEqual([
      true,
      false,
    ]);
  });

  it('of a bullet chart may have a colour for each bar', () => {
    const color: any = { forecastColor: 'blue', actualColor: 'red' };
    const style = { rules: [{ dataContext: { A: 1 }, properties: { color } }] };
    const { semantics } = chartWith(style, 'update', 'info/bullet');

    // The plain colour is that of the actual bar, and barColors hands over the whole object.
    expect(semantics.analyzeDataPoint('color,barColors', { A: 1 })).toEqual({
      color: 'red',
      barColors: color,
    });
    // The keys come with the actual colour first, although the rule lists the forecast first.
    expect(semantics.getDataPointColorScale().colorKeysInUse()).toEqual([
      'actualColor',
      'forecastColor',
    ]);
  });
});

it('reads the style anew in each pass, and tells who has asked of a change', () => {
  const { semantics, properties } = chartWith({ rules });
  const colorOfAll = (color: string) => ({
    rules: [{ dataContext: { Sales: '*' }, properties: { color } }],
  });
  // This first analysis reads the old rules, so that the red below can only come from reading the
  // property again.
  semantics.analyzeDataPoint('color', { Sales: 12 });

  properties.set('plotArea.dataPointStyle', colorOfAll('red'));
  // Starts a new pass, after which the analysis has to use the style set just before.
  semantics.beginSession();
  expect(semantics.analyzeDataPoint('color', { Sales: 12 })).toEqual({ color: 'red' });

  const onChange = vi.fn();
  semantics.addDataPointChangeCallback(onChange);
  properties.set('plotArea.dataPointStyle', colorOfAll('blue'));
  // After destroy the callback must be detached: the change to blue is reported, the one to green
  // is not.
  semantics.destroy();
  properties.set('plotArea.dataPointStyle', colorOfAll('green'));
  expect(onChange).toHaveBeenCalledOnce();
});

it('lists the colour rules for a legend, then the others unless they are hidden', () => {
  const scaleOf = (style: RuleStyle, mode?: string) =>
    chartWith(style, mode).semantics.getDataPointColorScale();

  // The rule without a colour has no entry. The unnamed rule is numbered among those that have
  // one, hence 2 and not 3.
  expect(scaleOf({ rules }).getDomain()).toEqual(['Twelve', 'Semantic Range 2', 'Others']);
  expect(
    scaleOf({ rules })
      .getRange()
      .map(({ color }) => color),
  ).toEqual(['green', 'blue', 'grey']);
  expect(scaleOf({ rules, others: { hideInLegend: true } }).hasValidOthers()).toBe(false);
  // In update mode there are no others, which leaves the two colour rules.
  expect(scaleOf({ rules }, 'update').getDomain()).toHaveLength(2);
  // With a single rule that has no display name, the scale asks for the semantic legend to be
  // hidden.
  expect(scaleOf({ rules: [rules[2]] }, 'update')._hideSemanticLegend).toBe(true);
});

it('styles a series by the last property that holds a style, part by part', () => {
  const { semantics, properties } = chartWith(null);
  const style = {
    rules: [
      {
        dataContext: { measureNames: 'Sales' },
        properties: { line: { type: 'dash' }, area: { opacity: 0 } },
      },
    ],
    others: { properties: { line: { type: 'dot', width: 1 } } },
  };
  // The second property is empty, so the style of the first applies although it is not the last in
  // the list.
  properties.add({ a: { defaultValue: style }, b: { defaultValue: {} } });
  // Before a property is bound the answer is null. Once bound, a series without a style for the
  // part gets an empty object.
  expect(semantics.analyzeSeriesStyle({})).toBeNull();
  semantics.bindSeriesStyleProperty(['a', 'b']);

  // The type comes from the matching rule, and the width, which the rule lacks, from the others.
  // Without a second argument only the line is returned.
  expect(semantics.analyzeSeriesStyle({ measureNames: 'Sales' })).toEqual({
    line: { type: 'dash', width: 1 },
  });
  // An opacity of 0 is a value and must not be taken for a missing one.
  expect(semantics.analyzeSeriesStyle({ measureNames: 'Sales' }, 'area')).toEqual({
    area: { opacity: 0 },
  });
  expect(semantics.analyzeSeriesStyle({ measureNames: 'Cost' }, 'area')).toEqual({});
});

it('refuses to analyse without a property to read', () => {
  vi.spyOn(Logger, 'error').mockImplementation(() => {});
  const semantics = Runtime._create().semanticManager();
  // An empty list counts as bound but holds no name, so the analysis throws instead of returning
  // the null of an unbound manager.
  semantics.bindSeriesStyleProperty([]);

  expect(() => semantics.analyzeDataPoint('color', {})).toThrow(
    'data point property name is required',
  );
  expect(() => semantics.analyzeSeriesStyle({})).toThrow('line style property name is required');
});
