/** What the text utilities offer. Lengths are pixels. */
import type { Box, Size } from '../../../../../ui/dom/Geometry.ts';
import type { Selection } from '../../../../framework/common/svg/Selection.ts';
import type { TextStyle } from '../StyleUtils.ts';
import type { FontValue } from './FontCss.ts';
import type { EllipsisOptions, ShortenedText } from './TextShortener.ts';
import type { Delimiters, WrappedText } from './wrapText.ts';

export type TextValue = string | number | boolean | null | undefined;

/** Lower-case values as they stand in a CSS text. */
export interface ParsedStyle {
  FontSize?: string;
  FontWeight?: string;
  FontFamily?: string;
  LetterSpacing?: string;
}

export interface DrawOptions {
  isRTL?: boolean;
  ellipsisOptions?: EllipsisOptions;
  /** Centres each line, as is done when there are no options at all. */
  middleText?: boolean;
}

/** Missing parts are those of a default font. */
type FontParts =
  | [css: string]
  | [size: FontValue, weight: FontValue, family: FontValue, letterSpacing?: FontValue];

export interface TextOperations {
  /** The box of a text that starts at the origin, in a CSS text or in the font of an element. */
  measure(text: TextValue, style?: string | Element | null): Box;

  /** As `measure`, cached; the box is the caller's own. */
  fastMeasure(
    text: TextValue,
    size: FontValue,
    weight: FontValue,
    family: FontValue,
    letterSpacing?: FontValue,
    fontStyle?: string | null,
  ): Box;

  /** Width and line height, also of the empty text; nothing for an incomplete font. */
  measureInCanvas(
    text: TextValue,
    size: FontValue,
    weight: FontValue,
    family: FontValue,
  ): Size | undefined;

  /** As `measureInCanvas`, cached. Letter spacing is not measured. */
  canvasMeasure(text: TextValue, ...font: FontParts): Readonly<Size>;

  /** The size by the faster of `measure` and `measureInCanvas`, cached. */
  superFastMeasure(text: TextValue, ...font: FontParts): Readonly<Size>;

  /** "C" where `measureInCanvas` is faster than `measure`, else "M"; timed once. */
  bestMeasureFun(
    size: FontValue,
    weight: FontValue,
    family: FontValue,
    letterSpacing?: FontValue,
  ): 'C' | 'M';

  /** Cached; trailing blanks count. */
  getTextLength(text: TextValue, css: string): number;

  /** How far a line reaches below its baseline. */
  getTextBaselineOffset(style: TextStyle): number;

  /** How far the baseline lies below the top of a line. */
  getAbsoluteTextBaselineOffset(style: TextStyle): number;

  /** How far below the middle of a line its baseline has to lie, in the font of the element. */
  verticalCentralOffset(text: TextValue, element: Element): number;

  /** An element without a parent is put into a hidden root, where it stays. */
  getTextBBox(element: SVGGraphicsElement): Box;

  parseStyle(css: string): ParsedStyle;

  getStyleValue(css: string, name: string): string | undefined;

  /** A font size or weight as CSS takes it: a bare number is pixels unless it is a weight. */
  validateFontStyle(value: FontValue): string;

  /**
   * Fits a text and its postfix into a length with "...". The target receives the result and, where
   * that is shortened, the whole text as a "title" child. Without a CSS text its font is taken.
   */
  ellipsis(
    text: TextValue,
    target: Element | null | undefined,
    maxLength: number,
    css: string | null | undefined,
    options: EllipsisOptions & { needRealLength: true },
    postfix?: string | null,
  ): ShortenedText;
  ellipsis(
    text: TextValue,
    target: Element | null | undefined,
    maxLength: number,
    css?: string | null,
    options?: Omit<EllipsisOptions, 'needRealLength'> | null,
    postfix?: string | null,
  ): string;

  /** Fits a text into the chord of a circle, its middle line being that far from the centre. */
  ellipsisInCircle(text: TextValue, target: Element, radius: number, offset: number): void;

  wrapText(
    text: string,
    delimiters: Delimiters,
    maxWidth: number | null | undefined,
    maxLines: number,
    style: string | TextStyle,
  ): WrappedText;

  /** Draws the lines into a text element and answers the width of the widest. */
  drawWrappedText(
    selection: Selection,
    text: string | WrappedText,
    delimiters: Delimiters,
    maxLines: number,
    width: number,
    lineHeight: number,
    style: TextStyle,
    options?: DrawOptions | null,
  ): number;

  /** Empties the caches and leaves the document as it was. Called after each chart. */
  destroy(): void;
}
