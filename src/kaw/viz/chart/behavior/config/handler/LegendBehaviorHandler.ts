/*
 * Ties the items of a legend to the data points they stand for. Hovering or pressing paints an
 * item's rectangle and remembers that one item, so that the next shading or a clean-up event can
 * take the paint off again. The highlight of the data points themselves is requested through
 * events, and a click passes the item's targets and context on as a group selection. Dragging
 * keeps the last pointer position from start to end and scrolls the legend by the difference at
 * each step.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { LogicalEvent, NoData } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Point } from '../../../components/contracts.ts';
import ScrollbarUtil from '../../../components/util/ScrollbarUtil.ts';
import AlignToUtil from '../AlignToUtil.ts';
import SelectionUtil from '../SelectionUtil.ts';
import selectGroup from '../selectGroup.ts';
import type { SelectionConditions } from '../selection/SelectionTree.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /** Shades the item to which this data point belongs. */
    highlightLegendItem: { target: Element };
    /** The selection has changed, or the legend has drawn further items. */
    syncSelectedLegendItems: NoData;
    /**
     * Takes the shade off the item that has it. It is fired when a highlight ends and also when a
     * lasso starts.
     */
    cleanLegendHoverEffect: NoData;
  }
}

const { HOVER_SHADOW } = Constants.CSS.CLASS;

/** An item of a colour legend highlights its data points, and selects them when clicked. */
export class LegendBehaviorHandler {
  /** The item that is hovered or pressed. */
  private _shaded: Element | undefined;
  /** While the legend is dragged: where the pointer was last. */
  private _dragPoint: Point | undefined;

  hover({ data }: LogicalEvent<'hover'>, service: InteractionService): void {
    const item = data.currentTarget!;

    if (isTriggerable(service) && !service.getStatus('rangeSelection')) {
      // Has to come before the shading: this event leads to cleanLegendHoverEffect, which would
      // take the new shade off and set hoveringLegend back to false.
      service.fireEvent('processUnhighlight');
      this._shadeAsHovered(item, service);
      service.setStatus('hoveringLegend', true);
      service.fireEvent('processHighlight', {
        targets: SelectionUtil.getLegendItemTargets(item, service),
      });
    }
  }

  nonHover(_event: LogicalEvent<'hover'>, service: InteractionService): void {
    // The shade is not removed here but by cleanLegendHoverEffect, which processUnhighlight fires.
    // Without a shaded item the present highlight stays as it is.
    if (this._shaded) {
      service.fireEvent('processUnhighlight');
    }
  }

  /**
   * Goes from a data point to its item, the reverse of hover, and therefore requests no highlight
   * of data points.
   */
  highlightLegendItem({ data }: LogicalEvent<'highlightLegendItem'>, service: InteractionService) {
    const item =
      isTriggerable(service) && SelectionUtil.getLegendItemOfDataPoint(data.target, service);

    if (item) {
      this._shadeAsHovered(item, service);
    }
  }

  cleanLegendHoverEffect(_event: LogicalEvent, service: InteractionService): void {
    this._unshade(service);
    service.setStatus('hoveringLegend', false);
  }

  syncSelectedLegendItems(_event: LogicalEvent, service: InteractionService): void {
    SelectionUtil.updateCorrespondingSelectedLegendItems(service);
  }

  /** A selected range ends: the item stands for its data points at all times. */
  click(event: LogicalEvent<'click'>, service: InteractionService): void {
    if (!isTriggerable(service)) {
      return;
    }
    const item = event.data.currentTarget!;
    const targets = SelectionUtil.getLegendItemTargets(item, service);
    const tooltip = AlignToUtil.getTooltipData(event, service, targets, item);

    SelectionUtil.cleanRangeSelection(service);
    selectGroup({ ctx: { series: contextOf(item) }, targets, tooltip }, event.data, service);
  }

  /**
   * The pressed look replaces the hovered one: _shade first strips a shaded item of its hover
   * class, and only _shadeAsHovered adds that class again.
   */
  mouseDown({ data }: LogicalEvent<'down'>, service: InteractionService): void {
    if (isTriggerable(service)) {
      this._shade(data.currentTarget!, 'mouseDownShadow', service);
    }
  }

