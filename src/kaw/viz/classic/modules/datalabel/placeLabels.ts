import type { Box } from '../../../chart/components/contracts.ts';
import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import type DrawnPoint from '../../../chart/components/datalabels/DrawnPoint.ts';
import Placement from '../../../chart/components/datalabels/Placement.ts';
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
  const isOffBars = testAgainstBars(labels);
  const isNextToIt = testAgainstMarkers(labels, surroundings);
  const taken = new BoxIndex<Label>();

  return labels.flatMap((label) => {
    const options = placesFor(label, surroundings);
    const isGood = (option: Option) =>
      option.hasRoom && isNextToIt(option, label) && (option.isInside || isOffBars(option, label));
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

/** The letters cover two thirds of a line's height. */
function withTwoLinesAround(box: Box, isLying: boolean): Box {
  const room = 3 * Math.min(box.width, box.height);
  return isLying
    ? { ...box, x: box.x - room, width: box.width + 2 * room }
    : { ...box, y: box.y - room, height: box.height + 2 * room };
}

/** Whether a place is off all bars but the label's own. */
function testAgainstBars(labels: readonly Label[]): (place: Place, label: Label) => boolean {
  const bars = new BoxIndex<DrawnPoint>();

  for (const { point } of labels) {
    if (point.node.tagName === 'rect') {
      bars.add(point.box, point);
    }
  }
  return ({ box }, { point }) => !bars.touches(box, (other) => other !== point);
}

/**
 * Whether a label stands next to its marker or the end of its bar. With the marker of another line between
 * them or beneath the label, its value would be read as that one's. So it would in the middle of a bar, with
 * a marker right before or behind it.
 */
function testAgainstMarkers(
  labels: readonly Label[],
  { isLying, settings }: Surroundings,
): (place: Place, label: Label) => boolean {
  const [ahead, aside] = isLying ? [middleX, middleY] : [middleY, middleX];
  const length = isLying ? 'width' : 'height';
  const isMarker = ({ node }: DrawnPoint) =>
    node.tagName !== 'rect' && settings.paintingMode !== 'polarCoordinate';
  const markers = new BoxIndex<DrawnPoint>();

  for (const { point } of labels.filter((label) => isMarker(label.point))) {
    markers.add(point.box, point);
  }
  return ({ box, isInside }, { point }) => {
    if (isInside) {
      return isMarker(point) || !markers.overlaps(withTwoLinesAround(box, isLying));
    }
    const side = Math.sign(ahead(box) - ahead(point.box));
    const end = isMarker(point) ? 0 : point.box[length] / 2;
    const isOnTheWay = ({ box: other }: DrawnPoint) =>
      Math.abs(aside(other) - aside(point.box)) < 1 &&
      (ahead(other) - ahead(point.box)) * side > end;
    return !markers.touches(Placement.union([point.box, box]), isOnTheWay);
  };
}

function middleX({ x, width }: Box): number {
  return x + width / 2;
}

function middleY({ y, height }: Box): number {
  return y + height / 2;
}

export default placeLabels;
