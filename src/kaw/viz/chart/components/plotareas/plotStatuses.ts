/*
 * Links the scroll position of a plot area, which is in pixels, with values on its axis. Reading
 * goes from the current offset to a value, writing from a value through the scale to a scroll. The
 * getters work everything out on each call, so they follow the area's present state.
 */
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';
import type { Box } from '../contracts.ts';
import PlotGeometryKeeper from '../plots/PlotGeometryKeeper.ts';
import type { LabelCell } from '../util/labelLayers/types.ts';
import type XYPlotArea from './XYPlotArea.ts';

/** The value at which the visible part of the plot begins; only the direction of values has one. */
export type ValueOffset = Partial<Record<'x' | 'y', number | null>>;

/** The statuses below "plot" through which behaviours read and drive a plot area's geometry. */
function plotStatuses(area: XYPlotArea) {
  const valueScale = () => {
    const feed = area._renderType.includes('bullet') ? 'actualValues' : area._valueAxisIndex;
    return area._plot.getData()?.[feed]?.scale;
  };

  const offsetInValue: PropertyDefinition<ValueOffset> = {
    serializable: false,
    get() {
      const scales = { [area._isHorizontal() ? 'h' : 'v']: valueScale() };
      return PlotGeometryKeeper.offsetInValue(scales, area.getOffset(), area._plot.getRealSize());
    },
    set(offset) {
      const value = offset?.[area._isHorizontal() ? 'x' : 'y'];
      // Without a numeric value or a scale there is no share, and the plot stays where it is.
      const share = TypeUtils.isNumeric(value) ? valueScale()?.scale(Number(value)) : undefined;
      const { width, height } = area._plot.getRealSize();

      if (share !== undefined) {
        // The share is multiplied by the full zoomed size. At 0.25, a width of 1000 scrolls to x =
        // -250; a height of 400 scrolls to y = -300, because pixels count downwards while values
        // grow upwards.
        area.scroll(area._isHorizontal() ? { x: -share * width } : { y: -(1 - share) * height });
      }
      return offset;
    },
  };

  const sizeInfo: PropertyDefinition<Box | undefined> = {
    serializable: false,
    get() {
      const plot = area.getPlotPosition();
      return plot && { ...plot, x: plot.x + area._origin.x, y: plot.y + area._origin.y };
    },
  };

  const names: PropertyDefinition<LabelCell[]> = {
    serializable: false,
    get: () => area._categoryAxis.getShownCells?.() ?? [],
  };

  return { offsetInValue, sizeInfo, names };
}

export default plotStatuses;
