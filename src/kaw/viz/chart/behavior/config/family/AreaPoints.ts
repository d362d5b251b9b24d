import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import AreaPlot from '../../../components/plots/AreaPlot.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import Paint, { type Look } from '../Paint.ts';
import AreaOverlay from './AreaOverlay.ts';
import type { Coat } from './States.ts';

const { AREA, AREA_PATH } = Constants.CSS.CLASS;

/** At the end of an area a tooltip opens inwards, as a label does: in a vertical chart, and in a horizontal one. */
const TOOLTIP_SIDES = {
  right: ['right', 'bottom'],
  left: ['left', 'top'],
  middle: ['top', 'right'],
};

/** Finds and paints the points of areas, which mostly are unseen until they are hovered or selected. */
const AreaPoints = {
  /** The marker, and the line from it to the base of its band. */
  paint(service: InteractionService, node: Element, { state, look, strokeWidth }: Coat): void {
    const { opacity, seriesIndex, itemIndex } = AreaOverlay.dataOf(node);
    const standsOut = state === 'selected' || state === 'hover';
    const shown: Look = standsOut || opacity !== 0 ? look : {};
    const plot = BehaviorUtil.mainPlot(service);

    Paint.set(node, { opacity: standsOut ? null : undefined });
    Paint.drawStroke(service, node, 'path', shown.stroke, strokeWidth);
    Paint.drawFill(service, node, 'path', shown);
    if (!(plot instanceof AreaPlot)) {
      return;
    }
    const line =
      plot.getAreaRefLine(seriesIndex, itemIndex) ??
      (standsOut ? plot.drawAreaRefLine(seriesIndex, itemIndex) : null);

    if (line) {
      const stroke = shown.stroke?.visible ? shown.stroke : undefined;
      Paint.set(line, {
        stroke: Paint.getColors(service, node, stroke?.color ?? shown.color).customizedColor,
        'stroke-width': stroke && Paint.getWidth(stroke.width, strokeWidth),
        'stroke-opacity': shown.opacity ?? undefined,
      });
    }
  },

  /** An area has an opacity of its own, and so does not fade with its group. */
  paintAreas(service: InteractionService, { color, opacity }: Look): void {
    for (const { node: area } of service._rootNode.selectAll(`.${AREA}`)) {
      const fill = Paint.getColors(service, area, color).customizedColor;

      Paint.set(area, { opacity: opacity ?? undefined });
      for (const path of area.querySelectorAll(`.${AREA_PATH}`)) {
        Paint.set(path, { fill });
      }
    }
  },

  /** The pointer on an area, or on its overlay, is on the point whose category is nearest. */
  handOnToPoint(event: LogicalEvent<'hover' | 'click'>, service: InteractionService): void {
    const { dataPoints = [] } =
      DataGraphics.getData<{ dataPoints: Element[] }>(event.data.currentTarget) ?? {};
    const { left, top } = BehaviorUtil.getPlotPoint(event.data, service);
    const distanceOf = (node: Element) => {
      const { x, y } = AreaOverlay.dataOf(node).position;
      return Math.abs(service.isHorizontal() ? y - top : x - left);
    };
    if (dataPoints.length === 0) {
      service.fireEvent(event, true);
      return;
    }
    const target = dataPoints.reduce((nearest, node) =>
      distanceOf(node) < distanceOf(nearest) ? node : nearest,
    );
    const { labelPosition = 'middle' } = AreaOverlay.dataOf(target);
    const direction = TOOLTIP_SIDES[labelPosition][service.isHorizontal() ? 1 : 0];
    const point = { ...event.data.point, direction };

    service.fireEvent({ ...event, data: { ...event.data, target, point } }, true);
  },
};

export default AreaPoints;
