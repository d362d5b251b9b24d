/*
 * Draws the marker of a line's point from the icon in the settings that fit the item. The icon is
 * stretched to a square and centred on the origin of the marker. Without an icon, or with one that
 * has no extent, the result is undefined.
 */
import type { ParameterEntry } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';
import Icon from './Icon.ts';
import SVG from './SVG.ts';

interface MarkerItem extends Item {
  graphic: { fill?: string | null };
  horizontal?: boolean;
  bandLength?: number;
  plotSize?: readonly [width: number, height: number];
}

/** Marks the points of lines with icons. */
const LineMarkerRendererGenerator = {
  name: 'lineMarkerRenderer',

  fn:
    (entries: readonly ParameterEntry[]) =>
    (item: MarkerItem): SVGElement | undefined => {
      const paras = getPropertiesByCtx(item, entries);
      if (!paras?.iconSVG) {
        return undefined;
      }
      const marker = SVG.create('g');
      if (paras.iconSize === 0) {
        return marker; // without one the engine would draw its own
      }
      // With an iconSize of 20, a band of 12 and a plot 300 high, the size is 12.
      const size = Math.min(
        paras.iconSize ?? DEFAULT_SIZE,
        item.bandLength ?? Number.POSITIVE_INFINITY,
        item.plotSize?.[item.horizontal ? 0 : 1] ?? Number.POSITIVE_INFINITY,
      );
      const icon = new Icon(paras.iconSVG);
      // This is read before the icon is destroyed, as it is false from then on.
      const isVisible = icon.isVisible();

      if (isVisible) {
        const [x, y] = [size / icon.getWidth(), size / icon.getHeight()];
        icon.render(marker, [x, y], paras.iconColor || item.graphic.fill);
        // For a box at x 10 that is 20 wide and a size of 8, the scale is 0.4 and left is -8, so
        // the icon reaches from -4 to 4.
        const [left, top] = [-icon.getX() * x - size / 2, -icon.getY() * y - size / 2];
        marker.setAttribute('transform', `translate(${left},${top})`);
      }
      icon.destroy();
      return isVisible ? marker : undefined;
    },
};

/** What the property editor begins with. */
const DEFAULT_SIZE = 8;

export default LineMarkerRendererGenerator;
