/**
 * The operations of the text utilities that measure, over a given source of widths. However a text
 * is measured, it has one box: 1.2 font sizes high, 0.95 of them above the baseline.
 */

import Geometry, { type Box, type Size } from '../../../../../ui/dom/Geometry.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../../framework/common/util/SVG.ts';
import StyleUtils, { type TextStyle } from '../StyleUtils.ts';
import boundRuler from './boundRuler.ts';
import drawLines from './drawLines.ts';
import FontCss, { type Font, type FontValue } from './FontCss.ts';
import { HiddenRoot } from './HiddenRoot.ts';
import TextCache from './TextCache.ts';
import type { TextOperations, TextValue } from './TextOperations.ts';
import type { TextRuler } from './TextRuler.ts';
import { type EllipsisOptions, type ShortenedText, TextShortener } from './TextShortener.ts';

/** All but those that only build on the others. */
export type Measuring = Omit<
  TextOperations,
  'wrapText' | 'validateFontStyle' | 'getAbsoluteTextBaselineOffset'
>;

/**
 * With a font size of 20 the box is 24 high and starts at y = -19, which leaves 5 below the
 * baseline.
 */
const lineHeight = 1.2;
const ascent = 0.95;
/**
 * Date.now counts whole milliseconds, too coarse for a single measurement, so the time of many
 * rounds is compared.
 */
const timingRounds = 100;

