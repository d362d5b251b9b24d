import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Entry } from '../../../components/legend/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import LegendBehaviorHandler from './LegendBehaviorHandler.ts';

/** The legend of a chart that may select by categories or by series. The item of a rule is no series. */
export class TolvLegendBehaviorHandler extends LegendBehaviorHandler {
  override click(event: LogicalEvent<'click'>, service: InteractionService): void {
    const isRefused =
      BehaviorUtil.selectionBehavior(service) === 'SERIES' &&
      DataGraphics.getContext<Entry>(event.data.currentTarget)?.isSemantic;

    if (!isRefused && SelectionTreeUtil.isSelectable(service, 'SERIES')) {
      super.click(event, service);
    }
  }
}

export default TolvLegendBehaviorHandler;
