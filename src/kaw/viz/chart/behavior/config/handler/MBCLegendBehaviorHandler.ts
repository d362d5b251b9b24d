/*
 * Answers the pointer on legend items that stand for ranges of values. A hover is passed on, then
 * the old highlight ends, the item is marked and its data points are highlighted; a click selects
 * these points as a group. One field remembers the marked item and decides whether leaving or
 * cleaning up has anything to undo. A mark consists of a class on the item, a look in the legend
 * component and the selection feedback, and these change together.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { LogicalEvent, NoData } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import MBCLegend from '../../../components/legend/MBCLegend.ts';
import AlignToUtil from '../AlignToUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';
import selectGroup from '../selectGroup.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /**
     * Fired right after syncSelectedLegendItems, whichever kind of legend the chart has.
     */
    syncSelectedMBCLegendItems: NoData;
    cleanMBCHoverEffect: NoData;
  }
}

const { HOVER_SHADOW } = Constants.CSS.CLASS;

/**
 * A coloured range of a legend highlights the data points whose values lie in it, and selects them when
 * clicked. Its rows displace those for all charts, so each hover is handed to these first.
 */
export class MBCLegendBehaviorHandler {
  /** The item that is hovered or pressed. */
  private _marked: Element | undefined;

  hover(event: LogicalEvent<'hover'>, service: InteractionService): void {
    const item = event.data.currentTarget!;

    // Passed on before the check, so the rows for all charts hear of the hover even if these items
    // cannot be triggered.
    service.fireEvent(event, true);
    if (isTriggerable(service)) {
      // Has to precede _mark, since it leads to cleanMBCHoverEffect, which would remove the new
      // mark at once.
      service.fireEvent('processUnhighlight');
      this._mark(item, 'highlight', service);
      service.fireEvent('processHighlight', {
        targets: SelectionUtil.getLegendItemTargets(item, service),
      });
    }
  }

  nonHover(event: LogicalEvent<'hover'>, service: InteractionService): void {
    if (this._marked) {
      service.fireEvent('processUnhighlight');
    }
    service.fireEvent(event, true);
  }

  cleanMBCHoverEffect(_event: LogicalEvent, service: InteractionService): void {
    // An ending highlight fires this event whether or not an item is marked; without one, the
    // indicator and the feedback are left alone.
    if (this._marked) {
      this._marked.classList.remove(HOVER_SHADOW);
      this._marked = undefined;
      legendOf(service)?.hideIndicator();
      SelectionUtil.renderMBCLegendSelectionFeedback(service);
    }
  }

  /** The tooltip stands level with the item, and beyond the numbers beside it. */
  click(event: LogicalEvent<'click'>, service: InteractionService): void {
    if (isTriggerable(service)) {
      const item = event.data.currentTarget!;
      const targets = SelectionUtil.getLegendItemTargets(item, service);
      // Relies on the item lying within an element of class "v-content", from which the tooltip
      // takes its distance.
      const bar = item.closest('.v-content')!;
      const tooltip = AlignToUtil.getMBCTooltipData(event, service, targets, item, bar);

      // No ctx is passed here, so the request describes the selection by its targets alone.
      selectGroup({ targets, tooltip }, event.data, service);
    }
  }

  syncSelectedMBCLegendItems(_event: LogicalEvent, service: InteractionService): void {
    // The handler of the other legend calls the same routine without this flag.
    SelectionUtil.updateCorrespondingSelectedLegendItems(service, true);
  }

  mouseDown({ data }: LogicalEvent<'down'>, service: InteractionService): void {
    if (isTriggerable(service)) {
      this._mark(data.currentTarget!, 'selected', service);
    }
  }

  /** A mouse still hovers over the item; a finger is gone. */
  mouseUp(event: LogicalEvent<'up'>, service: InteractionService): void {
    if (pointerInUse.isFinger()) {
      this.cleanMBCHoverEffect(event, service);
    } else if (isTriggerable(service)) {
      this._mark(event.data.currentTarget!, 'highlight', service);
    }
  }

  private _mark(item: Element, look: 'highlight' | 'selected', service: InteractionService): void {
    // The former item loses the class first, so at most one item carries it; marking the same item
    // twice just puts it back.
    this._marked?.classList.remove(HOVER_SHADOW);
    this._marked = item;
    item.classList.add(HOVER_SHADOW);
    // The look is the name of the legend's method: "highlight" calls legend.highlight(item).
    // Nothing is called if the legend is of another class.
    legendOf(service)?.[look](item);
    SelectionUtil.renderMBCLegendSelectionFeedback(service);
  }
}

function isTriggerable(service: InteractionService): boolean {
  return SelectionUtil.isLegendTriggerable(service, service.NodeType.MBC_LEGEND_ITEM);
}

/**
 * Other kinds of legend are found under the same module name, so the class is checked before
 * methods such as hideIndicator are used.
 */
function legendOf(service: InteractionService): MBCLegend | undefined {
  const legend = service.getModule('legendGroup.legend');
  return legend instanceof MBCLegend ? legend : undefined;
}

export default MBCLegendBehaviorHandler;
