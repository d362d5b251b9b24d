import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import type { SelectionOutcome } from '../selection/decideSelection.ts';
import type { SelectionRequest } from '../selection/events.ts';
import RuntimeSelectionHelperHandler from './RuntimeSelectionHelperHandler.ts';

/** Also keeps which categories or series are selected as a whole. */
export class TolvRuntimeSelectionHelperHandler extends RuntimeSelectionHelperHandler {
  override initializedClearSelection(event: unknown, service: InteractionService): void {
    super.initializedClearSelection(event, service);
    SelectionTreeUtil.initSelectionTree(service);
  }

  override unloadedClearSelection(event: unknown, service: InteractionService): void {
    super.unloadedClearSelection(event, service);
    service.removeStatus('selectionTrees');
  }

  override refreshedKeepSelection(event: unknown, service: InteractionService): boolean {
    const isCleared = super.refreshedKeepSelection(event, service);

    if (isCleared) {
      SelectionTreeUtil.initSelectionTree(service);
    }
    return isCleared;
  }

  protected override _keep(
    outcome: SelectionOutcome,
    ctx: SelectionRequest['ctx'],
    service: InteractionService,
  ): void {
    super._keep(outcome, ctx, service);
    if (outcome.selection.length > 0) {
      SelectionTreeUtil.applyDimensionalSelection(service, ctx, outcome);
    } else {
      SelectionTreeUtil.clearSelectionTrees(service);
    }
  }
}

export default TolvRuntimeSelectionHelperHandler;
