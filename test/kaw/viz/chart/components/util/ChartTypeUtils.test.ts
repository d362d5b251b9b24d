/*
 * Checks how chart type names map to trellis ids, to a kind and to a direction.
 */
import { afterEach, expect, it, vi } from 'vitest';
import ChartTypeUtils from '../../../../../../src/kaw/viz/chart/components/util/ChartTypeUtils.ts';
import ChartTypeOptions from '../../../../../../src/kaw/viz/chart/metadata/ChartTypeOptions.ts';

afterEach(() => vi.restoreAllMocks());

it('adds the trellis twins of chart ids', () => {
  const ids = ['info/pie', 'info/trellis_bar', 'viz/bar'];
  // Just "info/pie" gains a twin: "info/trellis_bar" already is one, and "viz/bar" gets none.
  expect(ChartTypeUtils.addTrellisType(ids)).toEqual([...ids, 'info/trellis_pie']);
});

it('knows the direction of registered types only', () => {
  expect(ChartTypeUtils.getChartTypeProperty('bar')).toEqual({
    type: 'column',
    isVerticalRender: false,
  });
  expect(ChartTypeUtils.getChartTypeProperty('unknown_bar')).toBeNull();
});

it.each([
  ['100_stacked_bar', 'stacked_column'],
  ['dual_stacked_combination', 'stacked_combination'],
  ['stacked_waterfall', undefined],
  ['combination', 'column_combination'],
  ['timeseries_bubble', 'timeseries_scatter'],
  ['info/timeseries_bubble', 'scatter'],
  ['donut', 'pie'],
])('takes %s for the kind %s', (chartType, kind) => {
  // Makes every name count as registered, so the kind depends on the name alone. The inner call
  // runs before the spy has a return value and thus still yields the real options of "column".
  vi.spyOn(ChartTypeOptions, 'getOptions').mockReturnValue(ChartTypeOptions.getOptions('column'));
  expect(ChartTypeUtils.getChartTypeProperty(chartType)?.type).toBe(kind);
});
