import type { BehaviorTable } from '../../framework/interaction/types.ts';
import AxisBehaviorConfig from './config/AxisBehaviorConfig.ts';
import ContextualDataConfig from './config/ContextualDataConfig.ts';
import DataPointBehaviorConfig from './config/DataPointBehaviorConfig.ts';
import KeyboardBehaviorConfig from './config/KeyboardBehaviorConfig.ts';
import LassoBehaviorConfig from './config/LassoBehaviorConfig.ts';
import LegendBehaviorConfig from './config/LegendBehaviorConfig.ts';
import PinchBehaviorConfig from './config/PinchBehaviorConfig.ts';
import PlotScrollBehaviorConfig from './config/PlotScrollBehaviorConfig.ts';
import RuntimeSelectionHelperConfig from './config/RuntimeSelectionHelperConfig.ts';
import ScreenReaderConfig from './config/ScreenReaderConfig.ts';
import SelectionAPIConfig from './config/SelectionAPIConfig.ts';
import TooltipBehaviorConfig from './config/TooltipBehaviorConfig.ts';
import ZoomBehaviorConfig from './config/ZoomBehaviorConfig.ts';

/** The tables for every chart type. The handlers of one event run in this order. */
// biome-ignore format: one table a line
const DefaultBehavior: readonly BehaviorTable[] = [
  // selection
  RuntimeSelectionHelperConfig,
  SelectionAPIConfig,

  // the hover of a label ends before that of a data point begins
  AxisBehaviorConfig,

  // data points
  DataPointBehaviorConfig,

  // legends and the plot
  LassoBehaviorConfig,
  LegendBehaviorConfig,
  PlotScrollBehaviorConfig,
  PinchBehaviorConfig,
  ZoomBehaviorConfig,

  // tooltips
  TooltipBehaviorConfig,
  ContextualDataConfig,

  // keyboard
  KeyboardBehaviorConfig,
  ScreenReaderConfig,
];

export default DefaultBehavior;
