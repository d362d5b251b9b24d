import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import Paint, { type ColorSetting } from '../Paint.ts';
import type { Coat } from './States.ts';

const { actualValues, additionalValues, forecastValues } = Constants.CSS.CLASS.BULLET;
const BARS = [actualValues, additionalValues, forecastValues];
/** The length in pixels that the focus gives to a bar of no value. */
const ZERO_LENGTH = 4;

/** Paints the bars of a bullet, each from its own colour. Its target and its gap only fade with it. */
function paintBullet(service: InteractionService, node: Element, coat: Coat): void {
  const data = DataGraphics.getData<NodeData>(node) ?? {};
  const opacity = coat.look.opacity ?? undefined;

  Paint.set(node, { 'fill-opacity': opacity, 'stroke-opacity': opacity });
  for (const name of BARS) {
    const bar = node.querySelector(`.${name}`);
    const own = data[name];
    if (bar && typeof own === 'string') {
      restoreShape(bar);
      paintBar(service, bar, own, name === actualValues ? data : {}, coat);
    }
  }
  if (coat.byKeyboard) {
    reshapeZeroBar(service, node);
  }
}

export default paintBullet;

/** The focus is a dotted border. The stroke of a bar that is only an outline is its colour. */
function paintBar(
  service: InteractionService,
  bar: Element,
  base: string,
  { pattern, isNegative }: NodeData,
  { look: { color, stroke }, strokeWidth, byKeyboard }: Coat,
): void {
  const colorOf = (setting?: ColorSetting) => Paint.getColors(service, null, setting, { base });
  const fillColor = colorOf(color).customizedColor;
  const border = stroke?.visible ? colorOf(stroke.color) : undefined;

  Paint.set(bar, {
    'stroke-dasharray': byKeyboard ? '1, 1' : undefined,
    'shape-rendering': byKeyboard ? 'crispEdges' : undefined,
  });
  if (pattern === 'noFill') {
    Paint.set(bar, { stroke: fillColor });
    return;
  }
  Paint.set(bar, {
    stroke: border?.customizedColor ?? border?.defaultColor,
    'stroke-width': border && Paint.getWidth(stroke?.width, byKeyboard ? 1 : strokeWidth),
    fill:
      fillColor &&
      service.getEffectManager().register({
        fillColor,
        drawingEffect: service.getProperties().get('plotArea.drawingEffect'),
        patternEffect: pattern,
        isNegative,
        direction: service.isHorizontal() ? 'vertical' : 'horizontal',
      }),
  });
}

/** A rectangle of no length is not drawn at all, so it gets a small outline towards the other values. */
function reshapeZeroBar(service: InteractionService, node: Element): void {
  const bars = [...node.querySelectorAll(`rect.${actualValues}, rect.${additionalValues}`)];
  const isHorizontal = service.isHorizontal();
  const length = isHorizontal ? 'width' : 'height';
  if (bars.length === 0 || bars.some((bar) => Number(bar.getAttribute(length)) !== 0)) {
    return;
  }
  const sign = isAllValueNegative(service) ? -1 : 1;
  const scale = isHorizontal ? `${sign},1` : `1,${-sign}`;

  Paint.set(bars[0], {
    [length]: ZERO_LENGTH,
    transform: `${bars[0].getAttribute('transform')}scale(${scale})`,
    fill: 'none',
  });
}

function restoreShape(bar: Element): void {
  Paint.set(bar, { width: undefined, height: undefined, transform: undefined });
}

function isAllValueNegative(service: InteractionService): boolean {
  const domain = BehaviorUtil.mainPlot(service)?.getData()?.actualValues?.scale.getDomain() ?? [];
  return Math.min(...domain) < 0 && Math.max(...domain) <= 0;
}
