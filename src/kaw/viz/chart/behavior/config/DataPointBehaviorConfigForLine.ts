import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import NormalMode from './dataPoint/NormalMode.ts';
import BarsAndLines from './family/BarsAndLines.ts';
import Rows from './family/Rows.ts';
import States from './family/States.ts';
import Paint from './Paint.ts';

/** The keyboard leaves a marker's rectangle to its own mark. */
const { hoverOnDataPoint } = States.paintedBy(
  (service, node, { look, strokeWidth, byKeyboard }) => {
    Paint.drawStroke(service, node, byKeyboard ? 'path' : 'path, rect', look.stroke, strokeWidth);
    Paint.drawFill(service, node, 'path, rect', look);
  },
);

/** The table of the charts whose data points are markers on lines. */
const DataPointBehaviorConfigForLine: BehaviorDefinition[] = Rows.ofBarsAndLines('line', {
  ...BarsAndLines.leaving('line'),
  selectDataPoint: NormalMode.selectOnLineOnNormalMode,
  hoverOnDataPoint,
  unhoverOnDataPoint: NormalMode.unhoverEffectDuringNormalMode,
});

export default DataPointBehaviorConfigForLine;
