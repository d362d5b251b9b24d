import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import handler from './handler/TolvMBCLegendBehaviorHandler.ts';
import MBCLegendBehaviorConfig from './MBCLegendBehaviorConfig.ts';

/** The legend of ranges in the behaviour without hover. */
const TolvMBCLegendBehaviorConfig: BehaviorTable = MBCLegendBehaviorConfig.map((definition) => ({
  ...definition,
  handler,
}));

export default TolvMBCLegendBehaviorConfig;
