/** How large the crop area may be, and where it may lie. */
import type { Size } from '../picture/canvasSize.ts';
import type { Region } from '../picture/Picture.ts';

export interface CropBounds {
  least: Size;
  most: Size;
}

const cropLimits = {
  /**
   * `least` is the smallest area that the user can handle. With a ratio both ends keep it, as far as the
   * picture reaches.
   */
  boundsOf(picture: Size, least: Size, ratio?: number): CropBounds {
    const lower = {
      width: Math.min(least.width, picture.width),
      height: Math.min(least.height, picture.height),
    };
    if (!ratio) {
      return { least: lower, most: picture };
    }
    const most = {
      width: Math.min(picture.width, Math.round(picture.height * ratio)),
      height: Math.min(picture.height, Math.round(picture.width / ratio)),
    };
    return {
      most,
      least: {
        width: Math.min(most.width, Math.max(lower.width, Math.round(lower.height * ratio))),
        height: Math.min(most.height, Math.max(lower.height, Math.round(lower.width / ratio))),
      },
    };
  },

  /** The area in its bounds, moved into the picture. */
  fit({ x, y, width, height }: Region, picture: Size, { least, most }: CropBounds): Region {
    const fitting = {
      width: Math.min(Math.max(width, least.width), most.width),
      height: Math.min(Math.max(height, least.height), most.height),
    };
    return {
      x: Math.min(Math.max(x, 0), picture.width - fitting.width),
      y: Math.min(Math.max(y, 0), picture.height - fitting.height),
      ...fitting,
    };
  },
};
export default cropLimits;
