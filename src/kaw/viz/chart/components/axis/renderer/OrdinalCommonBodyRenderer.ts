import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import metrics from '../../../layout/metrics.ts';
import type { Point, Size } from '../../contracts.ts';
import type { LabelCell, LabelLayer } from '../../util/labelLayers/types.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import type AxisCanvas from './AxisCanvas.ts';
import drawCategoryLabel from './drawCategoryLabel.ts';
import ValueBodyRenderer from './ValueBodyRenderer.ts';

/** How a body is scrolled, and through which window it is seen. */
export interface Frame {
  offset: Point;
  windowSize?: Size;
  positionInWindow?: Point;
}

export interface LabelOptions {
  /** The width before the axis' start, into which leaning labels may reach. */
  additionalWidth: number;
  /** The layers are the outer ones of more, so all take the style of parents. */
  hasHiddenInnerLayers?: boolean;
}

const { AXIS } = metrics;
const CLASS = Constants.CSS.CLASS.AXIS;

/**
 * Draws a category axis: the ticks between the categories, long ones between their groups, the line,
 * and the labels layer by layer. Layers arrive with the outermost first; the last lies at the line.
 * Only what lies in the visible window is drawn.
 */
export class OrdinalCommonBodyRenderer {
  drawLines(group: Selection, canvas: AxisCanvas): Selection {
    return ValueBodyRenderer.drawLines(group, [0, canvas.length], canvas);
  }

  /** Replaces the group's ticks; `positions` has the boundaries of each layer's cells. */
  drawTicks(
    group: Selection,
    layers: readonly LabelLayer[],
    positions: readonly number[][],
    frame: Frame,
    canvas: AxisCanvas,
    force = false,
  ): void {
    const { min, max } = visibleWindow(frame, canvas);
    const { visible, shortTickVisible } = canvas.settings.axisTick ?? {};
    const showsShort = shortTickVisible ?? visible;
    const innermost = positions.at(-1)?.filter((at) => at >= min && at <= max) ?? [];

    if (layers.length <= 1) {
      ValueBodyRenderer.drawTicks(group, showsShort ? innermost : [], canvas, force);
      return;
    }

    const outer = positions
      .slice(0, -1)
      .map((list) => new Set(list))
      .reverse();
    const isDense = innermost[1] - innermost[0] < AXIS.TICK_DISTANCES[1] && !force;
    const stroke = canvas.stroke();

    group.empty();
    for (const at of innermost) {
      const lacking = outer.findIndex((boundaries) => !boundaries.has(at));
      const depth = 1 + (lacking < 0 ? outer.length : lacking);
      const isLong = depth > 1;

      if (isLong ? visible : showsShort && !isDense) {
        group.append('line', {
          class: `${CLASS.PERIMETER} ${isLong ? CLASS.LONGTICK : CLASS.TICK}`,
          ...stroke,
          ...canvas.line(at, 0, at, isLong ? layerOffset(layers, depth) : AXIS.TICK_LENGTH),
        });
      }
    }
  }

  /** Replaces the group's labels. The k-th layer from the line goes into a group "index_<k>". */
  drawLabels(
    group: Selection,
    layers: readonly LabelLayer[],
    frame: Frame,
    canvas: AxisCanvas,
    { additionalWidth, hasHiddenInnerLayers }: LabelOptions,
  ): void {
    const window = visibleWindow(frame, canvas);
    const { style = {}, parentStyle } = canvas.settings.label ?? {};

    group.empty();
    layers.toReversed().forEach((layer, k) => {
      const layerGroup = group.append('g', { class: `index_${k}` });
      const layerStyle =
        k > 0 || hasHiddenInnerLayers ? StyleUtils.buildParentStyle(style, parentStyle) : style;
      const depth = layerOffset(layers, k);
      // a leaning label whose middle is scrolled out would hang under the neighbouring axis
      const reaches = (cell: LabelCell) =>
        (layer.rotated ? cell.middle : cell.cellEnd) >= window.min;

      layer.cells.forEach((cell, index) => {
        if (cell.isVisible && reaches(cell) && cell.cellStart <= window.max) {
          drawCategoryLabel(layerGroup, canvas, {
            layer,
            index,
            depth,
            styles: this._getLabelStyle(cell, layerStyle),
            reach: cell.middle - window.min + additionalWidth,
          });
        }
      });
    });
  }

  /** A subclass answers a changed copy for cells that stand out. */
  _getLabelStyle(_cell: LabelCell, layerStyle: TextStyle): TextStyle {
    return layerStyle;
  }
}

/** The stretch of the axis that is in view, a little widened against rounding. */
function visibleWindow({ offset, windowSize, positionInWindow }: Frame, canvas: AxisCanvas) {
  const [along, length] = canvas.isVertical
    ? (['y', 'height'] as const)
    : (['x', 'width'] as const);
  const min = -offset[along] - (positionInWindow?.[along] ?? 0);
  const max = min + (windowSize ?? canvas.size)[length];

  return { min: NumberUtils.round(min) - 0.0001, max: NumberUtils.round(max) + 0.0001 };
}

/** The thickness of the innermost layers, this many of them. */
function layerOffset(layers: readonly LabelLayer[], count: number): number {
  return layers.slice(layers.length - count).reduce((sum, { layerBand }) => sum + layerBand, 0);
}

export default OrdinalCommonBodyRenderer;
