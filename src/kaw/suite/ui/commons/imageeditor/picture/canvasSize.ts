/** How large a canvas may be. iPhones and iPads give less memory to each than all others. */
import Device from '../../../../../ui/Device.ts';

export interface Size {
  width: number;
  height: number;
}

const LIMITS = {
  WIDTH_MIN: 1,
  WIDTH_MAX: 10_000,
  HEIGHT_MIN: 1,
  HEIGHT_MAX: 10_000,
  /** The smallest side of the crop rectangle on the screen. */
  CROP_AREA_MIN: 24,
  /** Pixels of the whole canvas. */
  MAX_CANVAS_SIZE: 64_000_000,
  MAX_SAFARI_MOBILE_CANVAS_SIZE: 16_777_216,
};

const canvasSize = {
  LIMITS,

  /** The size itself, or one of the same proportions that has no more pixels than allowed. */
  limit({ width, height }: Size): Size {
    const { MAX_CANVAS_SIZE, MAX_SAFARI_MOBILE_CANVAS_SIZE } = LIMITS;
    const { os, support } = Device;
    // iPads call themselves desktops, but no other Macintosh has a touch screen
    const isMobileSafari = os.ios || (os.macintosh && support.touch);
    const most = isMobileSafari ? MAX_SAFARI_MOBILE_CANVAS_SIZE : MAX_CANVAS_SIZE;
    if (width * height <= most) {
      return { width, height };
    }
    const limitedWidth = Math.trunc(width * Math.sqrt(most / (width * height)));
    return { width: limitedWidth, height: Math.trunc((height * limitedWidth) / width) };
  },
};
export default canvasSize;
