import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import BehaviorManager from '../../framework/interaction/BehaviorManager.ts';
import ClassActionItem from '../../framework/interaction/ClassActionItem.ts';
import Constants from '../../framework/interaction/Constants.ts';
import type { LogicalEvent } from '../../framework/interaction/events.ts';
import type InteractionService from '../../framework/interaction/InteractionService.ts';
import LegendBehaviorHandler from './config/handler/LegendBehaviorHandler.ts';
import SelectionUtil from './config/SelectionUtil.ts';

const ID = 'ExtensionBehavior';

/** The engine does not know an extension chart's data points, so it only tells the chart of a click. */
class ExtensionLegendHandler extends LegendBehaviorHandler {
  override click({ data }: LogicalEvent<'click'>, service: InteractionService): void {
    if (SelectionUtil.isLegendTriggerable(service, service.NodeType.LEGEND_ITEM)) {
      service.fireExternalEvent(
        'legendSelection',
        DataGraphics.getContext(data.currentTarget)?.ctx,
      );
    }
  }
}

/** The behaviour of extension charts that have a legend. */
const ExtensionBehavior = {
  /** A copy of the default behaviour as it is now; the tables of the families join it later too. */
  register(): void {
    const behavior = BehaviorManager.get(Constants.BEHAVIOR.DEFAULT_BEHAVIOR_ID).clone();
    const legend = behavior.getActionById('legendBehaviorDefinition');

    if (legend instanceof ClassActionItem) {
      legend.setHandler(ExtensionLegendHandler);
    }
    BehaviorManager.register(ID, behavior);
    BehaviorManager.addBehaviorType(ID);
  },
};

export default ExtensionBehavior;
