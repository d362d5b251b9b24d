/*
 * Translates a hit into the record that the render info keeps for it. Where an element is known,
 * the name of the target picks a resolver, which asks the plot, legend, title or axis concerned.
 * Where there is none, the place of the event is compared with the bounds of the data points.
 * Either way the answer is undefined if nothing fits.
 */
import type { DataPointRecord } from '../chartmodel/graphicRecords.ts';
import DataGraphics from '../common/util/DataGraphics.ts';
import type { Point } from '../interaction/events.ts';
import type { TargetRecord } from './BaseCustomInteraction.ts';
import Targets from './constants/CustomInteractionTargets.ts';
import type { RenderInfo } from './VizRenderInfo.ts';

type Resolver = (info: RenderInfo, element: SVGGraphicsElement) => TargetRecord | undefined;

const AXES = ['categoryAxis', 'valueAxis', 'valueAxis2', 'timeAxis'] as const;

/**
 * Items are looked up by their element, whole parts need only the render info. The optional calls
 * give undefined for a chart that lacks the part.
 */
const RESOLVERS = new Map<string, Resolver>([
  [Targets.DATAPOINT, (info, element) => info.plot?.().dataPoints?.(element)],
  [Targets.DATALABEL, (info, element) => info.plot?.().dataLabels?.(element)],
  [Targets.LINES, (info, element) => info.plot?.().dataLines?.(element)],
  [Targets.REFERENCE_LINE, (info, element) => info.plot?.().referenceLines?.(element)],
  [Targets.LEGEND_ITEM, (info, element) => info.legend?.().items(element)],
  [Targets.AXIS_LABEL_ITEM, labelOf],
  [Targets.AXIS_BODY, (info, element) => axisOf(info, element)?.body],
  [Targets.AXIS_TITLE, (info, element) => axisOf(info, element)?.title],
  [Targets.CATEGORY_AXIS, (info) => info.categoryAxis?.()],
  [Targets.VALUE_AXIS, (info) => info.valueAxis?.()],
  [Targets.VALUE_AXIS2, (info) => info.valueAxis2?.()],
  [Targets.TIME_AXIS, (info) => info.timeAxis?.()],
  [Targets.LEGEND, (info) => info.legend?.()],
  [Targets.SIZE_LEGEND, (info) => info.sizeLegend?.()],
  [Targets.PLOT, (info) => info.plot?.()],
  [Targets.CHART_TITLE, (info) => info.title?.()],
  [Targets.CHART_ROOT, (info) => info.chartRoot?.()],
  ['*', (info) => info.chartRoot?.()],
]);

/** Finds the record of what the user has hit. */
const CustomInteractionTargetsUtils = {
  /** The element carries the class of the target. */
  getRenderInfo(target: string | undefined, element: Element | undefined, info: RenderInfo) {
    return element && RESOLVERS.get(target ?? '')?.(info, element as SVGGraphicsElement);
  },

  /** For points without nodes: of those whose markers would cover the place, the nearest. */
  dataPointAt(place: Point | undefined, info: RenderInfo): DataPointRecord | undefined {
    let nearest: DataPointRecord | undefined;
    let least = Infinity;

    // Without a place or a plot the list is empty, so the loop may take the place for granted.
    for (const point of (place && info.plot?.().dataPoints?.().flat()) ?? []) {
      const dx = Math.abs(point.x + point.width / 2 - place!.x);
      const dy = Math.abs(point.y + point.height / 2 - place!.y);
      const distance = Math.hypot(dx, dy);

      // The bounds are a rectangle around the centre: for a marker of 8 by 8, a place 3 across and
      // 4 down from the centre is covered, at distance 5. Of two equally near points the later in
      // the list wins.
      if (point.visible && dx <= point.width / 2 && dy <= point.height / 2 && distance <= least) {
        [nearest, least] = [point, distance];
      }
    }
    return nearest;
  },
};

function axisOf(info: RenderInfo, element: Element) {
  // The search goes from the element upwards. The name found serves twice, in the class of the
  // axis and as the method of the render info.
  const name = AXES.find((axis) => element.closest(`.v-m-${axis}`));
  return name && info[name]?.();
}

function labelOf(info: RenderInfo, element: Element) {
  const axis = axisOf(info, element);
  // The data bound to the element says which label it is: layer 1 and cell 3 lead to
  // `labels()[1][3]`. Without such data, or on an axis that has no labels, there is no record.
  const cell = DataGraphics.getContext<{ layer: number; _cellIndex: number }>(element);

  return cell && axis && 'labels' in axis
    ? axis.labels()?.[cell.layer]?.[cell._cellIndex]
    : undefined;
}

export default CustomInteractionTargetsUtils;
