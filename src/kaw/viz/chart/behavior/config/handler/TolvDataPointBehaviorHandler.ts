/*
 * Turns clicks and hovers on data points into events for the selection and for the details shown
 * beside it. A click compares the state of the node before and after `processSelection`, so that
 * event must have been handled by the time `fireEvent` returns. The click also leaves the status
 * `isHoveringDeselectedDataPoint`, which the hover reads to hold back the instant tooltip over a
 * point that was just taken out.
 */
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionTreeUtil from '../SelectionTreeUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';
import type { SelectionRequest } from '../selection/events.ts';
import DataPointBehaviorHandler from './DataPointBehaviorHandler.ts';

const INSTANT = { type: 'instantTooltip' } as const;

/** A click selects the point, its category or its series, and a hover asks for an instant tooltip. */
export class TolvDataPointBehaviorHandler extends DataPointBehaviorHandler {
  override hoverOnNonDataPoint(_event: unknown, service: InteractionService): void {
    this._leave(service);
    service.fireEvent('hideDetail', {
      ...INSTANT,
      mode: 'infoMode',
      target: 'nonDataPoint',
      action: 'interrupt',
    });
  }

  protected override _click(
    { data }: LogicalEvent<'click'>,
    service: InteractionService,
    node: Element,
  ): void {
    if (
      !BehaviorUtil.isPlotSelectable(service) ||
      !SelectionTreeUtil.isSelectable(service, 'DATAPOINT')
    ) {
      return;
    }
    SelectionUtil.cleanRangeSelection(service);

    const wasSelected = SelectionUtil.isSelected(node, service);
    service.fireEvent('processSelection', {
      ...targetsOf(node, service),
      deselectable: true,
      ctrlKeyPressed: data.ctrlKey,
    });

    // the detail of a point that has left the selection moves to one that is still in it
    const isSelected = SelectionUtil.isSelected(node, service);
    // If A leaves the selection while B stays in it, the detail moves to B. If no selected point
    // is found, the target is empty and the detail is hidden below.
    const target = wasSelected && !isSelected ? SelectionUtil.firstVisibleSelected(service) : node;

    // True only if this click took the point out. A click that failed to select a point sets it to
    // false, so hovering there still shows the tooltip.
    if (!isSelected) {
      service.setStatus('isHoveringDeselectedDataPoint', wasSelected);
    }
    if (target && (isSelected || wasSelected)) {
      service.fireEvent('showDetail', { target });
    } else {
      service.fireEvent('hideDetail', {});
    }
    service.fireEvent('hideDetail', { ...INSTANT, target, action: 'select' });
  }

  protected override _hover(
    { data }: LogicalEvent<'hover'>,
    service: InteractionService,
    target: Element,
  ): void {
    const { point, originalEvent, byKeyboard } = data;

    // Entering is handled once per target; further moves over the same one only renew the request
    // for the tooltip.
    if (service.getStatus('hoveringDataPoint') !== target) {
      this._enter(target, Boolean(byKeyboard), service);
    }
    if (!service.getStatus('isHoveringDeselectedDataPoint')) {
      service.fireEvent('showDetail', {
        ...INSTANT,
        target,
        point,
        action: 'hover',
        originalEvent,
      });
    }
  }
}

function targetsOf(
  node: Element,
  service: InteractionService,
): Pick<SelectionRequest, 'targets' | 'ctx'> {
  const ctx = SelectionTreeUtil.applyFilterDimension(DataPointNodes.idsOf(node), service);
  const conditions = Object.values(ctx);

  // Without conditions, or where periods are selected, the whole group of the node becomes the
  // target and no `ctx` is sent.
  if (conditions.length === 0 || service.getProperties().get('interaction.selectByTimeAxisGroup')) {
    return { targets: DataPointNodes.idsOf(BehaviorUtil.getGroupOf(node, service)) };
  }
  // The conditions of all entries go into one list, so `{ a: [x, y], b: [z] }` looks up the points
  // of x, y and z.
  return { ctx, targets: SelectionUtil.getDataPointIds(conditions.flat(), service) };
}

export default TolvDataPointBehaviorHandler;
