import type { Box } from '../../../chart/components/contracts.ts';
import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import NearbyMarks from '../../../chart/components/datalabels/NearbyMarks.ts';
import placesFor, { type Option } from './placesFor.ts';
import type { Label, Place, Surroundings } from './types.ts';

export type PlacedLabel = Label & Place;

/** As wide as a blank. Beside each other without it, 4 and 1 are read as 41. */
const WORD_GAP = 3;

/**
 * The labels that are shown, in their order. One that overlaps an earlier one and has no other place is left
 * out, unless overlaps are allowed for a while.
 */
function placeLabels(
  labels: readonly Label[],
  surroundings: Surroundings,
  mayOverlap: boolean,
): PlacedLabel[] {
  const { isVertical, settings } = surroundings;
  const isPolar = settings.paintingMode === 'polarCoordinate';
  const marks = new NearbyMarks(isPolar ? [] : labels.map(({ point }) => point), {
    axis: surroundings.isLying ? 'x' : 'y',
    isMarker: ({ node }) => node.tagName !== 'rect',
    isTurned: () => false,
    mayCrossBars: () => false,
  });
  const taken = new BoxIndex<Box | Label>();
  for (const text of surroundings.texts) {
    taken.add(text, text);
  }

  return labels.flatMap((label) => {
    const options = placesFor(label, surroundings);
    const isOnMarker = ({ isInside }: Option) => isInside && label.point.node.tagName !== 'rect';
    const isGood = (option: Option) =>
      option.hasRoom && (isOnMarker(option) || !marks.claim(option.box, label.point));
    const good = options.filter(isGood);
    const place =
      good.find((option) => mayOverlap || !taken.overlaps(roomFor(option, label, isVertical))) ??
      (settings.hideWhenOverlap ? undefined : (good[0] ?? options[0]));

    if (!place) {
      return [];
    }
    taken.add(place.box, label);
    return { ...label, ...place };
  });
}

/** On a bar or a box, a label is set apart by the edges of that. */
function roomFor({ box, isInside }: Place, { point }: Label, isVertical: boolean): Box {
  if (isInside && point.node.tagName === 'rect') {
    return box;
  }
  return isVertical
    ? { ...box, y: box.y - WORD_GAP, height: box.height + 2 * WORD_GAP }
    : { ...box, x: box.x - WORD_GAP, width: box.width + 2 * WORD_GAP };
}

export default placeLabels;
