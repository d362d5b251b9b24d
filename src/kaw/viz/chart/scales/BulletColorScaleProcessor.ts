/*
 * Prepares what a bullet chart's colour scale needs and then creates it. The role mapping is that
 * of ordinary colour scales with another type. `addMeasureIds` has to run before `create`, because
 * the keys of `mnds` decide which kinds of value get colours.
 */
import type { DimensionResult, MeasureResult } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type {
  OptionBuilder,
  ProcessorArguments,
  RoleTypeMap,
} from '../../framework/scale/types.ts';
import BulletColorScale from './BulletColorScale.ts';
import ColorScaleProcessor from './ColorScaleProcessor.ts';

const { ActualColor, AdditionalColor, ForecastColor } = Constants.COLOR.BULLET;
const COLORS = {
  actualColor: ActualColor,
  additionalColor: AdditionalColor,
  forecastColor: ForecastColor,
};

const TYPE = 'bulletColorScale';

const mapScaleRoleAndType: RoleTypeMap = (...args) => ({
  ...ColorScaleProcessor.mapScaleRoleAndType(...args),
  type: TYPE,
});

/** The ids of the measures of each kind of value. Bullets over time have no forecast. */
const addMeasureIds: OptionBuilder = (options, model, _runtime, _properties, _axes, chartType) => {
  // The joined domain of the scale lists the kinds in this order, but `noValueIndex` counts them
  // in the order of `COLOR_PATHS`.
  const kinds = [
    'actualValues',
    'additionalValues',
    'targetValues',
    ...(chartType.includes('time') ? [] : ['forecastValues']),
  ];
  // A kind without a feed gets an empty list, so looking up its measures by position still works:
  // with two actual measures and one target, the second series has no target row.
  options.mnds = Object.fromEntries(
    kinds.map((kind) => [
      kind,
      model.feed<MeasureResult>(kind)?.metaData.map(({ id }) => id) ?? [],
    ]),
  );
};

/** Colours that the settings of the scale name go before those of the plot's properties, which then show them. */
function create(
  ...[result, name, settings, properties, options]: ProcessorArguments<DimensionResult>
): BulletColorScale {
  const colors = Object.entries(COLORS).filter(([key]) => properties.has(`plotArea.${key}`));
  // A default that is already there is kept.
  if (!settings.getDefault(name)) {
    settings.add(name, {
      serializable: true,
      defaultValue: { feed: name, type: 'color', ...Object.fromEntries(colors) },
    });
  }

  for (const [key, fallback] of colors) {
    const ofScale = (layer: 'value' | 'templateValue') =>
      settings.get<Record<string, unknown> | undefined>(name, layer, true)?.[key];
    // The scale's own value wins, then the template's, then the plot's property, then the
    // constant. With only a template colour and a plot colour set, the template's is used.
    const get = (own: unknown) => ofScale('value') ?? ofScale('templateValue') ?? (own || fallback);
    // Must come before the scale is built, as its constructor reads the colours through these
    // properties.
    properties.add(`plotArea.${key}`, { get });
  }

  const sharedRuntimeColorScale = ColorScaleProcessor.sharedScaleOf(
    settings.get('sharedRuntime'),
    'color',
  );
  return new BulletColorScale(result, properties, { ...options, sharedRuntimeColorScale });
}

/** Builds the colour scale of bullet charts. */
const BulletColorScaleProcessor = { TYPE, mapScaleRoleAndType, addMeasureIds, create };

export default BulletColorScaleProcessor;
