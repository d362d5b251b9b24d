/*
 * Computes where the markers and labels of a vertical bar go. Here the marker height follows
 * directly from the room: spareOf is taken off and the rest is divided among the markers. limitsOf
 * uses the same two helpers the other way round, so its heights agree with what layOut makes of
 * them.
 */
import metrics from '../../../layout/metrics.ts';
import type { BarDirection, BarTexts } from './types.ts';

const { VERTICAL, GAP, LABEL_OFFSET, NO_VALUE_PADDING } = metrics.MBC_LEGEND;

/** Markers beneath each other, with each bound beside its joint. */
const VerticalBar: BarDirection = {
  limitsOf(texts) {
    const { bounds, noValue } = texts;
    // The smallest width covers only the outer bounds, the largest all of them; the text for no
    // value counts in both.
    const widthFor = (some: typeof bounds) =>
      labelX(texts) + Math.max(noValue?.width ?? 0, ...some.map(({ width }) => width));
    const heightFor = (marker: number) => countOf(texts) * marker + spareOf(texts);

    return {
      minWidth: widthFor([bounds[0], bounds.at(-1)!]),
      maxWidth: widthFor(bounds),
      minHeight: heightFor(VERTICAL.minHeight),
      maxHeight: heightFor(VERTICAL.maxHeight),
    };
  },

  /** Beside markers that are lower than a text, only the outer bounds are written. */
  layOut(texts, room) {
    const { bounds, noValue, onlyEnds } = texts;
    // For example, a room of 100, texts 12 high, four bounds and a gap of 2 leave 84 for three
    // markers, thus 28 each, unless the maximum is lower.
    const height = Math.min((room.height - spareOf(texts)) / countOf(texts), VERTICAL.maxHeight);
    // Half a text height above the first marker keeps the first label, whose middle is at the
    // joint, inside the bar.
    const jointAt = (index: number) => texts.height / 2 + index * (height + GAP);
    const markerAt = (y: number) => ({ x: 0, y, width: VERTICAL.width, height });
    const x = labelX(texts);

    const written = bounds.filter(({ text }) => text);
    // If all ends are open, both picks are undefined and match no bound, so no label is visible.
    const shown = onlyEnds || height < texts.height ? [written[0], written.at(-1)] : written;
    const markers = bounds.slice(1).map((_, index) => markerAt(jointAt(index)));
    const labels = bounds.map((bound, index) => {
      return { ...bound, x, y: jointAt(index) - GAP / 2, isVisible: shown.includes(bound) };
    });

    if (noValue) {
      const y = jointAt(markers.length) + NO_VALUE_PADDING * texts.height;
      markers.push(markerAt(y));
      labels.push({ ...noValue, x, y: y + height / 2, isVisible: true });
    }
    return { markers, labels, ...room };
  },
};

function countOf({ bounds, noValue }: BarTexts): number {
  // There is one bound more than there are ranges; a marker for no value makes up for that
  // difference.
  return bounds.length - (noValue ? 0 : 1);
}

/** The height besides that of the markers. */
function spareOf(texts: BarTexts): number {
  return (countOf(texts) - 1) * GAP + texts.height * (texts.noValue ? 1 + NO_VALUE_PADDING : 1);
}

function labelX({ height }: BarTexts): number {
  return VERTICAL.width + LABEL_OFFSET * height;
}

export default VerticalBar;
