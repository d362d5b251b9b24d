import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import NormalMode from './dataPoint/NormalMode.ts';
import BarsAndLines from './family/BarsAndLines.ts';
import Rows from './family/Rows.ts';

/** The table of the charts whose data points are rectangles: bars, columns, waterfalls and cells. */
const DataPointBehaviorConfigForBar: BehaviorDefinition[] = Rows.ofBarsAndLines('bar', {
  ...BarsAndLines.leaving('bar'),
  selectDataPoint: NormalMode.selectOnBarOnNormalMode,
  hoverOnDataPoint: NormalMode.hoverEffectDuringNormalMode,
  unhoverOnDataPoint: NormalMode.unhoverEffectDuringNormalMode,
});

export default DataPointBehaviorConfigForBar;
