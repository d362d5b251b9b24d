/** What the type of a chart adds to the options of its scales. Of two rows that write an option, the earlier wins. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { OptionBuilder, ScaleOptions } from '../../framework/scale/types.ts';
import NoValueIndexes from './NoValueIndexes.ts';

/** Without a pattern a row serves every chart, without a feed every feed. */
type Row = [chart: RegExp | null, feed: string | null, build: OptionBuilder];

/** Nothing where no entry is to be left out of the legend. */
type FindEmpty = (
  model: DataModel,
  properties: PropertyManager,
  chartType: string,
) => number[] | undefined;

/**
 * The end is anchored: 'timeseries_dual_combination' matches, 'timeseries_combinationEx' does not.
 */
const timeCombination = /timeseries_.*combination$/;

const ofFirstColor: FindEmpty = (model) => NoValueIndexes.ofColors(model, 'color');
const ofSecondColor: FindEmpty = (model) => NoValueIndexes.ofColors(model, 'color2');

const ScaleOptionsProcessor: readonly Row[] = [
  [
    /timeseries.*column|timeseries_bullet/,
    'timeAxis',
    (options, _model, runtime, properties) => {
      options.allowEqual = true;
      // Only the first time level counts; it stays undefined while none are set.
      options.dataTimeLevel = runtime.statusManager().get<string[] | undefined>('timeLevels')?.[0];
      options.showAsUTC = Boolean(properties.get('general.showAsUTC'));
    },
  ],
  [/stacked_/, null, sets({ isStacked: true })],
  [
    /timeseries.*stacked_column/,
    null,
    (options, model) => {
      options.isStacked = true;
      options.rangeIndex = model._rangeIndex;
    },
  ],
  [/dual_/, null, sets({ isDual: true })],
  [null, 'color', rowsOf('color')],
  [null, 'color2', rowsOf('color2')],
  colorRow(
    /^(?!.*(pie|donut|bullet|heatmap|treemap|tagcloud|timeseries))/,
    'color',
    (model, properties, chartType) =>
      /bubble|scatter/.test(chartType) ? undefined : ofFirstColor(model, properties, chartType),
  ),
  colorRow(
    /timeseries_(?!.*(bubble|scatter|combination|bullet))/,
    'color',
    unlessConnected(ofFirstColor),
  ),
  colorRow(timeCombination, 'color', ofFirstColor),
  colorRow(/pie|donut/, 'color', NoValueIndexes.ofSlices),
  colorRow(/bullet/, 'color', NoValueIndexes.ofBullets),
  colorRow(/^(?!.*timeseries_combination)/, 'color2', ofSecondColor),
  colorRow(timeCombination, 'color2', unlessConnected(ofSecondColor)),
  [
    /combinationEx/,
    null,
    (options, _model, _runtime, _properties, valueAxes) => {
      // Here the number of value axes decides, not the name of the chart type as in the row for
      // 'dual_'.
      options.isDual = valueAxes.length > 1;
      options.comboexStackSeries = true;
    },
  ],
  [/trellis/, null, sets({ isTrellis: true })],
  [
    /stacked_column/,
    null,
    (options, _model, _runtime, properties) => {
      options.isFlexibleStack = Boolean(properties.origin.get('plotArea.series'));
    },
  ],
];

function sets(values: Partial<ScaleOptions>): OptionBuilder {
  return (options) => Object.assign(options, values);
}

function rowsOf(feed: 'color' | 'color2'): OptionBuilder {
  return (options, model) => {
    // Both feeds write the same option, so a scale sees the rows of its own feed, or null where
    // that feed is not bound.
    options.color = model[feed]?.()?.rowArray ?? null;
  };
}

function colorRow(chart: RegExp, feed: string, findEmpty: FindEmpty): Row {
  return [
    chart,
    feed,
    (options, model, _runtime, properties, _valueAxes, chartType) => {
      // Set even when no entry is left out, since createColorScale also picks the shared scale by
      // it.
      options.colorId = feed;
      // While the property is off, findEmpty does not run at all. For bullet charts this also
      // means that ofBullets does not set isEmpty on the series.
      if (properties.get('legend.ignoreNoValue')) {
        // Undefined keeps an earlier list, but an empty list replaces it, because it is a definite
        // answer that no entry is without a value.
        options.noValueIndex = findEmpty(model, properties, chartType) ?? options.noValueIndex;
      }
    },
  ];
}

function unlessConnected(findEmpty: FindEmpty): FindEmpty {
  // The property is read at each call, not when the table is built, so one row serves charts with
  // different settings. With 'connect' the result is undefined, and colorRow then leaves
  // noValueIndex as it was.
  return (model, properties, chartType) =>
    properties.get('plotArea.dataPoint.invalidity') === 'connect'
      ? undefined
      : findEmpty(model, properties, chartType);
}

export default ScaleOptionsProcessor;
