/** The kinds of micro charts, by their types: how each is made from its section, and how high it is. */
import type { Control } from '../../../core/Control.ts';
import chartLibrary from './chartLibrary.ts';
import chartValues from './chartValues.ts';
import type { ChartSection, Corners, Entries, LineSection, Point } from './sections.ts';

/**
 * Turns a chart section into a chart control. The map leads from the section's type to a create
 * function, which copies plain settings with pick, has colours checked by chartValues and builds
 * points, lines or columns with toAggregation. The classes come from chartLibrary, so its load
 * must have succeeded before a create function is called.
 */
interface ChartKind {
  height: string;
  /** The size in the section has been checked. */
  create(section: ChartSection): Control;
}

/**
 * Works detached from its object, because it uses the module's list of classes and not `this`. The
 * list is read at each call, so classes loaded after this line are found.
 */
const { create } = chartLibrary;
const CORNERS: (keyof Corners)[] = [
  'leftTopLabel',
  'leftBottomLabel',
  'rightTopLabel',
  'rightBottomLabel',
];

/**
 * A section's type is optional, hence the undefined in the key. Looking up a missing or unlisted
 * type gives undefined, which the caller has to handle.
 */
const chartKinds: ReadonlyMap<string | undefined, ChartKind> = new Map([
  ['Bullet', { height: '1rem', create: createBullet }],
  ['StackedBar', { height: '1rem', create: createStackedBar }],
  ['HarveyBall', { height: '3rem', create: createHarveyBall }],
  ['Line', { height: '3rem', create: createLineChart }],
  ['Radial', { height: '2rem', create: createRadial }],
  ['Column', { height: '3rem', create: createColumns }],
]);

export default chartKinds;

function createBullet(section: ChartSection): Control {
  // Serves the actual value, for which the whole section is passed, and each threshold. Only value
  // and color are taken over from either.
  const createData = (data: Pick<ChartSection, 'value'> & { color?: unknown }) =>
    create('BulletMicroChartData', pick(data, 'value', 'color'));
  return create('BulletMicroChart', {
    ...pick(section, 'size', 'minValue', 'maxValue', 'scale'),
    targetValue: section.target,
    showTargetValue: !!section.target,
    scaleColor: 'Light',
    actual: createData(section),
    thresholds: section.thresholds?.map(createData),
  });
}

function createStackedBar(section: ChartSection): Control {
  return create('StackedBarMicroChart', {
    ...pick(section, 'size', 'maxValue', 'displayZeroValue'),
    bars: section.bars?.map(({ value, displayValue, color }) =>
      create('StackedBarMicroChartBar', {
        value,
        displayValue,
        valueColor: chartValues.color(color),
      }),
    ),
  });
}

function createHarveyBall(section: ChartSection): Control {
  // The chart takes the whole and its one item the part: a total of 100 with a fraction of 35 puts
  // 100 on the chart and 35 on the item.
  const item = create('HarveyBallMicroChartItem', {
    ...pick(section, 'fraction', 'fractionScale', 'fractionLabel'),
    color: chartValues.color(section.color),
    formattedLabel: false,
  });
  return create('HarveyBallMicroChart', {
    ...pick(section, 'size', 'total', 'totalScale'),
    alignContent: 'Right',
    items: [item],
  });
}

function createLineChart(section: ChartSection): Control {
  const lines = toAggregation(section.lines, createLine);
  // Missing lines are only logged. The chart is still made, with the section's own points if it
  // has them.
  if (!lines) {
    chartValues.reportMissing(
      'lines or points property is not properly configured for the LineMicroChart',
    );
  }
  return create('LineMicroChart', {
    ...pick(section, 'size', 'minXValue', 'maxXValue', 'minYValue', 'maxYValue', 'threshold'),
    ...pick(section, ...CORNERS),
    color: chartValues.color(section.color),
    points: toAggregation(section.points, createPoint),
    lines,
  });
}

/**
 * A template's colour is handed on unchecked, while a listed line with an invalid colour gets null
 * and an error in the log.
 */
function createLine(line: LineSection, isTemplate: boolean): Control {
  return create('LineMicroChartLine', {
    color: isTemplate ? line.color : chartValues.color(line.color),
    showPoints: line.showPoints,
    type: line.lineType,
    points: toAggregation(line.points, createPoint),
  });
}

function createPoint({ x, y }: Point): Control {
  return create('LineMicroChartPoint', { x, y });
}

function createRadial(section: ChartSection): Control {
  return create('RadialMicroChart', {
    ...pick(section, 'size', 'total', 'showPercentageSymbol', 'percentage', 'fraction'),
    valueColor: chartValues.color(section.color),
    alignContent: 'Right',
  });
}

function createColumns(section: ChartSection): Control {
  const columns = toAggregation(section.columns, (column) =>
    create('ColumnMicroChartData', {
      ...pick(column, 'label', 'displayValue', 'value'),
      color: chartValues.color(column.color),
    }),
  );
  if (!columns) {
    chartValues.reportMissing(
      'Columns property is not properly configured for the ColumnMicroChart',
    );
  }
  // Pairs of setting name and label control, which Object.fromEntries below turns into four
  // settings. A label is made for each corner, even where the section has no text for it.
  const labels = CORNERS.map((name) => [
    name,
    create('ColumnMicroChartLabel', { label: section[name] }),
  ]);
  return create('ColumnMicroChart', {
    ...pick(section, 'size', 'allowColumnLabels'),
    ...Object.fromEntries(labels),
    columns,
  });
}

/** The setting for an aggregation: its elements, or their binding. */
function toAggregation<Entry>(
  entries: Entries<Entry> | undefined,
  createElement: (entry: Entry, isTemplate: boolean) => Control,
): object | undefined {
  // An empty list stays an empty list, which is truthy, so the callers don't report it as missing.
  if (Array.isArray(entries)) {
    return entries.map((entry) => createElement(entry, false));
  }
  // A binding needs both its path and its template. With just one of them the result is undefined,
  // as if nothing had been configured.
  return entries?.path && entries.template
    ? {
        path: entries.path,
        template: createElement(entries.template, true),
        templateShareable: true,
      }
    : undefined;
}

/** The members that the library knows by the same names. */
function pick<Section>(section: Section, ...names: (keyof Section)[]): object {
  // A name that the section lacks is still a key of the result: picking value and color from `{
  // value: 5 }` gives `{ value: 5, color: undefined }`.
  return Object.fromEntries(names.map((name) => [name, section[name]]));
}
