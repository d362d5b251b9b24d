/** The least library of micro charts: classes that take their settings, and draw an empty element. */
import { declareClass } from '../../../../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../../../../src/kaw/ui/core/Control.ts';
import declareLibrary from '../../../../../src/kaw/ui/core/lib/declareLibrary.ts';
import type { RendererInterface } from '../../../../../src/kaw/ui/core/rendering/RendererInterface.ts';

const NAME = 'kaw.suite.ui.microchart';
/**
 * Modules are defined under paths with slashes, while classes are declared under names with dots.
 */
const FOLDER = NAME.replaceAll('.', '/');
/**
 * One string for two uses: the line chart takes the corners as plain properties, the column chart
 * as aggregations holding a label control each.
 */
const CORNERS = 'leftTopLabel leftBottomLabel rightTopLabel rightBottomLabel';

/** Properties, aggregations of many, aggregations of one. */
const CLASSES: Record<string, string[]> = {
  BulletMicroChart: [
    'size minValue maxValue targetValue showTargetValue scaleColor scale',
    'thresholds',
    'actual',
  ],
  BulletMicroChartData: ['value color'],
  StackedBarMicroChart: ['size maxValue displayZeroValue', 'bars'],
  StackedBarMicroChartBar: ['value displayValue valueColor'],
  HarveyBallMicroChart: ['size total totalScale alignContent', 'items'],
  HarveyBallMicroChartItem: ['fraction fractionScale color fractionLabel formattedLabel'],
  LineMicroChart: [
    `size color minXValue maxXValue minYValue maxYValue threshold ${CORNERS}`,
    'points lines',
  ],
  LineMicroChartLine: ['color showPoints type', 'points'],
  LineMicroChartPoint: ['x y'],
  RadialMicroChart: ['size valueColor total showPercentageSymbol percentage fraction alignContent'],
  ColumnMicroChart: ['size allowColumnLabels', 'columns', CORNERS],
  ColumnMicroChartData: ['color label displayValue value'],
  ColumnMicroChartLabel: ['label'],
};

/**
 * All the classes share this renderer. The empty element carries the identity of the control,
 * which is enough to find and measure it.
 */
const renderer = {
  apiVersion: 2,
  render: (rm: RendererInterface, chart: Control) => rm.openStart('i', chart).openEnd().close('i'),
};

export function defineChartLibrary(): void {
  // Turns a list of names into metadata. A class that leaves out its later entries gets the empty
  // default, whose split gives one empty string, and the filter drops that so no nameless member
  // arises.
  const members = (names = '', definition: object) =>
    Object.fromEntries(
      names
        .split(' ')
        .filter(Boolean)
        .map((name) => [name, definition]),
    );

  kaw.ui.define(`${FOLDER}/library`, [], () =>
    declareLibrary({ name: NAME, noLibraryCSS: true }, {}),
  );
  for (const [name, [properties, many, single]] of Object.entries(CLASSES)) {
    // Declared inside the loop so that every name gets a class of its own; one shared class could
    // not hold different metadata.
    class Chart extends Control {
      /**
       * Stands in for the method that the legend takes its colours from. Bars coloured 'Good' and
       * not at all give 'Good' and 'kawUiBrandColor'; a chart without bars gives an empty list.
       */
      _calculateChartData() {
        const { bars = [] } = settingsOf(this) as { bars?: { valueColor?: string }[] };
        return bars.map((bar) => ({ color: bar.valueColor ?? 'kawUiBrandColor' }));
      }
    }
    // The type 'any' accepts each value as it comes, so a test sees exactly what was passed on.
    // Whether an aggregation is multiple decides if settingsOf returns a list or a single object
    // for it.
    const metadata: object = {
      properties: members(properties, { type: 'any' }),
      aggregations: {
        ...members(many, { type: 'kaw.ui.core.Control', multiple: true }),
        ...members(single, { type: 'kaw.ui.core.Control', multiple: false }),
      },
    };
    declareClass(Chart, `${NAME}.${name}`, { metadata, renderer });
    // The factory returns the class already declared, so loading the module does not declare it
    // twice.
    kaw.ui.define(`${FOLDER}/${name}`, [], () => Chart);
  }
}

/** What a chart has been given, with all that is inside it. */
export function settingsOf(chart: Control): Record<string, unknown> {
  // Calls itself for each control inside, down to those without aggregations. A bullet chart with
  // one threshold thus gives thresholds: [{ value: 5, color: 'Error' }].
  const inner = Object.entries(chart.mAggregations).map(([name, held]) => [
    name,
    Array.isArray(held) ? (held as Control[]).map(settingsOf) : settingsOf(held as Control),
  ]);
  // The aggregations are spread last and win over a property of the same name.
  return { ...chart.mProperties, ...Object.fromEntries(inner) };
}
