import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import BigDataSelection from './dataPoint/BigDataSelection.ts';
import NormalMode from './dataPoint/NormalMode.ts';
import BarsAndLines from './family/BarsAndLines.ts';
import Rows from './family/Rows.ts';

/** The table of the charts whose data points are rectangles: bars, columns, waterfalls and cells. */
const DataPointBehaviorConfigForBar: BehaviorDefinition[] = [
  ...Rows.ofStates('bar', {
    ...BarsAndLines.leaving('bar'),
    selectDataPoint: (event, service) =>
      service.isBigDataMode()
        ? BigDataSelection.selectDuringBigData(event, service)
        : NormalMode.selectOnBarOnNormalMode(event, service),
    hoverOnDataPoint: NormalMode.hoverEffectDuringNormalMode,
    unhoverOnDataPoint: NormalMode.unhoverEffectDuringNormalMode,
  }),
  ...Rows.ofPlot('bar'),
];

export default DataPointBehaviorConfigForBar;
