/*
 * Computes where the markers and labels of a horizontal bar go. Everything rests on barOf, which
 * builds the whole layout for one marker width: limitsOf calls it for the narrowest and the widest
 * markers, and layOut tries widths until one fits. The width of the bar depends on which labels
 * show, because the outer ones reach beyond the markers, and shownBounds decides that anew for
 * each marker width.
 */
import metrics from '../../../layout/metrics.ts';
import type { BarDirection, BarLayout, BarText, BarTexts } from './types.ts';

const { HORIZONTAL, GAP, VALUE_PADDING, LABEL_OFFSET, LABEL_DISTANCE } = metrics.MBC_LEGEND;

/** Markers side by side, with each bound centred beneath its joint. */
const HorizontalBar: BarDirection = {
  limitsOf(texts) {
    const [least, most] = [HORIZONTAL.minWidth, widestMarker(texts)].map((width) =>
      barOf(texts, width),
    );
    return {
      minWidth: least.width,
      maxWidth: Math.max(least.width, most.width),
      minHeight: least.height,
      maxHeight: most.height,
    };
  },

  /** With the widest markers that fit; where no label shows, they need no more than the default. */
  layOut(texts, room) {
    let width = widestMarker(texts);

    // The small tolerance absorbs fractions of a pixel. At the minimum the search ends, even if
    // the bar is still wider than the room.
    while (width > HORIZONTAL.minWidth && barOf(texts, width).width > room.width + 0.01) {
      width--;
    }
    const bar = barOf(texts, width);
    // Only the labels of the bounds count here, since the label for no value comes after them and
    // is visible in any case.
    return bar.labels.slice(0, texts.bounds.length).some(({ isVisible }) => isVisible)
      ? bar
      : barOf(texts, Math.min(width, HORIZONTAL.defaultWidth));
  },
};

function widestMarker({ bounds, onlyEnds }: BarTexts): number {
  const shown = onlyEnds ? [bounds[0], bounds.at(-1)!] : bounds;
  const widest = Math.max(...shown.map(({ width }) => width));

  return Math.ceil(Math.max(widest + VALUE_PADDING, HORIZONTAL.defaultWidth));
}

function barOf(texts: BarTexts, markerWidth: number): BarLayout {
  const { bounds, noValue, height } = texts;
  const shown = shownBounds(texts, markerWidth);
  const overhangOf = (bound: BarText) => (shown.includes(bound) ? bound.width / 2 : 0);
  // The bar starts half a label in, so that the first text has room to its left. With a first
  // label of 30, markers of 40 and a gap of 2, the joints lie at 15, 57 and 99.
  const jointAt = (index: number) => overhangOf(bounds[0]) + index * (markerWidth + GAP);
  const y = HORIZONTAL.height + (LABEL_OFFSET + 0.5) * height;
  const markerAt = (x: number) => ({ x, y: 0, width: markerWidth, height: HORIZONTAL.height });

  const markers = bounds.slice(1).map((_, index) => markerAt(jointAt(index)));
  const labels = bounds.map((bound, index) => {
    const x = Math.max(jointAt(index) - GAP / 2 - bound.width / 2, 0);
    return { ...bound, x, y, isVisible: shown.includes(bound) };
  });
  // The last joint lies one gap behind the last marker, so that gap is taken off again.
  let width = jointAt(markers.length) - GAP + overhangOf(bounds.at(-1)!);

  if (noValue) {
    const room = Math.max(noValue.width, markerWidth);
    // The marker and the label for no value share one centre, in a room as wide as the wider of
    // them.
    const centre = width + VALUE_PADDING + room / 2;

    markers.push(markerAt(centre - markerWidth / 2));
    labels.push({ ...noValue, x: centre - noValue.width / 2, y, isVisible: true });
    width += VALUE_PADDING + room;
  }
  return { markers, labels, width, height: y + height / 2 };
}

/** All of them, else the first and the last, else none. */
function shownBounds({ bounds, onlyEnds }: BarTexts, markerWidth: number): BarText[] {
  const all = bounds.filter(({ text }) => text);
  const ends = all.length > 1 ? [all[0], all.at(-1)!] : all;
  // Half of each text reaches towards the other: bounds next to each other, 30 and 40 wide, leave
  // 15 between them with markers of 50. The gaps between the markers are not counted.
  const clears = (a: BarText, b: BarText) =>
    (bounds.indexOf(b) - bounds.indexOf(a)) * markerWidth - (a.width + b.width) / 2 >=
    LABEL_DISTANCE;
  // A single text has to fit within the whole bar with the distance on both sides. An empty list
  // passes, so nothing is shown if all bounds are open.
  const fit = (some: BarText[]) =>
    some.length === 1
      ? some[0].width + 2 * LABEL_DISTANCE <= (bounds.length - 1) * markerWidth
      : some.slice(1).every((bound, index) => clears(some[index], bound));

  return (onlyEnds ? [ends] : [all, ends]).find(fit) ?? [];
}

export default HorizontalBar;
