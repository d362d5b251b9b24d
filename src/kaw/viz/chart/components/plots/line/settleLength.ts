import UADetector from '../../../../framework/common/util/UADetector.ts';
import metrics from '../../../layout/metrics.ts';
import ZoomUtil from '../../util/ZoomUtil.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import directionsOf from '../directionsOf.ts';

const FONT_SIZE = 'categoryAxis.label.style.fontSize';

/**
 * Settles how long a plot of lines is along its categories, and where it is scrolled to at first. A
 * chart that nobody can scroll keeps its size.
 */
function settleLength(plot: BaseColumnPlot): void {
  const { key, side } = directionsOf(plot.isHorizontal()).category;
  const visible = plot._size[side];
  const count = plot._getCategoryCount();

  plot.setRealSize({ [side]: visible });
  plot._offset = { x: 0, y: 0 };
  if (plot._properties.origin.get('interaction.noninteractiveMode') || count === 0) {
    return;
  }

  const range = plot._window.getCategoryRange();
  const isIncomplete = ZoomUtil.isRangeIncomplete(range);
  if (!range || isIncomplete) {
    const keepsWidth =
      isIncomplete || plot._isInTrellis || plot._properties.get('isFixedDataPointSize');
    plot.setRealSize({
      [side]: Math.max(visible, keepsWidth ? count * minCategoryWidth(plot) : 0),
    });
  }
  if (!range || (isIncomplete && plot._window.shiftOffsetForIncompleteRange(range, count))) {
    return;
  }

  const [first, last] = [range[0] ?? 0, range[1] ?? count - 1];
  const length = (visible * count) / (last - first + 1);
  plot.setRealSize({ [side]: length });
  plot._offset[key] = 0 - (first * length) / count;
}

/** On a desktop it grows with the font of the labels. */
function minCategoryWidth(plot: BaseColumnPlot): number {
  const chart = plot._properties.origin;
  const { mobile, desktop } =
    metrics.LINE.MIN_CATEGORY_WIDTHS[plot._isInTrellis ? 'trellis' : 'normal'];
  const growth =
    Number.parseInt(chart.get(FONT_SIZE), 10) / Number.parseInt(chart.getDefault(FONT_SIZE), 10);

  return UADetector.isMobile() ? mobile : desktop * (growth || 1);
}

export default settleLength;
