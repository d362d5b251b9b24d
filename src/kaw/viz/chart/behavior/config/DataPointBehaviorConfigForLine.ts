import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import BigDataHover from './dataPoint/BigDataHover.ts';
import BigDataSelection from './dataPoint/BigDataSelection.ts';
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
const DataPointBehaviorConfigForLine: BehaviorDefinition[] = [
  ...Rows.ofStates('line', {
    ...BarsAndLines.leaving('line'),
    selectDataPoint: (event, service) =>
      service.isBigDataMode()
        ? BigDataSelection.selectDuringBigData(event, service)
        : NormalMode.selectOnLineOnNormalMode(event, service),
    hoverOnDataPoint: (event, service) =>
      hasNoNodes(service)
        ? BigDataHover.highlightOnLineDuringBigData(event, service)
        : hoverOnDataPoint(event, service),
    unhoverOnDataPoint: (event, service) =>
      hasNoNodes(service)
        ? BigDataHover.unhighlightOnLineDuringBigData(event, service)
        : NormalMode.unhoverEffectDuringNormalMode(event, service),
  }),
  ...Rows.ofPlot('line'),
];

export default DataPointBehaviorConfigForLine;

function hasNoNodes(service: InteractionService): boolean {
  return service.isBigDataMode() && !service.isTrellis();
}
