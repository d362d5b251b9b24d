/*
 * Works out a row for a given band length without drawing anything, so that callers can try
 * several lengths and compare the widths. The texts decide in turn which of them stay, where the
 * last one ends, and whether the text for missing values still fits.
 */
import BAND from './band.ts';
import type { Bands, BandText, RangeTexts } from './types.ts';

/**
 * Bands side by side, with each text below them, from the edge to which it belongs. Where one of them is
 * longer than a band, only the outermost stay.
 */
function bandRow(texts: RangeTexts, length: number): Bands {
  const { bounds, noValue, height } = texts;
  const count = bounds.length;
  const pitch = length + BAND.gap;
  // The upper end stands at 0, below the first band, and must fit there as well.
  const widths = bounds.map((width, index) => (index === 0 ? Math.max(width, texts.upper) : width));
  const isMinimized = widths.some((width) => width > length);
  // An open lowest end has no text, so the bound before it becomes the outermost: of 4 bands,
  // index 2 instead of 3.
  const last = count - (widths[count - 1] > 0 ? 1 : 2);
  const end = pitch * (last + 1);
  const noValueStart = count > 0 ? pitch * count + BAND.noValueGap : 0;

  // not even the outermost two have room
  const isBare = isMinimized && widths[0] > end;
  let textEnd = pitch * count + (widths[count - 1] ?? 0);
  if (isMinimized) {
    textEnd = isBare ? 0 : end + (widths[last] ?? 0);
  }
  // With 4 bands of 36 the band of missing values starts at 37 * 4 + 18 = 166. A last bound 15
  // wide ends at 163 and leaves room for its text; one 30 wide ends at 178 and the text is left
  // out.
  const hasNoValueText = noValue !== undefined && (count === 0 || textEnd < noValueStart);
  if (hasNoValueText) {
    textEnd = noValueStart + noValue;
  } else if (count === 0) {
    textEnd = 0;
  }

  const y = BAND.thickness + (BAND.textGap + 0.5) * height;
  const bandAt = (x: number) => ({ x, y: 0, width: length, height: BAND.thickness });
  const textAt = (x: number, isVisible: boolean): BandText => ({ x, y, isVisible });
  const shown = (index: number) => (isMinimized ? index === last && !isBare : true);

  return {
    bands: [
      ...bounds.map((_, index) => bandAt(index * pitch)),
      ...(noValue === undefined ? [] : [bandAt(noValueStart)]),
    ],
    upper: textAt(0, !isBare),
    texts: [
      ...bounds.map((_, index) => textAt((index + 1) * pitch, shown(index))),
      ...(noValue === undefined ? [] : [textAt(noValueStart, hasNoValueText)]),
    ],
    width: Math.max(noValue === undefined ? pitch * count : noValueStart + length, textEnd),
    height: textEnd > 0 ? BAND.thickness + (BAND.textGap + 1) * height : BAND.thickness,
  };
}

export default bandRow;
