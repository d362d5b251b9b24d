/*
 * Redraws a text element from lines that are already wrapped, each a line height below the one
 * before. Old tspans and titles go first, so it can be called repeatedly on one element, while
 * other children stay. If the text did not fit, every line passes through the layout's shorten
 * function, and the title holds the joined lines.
 */
import type { Selection } from '../../../../framework/common/svg/Selection.ts';
import type { TextStyle } from '../StyleUtils.ts';
import type { ShortenedText } from './TextShortener.ts';
import type { WrappedText } from './wrapText.ts';

export interface LineLayout {
  width: number;
  lineHeight: number;
  style: TextStyle;
  align: 'left' | 'middle' | 'right';
  shorten(line: string): ShortenedText;
}

/** Fills a text element with one "tspan" per line, and a title where the lines are shortened. */
function drawLines(text: Selection, wrapped: WrappedText, layout: LineLayout): void {
  const { lines, beyond } = wrapped;
  const { width, lineHeight, style } = layout;
  for (const child of text.children()) {
    if (child.node.localName === 'tspan' || child.node.localName === 'title') {
      child.remove();
    }
  }

  lines.forEach((line, index) => {
    // Unshortened lines all take the widest line's length, so right alignment gives them one
    // common start: width 100 and maxWidth 80 put each at x = 20.
    const shown = beyond ? layout.shorten(line) : { text: line, realLength: wrapped.maxWidth };
    const starts = {
      left: 0,
      middle: (width - wrapped.lineWidthArray[index]) / 2,
      right: width - shown.realLength,
    };
    const span = text.append('tspan', {
      'aria-hidden': true,
      y: index * lineHeight,
      x: starts[layout.align],
      'font-weight': style.fontWeight,
      'font-family': style.fontFamily,
      'font-size': style.fontSize,
      'letter-spacing': style.letterSpacing,
      'font-style': style.fontStyle,
    });
    span.text(shown.text);
  });

  text.attr('height', lineHeight * lines.length);
  if (beyond) {
    text.append('title').text(lines.join(''));
  }
}

export default drawLines;
