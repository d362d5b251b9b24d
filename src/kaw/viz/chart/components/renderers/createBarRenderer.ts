import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';

/** Where one kind of bar differs from the plain one. */
export interface BarKind {
  /** The configuration as this kind reads it. */
  adapt?(config: ShapeConfig): ShapeConfig;
  /** Called with each shape that is drawn or updated. */
  describe?(shape: SVGElement, config: ShapeConfig): void;
}

const OUTLINE_WIDTH = 3;
/** A border needs this much of a bar's thickness, so that some of the fill still shows. */
const BORDERED_THICKNESS = 3;

/** A renderer of rectangles, and of outlines for the bars that have no fill and bring a path. */
function createBarRenderer({ adapt = (config) => config, describe }: BarKind): DataPointRenderer {
  const renderer = (config: ShapeConfig): SVGElement => {
    const { node } = isOutline(config)
      ? Selection.create('path', outlineOf(config))
      : Selection.create('rect', rectangleOf(adapt(config)));

    DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
    describe?.(node, config);
    return node;
  };

  const update = (shape: SVGElement, config: ShapeConfig): boolean => {
    if (shape.localName !== (isOutline(config) ? 'path' : 'rect')) {
      return false;
    }
    new Selection(shape).attrs(isOutline(config) ? outlineOf(config) : rectangleOf(adapt(config)));
    describe?.(shape, config);
    return true;
  };

  return Object.assign(renderer, { update, expose: { renderer, update } });
}

function isOutline({ graphic, path }: ShapeConfig): boolean {
  return graphic.pattern === 'noFill' && Boolean(path);
}

function outlineOf({ graphic, path }: ShapeConfig): Values {
  const { pathStrokeWidth, bgColor, fill } = graphic;
  return {
    d: path,
    'stroke-width': typeof pathStrokeWidth === 'number' ? pathStrokeWidth : OUTLINE_WIDTH,
    fill: ColorUtils.safePaint(bgColor) ?? 'none',
    stroke: ColorUtils.safePaint(fill),
  };
}

function rectangleOf({ graphic, effectManager, horizontal, twoDirection }: ShapeConfig): Values {
  const [width, height] = [visible(graphic.width), visible(graphic.height)];
  const thickness = twoDirection ? Math.min(width, height) : horizontal ? height : width;
  const hasBorder =
    graphic.stroke &&
    thickness >= BORDERED_THICKNESS &&
    Number.parseFloat(String(graphic.strokeWidth)) >= 1;

  return {
    width,
    height,
    fill:
      effectManager?.register({
        drawingEffect: graphic.drawingEffect,
        fillColor: graphic.fill,
        patternEffect: graphic.pattern,
        isNegative: graphic.isNegative,
        direction: horizontal ? 'vertical' : 'horizontal',
      }) ?? ColorUtils.safePaint(graphic.fill),
    'shape-rendering': graphic.shapeRendering,
    stroke: hasBorder ? ColorUtils.safePaint(graphic.stroke) : null,
    'stroke-width': hasBorder ? graphic.strokeWidth : null,
  };
}

/** What has any extent gets at least a pixel. */
function visible(extent: number): number {
  return extent === 0 ? 0 : Math.max(NumberUtils.round(extent), 1);
}

export default createBarRenderer;
