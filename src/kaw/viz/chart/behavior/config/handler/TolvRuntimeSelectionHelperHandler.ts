/*
 * Keeps the status `selectionTrees` in step with the selection that the base class manages. Each
 * override lets the base class act first and then sets up, updates, clears or removes the trees to
 * match. Event entries can also be given tooltip rows, which are built and formatted anew for each
 * entry.
 */
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import type { SelectionOutcome } from '../selection/decideSelection.ts';
import type { SelectionRequest } from '../selection/events.ts';
import DetailRows from '../tooltip/DetailRows.ts';
import TooltipUtils from '../tooltip/TooltipUtils.ts';
import type { TooltipRow } from '../tooltip/types.ts';
import RuntimeSelectionHelperHandler, {
  type SelectionEventEntry,
} from './RuntimeSelectionHelperHandler.ts';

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

    // The trees start afresh only if the base class reports that it cleared the selection;
    // otherwise they stay with the selection they describe.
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
    // An empty outcome clears the trees whatever `ctx` says, so no category or series stays marked
    // without a selected point.
    if (outcome.selection.length > 0) {
      SelectionTreeUtil.applyDimensionalSelection(service, ctx, outcome);
    } else {
      SelectionTreeUtil.clearSelectionTrees(service);
    }
  }

  /** On request each entry also has the texts of its point's tooltip. */
  protected override _buildEventData(
    ids: readonly string[],
    service: InteractionService,
  ): SelectionEventEntry[] {
    const entries = super._buildEventData(ids, service);

    return service.getProperties().get('interaction.extraEventInfo')
      ? entries.map((entry) => ({ ...entry, tooltipText: tooltipTextOf(entry, service) }))
      : entries;
  }
}

export default TolvRuntimeSelectionHelperHandler;

function tooltipTextOf(
  { target, data }: SelectionEventEntry,
  service: InteractionService,
): TooltipRow[] {
  // An entry without a target is described by its data alone, passed as the context.
  const rows = DetailRows.ofPoint(target ?? { context: data }, service);

  // The result of the call isn't used: the display texts are read from the rows afterwards, so
  // this must come before the mapping.
  TooltipUtils.format({ data: rows }, service.getProperties());
  // A value of 1200 with the display text "1.2K" is given as "1.2K", and without such a text as
  // 1200. An object is passed on as it is, even if a text exists.
  return rows.map(({ id, name, type, value, 'value.d': display }) => ({
    id,
    name,
    type,
    value: typeof value === 'object' && value ? value : (display ?? value),
  }));
}
