import type { BehaviorTable } from '../../framework/interaction/types.ts';
import AxisBehaviorConfigForRadar from './config/AxisBehaviorConfigForRadar.ts';
import AxisBehaviorConfigForTreeMap from './config/AxisBehaviorConfigForTreeMap.ts';
import DataPointBehaviorConfigForArea from './config/DataPointBehaviorConfigForArea.ts';
import DataPointBehaviorConfigForBar from './config/DataPointBehaviorConfigForBar.ts';
import DataPointBehaviorConfigForBullet from './config/DataPointBehaviorConfigForBullet.ts';
import DataPointBehaviorConfigForComb from './config/DataPointBehaviorConfigForComb.ts';
import DataPointBehaviorConfigForLine from './config/DataPointBehaviorConfigForLine.ts';
import DataPointBehaviorConfigForPie from './config/DataPointBehaviorConfigForPie.ts';
import DataPointBehaviorConfigForRadar from './config/DataPointBehaviorConfigForRadar.ts';
import DataPointBehaviorConfigForScatter from './config/DataPointBehaviorConfigForScatter.ts';
import MBCLegendBehaviorConfig from './config/MBCLegendBehaviorConfig.ts';
import TimeLassoBehaviorConfig from './config/TimeLassoBehaviorConfig.ts';
import TolvMBCLegendBehaviorConfig from './config/TolvMBCLegendBehaviorConfig.ts';

/** A table, and what stands in its place in the behaviour without hover. */
type Variants = readonly [table: BehaviorTable, noHoverTable?: BehaviorTable];

/** The tables of the chart families, which every behaviour gets. */
// biome-ignore format: one table a line
const AllBehaviors: readonly Variants[] = [
  // data points
  [DataPointBehaviorConfigForBar],
  [DataPointBehaviorConfigForLine],
  [DataPointBehaviorConfigForComb],
  [DataPointBehaviorConfigForPie],
  [DataPointBehaviorConfigForArea],
  [DataPointBehaviorConfigForScatter],
  [DataPointBehaviorConfigForBullet],
  [DataPointBehaviorConfigForRadar],

  // axes, legends and the plot
  [AxisBehaviorConfigForRadar],
  [AxisBehaviorConfigForTreeMap],
  [MBCLegendBehaviorConfig, TolvMBCLegendBehaviorConfig],
  [TimeLassoBehaviorConfig],
];

export default AllBehaviors;
