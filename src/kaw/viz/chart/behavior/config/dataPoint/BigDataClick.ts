import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';
import TimeRange from '../selection/TimeRange.ts';
import BigDataHits, { type Hit } from './BigDataHits.ts';
import BigDataLayers from './BigDataLayers.ts';

type Click = LogicalEvent<'click'>;

/** Answers the clicks that reach no data point's node, in charts whose points may have none. */
const BigDataClick = {
  /** On the band of a range it shows its detail; else it selects the bar or the line's point that it hits. */
  clickDuringBigData(event: Click, service: InteractionService): void {
    if (TimeRange.showDetailAt(event.data.point, service)) {
      return;
    }
    const hit = maySelect(event, service) && BigDataHits.at(event, service);

    if (hit) {
      select(hit, event, service);
    } else if (service.getProperties().get('interaction.enableDeselectAll')) {
      TimeRange.end(service);
      service.fireEvent(event, true);
    }
  },
};

function maySelect({ data }: Click, service: InteractionService): boolean {
  return (
    service.isBigDataMode() &&
    BehaviorUtil.isPlotSelectable(service) &&
    BehaviorUtil.tryToFindNode('v-m-plot', data.target, service._rootNode.node) !== undefined
  );
}

function select({ id, point }: Hit, { data }: Click, service: InteractionService): void {
  const detail = { target: id, mode: 'actionMode' } as const;

  SelectionUtil.cleanRangeSelection(service);
  service.fireEvent('processSelection', {
    targets: [id],
    deselectable: true,
    ctrlKeyPressed: data.ctrlKey,
  });

  if (SelectionUtil.isSelected(id, service)) {
    service.fireEvent('showTooltipClickBigData', { ...detail, point });
  } else {
    service.fireEvent('hideTooltipClickBigData', detail);
    BigDataLayers.clearHover(service);
  }
}

export default BigDataClick;
