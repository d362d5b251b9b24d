/*
 * Keeps track of which data point is hovered and which are selected, in two stages. Pointer input
 * on a node or on its label ends in _click or _hover, which fire requests such as processSelection
 * and hoverOnDataPoint. The handlers of the resulting state events then only switch classes on the
 * nodes. Both stages share the status 'hoveringDataPoint', so the order in which it is read,
 * cleared and set matters.
 */
import Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionUtil from '../SelectionUtil.ts';
import type { Targets } from '../selection/events.ts';

const { DATAPOINTSELECTED, DATAPOINTHOVER, DATAPOINTDEFAULT } = Constants.CSS.CLASS;

/**
 * Turns clicks and hovers on data points into requests, and marks the nodes with the classes of their
 * states. How a state looks is up to the table of each chart family, with the steps in "dataPoint/".
 */
export class DataPointBehaviorHandler {
  initialize(_event: unknown, service: InteractionService): void {
    service.setStatus('hoveringDataPoint', null).setStatus('isHoveringDeselectedDataPoint', false);
  }

  clickOnDataPoint(event: LogicalEvent<'click'>, service: InteractionService): void {
    if (event.data.currentTarget) {
      this._click(event, service, event.data.currentTarget);
    }
  }

  /**
   * A label acts for its point: the node is looked up first, and a label without one is ignored.
   */
  clickOnDataLabel(event: LogicalEvent<'click'>, service: InteractionService): void {
    const node = pointOfLabel(event.data.currentTarget, service);
    if (node) {
      this._click(event, service, node);
    }
  }

  hoverOnDataPoint(event: LogicalEvent<'hover'>, service: InteractionService): void {
    if (event.data.currentTarget) {
      this._hover(event, service, event.data.currentTarget);
    }
  }

  hoverOnDataLabel(event: LogicalEvent<'hover'>, service: InteractionService): void {
    const node = pointOfLabel(event.data.currentTarget, service);
    if (node) {
      this._hover(event, service, node);
    }
  }

  hoverOnNonDataPoint(_event: unknown, service: InteractionService): void {
    // The hover ends before the request to hide the detail goes out, so listeners of that request
    // no longer find a hovered point.
    this._leave(service);
    service.fireEvent('hideDetail', {
      mode: 'infoMode',
      target: 'nonDataPoint',
      action: 'interrupt',
    });
  }

  /** It stands in place of the general rows for charts over time, so it hands the hover on to them. */
  hoverOnTimeArea(event: LogicalEvent<'hover'>, service: InteractionService): void {
    service.fireEvent(event, true);
    SelectionUtil.processTimeCursor(event, service);
  }

  selectDataPoint({ data }: LogicalEvent<'selectDataPoint'>, service: InteractionService): void {
    mark(data.targets, DATAPOINTSELECTED, true, service);
  }

  deselectDataPoint({ data }: LogicalEvent<'deselectDataPoint'>, service: InteractionService) {
    mark(data.targets, DATAPOINTSELECTED, false, service);
  }

  hoverEffectOnDataPoint({ data }: LogicalEvent<'hoverOnDataPoint'>, service: InteractionService) {
    mark(data.targets, DATAPOINTHOVER, true, service);
  }

  unhoverOnDataPoint({ data }: LogicalEvent<'unhoverOnDataPoint'>, service: InteractionService) {
    // Cleared here too, so whoever fires this event while moving the hover must set the new node
    // afterwards.
    service.setStatus('hoveringDataPoint', null);
    mark(data.targets, DATAPOINTHOVER, false, service);
  }

  /** Points and lines inherit the opacity of their group, unless they have their own. */
  clearPlot({ data }: LogicalEvent<'clearPlot'>, service: InteractionService): void {
    const opacity = data.isGray
      ? service.getProperties().get<number | null>('interaction.deselected.opacity')
      : null;

    for (const group of service.getNodes(service.NodeType.DATA_POINT_GROUP, false)) {
      new Selection(group).attrs({
        'fill-opacity': opacity,
        'stroke-opacity': opacity,
      });
    }
  }

  /** Whether a label or a legend item keeps the hovered point highlighted. */
  isHoveringDataPointHighlighted(service: InteractionService): boolean {
    // With no hovered point there are no ids to compare, and the answer is false.
    const ids = DataPointNodes.idsOf(service.getStatus('hoveringDataPoint'));
    const highlighted = service.getStatus('highlightedDataPoints');
    return ids.some((id) => SelectionUtil.hasDataPoint(highlighted, id));
  }

