import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import type DrawnPoint from '../../../chart/components/datalabels/DrawnPoint.ts';
import placesFor, { type Option } from './placesFor.ts';
import type { Label, Place, Surroundings } from './types.ts';

export type PlacedLabel = Label & Place;

/**
 * The labels that are shown, in their order. One that overlaps an earlier one and has no other place is left
 * out, unless overlaps are allowed for a while.
 */
function placeLabels(
  labels: readonly Label[],
  surroundings: Surroundings,
  mayOverlap: boolean,
): PlacedLabel[] {
  const { hideWhenOverlap } = surroundings.settings;
  const isOffBars = testAgainstBars(labels);
  const taken = new BoxIndex<Label>();

  return labels.flatMap((label) => {
    const options = placesFor(label, surroundings);
    const isGood = (option: Option) =>
      option.hasRoom && (option.isInside || isOffBars(option, label));
    const good = options.filter(isGood);
    const place =
      good.find(({ box }) => mayOverlap || !taken.overlaps(box)) ??
      (hideWhenOverlap ? undefined : (good[0] ?? options[0]));

    if (!place) {
      return [];
    }
    taken.add(place.box, label);
    return { ...label, ...place };
  });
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

export default placeLabels;
