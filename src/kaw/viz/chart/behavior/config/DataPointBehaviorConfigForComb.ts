import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import DataPointNodes from './DataPointNodes.ts';
import NormalMode from './dataPoint/NormalMode.ts';
import BarsAndLines from './family/BarsAndLines.ts';
import Rows from './family/Rows.ts';

/** The table of the charts with bars and lines in one plot. Each point is painted as its shape is elsewhere. */
const DataPointBehaviorConfigForComb: BehaviorDefinition[] = Rows.ofBarsAndLines('comb', {
  ...BarsAndLines.leaving(),

  selectDataPoint(event, service) {
    const nodes = DataPointNodes.nodesOf(event.data.targets, service);
    const narrowedTo = (shape: string) => {
      const targets = nodes.filter((node) => BarsAndLines.shapeOf(node) === shape);
      return { ...event, data: { ...event.data, targets } };
    };

    NormalMode.selectOnBarOnNormalMode(narrowedTo('bar'), service);
    NormalMode.selectOnLineOnNormalMode(narrowedTo('line'), service);
  },

  hoverOnDataPoint: NormalMode.hoverEffectDuringNormalMode,
  unhoverOnDataPoint: NormalMode.unhoverEffectDuringNormalMode,
});

export default DataPointBehaviorConfigForComb;
