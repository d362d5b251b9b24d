import type { BehaviorTable } from '../../framework/interaction/types.ts';
import TolvDataPointBehaviorHandler from './config/handler/TolvDataPointBehaviorHandler.ts';
import TolvLegendBehaviorHandler from './config/handler/TolvLegendBehaviorHandler.ts';
import TolvRuntimeSelectionHelperHandler from './config/handler/TolvRuntimeSelectionHelperHandler.ts';
import TolvTooltipBehaviorHandler from './config/handler/TolvTooltipBehaviorHandler.ts';
import DefaultBehavior from './DefaultBehavior.ts';

/** By the id of a default definition: the handler that serves it instead. */
// biome-ignore format: one handler a line
const HANDLERS = new Map<string, object>([
  ['legendBehaviorDefinition', TolvLegendBehaviorHandler],

  ['runtimeSelectionHelperDefinition', TolvRuntimeSelectionHelperHandler],

  ['dataPointBehaviorDefinition', TolvDataPointBehaviorHandler],
  ['tooltipBehaviorDefinition', TolvTooltipBehaviorHandler],
]);

/**
 * The tables of the behaviour "noHoverBehavior". A click may select a whole category or series, and
 * tooltips are reported to the application in place of being drawn.
 */
const TolvBehavior: readonly BehaviorTable[] = DefaultBehavior.map((table) =>
  table.map((definition) => {
    const handler = HANDLERS.get(definition.id);
    return handler && definition.handlerType ? { ...definition, handler } : definition;
  }),
);

export default TolvBehavior;
