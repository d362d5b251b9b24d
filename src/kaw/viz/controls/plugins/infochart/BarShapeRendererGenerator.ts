/*
 * Makes a renderer from property entries: it looks up what applies to the context of a bar and
 * draws one SVG element, or answers undefined if neither a shape nor a fill is set. Shapes of type
 * 'svg' are drawn from their own markup; named shapes, and pictures without a size, become a path.
 */
import type { ParameterEntry } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import barShapes from './barShapes.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';
import Icon from './Icon.ts';
import SVG from './SVG.ts';

interface BarItem extends Item {
  graphic: { width: number; height: number; fill?: string | null };
}

/** Gives bars colours and shapes of their own. Each is as wide and as high as the bar. */
const BarShapeRendererGenerator = {
  name: 'barShapeRenderer',

  fn:
    (entries: readonly ParameterEntry[]) =>
    ({ ctx, graphic }: BarItem): SVGElement | undefined => {
      const { dataPointShape: shape, dataPointShapeFill } =
        getPropertiesByCtx({ ctx }, entries) ?? {};
      if (!shape && !dataPointShapeFill) {
        return undefined;
      }
      const fill = dataPointShapeFill ?? graphic.fill;
      return (
        (shape?.type === 'svg' && pictureOf(shape.value, graphic, fill)) ||
        shapeOf(barShapes.get(shape?.value), graphic, fill)
      );
    },
};

/**
 * The default steps in for undefined, so a bar with only a fill becomes a rectangle.
 */
function shapeOf(
  path = barShapes.get('rectangle')!,
  { width, height }: BarItem['graphic'],
  fill: string | null | undefined,
): SVGElement {
  const element = SVG.create('path');
  element.setAttribute('d', path);
  // Paths count as 100 by 100: a bar 50 wide and 200 high gives scale(0.5 2).
  element.setAttribute('transform', `scale(${width / 100} ${height / 100})`);
  element.setAttribute('fill', fill ?? 'none');
  return element;
}

/** Nothing where the picture has no size. */
function pictureOf(
  markup: string,
  { width, height }: BarItem['graphic'],
  fill: string | null | undefined,
): SVGElement | undefined {
  const icon = new Icon(markup);
  const isVisible = icon.isVisible();
  const holder = SVG.create('g');

  if (isVisible) {
    const [x, y] = [width / icon.getWidth(), height / icon.getHeight()];
    icon.render(holder, [x, y], fill);
    // Moves the picture's own origin to 0, in scaled units: an x of 10 at scale 2 gives -20.
    holder.setAttribute('transform', `translate(${-icon.getX() * x},${-icon.getY() * y})`);
  }
  // The icon goes in either case, which is why its visibility was read before.
  icon.destroy();
  return isVisible ? holder : undefined;
}

export default BarShapeRendererGenerator;
