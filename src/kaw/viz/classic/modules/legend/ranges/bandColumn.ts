import BAND from './band.ts';
import type { Bands, BandText, RangeTexts } from './types.ts';

const bandColumn = {
  /** The height with bands of that length. */
  heightOf({ bounds, noValue, height }: RangeTexts, length: number): number {
    const count = bounds.length + (noValue === undefined ? 0 : 1);
    const spare = noValue === undefined ? height : BAND.noValueGap;
    return (length + BAND.gap) * count + spare - BAND.gap;
  },

  /**
   * Bands below each other, as long as there is room for, with each text beside the edge to which it
   * belongs. Beside bands that are too short only the outermost texts stay.
   */
  layOut(texts: RangeTexts, room: number): Bands {
    const { bounds, noValue, height } = texts;
    const count = bounds.length + (noValue === undefined ? 0 : 1);
    const spare = room - bandColumn.heightOf(texts, 0);
    const length = Math.max(Math.min(spare / count, BAND.longest), 1);
    const isMinimized = length < BAND.shortest;

    const x = BAND.thickness + BAND.textGap * height;
    const edgeAt = (index: number) => height / 2 + index * (length + BAND.gap);
    const bandAt = (y: number) => ({ x: 0, y, width: BAND.thickness, height: length });
    const textAt = (y: number, isVisible: boolean): BandText => ({ x, y, isVisible });
    const last = bounds.findLastIndex((width) => width > 0);
    const shown = (index: number) => !isMinimized || index === last;
    const noValueStart =
      bounds.length > 0 ? edgeAt(bounds.length) + BAND.noValueGap - height / 2 - BAND.gap : 0;

    return {
      bands: [
        ...bounds.map((_, index) => bandAt(edgeAt(index))),
        ...(noValue === undefined ? [] : [bandAt(noValueStart)]),
      ],
      upper: textAt(height / 2, true),
      texts: [
        ...bounds.map((_, index) => textAt(edgeAt(index + 1) - BAND.gap / 2, shown(index))),
        ...(noValue === undefined ? [] : [textAt(noValueStart + length / 2, true)]),
      ],
      width: x + Math.max(texts.upper, ...bounds, noValue ?? 0),
      height: bandColumn.heightOf(texts, length),
    };
  },
};

export default bandColumn;
