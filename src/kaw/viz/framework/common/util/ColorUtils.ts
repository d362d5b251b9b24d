/** What components ask about colours: conversions, mixing, contrast, and what may be painted. */

import { Color } from '../../../../base/color/Color.ts';
import ColorSpaces, { type Rgb } from '../../../../base/color/ColorSpaces.ts';
import type { EffectManager } from '../effect/EffectManager.ts';

/** A colour, a colour function such as "darken(20%)", or a function of the base colour. */
export type ColorSetting = string | ((base: string) => string);

const localReference = /^url\(#[^\s()\\]+\)$/;
/** A backslash can spell "url" without its letters. */
const anyReference = /url\(|\\/i;
/** Below this relative luminance white reads better than black; the eye favours it on middle tones. */
const middleLuminance = 0.25;

const ColorUtils = {
  ...ColorSpaces,

  /** Whether the paint names a gradient or a pattern of the same picture. */
  isLocalReference(paint: string): boolean {
    return localReference.test(paint);
  },

  /**
   * For paints that are written without the effect manager: one that would make the viewer of the
   * picture fetch an address becomes black.
   */
  safePaint<T extends string | null | undefined>(paint: T): T | string {
    return paint && anyReference.test(paint) && !localReference.test(paint) ? '#000000' : paint;
  },

  /** What a fill of that colour and opacity shows over the background; none counts as white. */
  getMixedColor(color: string, background?: string | null, opacity = 1): string {
    const back = over(Color.parse(isClear(background) ? 'white' : background), [255, 255, 255]);
    const mixed = isClear(color) ? back : over(Color.parse(color), back, opacity);
    return ColorSpaces.rgbToString(mixed);
  },

  /** Black or white, whichever reads better on the colour. */
  getDataLabelColor(background: string | null | undefined): string {
    const isDark = !isClear(background) && luminance(Color.parse(background)) < middleLuminance;
    return isDark ? '#ffffff' : '#000000';
  },

  getColorFromEffectManager(setting: ColorSetting, effects: EffectManager, base: string): string {
    if (typeof setting === 'function') {
      return setting(base);
    }
    return (effects.isColorProp(setting) && effects.parseColorProperty(setting, base)) || setting;
  },
};

function isClear(color: string | null | undefined): boolean {
  return !color || /^(transparent|none)$/i.test(color);
}

function over(color: Color, back: Rgb, opacity = 1): Rgb {
  const share = color.a * opacity;
  const mix = (front: number, behind: number) => front * share + behind * (1 - share);
  return [mix(color.r, back[0]), mix(color.g, back[1]), mix(color.b, back[2])];
}

function luminance(color: Color): number {
  const [r, g, b] = color.channels().map((channel) => {
    const part = channel / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

export default ColorUtils;