/** `destroy` keeps the lengths of `getTextLength` for the next chart while they are at most that many. */
function createMeasuring(
  exactRuler: TextRuler,
  lengthsKept = 0,
): Measuring & ThisType<TextOperations> {
  // Everything below measures through the bounded ruler, so overlong texts cost no more in one
  // method than in another.
  const ruler = boundRuler(exactRuler);
  const boxes = new TextCache<string, Box>(cssOf);
  const quickSizes = new TextCache<Font, Size>(fontOf);
  const canvasSizes = new TextCache<Font, Size>(fontOf);
  // Apart from the other caches, because destroy may leave this one filled.
  const lengths = new TextCache<string, number>(([css]) => String(css));
  const shortener = new TextShortener(ruler);
  const root = new HiddenRoot();
  // Set by the first comparison and kept from then on; destroy does not reset it.
  let verdict: 'C' | 'M' | undefined;

  // Without a css text the style is taken from the target, and without a target the result is only
  // returned, as drawWrappedText uses it.
  function ellipsis(
    text: TextValue,
    target: Element | null | undefined,
    maxLength: number,
    css?: string | null,
    options?: EllipsisOptions | null,
    postfix?: string | null,
  ): string | ShortenedText {
    const style = FontCss.of(css || target);
    const fitted = shortener.fit(
      String(text || ''),
      postfix ?? '',
      maxLength,
      style,
      options ?? {},
    );
    // Setting textContent removes all children, an earlier title among them, so the new title has
    // to be added afterwards.
    if (target) {
      target.textContent = fitted.text;
      if (fitted.title) {
        SVG.create('title', target).textContent = fitted.title;
      }
    }
    return options?.needRealLength
      ? { text: fitted.text, realLength: fitted.realLength }
      : fitted.text;
  }

  // Methods reach each other through `this`, typed as the whole of TextOperations. drawWrappedText
  // calls wrapText, which is not defined here, so the object has to be joined with the remaining
  // operations and its methods must not be detached from it.
  return {
    // the options decide between the two forms of the answer, which one signature cannot say
    ellipsis: ellipsis as Measuring['ellipsis'],

    // Empty text gives a box without height, whereas measureInCanvas still answers the line height
    // for it.
    measure(text, style) {
      const content = String(text ?? '');
      if (!content) {
        return { width: 0, height: 0, x: 0, y: 0 };
      }
      const css = FontCss.of(style);
      const size = FontCss.sizeIn(css);
      const y = NumberUtils.preciseSimple(-ascent * size);
      return { width: ruler.length(content, css), height: lineHeightOf(size), x: 0, y };
    },

    // Answers undefined if a part of the font is missing; superFastMeasure and canvasMeasure rule
    // that out with "!", relying on fontOf for complete fonts.
    measureInCanvas(text, size, weight, family) {
      if (!size || !weight || !family) {
        return undefined;
      }
      const width = ruler.width(String(text ?? ''), String(size), String(weight), String(family));
      return { width, height: lineHeightOf(Number.parseFloat(String(size))) };
    },

    // The caller gets a new object, so changing it cannot alter the cached box.
    fastMeasure(text, ...parts) {
      return { ...boxes.get(text, parts, (content, css) => this.measure(content, css)) };
    },

    // The font of the first call decides for all later ones. Canvas has to be strictly faster: 3
    // ms against 3 ms gives "M".
    bestMeasureFun(fontSize, fontWeight, fontFamily, spacing) {
      if (!verdict) {
        const font = FontCss.complete(fontSize, fontWeight, fontFamily);
        const css = FontCss.write(font, spacing);
        const canvas = timeOf(() =>
          this.measureInCanvas('Test', font.size, font.weight, font.family),
        );
        verdict = canvas < timeOf(() => this.measure('Test', css)) ? 'C' : 'M';
      }
      return verdict;
    },

    superFastMeasure(text, ...parts) {
      return quickSizes.get(text, parts, (content, font) =>
        this.bestMeasureFun(font.size, font.weight, font.family) === 'C'
          ? this.measureInCanvas(content, font.size, font.weight, font.family)!
          : this.measure(content, FontCss.write(font)),
      );
    },

    canvasMeasure(text, ...parts) {
      return canvasSizes.get(
        text,
        parts,
        (content, { size, weight, family }) => this.measureInCanvas(content, size, weight, family)!,
      );
    },

    // The whole css is put in lower case before it is searched, so the values come back in lower
    // case too: "Arial" as "arial".
    parseStyle(css) {
      const lower = css.toLowerCase();
      return {
        FontSize: this.getStyleValue(lower, 'font-size'),
        FontWeight: this.getStyleValue(lower, 'font-weight'),
        FontFamily: this.getStyleValue(lower, 'font-family'),
        LetterSpacing: this.getStyleValue(lower, 'letter-spacing'),
      };
    },

    getStyleValue: FontCss.valueIn,

    getTextLength(text, css) {
      return lengths.get(text, [css], (content) => ruler.length(content, css));
    },

    // The room is the chord of the circle at the text edge farther from the centre. Radius 50,
    // offset 24 and a text 12 high put that edge at 30, which leaves 2 * sqrt(2500 - 900) = 80. An
    // edge outside the circle gives NaN, for which the shortener leaves no text.
    ellipsisInCircle(text, target, radius, offset) {
      const css = FontCss.of(target);
      const farEdge = offset + this.measure(text, css).height / 2;
      this.ellipsis(text, target, 2 * Math.sqrt(radius ** 2 - farEdge ** 2), css);
    },

    // For a font size of 20, y is -19 and the height 24, so the result is (19 - (24 - 20)) / 2 =
    // 7.5.
    verticalCentralOffset(text, element) {
      const css = FontCss.of(element);
      const { y, height } = this.measure(text, css);
      return (-y - (height - Math.trunc(FontCss.sizeIn(css)))) / 2;
    },

    // What the box has below the baseline: 24 - 19 = 5 for a font size of 20. The sample text does
    // not matter, as height and y follow from the font size alone.
    getTextBaselineOffset({ fontSize, fontWeight, fontFamily, letterSpacing }: TextStyle) {
      const box = this.fastMeasure('Tag', fontSize, fontWeight, fontFamily, letterSpacing);
      return NumberUtils.preciseSimple(box.height + box.y);
    },

    // An element without a parent has no layout to read a box from, so the hidden root takes it in
    // first.
    getTextBBox(element) {
      if (!element.parentNode) {
        root.hold(element);
      }
      return Geometry.svgBoxOf(element);
    },

    // Delimiters and maxLines count only for a string; a text that is already wrapped is drawn as
    // it stands. Without options lines are centred, but options that leave out middleText align
    // them to a side.
    drawWrappedText(selection, text, delimiters, maxLines, width, lineHeight, style, options) {
      const wrapped =
        typeof text === 'string' ? this.wrapText(text, delimiters, width, maxLines, style) : text;
      const isCentred = options ? options.middleText : true;
      // needRealLength comes last to override the caller's options, since drawLines places
      // right-aligned lines by the real length.
      const shortening = { ...options?.ellipsisOptions, needRealLength: true } as const;

      drawLines(selection, wrapped, {
        width,
        lineHeight,
        style,
        align: isCentred ? 'middle' : options?.isRTL ? 'right' : 'left',
        shorten: (line) =>
          this.ellipsis(line, null, width, StyleUtils.convertToCss(style), shortening),
      });
      return wrapped.maxWidth || 0;
    },

    destroy() {
      ruler.release();
      root.remove();
      for (const cache of [boxes, quickSizes, canvasSizes, shortener]) {
        cache.clear();
      }
      // The lengths are kept or dropped as a whole: with a limit of 500, 500 entries stay and 501
      // are all cleared.
      if (lengths.size > lengthsKept) {
        lengths.clear();
      }
    },
  };
}

function lineHeightOf(fontSize: number): number {
  return NumberUtils.preciseSimple(fontSize * lineHeight);
}

/** One part is a CSS text; more are size, weight and family. */
function fontOf(parts: FontValue[]): Font {
  return parts.length === 1
    ? FontCss.read(String(parts[0] ?? '').toLowerCase())
    : FontCss.complete(parts[0], parts[1], parts[2]);
}

/**
 * The order of the parts is that of the arguments of fastMeasure after the text. The resulting css
 * is both the key of the box and the style it is measured in.
 */
function cssOf([size, weight, family, spacing, style]: FontValue[]): string {
  return FontCss.write(
    FontCss.complete(size, weight, family),
    spacing,
    style ? String(style) : null,
  );
}

function timeOf(measure: () => void): number {
  const start = Date.now();
  for (let round = 0; round < timingRounds; round++) {
    measure();
  }
  return Date.now() - start;
}

export default createMeasuring;
