import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { Selector } from '../../../../framework/chartmodel/DataSelector.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Paint from '../Paint.ts';
import PointQueries from './PointQueries.ts';

const { LEGENDITEM, MBCLEGENDITEM, SELECTED, HOVER_SHADOW } = Constants.CSS.CLASS;

const RIM_WIDTH = 2;
/** Of the rims of a colour bar whose legend sets none. */
const RIM_COLORS: Record<string, string> = { mouseDownShadow: '#808080', hoverShadow: '#cccccc' };

/** Shows on a legend which of its items are selected as a whole, and which is under the pointer. */
const LegendFeedback = {
  /** `isMBC` asks for the bar of a measure's colours in place of the list. */
  updateCorrespondingSelectedLegendItems(service: InteractionService, isMBC = false): void {
    const selected = new Set(service.getStatus('selectedDataPoints'));

    for (const item of itemsOf(service, isMBC)) {
      const ids = selected.size > 0 ? LegendFeedback.getLegendItemTargets(item, service) : [];
      const isSelected = ids.length > 0 && ids.every((id) => selected.has(id));

      item.classList.toggle((isMBC ? MBCLEGENDITEM : LEGENDITEM) + SELECTED, isSelected);
    }
    if (isMBC) {
      LegendFeedback.renderMBCLegendSelectionFeedback(service);
    } else {
      LegendFeedback.renderLegendSelectionFeedback(service);
    }
  },

  renderLegendSelectionFeedback(service: InteractionService): void {
    for (const item of itemsOf(service, false)) {
      const ground = item.querySelector('rect');
      const shadow = shadowOf(item.classList.contains(LEGENDITEM + SELECTED), ground);

      ground?.setAttribute('fill', (shadow && colorOf(shadow, service)) ?? 'transparent');
    }
  },

  renderMBCLegendSelectionFeedback(service: InteractionService): void {
    for (const item of itemsOf(service, true)) {
      const shadow = shadowOf(item.classList.contains(MBCLEGENDITEM + SELECTED), item);
      const stroke = shadow && (colorOf(shadow, service) ?? RIM_COLORS[shadow]);

      Paint.set(item, { stroke, 'stroke-width': shadow && RIM_WIDTH });
    }
  },

  /** The ids of the data points for which an item of either legend stands. */
  getLegendItemTargets(item: Element, service: InteractionService): string[] {
    const { ctx } = DataGraphics.getContext<{ ctx?: Selector }>(item) ?? {};
    if (!item.classList.contains(MBCLEGENDITEM) || !isPlainObject(ctx)) {
      return PointQueries.getDataPointIds(ctx, service);
    }
    const { measureName, ...bounds } = ctx;
    return PointQueries.getDataPointIds(bounds, service);
  },

  /** A point that a rule colours has none while the legend hides the rules. */
  getLegendItemOfDataPoint(node: Element, service: InteractionService): Element | undefined {
    const point = DataPointNodes.getDataPoint(node, service);
    if (!point || (point._isSemantic && service.getSemanticManager().isHideSemanticLegend())) {
      return undefined;
    }
    return service
      .getNodes(service.NodeType.LEGEND_ITEM, false)
      .find((item) => LegendFeedback.getLegendItemTargets(item, service).includes(`${point.id}`));
  },
};

/** None where the legend gives no feedback. */
function itemsOf(service: InteractionService, isMBC: boolean): Element[] {
  const { LEGEND_ITEM, MBC_LEGEND_ITEM } = service.NodeType;
  const isOff =
    service.isTrellis() || service.getProperties().get('legend.selectionFeedback') === false;

  return isOff ? [] : service.getNodes(isMBC ? MBC_LEGEND_ITEM : LEGEND_ITEM, false);
}

/** The name of the legend's setting for the state of an item. */
function shadowOf(isSelected: boolean, shaded: Element | null): string | undefined {
  if (shaded?.classList.contains(HOVER_SHADOW)) {
    return isSelected ? 'hoverSelectedShadow' : 'hoverShadow';
  }
  return isSelected ? 'mouseDownShadow' : undefined;
}

function colorOf(shadow: string, service: InteractionService): string | undefined {
  const color = service.getProperties().get<string | undefined>(`legend.${shadow}.color`);
  return Paint.getColors(service, null, color).customizedColor;
}

export default LegendFeedback;
