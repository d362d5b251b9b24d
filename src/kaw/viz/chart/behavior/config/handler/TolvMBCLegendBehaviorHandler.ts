import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import MBCLegendBehaviorHandler from './MBCLegendBehaviorHandler.ts';

/** A range of values is neither a category nor a series, so it selects only where single points do. */
export class TolvMBCLegendBehaviorHandler extends MBCLegendBehaviorHandler {
  override click(event: LogicalEvent<'click'>, service: InteractionService): void {
    if (SelectionTreeUtil.isSelectable(service, 'MBC')) {
      super.click(event, service);
    }
  }
}

export default TolvMBCLegendBehaviorHandler;
