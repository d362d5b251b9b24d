import type { BehaviorTable } from '../../framework/interaction/types.ts';
import AxisBehaviorConfigForRadar from './config/AxisBehaviorConfigForRadar.ts';
import AxisBehaviorConfigForTreeMap from './config/AxisBehaviorConfigForTreeMap.ts';
import MBCLegendBehaviorConfig from './config/MBCLegendBehaviorConfig.ts';
import TimeLassoBehaviorConfig from './config/TimeLassoBehaviorConfig.ts';
import TolvMBCLegendBehaviorConfig from './config/TolvMBCLegendBehaviorConfig.ts';

/** A table, and what stands in its place in the behaviour without hover. */
type Variants = readonly [table: BehaviorTable, noHoverTable?: BehaviorTable];

/** The tables of the chart families, which every behaviour gets. */
// biome-ignore format: one table a line
const AllBehaviors: readonly Variants[] = [
  // data points

  // axes, legends and the plot
  [AxisBehaviorConfigForRadar],
  [AxisBehaviorConfigForTreeMap],
  [MBCLegendBehaviorConfig, TolvMBCLegendBehaviorConfig],
  [TimeLassoBehaviorConfig],
];

export default AllBehaviors;