  protected _click({ data }: LogicalEvent<'click'>, service: InteractionService, node: Element) {
    if (!BehaviorUtil.isPlotSelectable(service)) {
      return;
    }
    SelectionUtil.cleanRangeSelection(service);

    // Read before the request below, which may change the selection; afterwards the former state
    // could not be told.
    const wasSelected = SelectionUtil.isSelected(node, service);
    const detail = { target: node, mode: 'actionMode' } as const;
    // The request covers the whole group of the node, so one click may select several points.
    service.fireEvent('processSelection', {
      targets: DataPointNodes.idsOf(BehaviorUtil.getGroupOf(node, service)),
      deselectable: true,
      ctrlKeyPressed: data.ctrlKey,
    });

    // Asked again, since the request may have selected the point, deselected it or left it as it
    // was. The outcome decides between showing and hiding the detail.
    if (SelectionUtil.isSelected(node, service)) {
      service.fireEvent('showDetail', { ...detail, point: data.point, action: 'select' });
    } else {
      // The flag becomes true only if this click took the point out of the selection. It then
      // keeps further hovers on the same point from bringing the detail straight back.
      service
        .fireEvent('hideDetail', { ...detail, action: 'deselect' })
        .setStatus('isHoveringDeselectedDataPoint', wasSelected);
    }
  }

  protected _hover({ data }: LogicalEvent<'hover'>, service: InteractionService, node: Element) {
    if (service.getStatus('rangeSelection')) {
      return;
    }
    const mode = SelectionUtil.isSelected(node, service) ? 'actionMode' : 'infoMode';

    // Moving within the same node skips the state events and only updates the detail with the new
    // position.
    if (service.getStatus('hoveringDataPoint') !== node) {
      service.setStatus('hoveringLegend', false);
      this._enter(node, data.byKeyboard, service);
      service.setStatus('hoveredDataPointId', DataPointNodes.getDataPointId(node));
    }
    // Checked after _enter, which resets the flag, so a newly entered point does show its detail.
    if (!service.getStatus('isHoveringDeselectedDataPoint')) {
      service.fireEvent('showDetail', { target: node, mode, point: data.point, action: 'hover' });
    }
  }

  /** Moves the hover to the node, from the one that had it. */
  protected _enter(node: Element, byKeyboard: boolean | undefined, service: InteractionService) {
    // Kept in a constant because the unhover event below sets the status to null.
    const former = service.getStatus('hoveringDataPoint');

    if (former) {
      service.fireEvent('unhoverOnDataPoint', { targets: former, byKeyboard });
    }
    // The new node is stored last. Set any earlier, it would be lost to the unhover of the former
    // one; as it is, listeners of the hover event do not find it in the status yet.
    service
      .setStatus('isHoveringDeselectedDataPoint', false)
      .fireEvent('hoverOnDataPoint', { targets: node, byKeyboard })
      .setStatus('hoveringDataPoint', node);
  }

  protected _leave(service: InteractionService): void {
    const former = service.getStatus('hoveringDataPoint');

    service.setStatus('isHoveringDeselectedDataPoint', false);
    // A point that a label or legend item still highlights gets no unhover event and keeps its
    // hover class, although the status is cleared below.
    if (former && !this.isHoveringDataPointHighlighted(service)) {
      service.fireEvent('unhoverOnDataPoint', { targets: former });
    }
    service.setStatus('hoveringDataPoint', null);
  }
}

function pointOfLabel(label: Element | null | undefined, service: InteractionService) {
  return label && DataPointNodes.getDataPointByDataLabel(label, service);
}

/** A node that is neither selected nor hovered has the default class. */
function mark(targets: Targets, state: string, isOn: boolean, service: InteractionService): void {
  for (const { classList } of DataPointNodes.nodesOf(targets, service)) {
    // The state is forced on or off, so repeating an event changes nothing. A node both selected
    // and hovered that loses the hover stays selected and does not get the default class.
    classList.toggle(state, isOn);
    classList.toggle(
      DATAPOINTDEFAULT,
      !classList.contains(DATAPOINTSELECTED) && !classList.contains(DATAPOINTHOVER),
    );
  }
}

export default DataPointBehaviorHandler;
