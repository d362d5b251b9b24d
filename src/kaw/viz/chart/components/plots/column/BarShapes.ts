import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../../framework/common/util/SVG.ts';
import metrics from '../../../layout/metrics.ts';
import type { Box, Size } from '../../contracts.ts';
import type { WrapperConfig } from '../types.ts';

/** The geometry of single bars and of stacked segments, each within its own box. */

/** Half the width of an outline, which thus stays within the box. */
const INSET = 1.5;
/** Negative segments reach this far back, so that no gap shows at the zero line. */
const OVERLAP = 0.5;

const BarShapes = {
  /** Makes the length positive and long enough to be seen, in place. The bar stays on its base. */
  normalize(box: Box, isHorizontal: boolean): void {
    const length = isHorizontal ? box.width : box.height;
    const shown = length && Math.max(Math.abs(length), metrics.BAR.MIN_LENGTH);

    if (isHorizontal) {
      box.x -= length < 0 ? shown : 0;
      box.width = shown;
    } else {
      // a column's box starts at its value
      box.y += length < 0 ? length : length - shown;
      box.height = shown;
    }
  },

  /** Makes the length of a negative segment positive, in place. */
  normalizeSegment(box: Box, isHorizontal: boolean): void {
    const [key, side] = isHorizontal ? (['x', 'width'] as const) : (['y', 'height'] as const);

    if (box[side] < 0) {
      box[side] = Math.max(-box[side], 1);
      box[key] -= box[side] + OVERLAP;
    }
  },

  /** The transform that turns a shape round along the values. */
  mirror({ width, height }: Size, isHorizontal: boolean): string {
    const length = NumberUtils.round(Math.max(isHorizontal ? width : height, 1));
    return isHorizontal
      ? `translate(${length},0)scale(-1, 1)`
      : `translate(0,${length})scale(1, -1)`;
  },

  /** Three sides; the one on the base stays open. */
  outline({ width, height }: Size, isHorizontal: boolean): string {
    const near = (isHorizontal ? width : height) === 0 ? 0 : INSET;
    const [right, bottom] = [width - near, height - near];

    return isHorizontal
      ? pathOf([0, near], [right, near], [right, bottom], [0, bottom])
      : pathOf([near, height], [near, near], [right, near], [right, height]);
  },

  /** Closed, except where the segment rests on the zero line. */
  segmentOutline(
    { graphic: { width, height }, isClose, isZero }: WrapperConfig,
    isHorizontal: boolean,
    isNegative: boolean,
  ): string {
    const far = (extent: number, isLength: boolean) =>
      isZero && isLength ? 0 : extent > INSET ? extent - INSET : 1;
    const near = isZero ? 0 : INSET;
    const [right, bottom] = [far(width, isHorizontal), far(height, !isHorizontal)];

    if (isClose) {
      return isHorizontal
        ? pathOf([near, near], [right, near], [right, bottom], [near, bottom], [near, 0])
        : pathOf([near, bottom], [near, near], [right, near], [right, bottom], [0, bottom]);
    }
    if (isNegative) {
      return isHorizontal
        ? pathOf([width, near], [near, near], [near, bottom], [width, bottom])
        : pathOf([near, 1], [near, bottom], [right, bottom], [right, 1]);
    }
    return isHorizontal
      ? pathOf([0, near], [right, near], [right, bottom], [0, bottom])
      : pathOf([near, height], [near, near], [right, near], [right, height]);
  },
};

function pathOf(...corners: number[][]): string {
  return SVG.outputPath(corners.map((corner) => corner.map(NumberUtils.round)));
}

export default BarShapes;
