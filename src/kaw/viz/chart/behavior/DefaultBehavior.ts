import type { BehaviorTable } from '../../framework/interaction/types.ts';
import DataPointBehaviorConfig from './config/DataPointBehaviorConfig.ts';
import RuntimeSelectionHelperConfig from './config/RuntimeSelectionHelperConfig.ts';
import SelectionAPIConfig from './config/SelectionAPIConfig.ts';

/** The tables for every chart type. The handlers of one event run in this order. */
// biome-ignore format: one table a line
const DefaultBehavior: readonly BehaviorTable[] = [
  // selection
  RuntimeSelectionHelperConfig,
  SelectionAPIConfig,

  // data points
  DataPointBehaviorConfig,

  // axes, legends and the plot

  // tooltips

  // keyboard
];

export default DefaultBehavior;
