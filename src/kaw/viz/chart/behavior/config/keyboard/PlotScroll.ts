import Geometry from '../../../../../ui/dom/Geometry.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Direction } from '../../../components/accessibility/types.ts';
import XYContainer from '../../../components/container/XYContainer.ts';
import type { Box, Point } from '../../../components/contracts.ts';
import type { Plot } from '../../../components/plotareas/Plot.ts';

type Axis = 'x' | 'y';

export interface FocusMove {
  /** Of the key; none for the tab key. */
  direction?: Direction;
  /** Of the categories; none for markers, which lie anywhere. */
  along?: Axis;
  /** The end of the element that shows its value is brought into sight too. */
  needAdjust?: boolean;
  isNegative?: boolean;
}

/** What is seen of the plot in one direction. */
interface Window {
  start: number;
  length: number;
}

const SIDES = { x: 'width', y: 'height' } as const;
const FORWARDS = { x: 'right', y: 'down' } as const;
/** Where in the window a value's end is put, and how near its edge counts as out of sight. */
const PLACEMENT = 0.8;
const MARGIN = 0.1;

/** Scrolls the plot to the keyboard's focus. Boxes are in the coordinates of the whole plot. */
const PlotScroll = {
  isScrollable(service: InteractionService): boolean {
    const plot = containerOf(service)?.getPlot();
    return Boolean(plot && (overflows(plot, 'x') || overflows(plot, 'y')));
  },

  boxInPlot(service: InteractionService, element: Element): Box {
    const { x, y, width, height } = Geometry.boxOf(element);
    const bound = service.getBBox(service.BoxType.PLOT_BOUND_NODE) ?? { x, y };
    const offset = containerOf(service)?.getOffset() ?? { x: 0, y: 0 };
    const ratio = service.getTransformScaleRatio();

    return {
      x: (x - bound.x) / ratio.x - offset.x,
      y: (y - bound.y) / ratio.y - offset.y,
      width: width / ratio.x,
      height: height / ratio.y,
    };
  },

  toFocus(service: InteractionService, box: Box, move: FocusMove): void {
    const plot = containerOf(service)?.getPlot();

    if (plot) {
      PlotScroll.to(service, requestFor(plot, box, move));
    }
  },

  /** By a share of the visible width. Answers whether there was room for any of that. */
  byPages(service: InteractionService, pages: number): boolean {
    const plot = containerOf(service)?.getPlot();
    return !!plot && PlotScroll.to(service, { x: plot.getOffset().x - pages * plot.width() });
  },

  /** Answers whether the plot has moved. Its place then outlasts the next drawing. */
  to(service: InteractionService, request: Partial<Point>): boolean {
    const container = containerOf(service);
    const plot = container?.getPlot();
    const moves = (axis: Axis) => {
      const [wanted, side] = [request[axis], SIDES[axis]];
      const furthest = plot!.getSize()[side] - plot!.getRealSize()[side];
      return (
        wanted !== undefined && Math.min(0, Math.max(furthest, wanted)) !== plot!.getOffset()[axis]
      );
    };

    if (!container || !plot || !(moves('x') || moves('y'))) {
      return false;
    }
    container.scroll(request);
    service.fireEvent('saveZoom', { scroll: true });
    return true;
  },
};

function containerOf(service: InteractionService): XYContainer | undefined {
  const main = service.getModule('main');
  return main instanceof XYContainer ? main : undefined;
}

function overflows(plot: Plot, axis: Axis): boolean {
  return plot.getRealSize()[SIDES[axis]] > plot.getSize()[SIDES[axis]];
}

function requestFor(plot: Plot, box: Box, move: FocusMove): Partial<Point> {
  const { direction, needAdjust, isNegative = false } = move;
  const along = move.along ?? (direction === 'left' || direction === 'right' ? 'x' : 'y');
  const across = along === 'x' ? 'y' : 'x';
  const windowOf = (axis: Axis): Window => ({
    start: -plot.getOffset()[axis],
    length: plot.getSize()[SIDES[axis]],
  });
  const isInSight = (axis: Axis) => {
    const { start, length } = windowOf(axis);
    return box[axis] >= start && box[axis] + box[SIDES[axis]] <= start + length;
  };
  const request: Partial<Point> = {};

  if (!isInSight(along) || (!move.along && !isInSight(across))) {
    const isAtEnd = direction === FORWARDS[along];
    request[along] = (isAtEnd ? windowOf(along).length - box[SIDES[along]] : 0) - box[along];
  }
  if (needAdjust && overflows(plot, across) && (move.along || along in request)) {
    const extent = box.width && box.height && box[SIDES[across]];
    // values grow upwards and to the right
    const endsFar = isNegative === (across === 'y');
    request[across] = offsetForValueEnd(windowOf(across), box[across], extent, endsFar);
  }
  return request;
}

/** Nothing where that end is well in sight. A short element is shown whole. */
function offsetForValueEnd(window: Window, start: number, extent: number, endsFar: boolean) {
  const { length } = window;
  const farPlaced = PLACEMENT * length - (start + extent);
  const nearPlaced = (1 - PLACEMENT) * length - start;
  const [endPlaced, basePlaced] = endsFar ? [farPlaced, nearPlaced] : [nearPlaced, farPlaced];
  // how much of the window lies between the end and the edge from which the element comes
  const reach = endsFar ? start + extent - window.start : window.start + length - start;

  if (reach > length) {
    return endPlaced;
  }
  if (reach < MARGIN * length) {
    return extent >= (1 - MARGIN) * length ? endPlaced : basePlaced;
  }
  return undefined;
}

export default PlotScroll;
