import Geometry from '../../../../../ui/dom/Geometry.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Point } from '../../../components/contracts.ts';

/** Their marks have no end that stands for the value. */
const CENTRED = /pie|donut|bubble|scatter|heatmap|treemap/;

/** Where a pointer would be on the focused element, in the window: of a data point, on what is in sight. */
function pointOfFocus(service: InteractionService, element: Element, isDataPoint: boolean): Point {
  const box = Geometry.boxOf(element);
  const bound = (isDataPoint && service.getBBox(service.BoxType.PLOT_BOUND_NODE)) || box;
  const left = Math.max(box.x, bound.x);
  const top = Math.max(box.y, bound.y);
  const right = Math.min(box.x + box.width, bound.x + bound.width);
  const bottom = Math.min(box.y + box.height, bound.y + bound.height);
  const isAtTop = isDataPoint && !CENTRED.test(service._getRenderType());

  return { x: (left + right) / 2, y: isAtTop ? top : (top + bottom) / 2 };
}

export default pointOfFocus;
