import type { Box, Size } from '../../../ui/dom/Geometry.ts';
import SharedUtils, { type EllipsisOptions } from '../../chart/components/util/TextUtils.ts';
import type { FontValue } from '../../chart/components/util/text/FontCss.ts';
import type { TextValue } from '../../chart/components/util/text/TextOperations.ts';

/**
 * Measures and shortens the texts of classic charts, as those of the others are. A style is a CSS text,
 * which may have the font in one declaration, or the element whose style counts.
 */
const TextUtils = {
  /** The text's box; `y` is its top, seen from the baseline. */
  measure(text: TextValue, style?: string | Element | null): Box {
    return SharedUtils.measure(text, typeof style === 'string' ? withFontParts(style) : style);
  },

  fastMeasure(text: TextValue, size: FontValue, weight: FontValue, family: FontValue): Box {
    return SharedUtils.fastMeasure(text, size, weight, family);
  },

  superFastMeasure(
    text: TextValue,
    size: FontValue,
    weight: FontValue,
    family: FontValue,
  ): Readonly<Size> {
    return SharedUtils.superFastMeasure(text, size, weight, family);
  },

  /**
   * The text, or as much of it as fits with "..." behind it, or nothing. The target shows that, with the
   * whole text as its title where it is cut; without a style it also gives the font.
   */
  ellipsis(
    text: TextValue,
    target: Element | null | undefined,
    width: number,
    style?: string | null,
    options?: EllipsisOptions,
  ): string {
    return SharedUtils.ellipsis(text, target, width, style && withFontParts(style), options);
  },

  /** Fits a text into a circle, its middle line being that far from the centre. */
  ellipsisInCircle(text: TextValue, target: Element, radius: number, offset: number): void {
    SharedUtils.ellipsisInCircle(text, target, radius, offset);
  },

  /** Gives back what measuring has put into the document; the next text brings it back. */
  destroy(): void {
    SharedUtils.destroy();
  },
};

/** "font: bold 12px Arial" in declarations of its parts. */
function withFontParts(css: string): string {
  return css.replace(
    /(^|;)\s*font\s*:\s*(?:([^;]*?)\s+)?([\d.]+[a-z%]+)(?:\/\S+)?\s+([^;]+)/i,
    '$1font-weight:$2;font-size:$3;font-family:$4',
  );
}

export default TextUtils;
