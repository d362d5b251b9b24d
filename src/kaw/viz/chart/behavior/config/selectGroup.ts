import type { InteractionEvents } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';

export interface Group {
  targets: string[];
  /** What the data points have in common, by kind of selection. */
  ctx?: InteractionEvents['processSelection']['ctx'];
  /** Where their tooltip stands, if not at the pointer. */
  tooltip?: InteractionEvents['processMultipleSelectionTooltip'];
}

/** A click on what stands for several data points selects them, or deselects them where all are selected. */
function selectGroup(
  { targets, ctx, tooltip }: Group,
  { point, ctrlKey }: InteractionEvents['click'],
  service: InteractionService,
): void {
  service
    .fireEvent('processSelection', { ctx, targets, deselectable: true, ctrlKeyPressed: ctrlKey })
    .fireEvent('processMultipleSelectionTooltip', tooltip ?? { targets, point });
}

export default selectGroup;
