import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';

/** Where one kind of bar differs from the plain one. */
export interface BarKind {
  /** The configuration as this kind reads it. */
  adapt?(config: ShapeConfig): ShapeConfig;
  /** A border needs this much of a bar's thickness, so that some of the fill still shows. */
  borderedThickness?: number;
  /** Called with each shape that is drawn or updated. */
  describe?(shape: SVGElement, config: ShapeConfig): void;
}

const OUTLINE_WIDTH = 3;

/** A renderer of rectangles, and of outlines for the bars that have no fill and bring a path. */
function createBarRenderer({
  adapt = (config) => config,
  borderedThickness = 3,
  describe,
}: BarKind): DataPointRenderer {
  const rectangle = (config: ShapeConfig) => rectangleOf(adapt(config), borderedThickness);

  const renderer = (config: ShapeConfig): SVGElement => {
    const { node } = isOutline(config)
      ? Selection.create('path', outlineOf(config))
      : Selection.create('rect', rectangle(config));

    DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
    describe?.(node, config);
    return node;
  };

  const update = (shape: SVGElement, config: ShapeConfig): boolean => {
    if (shape.localName !== (isOutline(config) ? 'path' : 'rect')) {
      return false;
    }
    new Selection(shape).attrs(isOutline(config) ? outlineOf(config) : rectangle(config));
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

function rectangleOf(
  { graphic, effectManager, horizontal, twoDirection }: ShapeConfig,
  borderedThickness: number,
): Values {
  const [width, height] = [visible(graphic.width), visible(graphic.height)];
  const thickness = twoDirection ? Math.min(width, height) : horizontal ? height : width;
  const hasBorder =
    graphic.stroke &&
    thickness >= borderedThickness &&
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
