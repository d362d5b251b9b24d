/*
 * Blends the stroke and fill of a shown shape between an old and a new one, then their opacities.
 * The fill is mixed before its opacity, since an empty result sets that opacity to 0. Colours are
 * mixed channel by channel and written as rgb() texts.
 */
import ColorUtil, { type Rgb } from '../utils/ColorUtil.ts';
import numbers from '../utils/numbers.ts';
import type { ShapeMorpher } from './ShapeMorpher.ts';

/** Fill and stroke, and how far they let through what lies behind. */
const ColorMorpher = {
  svg(from, to, display, percentage) {
    if (!to || !display) {
      return;
    }
    const mix = (name: string) => {
      const [old, next] = [from, to].map((shape) => shape?.getAttribute(name) ?? '');
      if (old === next) {
        return next;
      }
      const color = ColorMorpher.getPercentage(old, next, percentage);
      display.setAttribute(name, color);
      return color;
    };
    const fade = (name: string, isPainted = true) => {
      // An absent shape counts as 0, a missing attribute as 1: a new shape on its way to 0.8 has
      // 0.4 at 50 percent.
      const [old, next] = [from, to].map((shape) => (shape ? numbers.of(shape, name, 1) : 0));
      if (!from && to.getAttribute(name) === '') {
        display.setAttribute(name, '');
      } else if (!isPainted) {
        display.setAttribute(name, '0');
      } else if (old !== next || !from) {
        display.setAttribute(name, String(numbers.between(old, next, percentage)));
      }
    };

    mix('stroke');
    fade('fill-opacity', mix('fill') !== '');
    fade('stroke-opacity');
  },

  /** The empty text where the way does not lead to a colour. */
  getPercentage(old: string, next: string, percentage: number): string {
    const [start, end] = [ColorUtil.parse(old), ColorUtil.parse(next)];
    const share = Math.min(Math.max(percentage, 0), 100);
    // Without a start colour the end colour holds at once. From #000000 to #ff0000 at 50 percent,
    // red is 127.5 and rounds to 128: rgb(128,0,0).
    const channels = end?.map((channel, index) =>
      Math.round(numbers.between(start?.[index] ?? channel, channel, share)),
    );
    return channels ? ColorUtil.numberToRGB(ColorUtil.RGBToNumber(...(channels as Rgb))) : '';
  },
} satisfies ShapeMorpher & Record<string, unknown>;

export default ColorMorpher;