  /** A mouse still hovers over the item; a finger is gone. */
  mouseUp({ data }: LogicalEvent<'up'>, service: InteractionService): void {
    // Comes before the check for triggerable items, so the shade of a lifted finger goes even if
    // the items have stopped responding meanwhile.
    if (pointerInUse.isFinger()) {
      this._unshade(service);
    } else if (isTriggerable(service)) {
      this._shadeAsHovered(data.currentTarget!, service);
    }
  }

  mouseWheel(event: LogicalEvent<'wheelmove'>, service: InteractionService): void {
    ScrollbarUtil.onLegendScrollWheelHandler(event, service);
  }

  dragStart({ data }: LogicalEvent<'dragstart'>): void {
    this._dragPoint = data.point;
  }

  /** The items follow the pointer; where they cannot, the page may. */
  dragMove({ data }: LogicalEvent<'dragmove'>, service: InteractionService): void {
    const legend = service.getModule('legendGroup.legend');
    const bar = legend?.getScrollbar();
    if (!this._dragPoint || !legend || !bar) {
      return;
    }
    const key = legend.isHorizontal() ? 'x' : 'y';
    // The legend scrolls against the pointer, and the ratio turns the pointer's distance into the
    // legend's own units. A pointer that moves from y = 200 up to y = 180 at a ratio of 2 gives
    // (200 - 180) / 2 = 10.
    const delta = (this._dragPoint[key] - data.point[key]) / service.getTransformScaleRatio()[key];

    // Stored even if the legend cannot scroll, so that a delta covers one step only. Otherwise the
    // distance dragged past the end would add up and have to be undone before the legend moved
    // back.
    this._dragPoint = data.point;
    if (delta !== 0 && !bar.isThumbOverTrack(delta)) {
      data.originalEvent?.preventDefault();
      legend.scroll(delta);
    }
    bar.show();
  }

  dragEnd(): void {
    this._dragPoint = undefined;
  }

  /** The selection's feedback has other colours for an item that is selected. */
  private _shadeAsHovered(item: Element, service: InteractionService): void {
    this._shade(item, 'hoverShadow', service);
    item.querySelector('rect')?.classList.add(HOVER_SHADOW);
    // Has to follow _shade, which has just given the item the plain hover fill; for a selected
    // item the feedback puts its own colour over it.
    SelectionUtil.renderLegendSelectionFeedback(service);
  }

  private _shade(item: Element, shadow: string, service: InteractionService): void {
    // The shadow's name is part of the property path, as in "legend.hoverShadow.color". An item
    // without a configured colour gets a transparent fill.
    const color = service.getProperties().get<string | null>(`legend.${shadow}.color`);
    const fillColor = NameColorUtils.convertColor(color || 'transparent');

    // Must precede the new fill. If the same item is shaded again, a later call would wipe the
    // fill just set and forget the item.
    this._unshade(service);
    this._shaded = item;
    item
      .querySelector('rect')
      ?.setAttribute('fill', service.getEffectManager().register({ fillColor }));
  }

  private _unshade(service: InteractionService): void {
    const background = this._shaded?.querySelector('rect');

    this._shaded = undefined;
    if (background) {
      // This also wipes the fill that marks a selected item, which is why the selection feedback
      // is rendered again below.
      background.setAttribute('fill', 'transparent');
      background.classList.remove(HOVER_SHADOW);
      SelectionUtil.renderLegendSelectionFeedback(service);
    }
  }
}

function isTriggerable(service: InteractionService): boolean {
  return SelectionUtil.isLegendTriggerable(service, service.NodeType.LEGEND_ITEM);
}

/**
 * Undefined if the item carries no context or its context has no ctx; a click then passes on the
 * targets without series conditions.
 */
function contextOf(item: Element) {
  return DataGraphics.getContext<{ ctx?: SelectionConditions }>(item)?.ctx;
}

export default LegendBehaviorHandler;
