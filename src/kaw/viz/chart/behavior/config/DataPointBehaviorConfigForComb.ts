import type { LogicalEvent } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import type { DataShape } from '../../components/plots/combination/DataShapes.ts';
import DataPointNodes from './DataPointNodes.ts';
import BigDataSelection from './dataPoint/BigDataSelection.ts';
import NormalMode from './dataPoint/NormalMode.ts';
import BarsAndLines from './family/BarsAndLines.ts';
import Rows from './family/Rows.ts';
import type { Target, Targets } from './selection/events.ts';

/** The table of the charts with bars and lines in one plot. Each point is painted as its shape is elsewhere. */
const DataPointBehaviorConfigForComb: BehaviorDefinition[] = [
  ...Rows.ofStates('comb', {
    ...BarsAndLines.leaving(),

    selectDataPoint(event, service) {
      const { targets } = event.data;

      NormalMode.selectOnBarOnNormalMode(narrowed(event, 'bar', service), service);
      if (service.isBigDataMode()) {
        drawLines(targets, service);
      } else {
        NormalMode.selectOnLineOnNormalMode(narrowed(event, 'line', service), service);
      }
    },

    hoverOnDataPoint(event, service) {
      if (linesHaveNodes(service)) {
        NormalMode.hoverEffectDuringNormalMode(event, service);
      } else {
        NormalMode.hoverEffectDuringNormalMode(narrowed(event, 'bar', service), service);
        drawLines([...selectedIds(service), ...DataPointNodes.idsOf(event.data.targets)], service);
      }
    },

    unhoverOnDataPoint(event, service) {
      if (linesHaveNodes(service)) {
        NormalMode.unhoverEffectDuringNormalMode(event, service);
      } else {
        NormalMode.unhoverEffectDuringNormalMode(narrowed(event, 'bar', service), service);
        drawLines(selectedIds(service), service);
      }
    },
  }),
  ...Rows.ofPlot('comb'),
];

export default DataPointBehaviorConfigForComb;

function linesHaveNodes(service: InteractionService): boolean {
  return !service.isBigDataMode() || service.isTrellis();
}

function selectedIds(service: InteractionService): readonly string[] {
  return service.getStatus('selectedDataPoints') ?? [];
}

/** A copy of the event for its points of one shape; later handlers get the event as it came. */
function narrowed<Event extends { data: { targets: Targets } }>(
  event: Event,
  shape: DataShape,
  service: InteractionService,
): Event {
  const targets = DataPointNodes.nodesOf(ofShape(event.data.targets, shape, service), service);
  return { ...event, data: { ...event.data, targets } };
}

function drawLines(all: Targets, service: InteractionService): void {
  const targets = ofShape(all, 'line', service);
  const event: LogicalEvent<'selectDataPoint'> = { name: 'selectDataPoint', data: { targets } };

  BigDataSelection.selectDuringBigData(event, service);
}

function ofShape(targets: Targets, shape: DataShape, service: InteractionService): Target[] {
  const shapeOf = (target: Target) =>
    typeof target === 'string' ? NormalMode.shapeOf(service, target) : BarsAndLines.shapeOf(target);

  return [targets].flat().filter((target) => shapeOf(target) === shape);
}
