import Geometry from '../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import type { NodeData } from '../../components/plots/types.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import chartIds from './family/chartIds.ts';
import Rows from './family/Rows.ts';
import States, { type Coat } from './family/States.ts';
import Paint, { type Look } from './Paint.ts';

interface MarkerData extends NodeData {
  shape?: string;
  width?: number;
}

const MEASURED = ['circle', 'rect', 'ellipse', 'line', 'polyline', 'polygon', 'path'];

/** The table of scatter and bubble charts, each of whose points is one marker. */
const DataPointBehaviorConfigForScatter: BehaviorDefinition[] = [
  ...Rows.ofStates('scatter', States.paintedBy(paintPoint)),
  BehaviorUtil.getDeselectEvent('click_on_non_selection_scatter', chartIds.overTime('scatter')),
];

export default DataPointBehaviorConfigForScatter;

/** The border of a marker that has the focus is left to the keyboard's mark. */
function paintPoint(service: InteractionService, node: Element, coat: Coat): void {
  const marker = node.querySelector('path') ?? node.querySelector('circle');
  const opacity = coat.look.opacity ?? undefined;

  Paint.set(node, { 'fill-opacity': opacity });
  if (!marker) {
    return;
  }
  Paint.set(marker, {
    fill: fillOf(service, node, coat.look),
    'fill-opacity': isHollow(node) ? undefined : opacity,
    'stroke-opacity': opacity,
  });
  if (!coat.byKeyboard) {
    paintStroke(service, node, marker, coat);
  }
}

/** The ring of a hollow marker is all that there is of it, and so takes the look's colour. */
function paintStroke(
  service: InteractionService,
  node: Element,
  marker: Element,
  coat: Coat,
): void {
  const { color, stroke } = coat.look;
  const isRing = isHollow(node) && coat.state !== 'normal';
  const colors =
    isRing || stroke?.visible
      ? Paint.getColors(service, node, isRing ? color : stroke?.color)
      : undefined;

  Paint.set(marker, {
    stroke: colors?.customizedColor ?? colors?.defaultColor,
    'stroke-width': colors && Paint.getWidth(stroke?.width, coat.strokeWidth, scaleRatioOf(node)),
  });
}

/** Nothing where the marker keeps the fill that it was drawn with. */
function fillOf(service: InteractionService, node: Element, { color }: Look): string | undefined {
  const properties = service.getProperties();
  if (!color || isHollow(node) || properties.get('plotArea.markerRenderer')) {
    return undefined;
  }
  const fillColor = Paint.getColors(service, node, color).customizedColor;
  const { shape, width = 0, pattern } = DataGraphics.getData<MarkerData>(node) ?? {};

  return (
    fillColor &&
    service.getEffectManager().register({
      fillColor,
      drawingEffect: properties.get('plotArea.drawingEffect'),
      direction: 'vertical',
      graphType: shape,
      radius: width / 2,
      patternEffect: pattern,
    })
  );
}

function isHollow(node: Element): boolean {
  return DataGraphics.getData<MarkerData>(node)?.pattern === 'noFill';
}

/** What makes up for the scale with which a custom renderer draws its marker. */
function scaleRatioOf(node: Element): number {
  const isScaled = [node, node.firstElementChild].some((element) =>
    element?.getAttribute('transform')?.includes('scale'),
  );
  const shape =
    isScaled && MEASURED.map((name) => node.querySelector<SVGGraphicsElement>(name)).find(Boolean);
  const [own, shown] = shape ? [Geometry.svgBoxOf(shape).width, Geometry.boxOf(shape).width] : [];

  return own && shown ? own / shown : 1;
}
